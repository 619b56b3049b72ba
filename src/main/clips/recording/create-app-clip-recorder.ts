import { randomUUID } from 'node:crypto'
import {
  app,
  BrowserWindow,
  desktopCapturer,
  powerSaveBlocker,
  screen,
  session,
  shell,
  systemPreferences,
  webContents,
} from 'electron'
import type { ClipPermission } from '../../../bridge/clips/clip-recording'
import { startTimer } from '../../../bridge/time/start-timer'
import type { NativeClipSurface } from '../../backend/clip-notch-protocol'
import { logger } from '../../backend/logger'
import type { OnShutdown } from '../../backend/quit-hooks'
import { createAppWindow } from '../../shell/windows/create-app-window'
import type { Clips } from '../create-clips'
import type { ClipArea } from '../overlays/create-clip-area'
import { CLIP_CAPTURE_PARTITION, createCaptureWindow } from './create-capture-window'
import { createClipKeepAwake } from './create-clip-keep-awake'
import { computerSoundSupport, createClipPermissions } from './create-clip-permissions'
import { createClipRecorder } from './create-clip-recorder'
import { createClipSources } from './create-clip-sources'

const SOURCE_LOOKS = {
  pictures: { thumbnailSize: { width: 320, height: 180 }, fetchWindowIcons: true },
  names: { thumbnailSize: { width: 0, height: 0 } },
}

const log = logger.create('clips')

type Deps = {
  readonly store: Clips['store']
  readonly area: ClipArea
  readonly native: NativeClipSurface | null
  readonly onShutdown: OnShutdown
}

/** The display that the person is on. */
export const currentScreen = () => screen.getDisplayNearestPoint(screen.getCursorScreenPoint())

/** The clip recorder on this computer's screens, devices and permissions, and the capture page's end of it. */
export function createAppClipRecorder({ store, area, native, onShutdown }: Deps) {
  const { platform } = process
  const sources = createClipSources({
    getSources: (kind, look) => desktopCapturer.getSources({ types: [kind], ...SOURCE_LOOKS[look] }),
    ownWindowIds: () => BrowserWindow.getAllWindows().map((window) => window.getMediaSourceId()),
    appNames: native?.windowApps,
    currentDisplayId: () => String(currentScreen().id),
  })
  const permissions = createClipPermissions({
    platform,
    accessStatus: (permission) => systemPreferences.getMediaAccessStatus(permission),
    askForAccess: (device) => systemPreferences.askForMediaAccess(device),
    // There is no call that asks. A Mac asks when an app first takes a picture of the screen.
    requestScreen: () => desktopCapturer.getSources({ types: ['screen'], thumbnailSize: { width: 1, height: 1 } }),
    openExternal: (address) => shell.openExternal(address), // Only the fixed addresses of the system's settings.
    log,
  })
  // In an app that isn't packaged, a switch offers it on any system.
  const isSoundForced = !app.isPackaged && process.env.VEMRA_COMPUTER_SOUND === '1'
  const computerSound = computerSoundSupport(isSoundForced ? 'win32' : platform, process.getSystemVersion())
  const capture = createCaptureWindow({
    createWindow: createAppWindow,
    onGone: () => recorder.captureGone(),
    log,
    later: startTimer,
  })
  const recorder = createClipRecorder({
    ...store,
    capture,
    sources,
    permissions,
    area,
    computerSound,
    platform,
    log,
    now: Date.now,
    newId: randomUUID,
    later: startTimer,
    onShutdown,
    reopen() {
      app.relaunch()
      app.quit()
    },
  })
  recorder.onStateChanged(createClipKeepAwake(powerSaveBlocker, log).follow)

  session.fromPartition(CLIP_CAPTURE_PARTITION).setDisplayMediaRequestHandler(({ frame, audioRequested }, answer) => {
    const asker = frame && webContents.fromFrame(frame)
    const source = asker && capture.isCaptureSender(asker.id) ? recorder.grantedSource() : null
    const sound = audioRequested && recorder.computerSoundGranted() && { audio: 'loopback' as const }
    answer(source && { video: { id: source.id, name: source.name }, ...sound })
  })

  return {
    ...recorder,
    listWindows: sources.listWindows,
    openWindowIds: sources.openWindowIds,
    getPermissions: permissions.statuses,
    openPermissionSettings(permission: ClipPermission) {
      // The window in which an area is picked would lie over the system's settings, and take their clicks.
      if (area.state().status === 'picking') area.cancel()
      return permissions.openSettings(permission)
    },
    recheckPermission: permissions.recheck,
    getComputerSound: () => computerSound,
    isCaptureSender: capture.isCaptureSender,
    captureReady: capture.pageReady,
  }
}
