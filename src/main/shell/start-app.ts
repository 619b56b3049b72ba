import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { app, BrowserWindow, ipcMain, protocol, session } from 'electron'
import { CLIP_SCHEME } from '../../bridge/clips/clip'
import { IPC_CHANNELS } from '../../bridge/contract'
import { WIDGET_SCHEME } from '../../bridge/widgets/widget-frame-address'
import { APP_ID, readBuildSettings } from '../backend/build-settings'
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
import { startCrashReports } from './diagnostics/crash-reports'
import { createLogFile } from './diagnostics/create-log-file'
import { ARGUMENT_SCHEMAS } from './ipc/argument-table'
import { createIpc } from './ipc/create-ipc'
import { registerCaptureHandlers } from './ipc/register-capture-handlers'
import { registerIpcHandlers } from './ipc/register-ipc-handlers'
import { createSignInFollower } from './lifecycle/follow-sign-in'
import { openWindowIfNeeded } from './lifecycle/open-window-if-needed'
import { APP_URL } from './security/app-page'
import { contentPolicy } from './security/content-policy'
import { refusePermissions } from './security/refuse-permissions'
import { APP_SCHEMES, serveAppPage } from './security/serve-app-page'

const log = logger.create('app')

const PAGES_FOLDER = join(import.meta.dirname, '../renderer')

/** Everything that must be set before Electron is ready. */
export async function prepareApp() {
  const build = readBuildSettings({ packaged: app.isPackaged, env: process.env })
  const userData = userDataFolder()
  mkdirSync(userData, { recursive: true }) // Electron rejects a folder that doesn't exist.
  app.setPath('userData', userData)
  if (process.platform === 'win32') app.setAppUserModelId(APP_ID) // Other systems lack the function.
  if (!app.requestSingleInstanceLock()) {
    log.info('app.already_running')
    app.exit() // Two instances would overwrite each other's files. The first one comes to the front.
  }
  const logsFolder = join(userData, 'logs')
  const logFile = createLogFile({
    dir: logsFolder,
    onUnwritable: (error) => console.warn('The log file is given up:', errorMessage(error)),
  })
  logger.alsoWriteTo(logFile.write)
  logUnexpectedErrors()
  protocol.registerSchemesAsPrivileged(APP_SCHEMES)
  await startCrashReports(build.VEMRA_CRASH_REPORTS_URL, log)
  return { build, logsFolder }
}

export async function startApp({ build, logsFolder }: Awaited<ReturnType<typeof prepareApp>>) {
  const [recordingEngine, updater] = await Promise.all([loadRecordingEngine(build), loadUpdater(), app.whenReady()])
  const policy = contentPolicy(storageOrigin(build.VEMRA_BACKEND_URL))
  const servePage = serveAppPage({ folder: PAGES_FOLDER, policy, log: logger.create('page') })
  protocol.handle('vemra', servePage)
  session.fromPartition(CLIP_CAPTURE_PARTITION).protocol.handle('vemra', servePage) // Each session has its own handlers.
  refusePermissions()

  // The main window's page starts to load here, and can't send a request before this turn of the event loop ends.
  // So nothing may be awaited until the handlers are registered.
  const shell = createShell({ build, logsFolder })
  protocol.handle(WIDGET_SCHEME, createAppWidgetFrames(shell.backend).widgetFrame)
  const { services, streams } = createServices(shell, recordingEngine, updater)
  protocol.handle(CLIP_SCHEME, services.clips.media)
  const ipc = createIpc({ ipcMain, log: logger.create('ipc') })
  registerCaptureHandlers(services.clips, ipc, APP_URL)
  registerIpcHandlers(
    { channels: Object.values(IPC_CHANNELS), services, streams, schemas: ARGUMENT_SCHEMAS },
    { ...ipc, appUrl: APP_URL, broadcast },
  )

  const inOrder: Service[] = Object.values(services)
  const followSignIn = createSignInFollower({
    menu: services.menu,
    followers: inOrder.flatMap(({ setActive }) => setActive ?? []),
    forget: [shell.backend.workspace.clear, shell.settingsRequest.clear, shell.liveCallRequest.clear],
  })
  shell.auth.onStateChanged(followSignIn) // It publishes the first state by itself: no window waits for the backend.

  shell.shutdownTasks.push(overrulePages, ...inOrder.flatMap(({ shutdown }) => shutdown ?? []))
  app.on('window-all-closed', () => {}) // The app lives on in the tray. Without a listener Electron would quit.
  app.on('activate', shell.mainWindow.bringToFront)
  app.on('second-instance', shell.mainWindow.bringToFront)

  const { recorder } = services
  if (shell.openedAtLogin) {
    openWindowIfNeeded({ auth: shell.auth, recorder, openWindow: shell.mainWindow.bringToFront, log })
  } else {
    shell.mainWindow
      .open()
      .then(() => offerMoveIfWanted(shell.settings, recorder, shell.showMessageBox))
      .catch((error) => log.warn('move_to_applications.not_offered', { error: errorMessage(error) }))
  }
}

/**
 * A page holds its window while a picture uploads. Electron shows no warning for that: it would silently cancel the quit,
 * and leave an app whose services have shut down.
 */
function overrulePages() {
  for (const { webContents } of BrowserWindow.getAllWindows()) {
    webContents.on('will-prevent-unload', (event) => event.preventDefault())
  }
}

function broadcast(channel: string, payload: unknown) {
  for (const { webContents } of BrowserWindow.getAllWindows()) webContents.send(channel, payload)
}

/** A folder of its own for development, so that trying something out never touches a person's session. */
function userDataFolder(): string {
  const chosen = app.isPackaged ? undefined : process.env.VEMRA_USER_DATA
  return chosen ?? join(app.getPath('appData'), app.isPackaged ? 'Vemra' : 'Vemra Development')
}

/** Electron keeps running after an uncaught error, so without this it would go unnoticed. */
function logUnexpectedErrors() {
  const write = (error: unknown) =>
    log.error('app.unexpected_error', { error: error instanceof Error ? error.stack : String(error) })
  process.on('uncaughtExceptionMonitor', write)
  process.on('unhandledRejection', write)
}
