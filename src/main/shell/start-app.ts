/*
 * Puts the running app together. It loads the recording engine and the updater, registers the page
 * handlers, and builds the shell and then the services that depend on it. IPC connects those
 * services to the windows, and one follower passes changes of the sign-in state on to them. Last
 * comes the window: a normal launch opens it, while a launch at login leaves that to a check.
 */
import { join } from 'node:path'
import { app, BrowserWindow, ipcMain, protocol, session } from 'electron'
import { CLIP_SCHEME } from '../../bridge/clips/clip'
import { IPC_CHANNELS } from '../../bridge/contract'
import { WIDGET_SCHEME } from '../../bridge/widgets/widget-frame-address'
import type { BuildSettings } from '../backend/build-settings'
import { errorMessage } from '../backend/error-message'
import { storageOrigin } from '../backend/links/storage-origin'
import { logger } from '../backend/logger'
import { CLIP_CAPTURE_PARTITION } from '../clips/recording/create-capture-window'
import { createAppWidgetFrames } from '../cortex/create-app-cortex'
import { offerMoveIfWanted } from '../login/create-app-login-item'
import { loadRecordingEngine } from '../recorder/create-app-recorder'
import { loadUpdater } from '../updates/create-app-updates'
import { createServices, type Service } from './create-services'
import { createShell } from './create-shell'
import { ARGUMENT_SCHEMAS } from './ipc/argument-table'
import { createIpc } from './ipc/create-ipc'
import { registerCaptureHandlers } from './ipc/register-capture-handlers'
import { registerIpcHandlers } from './ipc/register-ipc-handlers'
import { createSignInFollower } from './lifecycle/follow-sign-in'
import { openWindowIfNeeded } from './lifecycle/open-window-if-needed'
import { APP_URL } from './security/app-page'
import { contentPolicy } from './security/content-policy'
import { refusePermissions } from './security/refuse-permissions'
import { serveAppPage } from './security/serve-app-page'

const log = logger.create('app')

/**
 * `join` returns a normalized path without a separator at its end, as the folder check in
 * serveAppPage needs.
 */
const PAGES_FOLDER = join(import.meta.dirname, '../renderer')

/** Opens the main window and starts every service. Electron must be ready. */
export async function startApp({ build, logsFolder }: { build: BuildSettings; logsFolder: string }) {
  // Both are loaded side by side and are complete before the shell exists, so createServices can
  // take them without waiting.
  const [recordingEngine, updater] = await Promise.all([loadRecordingEngine(build), loadUpdater()])
  // The policy is built once and goes out with each served page, so the storage origin is fixed
  // for the whole run.
  const policy = contentPolicy(storageOrigin(build.VEMRA_BACKEND_URL))
  const servePage = serveAppPage({ folder: PAGES_FOLDER, policy, log: logger.create('page') })
  // Must come before createShell, whose window loads its page through this scheme.
  protocol.handle('vemra', servePage)
  session.fromPartition(CLIP_CAPTURE_PARTITION).protocol.handle('vemra', servePage) // Each session has its own handlers.
  refusePermissions()

  // The main window's page starts to load here, and can't send a request before this turn of the event loop ends.
  // So nothing may be awaited until the handlers are registered.
  const shell = createShell({ build, logsFolder })
  // Widget frames need the backend, which the shell brings along, so this scheme can't be
  // registered earlier. The clip scheme below waits for the services in the same way.
  protocol.handle(WIDGET_SCHEME, createAppWidgetFrames(shell.backend).widgetFrame)
  const { services, streams } = createServices(shell, recordingEngine, updater)
  protocol.handle(CLIP_SCHEME, services.clips.media)
  const ipc = createIpc({ ipcMain, log: logger.create('ipc') })
  registerCaptureHandlers(services.clips, ipc, APP_URL)
  registerIpcHandlers(
    { channels: Object.values(IPC_CHANNELS), services, streams, schemas: ARGUMENT_SCHEMAS },
    { ...ipc, appUrl: APP_URL, broadcast },
  )

  // Object.values keeps the order in which createServices lists the services, and the followers
  // are handed over in that order.
  const inOrder: Service[] = Object.values(services)
  // `setActive` is optional: for a service without it, `?? []` makes `flatMap` add nothing. The
  // `clear` functions are passed on here, not called.
  const followSignIn = createSignInFollower({
    menu: services.menu,
    followers: inOrder.flatMap(({ setActive }) => setActive ?? []),
    forget: [shell.backend.workspace.clear, shell.settingsRequest.clear, shell.liveCallRequest.clear],
  })
  shell.auth.onStateChanged(followSignIn) // It publishes the first state by itself: no window waits for the backend.

  app.on('window-all-closed', () => {}) // The app lives on in the tray. Without a listener Electron would quit.
  app.on('activate', shell.mainWindow.bringToFront)
  // Electron fires this in the first instance when a second one asks for the lock in prepareApp
  // and is turned away.
  app.on('second-instance', shell.mainWindow.bringToFront)

  const { recorder } = services
  if (shell.openedAtLogin) {
    // No offer to move the app is made on this path.
    openWindowIfNeeded({ auth: shell.auth, recorder, openWindow: shell.mainWindow.bringToFront, log })
  } else {
    // Not awaited, so startApp returns while the window is still opening. The offer waits for
    // `open` to resolve, and the `catch` keeps a failure out of the process-wide listener for
    // unhandled rejections.
    shell.mainWindow
      .open()
      .then(() => offerMoveIfWanted(shell.settings, recorder, shell.showMessageBox))
      .catch((error) => log.warn('move_to_applications.not_offered', { error: errorMessage(error) }))
  }
}

/**
 * Sends to all windows that are open at that moment; one that opens later doesn't get the message.
 */
function broadcast(channel: string, payload: unknown) {
  for (const { webContents } of BrowserWindow.getAllWindows()) webContents.send(channel, payload)
}
