import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { app, BrowserWindow, ipcMain, powerMonitor, shell } from 'electron'
import type { Services } from '../../bridge/contract'
import { createAppAccountSettings } from '../account/create-app-account-settings'
import { readBuildSettings } from '../backend/build-settings'
import { createAuth } from '../backend/create-auth'
import { createWorkspaceArea } from '../backend/create-workspace-area'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import { secureOrigin } from '../backend/secure-origin'
import { storageOrigin } from '../backend/storage-origin'
import { createAppCalls } from '../calls/create-app-calls'
import { createInertRecorder } from '../recorder/create-inert-recorder'
import { APP_URL } from './app-page'
import { followShownTheme, systemTheme } from './app-theme'
import { connectBackend } from './connect-backend'
import { contentPolicy } from './content-policy'
import { startCrashReports } from './crash-reports'
import { createAppArea } from './create-app-area'
import { createIpc } from './create-ipc'
import { createLogFile } from './create-log-file'
import { createMainWindow } from './create-main-window'
import { createSettingsService } from './create-settings-service'
import { createSettingsStore } from './create-settings-store'
import { createWebPages } from './create-web-pages'
import { createWindowReports } from './create-window-reports'
import { createWindowRequest } from './create-window-request'
import { finishBeforeQuit } from './finish-before-quit'
import { createSignInFollower } from './follow-sign-in'
import { logUnexpectedErrors } from './log-unexpected-errors'
import { windowFrameForPlatform } from './main-window-frame'
import { openOutside } from './open-outside'
import { refusePermissions } from './refuse-permissions'
import { registerIpcHandlers } from './register-ipc-handlers'
import { registerAppSchemes, serveAppPage } from './serve-app-page'

const log = logger.create('app')

/** As the installer writes it into its shortcuts: Windows goes by it to tell whose a window or a notification is. */
const APP_ID = 'app.vemra.desktop'

/** What Electron takes only before it is ready. */
export async function prepareApp() {
  const build = readBuildSettings({ packaged: app.isPackaged, env: process.env })
  const userData = userDataFolder()
  mkdirSync(userData, { recursive: true }) // Electron takes no folder that isn't there yet.
  app.setPath('userData', userData)
  if (process.platform === 'win32') app.setAppUserModelId(APP_ID) // Other systems lack the function.
  if (!app.requestSingleInstanceLock()) {
    log.info('app.already_running')
    app.exit() // Two would write over each other's files. The first one shows itself.
  }
  const logsFolder = join(userData, 'logs')
  const logFile = createLogFile({
    dir: logsFolder,
    onUnwritable: (error) => console.warn('The log file is given up:', errorMessage(error)),
  })
  logger.alsoWriteTo(logFile.write)
  logUnexpectedErrors(log)
  registerAppSchemes()
  await startCrashReports(build.VEMRA_CRASH_REPORTS_URL, log)
  return { build, logsFolder }
}

export async function startApp({ build, logsFolder }: Awaited<ReturnType<typeof prepareApp>>) {
  await app.whenReady()
  const userData = app.getPath('userData')
  const storage = storageOrigin(build.VEMRA_BACKEND_URL)
  serveAppPage({ policy: contentPolicy(storage), log: logger.create('page') })
  refusePermissions()

  const settings = createSettingsStore({ filePath: join(userData, 'settings.json'), log: logger.create('settings') })
  followShownTheme(settings, systemTheme, ({ choice }) => systemTheme.choose(choice))

  const settingsRequest = createWindowRequest()
  const liveCallRequest = createWindowRequest()
  const reports = createWindowReports(null)
  const mainWindow = createMainWindow({ settings, onClosed: reports.windowClosed })
  // Its page loads while the services are built, and can ask for nothing before this turn ends. So nothing may be
  // awaited from here to `registerIpcHandlers`.
  mainWindow.bringToFront()
  const vemraOrigin = secureOrigin(build.VEMRA_API_URL)
  const webPages = createWebPages({
    vemraOrigin,
    openExternal: openOutside,
    log: logger.create('web-pages'),
  })
  const auth = createAuth({
    build,
    openExternal: openOutside,
    onBrowserSignInFinished() {
      app.focus({ steal: true }) // On a Mac a window alone doesn't come before the browser.
      mainWindow.bringToFront()
    },
    log: logger.create('auth'),
  })

  const backend = connectBackend({ userData, vemraOrigin, storageOrigin: storage, auth })
  const account = createAppAccountSettings(backend)
  const calls = createAppCalls(backend)

  const services: Services = {
    account,
    app: createAppArea({
      info: {
        version: app.getVersion(),
        logsFolder,
        webOrigin: webPages.origin(),
        system: windowFrameForPlatform(process.platform),
      },
      openPath: shell.openPath,
      openMainWindow: mainWindow.open,
      webPages,
      settingsRequest,
      liveCallRequest,
      reports,
      onWake: (listener) => void powerMonitor.on('resume', listener),
    }),
    auth,
    calls,
    recorder: createInertRecorder('unsupported'),
    settings: createSettingsService(settings, 'cannot-record'),
    workspace: createWorkspaceArea(backend.workspace),
  }
  registerIpcHandlers(services, {
    ...createIpc({ ipcMain, log: logger.create('ipc') }),
    appUrl: APP_URL,
    tellPages: (channel, news) => {
      for (const { webContents } of BrowserWindow.getAllWindows()) webContents.send(channel, news)
    },
  })

  const followSignIn = createSignInFollower({
    // In the order in which a change of the sign-in reaches them.
    followers: [calls.setActive, account.setActive],
    // What a sign-out makes the app forget.
    forget: [backend.workspace.clear, settingsRequest.clear, liveCallRequest.clear],
  })
  auth.onStateChanged(followSignIn) // It tells the first state by itself: no window waits for the backend.

  // Each of these bounds itself; one that hangs is given up.
  finishBeforeQuit(app, [], log)
  app.on('window-all-closed', () => process.platform !== 'darwin' && app.quit())
  app.on('activate', mainWindow.bringToFront)
  app.on('second-instance', mainWindow.bringToFront)
}

/** A folder of its own for development, so that trying something out never touches a person's session. */
function userDataFolder(): string {
  const chosen = app.isPackaged ? undefined : process.env.VEMRA_USER_DATA
  return chosen ?? join(app.getPath('appData'), app.isPackaged ? 'Vemra' : 'Vemra Development')
}
