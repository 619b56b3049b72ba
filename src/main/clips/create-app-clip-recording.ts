/*
 * Builds the recorder, the area picker, the camera bubble and the panel, and connects their
 * events. The order matters, since later parts are given earlier ones: the area goes into the
 * recorder, and both go into the notch. State flows out from the recorder, which the area and the
 * bubble follow. The result is one flat object with the methods of all of them. Without the native
 * helper, the same parts run with windows alone.
 */
import { app, globalShortcut, screen } from 'electron'
import type { NotchChoice } from '../../bridge/settings/settings-state'
import { startTimer } from '../../bridge/time/start-timer'
import type { NativeClipSurface } from '../backend/clip-notch-protocol'
import { logger } from '../backend/logger'
import { notchPlaceFor } from '../backend/notch-place'
import type { OnShutdown } from '../backend/quit-hooks'
import type { Shell } from '../shell/create-shell'
import { grantCapturePermissions } from '../shell/security/refuse-permissions'
import { createAppWindow } from '../shell/windows/create-app-window'
import { createWindowRequest } from '../shell/windows/create-window-request'
import { notchPlatform } from '../shell/windows/notch-platform'
import type { Clips } from './create-clips'
import { bubbleSurface, createNativeBubble } from './overlays/bubble-surface'
import { createAreaWindow } from './overlays/create-area-window'
import { createBubbleWindow } from './overlays/create-bubble-window'
import { createClipArea } from './overlays/create-clip-area'
import { followBubble } from './overlays/follow-bubble'
import { clipPanelSurface } from './panel/clip-panel-surface'
import { createClipNotch } from './panel/create-clip-notch'
import { createClipPanel } from './panel/create-clip-panel'
import { createClipPanelWindow } from './panel/create-clip-panel-window'
import { createAppClipRecorder, currentScreen } from './recording/create-app-clip-recorder'
import { CLIP_CAPTURE_PARTITION } from './recording/create-capture-window'
import { allowsCapturePermission } from './recording/create-clip-permissions'

const log = logger.create('clips')

type Deps = { readonly clips: Clips; readonly native: NativeClipSurface | null; readonly onShutdown: OnShutdown }

/** Joins the recorder with the windows around it: the area, the bubble and the panel. */
export function createAppClipRecording(shell: Shell, { clips, native, onShutdown }: Deps) {
  const { platform } = process
  // Without a helper this reports no failure, and adding a listener does nothing.
  const helper = {
    nativeFailed: () => native?.failed() ?? false,
    onNativeFailed: (listener: () => void) => native?.onFailed(listener),
  }

  // `endPicking` is declared further down but hoisted, so it can be passed here. It reads `area`,
  // so it mustn't run before this line is done.
  const area = createClipArea({ window: createAreaWindow(createAppWindow, platform, endPicking), currentScreen })
  const recorder = createAppClipRecorder({ store: clips.store, area, native, onShutdown })
  // With no current recording the comparison is with undefined, and the area is told false.
  recorder.onStateChanged((state) => area.follow(state, recorder.current()?.source.kind === 'area'))

  // The window version is prepared even where a native bubble exists, so the surface has both at
  // hand.
  const bubble = bubbleSurface({
    ...helper,
    native: native && createNativeBubble(native, recorder.cameraName),
    window: createBubbleWindow(createAppWindow, CLIP_CAPTURE_PARTITION, platform),
    log,
  })
  followBubble({ recorder, bubble, currentScreen })
  // Asked anew for each request, with the page's id matched against the capture window and the
  // bubble. Two pages share the partition, so the partition alone doesn't say who is asking.
  grantCapturePermissions(CLIP_CAPTURE_PARTITION, (pageId, permission, mediaTypes) => {
    const asker = { fromCaptureWindow: recorder.isCaptureSender(pageId), fromBubble: bubble.isSender(pageId) }
    return allowsCapturePermission({ permission, mediaTypes, ...asker })
  })

  const clipToShow = createClipToShow(shell)
  const { openClip } = clipToShow
  // Null without the helper, and the panel's surface then has its window alone.
  const notch =
    native && createClipNotch({ recorder, area, native, sharing: clips, placeNow, openClip, log, later: startTimer })
  const window = createClipPanelWindow({
    createWindow: createAppWindow,
    screen: currentScreen,
    screenAt: (bounds) => screen.getDisplayMatching(bounds),
    // Reads the setting at the time of the call, so a change counts without a restart.
    callNotch: () => placeNow(shell.settings.get().notchChoice),
    platform,
    onClosed: endPicking,
    log,
  })
  const surface = clipPanelSurface({
    ...helper,
    native: notch,
    window,
    assistiveTech: () => app.accessibilitySupportEnabled,
    onAssistiveTechChanged: (listener) => void app.on('accessibility-support-changed', listener),
    log,
  })
  const registerShortcut = (accelerator: string, onPress: () => void) => globalShortcut.register(accelerator, onPress)
  const panel = createClipPanel({ recorder, surface, registerShortcut, platform, log })
  // The notch is needed for the surface, and the surface for the panel, so the notch can't be
  // given its panel until now.
  notch?.attach(panel)
  area.onChanged(window.raise)
  panel.onViewChanged((view) => {
    // While a recording is under way the status isn't "idle", and closing the panel leaves its
    // area alone.
    if (view === 'closed' && recorder.getState().status === 'idle') area.cancel() // Or the screen would stay dimmed.
  })
  // The removed screen isn't compared with the one being picked on, so losing any screen ends a
  // pick.
  screen.on('display-removed', endPicking)

  /** The dimmed window takes every click, so it mustn't outlive its screen or the panel. */
  function endPicking(): void {
    // In any other status nothing happens, so the callers needn't know whether a pick is under
    // way.
    if (area.state().status === 'picking') area.cancel()
  }

  // The recorder is spread first, so a name listed further down wins over the same name there.
  return {
    ...recorder,
    ...clipToShow,
    getArea: area.state,
    onAreaChanged: area.onChanged,
    pickArea: area.pick,
    setArea: area.set,
    cancelArea: area.cancel,
    getPanelView: panel.view,
    onPanelViewChanged: panel.onViewChanged,
    openPanel: panel.open,
    closePanel: panel.close,
    fitPanel: panel.fit,
    getShortcut: panel.shortcut,
  }
}

/** The notch setting is about calls. Where the helper runs, clips use the notch, or a capsule on a screen without one. */
function placeNow(choice: NotchChoice = 'notch') {
  // The screens are read on each call, as they can come and go while the app runs.
  return notchPlaceFor(choice, screen.getAllDisplays(), screen.getPrimaryDisplay().id, notchPlatform())
}

/** A clip that the main window is to show. It waits until that window's page takes it. */
function createClipToShow({ mainWindow }: Shell) {
  const request = createWindowRequest()
  // Holds one id, so a second clip opened before the page takes the first replaces it.
  let waitingId: string | null = null
  return {
    async openClip(clipId: string) {
      // Set before `ask`, so that a page that takes the clip at once finds the new id and not the
      // last one.
      waitingId = clipId
      request.ask()
      await mainWindow.open()
    },
    // Gives null when no request is waiting, even though the last id is still held.
    takeClipToShow: () => (request.take() ? waitingId : null),
    onClipToShow: request.onAsked,
  }
}
