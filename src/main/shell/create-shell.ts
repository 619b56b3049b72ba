/*
 * Sets up what the services are built on: settings and theme, the quit sequence, the main window,
 * sign-in and the backend. The stored theme is applied and the reopen note taken before the window
 * is made. The quit sequence also precedes the window, which asks it whether the app is quitting.
 * The lists of shutdown tasks start almost empty and fill up later, as sign-in, the backend and
 * the services register through the hooks.
 */
import { join } from 'node:path'
import { app, net, powerMonitor } from 'electron'
import { createNetFetch } from '../backend/api/create-net-fetch'
import { createWorkUnderWay } from '../backend/api/create-work-under-way'
import { createAuth } from '../backend/auth/create-auth'
import type { BuildSettings } from '../backend/build-settings'
import { createBackend } from '../backend/create-backend'
import { secureOrigin } from '../backend/links/secure-origin'
import { storageOrigin } from '../backend/links/storage-origin'
import { logger } from '../backend/logger'
import type { MessageBox } from '../backend/message-box'
import type { OnShutdown, ShutdownTask } from '../backend/quit-hooks'
import { createAppLoginItem } from '../login/create-app-login-item'
import { createWebPages } from './create-web-pages'
import { finishBeforeQuit } from './lifecycle/finish-before-quit'
import { openOutside } from './security/open-outside'
import { createSettingsStore } from './settings/create-settings-store'
import { showMessageBox } from './show-message-box'
import { followShownTheme, systemTheme } from './windows/app-theme'
import { createMainWindow } from './windows/create-main-window'
import { createPageSaves } from './windows/create-page-saves'
import { createWindowReports } from './windows/create-window-reports'
import { createWindowRequest } from './windows/create-window-request'
import { heedPages, overrulePages } from './windows/overrule-pages'
import { takeReopenNote, writeReopenNote } from './windows/reopen-note'

/**
 * Derived from the return value, so a property added there is at once part of the type that every
 * user of the shell sees.
 */
export type Shell = ReturnType<typeof createShell>

/** Opens the main window unless the app started at login, and builds what services are made from: settings, sign-in and the backend. */
export function createShell({ build, logsFolder }: { build: BuildSettings; logsFolder: string }) {
  const userData = app.getPath('userData')
  const settings = createSettingsStore({ filePath: join(userData, 'settings.json'), log: logger.create('settings') })
  followShownTheme(settings, systemTheme, ({ choice }) => systemTheme.choose(choice))

  const reopenFile = join(userData, 'reopen.json')
  // Carries the area last shown over a restart: `saveReopenNote` below writes the note, and the
  // next start takes it here. Without a usable note the reports start with no area.
  const reports = createWindowReports(takeReopenNote(reopenFile, Date.now(), logger.create('updates'))?.area ?? null)
  const loginItem = createAppLoginItem(settings)
  const openedAtLogin = loginItem.wasOpenedAtLogin(process.argv)
  const pageSaves = createPageSaves()
  // `finishBeforeQuit` gets this list before the others have added to it. `onShutdown` pushes onto
  // the same array, so replacing the array instead of pushing would lose tasks.
  const shutdownTasks: ShutdownTask[] = [overrulePages]
  const lastTasks: ShutdownTask[] = []
  const quit = finishBeforeQuit(app, { ...pageSaves, tasks: shutdownTasks, lastTasks, log: logger.create('app') })
  // The counterpart of `overrulePages` in the list above: that one runs for the quit, this one
  // when the app stays open after all.
  quit.onStayOpen(heedPages)
  app.on('browser-window-created', (_event, window) => window.on('query-session-end', quit.holdBack)) // Windows only.
  const onShutdown: OnShutdown = (task) => void shutdownTasks.push(task)

  const mainWindow = createMainWindow({
    settings,
    async savePage() {
      await pageSaves.savePage()
      // Work can become unsaved again while a save is under way, so the latest report is read anew
      // in each round. A round waits until nothing is unsaved and then saves once more.
      while (reports.latest().unsavedWork) {
        await reports.nothingUnsaved()
        if (mainWindow.isShowing()) return // Opened again: a save would take the focus from whoever types there.
        await pageSaves.savePage()
      }
    },
    isQuitting: quit.isQuitting,
    // The page is gone with its window, so nothing should go on waiting for its answer to a save.
    onClosed() {
      pageSaves.pageAnswers(false)
      reports.windowClosed()
    },
  })
  if (!openedAtLogin) mainWindow.bringToFront() // Early, so that its page loads while the rest is built.

  // Worked out once, so that the links to web pages and the backend use the same origin.
  const vemraOrigin = secureOrigin(build.VEMRA_API_URL)
  const fetch = createNetFetch(net)
  // Sign-in and the backend share this one record of running work. `allSent` in the app area waits
  // for it, so work recorded elsewhere would go unnoticed there.
  const work = createWorkUnderWay()
  const auth = createAuth({
    build,
    fetch,
    work,
    onShutdown,
    // Sign-in alone gets this second list, which is handed to the quit sequence apart from the
    // ordinary tasks.
    onShutdownEnd: (task) => void lastTasks.push(task),
    onStayOpen: quit.onStayOpen,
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
    // The area is read at the moment of the call. The time goes with it because the next start
    // passes its own time when it takes the note.
    saveReopenNote: () => writeReopenNote(reopenFile, { at: Date.now(), area: reports.latest().area }),
    loginItem,
    openedAtLogin,
    quit,
    /** For every service that has something to finish before a quit. */
    quitHooks: { onShutdown, onStayOpen: quit.onStayOpen },
    pageSaves,
    work,
    // The wrapper keeps Electron's event arguments from the listener. There is no way to
    // unsubscribe, so a listener stays for as long as the app runs.
    onWake: (listener: () => void) => void powerMonitor.on('resume', () => listener()),
    // Asks for the focused window at each call, since the main window can be closed and made again
    // in between.
    showMessageBox: (box: MessageBox) => showMessageBox(box, mainWindow.focused()),
    settingsRequest: createWindowRequest(),
    liveCallRequest: createWindowRequest(),
    webPages: createWebPages({ vemraOrigin, openExternal: openOutside, log: logger.create('web-pages') }),
    auth,
    backend: createBackend({
      userData,
      vemraOrigin,
      storageOrigin: storageOrigin(build.VEMRA_BACKEND_URL),
      auth,
      work,
      onShutdown,
      fetch,
    }),
  }
}
