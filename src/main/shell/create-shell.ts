import { join } from 'node:path'
import { app, net } from 'electron'
import { createNetFetch } from '../backend/api/create-net-fetch'
import { createAuth } from '../backend/auth/create-auth'
import type { BuildSettings } from '../backend/build-settings'
import { createBackend } from '../backend/create-backend'
import { secureOrigin } from '../backend/links/secure-origin'
import { storageOrigin } from '../backend/links/storage-origin'
import { logger } from '../backend/logger'
import { createWebPages } from './create-web-pages'
import { openOutside } from './security/open-outside'
import { createSettingsStore } from './settings/create-settings-store'
import { followShownTheme, systemTheme } from './windows/app-theme'
import { createMainWindow } from './windows/create-main-window'
import { createWindowReports } from './windows/create-window-reports'
import { createWindowRequest } from './windows/create-window-request'

export type Shell = ReturnType<typeof createShell>

/** Opens the main window, and builds what services are made from: settings, sign-in and the backend. */
export function createShell({ build, logsFolder }: { build: BuildSettings; logsFolder: string }) {
  const userData = app.getPath('userData')
  const settings = createSettingsStore({ filePath: join(userData, 'settings.json'), log: logger.create('settings') })
  followShownTheme(settings, systemTheme, ({ choice }) => systemTheme.choose(choice))

  const reports = createWindowReports(null)
  const mainWindow = createMainWindow({ settings, onClosed: reports.windowClosed })
  mainWindow.bringToFront() // Early, so that its page loads while the rest is built.

  const vemraOrigin = secureOrigin(build.VEMRA_API_URL)
  const fetch = createNetFetch(net)
  const auth = createAuth({
    build,
    fetch,
    openExternal: openOutside,
    onBrowserSignInFinished() {
      app.focus({ steal: true }) // On a Mac, focusing the window alone doesn't bring it in front of the browser.
      mainWindow.bringToFront()
    },
    log: logger.create('auth'),
  })
  return {
    build,
    logsFolder,
    settings,
    mainWindow,
    reports,
    settingsRequest: createWindowRequest(),
    liveCallRequest: createWindowRequest(),
    webPages: createWebPages({ vemraOrigin, openExternal: openOutside, log: logger.create('web-pages') }),
    auth,
    backend: createBackend({
      userData,
      vemraOrigin,
      storageOrigin: storageOrigin(build.VEMRA_BACKEND_URL),
      auth,
      fetch,
    }),
  }
}
