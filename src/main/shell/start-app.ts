import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { app, BrowserWindow, ipcMain, powerMonitor, shell } from 'electron'
import type { Services } from '../../bridge/contract'
import { createAppAccountSettings } from '../account/create-app-account-settings'
import { createAuth } from '../backend/auth/create-auth'
import { readBuildSettings } from '../backend/build-settings'
import { errorMessage } from '../backend/error-message'
import { secureOrigin } from '../backend/links/secure-origin'
import { storageOrigin } from '../backend/links/storage-origin'
import { logger } from '../backend/logger'
import { createWorkspaceArea } from '../backend/workspace/create-workspace-area'
import { createAppCalls } from '../calls/create-app-calls'
import { createInertRecorder } from '../recorder/create-inert-recorder'
import { connectBackend } from './connect-backend'
import { createAppArea } from './create-app-area'
import { createWebPages } from './create-web-pages'
import { startCrashReports } from './diagnostics/crash-reports'
import { createLogFile } from './diagnostics/create-log-file'
import { logUnexpectedErrors } from './diagnostics/log-unexpected-errors'
import { createIpc } from './ipc/create-ipc'
import { registerIpcHandlers } from './ipc/register-ipc-handlers'
import { finishBeforeQuit } from './lifecycle/finish-before-quit'
import { createSignInFollower } from './lifecycle/follow-sign-in'
import { APP_URL } from './security/app-page'
import { contentPolicy } from './security/content-policy'
import { openOutside } from './security/open-outside'
import { refusePermissions } from './security/refuse-permissions'
import { registerAppSchemes, serveAppPage } from './security/serve-app-page'
import { createSettingsService } from './settings/create-settings-service'
import { createSettingsStore } from './settings/create-settings-store'
import { followShownTheme, systemTheme } from './windows/app-theme'
import { createMainWindow } from './windows/create-main-window'
import { createWindowReports } from './windows/create-window-reports'
import { createWindowRequest } from './windows/create-window-request'
import { windowFrameForPlatform } from './windows/main-window-frame'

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
    broadcast: (channel, news) => {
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
