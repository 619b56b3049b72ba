/*
 * Draws the clip panel through the native helper and acts on what the person does there. The
 * recorder's state, the attached panel's view and the setup are folded into one `ClipNotchView`,
 * which is kept in `current` and sent with a place on the screen. Changes from messages, the
 * recorder, the area, sharing and the setup's own reads and timers end in `follow`, which rebuilds
 * and resends that view. Nothing is drawn until `attach` has given the panel and `show` has been
 * called.
 */
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import { isClipOutcome, isClipUnderWay } from '../../../bridge/clips/clip-recording'
import type { ClipAction, ClipMessage, ClipNotchView, NativeClipSurface } from '../../backend/clip-notch-protocol'
import { errorMessage } from '../../backend/error-message'
import type { NotchPlace } from '../../backend/notch-place'
import type { Clips } from '../create-clips'
import type { ClipArea } from '../overlays/create-clip-area'
import type { ClipRecorder } from '../recording/create-clip-recorder'
import { CLIP_SHARE_MESSAGES } from '../sharing/clip-share-messages'
import { clipControlsViewOf, clipReadyViewOf, offered, type ReadyLink } from './clip-notch-views'
import type { ClipPanel, PanelSurface } from './create-clip-panel'
import { createNotchSetup, type SetupDeps } from './create-notch-setup'

const SHARING_REFUSED = { off: CLIP_SHARE_MESSAGES.off, 'signed-out': CLIP_SHARE_MESSAGES.signedOut }
const FAILURE_NOTICES: Partial<Record<ClipAction, string>> = {
  'open-clip': COPY.openClipFailed,
  'open-settings': COPY.openSettingsFailed,
  'copy-link': COPY.copyFailed,
}

type Deps = SetupDeps & {
  readonly recorder: Pick<ClipRecorder, 'getState' | 'onStateChanged' | 'cancel' | 'pause' | 'resume' | 'done'>
  readonly area: Pick<ClipArea, 'onChanged'>
  readonly native: Pick<NativeClipSurface, 'showClip' | 'onClipMessage'>
  readonly sharing: Pick<Clips, 'shareStateOf' | 'share' | 'cancelShare' | 'onShareChanged'>
  readonly placeNow: () => NotchPlace | null
  readonly openClip: (clipId: string) => Promise<void>
}

