import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { app, protocol } from 'electron'
import { APP_ID, readBuildSettings } from '../backend/build-settings'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import { startCrashReports } from './diagnostics/crash-reports'
import { createLogFile } from './diagnostics/create-log-file'
import { APP_SCHEMES } from './security/serve-app-page'

const log = logger.create('app')

/** Everything that must be set before Electron is ready. Keep its imports few: Electron waits for them. */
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
  // Whoever started the app may have closed its output. Logging each failed line would fail again, without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
  protocol.registerSchemesAsPrivileged(APP_SCHEMES)
  await startCrashReports(build.VEMRA_CRASH_REPORTS_URL, log)
  return { build, logsFolder }
}

/** The bulk of main's code loads while Electron gets ready. */
export async function startWhenReady(prepared: Awaited<ReturnType<typeof prepareApp>>) {
  const [, { startApp }] = await Promise.all([app.whenReady(), import('./start-app')])
  await startApp(prepared)
}

/** A folder of its own for development, so that trying something out never touches a person's session. */
function userDataFolder(): string {
  const chosen = app.isPackaged ? undefined : process.env.VEMRA_USER_DATA
  return chosen ?? join(app.getPath('appData'), app.isPackaged ? 'Vemra' : 'Vemra Development')
}

/** Without a listener Electron shows the person a dialog with the stack trace, and keeps running either way. */
function logUnexpectedErrors() {
  const write = (error: unknown) =>
    log.error('app.unexpected_error', { error: error instanceof Error ? error.stack : String(error) })
  process.on('uncaughtException', write)
  process.on('unhandledRejection', write)
}
