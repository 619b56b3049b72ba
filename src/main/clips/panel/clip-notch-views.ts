/*
 * Turns the state of a clip into plain views for the notch, and lists which actions a view offers.
 * One path covers a clip under way, another a saved or failed one, whose status line and buttons
 * also depend on its link. `offered` reads the actions back from the finished view, so what is
 * shown and what is accepted can't drift apart.
 */
import type { ClipShareState } from '../../../bridge/clips/clip'
import { clipLength } from '../../../bridge/clips/clip-length'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import type { ClipOutcome, ClipUnderWay } from '../../../bridge/clips/clip-recording'
import type { ClipAction, ClipNotchView, ReadyButton } from '../../backend/clip-notch-protocol'

/** `copied`: the link has been copied since the clip was saved. */
export type ReadyLink = { readonly share: ClipShareState; readonly copied: boolean }

export function clipControlsViewOf(state: ClipUnderWay, notice: string | null): ClipNotchView {
  if (state.status === 'saving') return { kind: 'clip-saving', text: COPY.saving }
  if (state.status === 'starting') {
    const seconds = state.countdown
    return { kind: 'clip-countdown', seconds, text: COPY.startsIn(seconds), cancel: COPY.cancel, notice }
  }
  const paused = state.status === 'paused'
  // A pause sends no `runningSince`, which leaves `elapsedMs` as the whole length. A given notice
  // wins over the hint about a hidden picture.
  return {
    kind: 'clip-recording',
    elapsedMs: state.elapsedMs,
    runningSince: paused ? null : state.runningSince,
    paused,
    label: paused ? COPY.paused : COPY.recording,
    pause: paused ? { action: 'resume', label: COPY.resume } : { action: 'pause', label: COPY.pause },
    done: COPY.done,
    notice: notice ?? (state.pictureHidden ? COPY.pictureHidden : null),
  }
}

/** `link` is null for a failure, and where clips can't be shared. */
export function clipReadyViewOf(state: ClipOutcome, problem: string | null, link: ReadyLink | null): ClipNotchView {
  const { clip } = state
  const ok = state.status === 'saved'
  // A failure can still have a clip, so its button depends on `clip` and not on `ok`. The message
  // of a failed upload shows only when there is no other problem.
  return {
    kind: 'clip-ready',
    ok,
    status: ok ? readyStatus(link) : state.message,
    title: clip?.title ?? null,
    length: clip && clipLength(clip),
    warnings: ok ? state.warnings : [],
    problem: problem ?? (link?.share.status === 'failed' ? link.share.message : null),
    buttons: [
      ...(clip ? [button('open-clip', COPY.openClip)] : []),
      ...(link ? linkButtons(link) : []),
      ...(!ok && state.permission ? [button('open-settings', COPY.openSettings)] : []),
      button('new-clip', ok ? COPY.newClip : COPY.tryAgain),
    ],
    close: COPY.close,
  }
}

function readyStatus(link: ReadyLink | null): string {
  // A null link ends here too, as plain ready.
  if (link?.share.status !== 'uploading') return link?.copied ? COPY.readyAndCopied : COPY.ready
  const { progress, waiting } = link.share
  // Rounded down, so that an unfinished upload never reads 100%: 0.999 gives 99.
  const percent = Math.floor(progress * 100)
  if (waiting === 'sign-in') return COPY.waitingForSignIn
  if (waiting === 'its-person') return COPY.waitingForItsPerson
  return waiting === 'connection' ? COPY.waitingForConnection(percent) : COPY.uploading(percent)
}

function linkButtons({ share }: ReadyLink): ReadyButton[] {
  if (share.status === 'uploading') return [button('cancel-upload', COPY.cancelUpload)]
  // After a failed upload the same action serves as the retry, under another label.
  return [button('copy-link', share.status === 'failed' ? COPY.tryAgain : COPY.copyLink)]
}

function button(action: ClipAction, label: string): ReadyButton {
  return { action, label, primary: action === 'open-clip' }
}

/** The actions that a view lets the helper ask for. */
export function offered(view: ClipNotchView | null): ClipAction[] {
  // A null view, and kinds without a case such as `clip-saving`, offer nothing.
  switch (view?.kind) {
    case 'clip-setup':
      return [
        'close',
        ...(view.canStart ? (['start'] as const) : []),
        ...(view.settings ? (['open-settings'] as const) : []),
        ...view.rows.flatMap((row) => (row.kind === 'failed' ? [row.retry.action] : [])),
      ]
    case 'clip-countdown':
      return ['cancel']
    case 'clip-recording':
      return [view.pause.action, 'done']
    case 'clip-ready':
      return ['close', ...view.buttons.map(({ action }) => action)]
    default:
      return []
  }
}
