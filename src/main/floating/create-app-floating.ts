/*
 * Connects the floating windows to Electron: its displays, its pointer, its app events and the
 * window maker. The rules for what to show are elsewhere; here they get functions to ask the
 * system with.
 */
import { app, screen } from 'electron'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { logger } from '../backend/logger'
import type { StateSource } from '../backend/state-source'
import type { Shell } from '../shell/create-shell'
import { createAppWindow } from '../shell/windows/create-app-window'
import { notchPlatform } from '../shell/windows/notch-platform'
import { followRecordingsWithFloatingWindow } from './follow-recordings'
import type { NativeNotch } from './native/create-native-notch'
import { notchSurface } from './notch-surface'

const log = logger.create('floating')

export function createAppFloating(
  { settings, quitHooks }: Shell,
  recorder: StateSource<RecorderState>,
  native: NativeNotch | null,
) {
  const floating = followRecordingsWithFloatingWindow({
    recorder,
    settings,
    createWindow: createAppWindow,
    screens: {
      // Asked anew at each call, because displays come and go while the app runs.
      all: () => screen.getAllDisplays(),
      primary: () => screen.getPrimaryDisplay(),
      pointer: () => screen.getCursorScreenPoint(),
      onChanged(listener) {
        // A change of metrics counts too: it can move the work area without adding or removing a
        // display.
        screen.on('display-added', listener).on('display-removed', listener).on('display-metrics-changed', listener)
      },
    },
    platform: notchPlatform(),
    onStayOpen: quitHooks.onStayOpen,
    log,
    notchFrom: (drawn) =>
      notchSurface({
        native,
        drawn,
        assistiveTech: () => app.accessibilitySupportEnabled,
        onAssistiveTechChanged: (listener) => void app.on('accessibility-support-changed', listener),
        log,
      }),
  })
  // Stops new windows during a quit. If the quit is called off, `onStayOpen` lets them open again.
  app.on('before-quit', floating.quitting)
  return floating
}
