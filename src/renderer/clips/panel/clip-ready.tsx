/*
 * Shows how a clip ended and what can be done next. Saved clips and failures share `Outcome`,
 * which lays out the title, the warnings and the buttons; `SavedClip` also hands it the elements
 * for the link. The buttons in `Outcome` go through one `run`, so a single error line serves them
 * all, while the link keeps its own state in `useClipShare`.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { clipLength } from '../../../bridge/clips/clip-length'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import type { ClipOutcome } from '../../../bridge/clips/clip-recording'
import { NOTCH_BUTTON, NOTCH_PRIMARY_BUTTON } from '../../shared/notch/notch-buttons'
import { NotchError } from '../../shared/notch/notch-pieces'
import { useAction } from '../../shared/reads/use-action'
import { CopyLinkButton, CopyLinkStatus } from '../copy-link'
import { useClipShare, useClipSharing } from '../use-clip-share'
import { CloseButton } from './panel-pieces'

/** A saved clip, or a failure with whatever was kept. */
export function ClipReady({ state }: { state: ClipOutcome }) {
  // The key mounts a new part for another clip, so the link's state and the first focus start
  // afresh.
  if (state.status === 'saved') return <SavedClip key={state.clip.id} state={state} />
  return <Outcome state={state} header={<NotchError>{state.message}</NotchError>} />
}

/**
 * The link's hooks live here and not in `Outcome`, since a failure offers no link. The status line
 * and the button get the same ref, which gives the status access to the button's element.
 */
function SavedClip({ state }: { state: Extract<ClipOutcome, { status: 'saved' }> }) {
  const link = useClipShare(state.clip.id, { status: 'not-shared' })
  const availability = useClipSharing()
  const copyButton = useRef<HTMLButtonElement>(null)
  const header = (
    <p role="status" className="flex items-center gap-2 text-notch-faint type-caption">
      <span aria-hidden className="size-2 rounded-full bg-notch-saved" />
      {link.copied ? COPY.readyAndCopied : COPY.ready}
    </p>
  )
  return (
    <Outcome
      state={state}
      header={header}
      linkStatus={<CopyLinkStatus link={link} copyButton={copyButton} />}
      linkButton={<CopyLinkButton ref={copyButton} link={link} availability={availability} inPanel />}
    />
  )
}

type OutcomeProps = { state: ClipOutcome; header: ReactNode; linkStatus?: ReactNode; linkButton?: ReactNode }

/**
 * A failure may come without a clip. The title and the button that opens the clip are then left
 * out, and "Try again" becomes the main button.
 */
function Outcome({ state, header, linkStatus, linkButton }: OutcomeProps) {
  const { clip } = state
  // Only a failure can name a permission. A saved clip reads from the empty object and gets null,
  // as does a failure without one, so the settings button stays away.
  const { permission = null } = state.status === 'failed' ? state : {}
  // The press ignores its second argument, but `useAction` passes it to the function below, which
  // returns it as the message. That way each button brings its own words: a clip that doesn't open
  // shows `openClipFailed`, and a failed close shows `actionFailed`.
  const { error, run } = useAction(
    (press: () => Promise<unknown>, _failed: string) => press(),
    (_press, failed) => ({ failed, logName: 'clip panel: an action after the clip failed' }),
  )
  const mainButton = useRef<HTMLButtonElement>(null)
  // The ref sits on the button that opens the clip, or on the last button when there is no clip,
  // so one of them is there to take the focus. This happens once, on mount; later renders leave
  // the focus where the person put it.
  useLayoutEffect(() => mainButton.current?.focus(), [])

  // The panel puts an outcome before the setup, so the outcome is cancelled before the panel is
  // opened again. If `cancel` fails, `openPanel` isn't called, and `run` shows the message.
  async function newClip() {
    await vemra.clips.cancel()
    await vemra.clips.openPanel()
  }

  // Up to two buttons share the row in equal halves. From three on, the columns go by the width of
  // their words, which may not wrap.
  return (
    <div className="grid w-110 grid-cols-1 gap-3 p-4">
      <div className="flex items-center justify-between gap-3">
        {header}
        <CloseButton onClick={() => run(vemra.clips.closePanel, COPY.actionFailed)} />
      </div>
      {clip && (
        <div className="flex items-baseline justify-between gap-3">
          <h1 dir="auto" className="truncate type-title">
            {clip.title}
          </h1>
          <p className="shrink-0 text-notch-faint tabular-nums">{clipLength(clip)}</p>
        </div>
      )}
      {state.status === 'saved' &&
        state.warnings.map((warning) => (
          <p key={warning} role="status" className="text-notch-paused type-caption">
            {warning}
          </p>
        ))}
      {error && <NotchError>{error}</NotchError>}
      {/* As high as the upload's line, so that the buttons never move under a press. */}
      {linkStatus && <div className="min-h-7 any-pointer-coarse:min-h-11">{linkStatus}</div>}
      <div className="grid auto-cols-auto grid-flow-col gap-2 whitespace-nowrap not-has-[>:nth-child(3)]:grid-cols-2">
        {clip && (
          <button
            ref={mainButton}
            type="button"
            onClick={() => run(() => vemra.clips.openClip(clip.id), COPY.openClipFailed)}
            className={NOTCH_PRIMARY_BUTTON}
          >
            {COPY.openClip}
          </button>
        )}
        {linkButton}
        {permission && (
          <button
            type="button"
            onClick={() => run(() => vemra.clips.openPermissionSettings(permission), COPY.openSettingsFailed)}
            className={NOTCH_BUTTON}
          >
            {COPY.openSettings}
          </button>
        )}
        <button
          ref={clip ? undefined : mainButton}
          type="button"
          onClick={() => run(newClip, COPY.actionFailed)}
          className={NOTCH_BUTTON}
        >
          {state.status === 'saved' ? COPY.newClip : COPY.tryAgain}
        </button>
      </div>
    </div>
  )
}