/** The clip panel as the native notch helper draws it. Every message of the helper is checked against the latest view. */
export function createClipNotch(deps: Deps): PanelSurface & { readonly attach: (panel: ClipPanel) => void } {
  const { recorder, area, native, sharing, placeNow, openClip, log } = deps
  // `follow` is hoisted but reads the variables declared below, so the setup must not call it
  // while it is being created. It first does so when a read or an action ends.
  const setup = createNotchSetup(deps, follow)
  let panel: ClipPanel | null = null
  let shown = false
  let place: NotchPlace | null = null
  let notice: string | null = null
  let current: ClipNotchView | null = null
  let link: (ReadyLink & { readonly clipId: string }) | null = null

  function follow() {
    current = shown && panel ? clipNotchViewOf(panel) : null
    // The place is taken with the first view and kept until `hide`, so the panel doesn't move
    // between views. While `placeNow` gives null, the helper is sent null and the next call asks
    // again.
    if (current) place ??= placeNow()
    native.showClip(current && place && { view: current, place })
    setup.watch(current?.kind === 'clip-setup')
  }

  function clipNotchViewOf({ view, shortcut }: ClipPanel): ClipNotchView | null {
    const state = recorder.getState()
    if (isClipUnderWay(state)) return clipControlsViewOf(state, notice)
    if (state.status === 'idle') return view() === 'setup' ? setup.view(shortcut()) : null
    return clipReadyViewOf(state, notice, state.status === 'saved' ? readyLink(state.clip.id) : null)
  }

  function readyLink(clipId: string): ReadyLink {
    // The share state is read when the clip changes; after that, `copyLink` and the
    // `onShareChanged` listener keep the link up to date.
    if (link?.clipId !== clipId) link = { clipId, share: sharing.shareStateOf(clipId), copied: false }
    return link
  }

  function onMessage(message: ClipMessage) {
    if (message.type === 'clip-action') void act(message.action)
    else if (current?.kind === 'clip-setup') setup.choose(message, current)
    else log.warn('clips.native_panel_choice_refused', { type: message.type, shown: current?.kind ?? null })
    // `act` runs up to its first await before this, so a press on start already shows as pending
    // here. Switches and picks in `setup.choose` don't report their change, and rely on this call.
    follow()
  }

  async function act(asked: string) {
    // Narrows the text to an action that the current view offers. A press that arrives after the
    // view has changed is dropped if the new view lacks that action.
    const action = offered(current).find((candidate) => candidate === asked)
    if (!action) return log.warn('clips.native_panel_action_refused', { action: asked, shown: current?.kind ?? null })
    notice = null
    try {
      await perform(action)
    } catch (error) {
      log.error('clips.native_panel_action_failed', { action, error: errorMessage(error) })
      notice = FAILURE_NOTICES[action] ?? COPY.actionFailed
    }
    follow()
  }

  async function perform(action: ClipAction) {
    const state = recorder.getState()
    const clipId = isClipOutcome(state) ? state.clip?.id : undefined
    switch (action) {
      case 'close':
        return panel?.close()
      case 'start':
        return setup.start()
      case 'retry-windows':
        return setup.readWindows()
      case 'retry-devices':
        return setup.readDevices()
      case 'open-settings':
        if (state.status !== 'failed') return setup.openSettings()
        return state.permission && recorder.openPermissionSettings(state.permission)
      case 'cancel':
      case 'pause':
      case 'resume':
      case 'done':
        return recorder[action]()
      case 'open-clip':
        return clipId && openClip(clipId)
      case 'new-clip':
        // `panel.open` turns to the setup only while the recorder is idle, so the outcome has to
        // be dismissed first.
        await recorder.cancel()
        return panel?.open()
      case 'copy-link':
        return clipId && copyLink(clipId)
      case 'cancel-upload':
        return clipId && sharing.cancelShare(clipId)
    }
  }

  async function copyLink(clipId: string) {
    const answer = await sharing.share(clipId)
    // During the wait `link` may have passed to another clip, whose state this answer must not
    // overwrite.
    if (link?.clipId !== clipId) return
    if (answer.status === 'copied') link = { clipId, share: { status: 'shared', url: answer.url }, copied: true }
    else if (answer.status === 'uploading') link = { ...link, share: answer.share }
    else notice = SHARING_REFUSED[answer.status]
  }

  native.onClipMessage(onMessage)
  area.onChanged(follow)
  recorder.onStateChanged(({ status }) => {
    if (status !== 'idle') notice = null
    follow()
  })
  sharing.onShareChanged(({ clipId, share, copied }) => {
    if (link?.clipId !== clipId) return
    // Once copied, a link stays so for its clip: true from `copyLink`, then false from a later
    // event, gives true.
    link = { clipId, share, copied: link.copied || copied }
    follow()
  })

  return {
    attach(attached) {
      panel = attached
      attached.onViewChanged((view) => {
        // `show` resets the setup only when the notch wasn't shown yet. A setup that opens while
        // it is, say after an outcome, starts afresh here.
        if (view === 'setup' && shown) setup.reset()
        follow()
      })
    },
    show() {
      // Not before it shows here: while the window has the panel, that reads the lists itself.
      if (!shown && panel?.view() === 'setup') setup.reset()
      shown = true
      follow()
    },
    hide() {
      shown = false
      place = null
      notice = null
      follow()
    },
    isShown: () => shown,
    resize() {}, // The helper sizes its shape to what it shows.
  }
}
