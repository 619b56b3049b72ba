import { app, shell } from 'electron'
import type { AppInfo } from '../../bridge/app-info'
import { within } from '../../bridge/time/start-timer'
import { ALL_SENT_LIMIT_MS } from '../backend/api/create-work-under-way'
import type { Shell } from './create-shell'
import { windowFrameForPlatform } from './windows/main-window-frame'
import { notchPlatform } from './windows/notch-platform'

/** What pages ask of the app itself. */
export function createAppArea(appShell: Shell) {
  const { logsFolder, mainWindow, webPages, settingsRequest, liveCallRequest, reports, onWake } = appShell
  const { pageSaves, work } = appShell
  return {
    getInfo: (): AppInfo => ({
      version: app.getVersion(),
      logsFolder,
      webOrigin: webPages.origin(),
      system: windowFrameForPlatform(process.platform),
      notchAsMac: notchPlatform() !== process.platform,
    }),
    openMainWindow: mainWindow.open,
    openWebPage: webPages.open,
    onWake,
    pageRendered: mainWindow.pageRendered,
    reportWindow: reports.report,
    takeReopenArea: reports.takeReopenArea,
    /** The page is asked to send what it still holds, and answers with `pageSaved`. */
    onSaveAsked: pageSaves.onSaveAsked,
    pageSaved: pageSaves.pageSaved,
    pageAnswers: pageSaves.pageAnswers,
    /** Whether everything that was begun has reached the platform. It waits for that, but not for long. */
    allSent: async () => (await within(work.settled(), ALL_SENT_LIMIT_MS)) ?? false,
    showLiveCall() {
      liveCallRequest.ask()
      return mainWindow.open()
    },
    takeLiveCallRequest: liveCallRequest.take,
    onLiveCallRequest: liveCallRequest.onAsked,
    takeSettingsRequest: settingsRequest.take,
    onSettingsRequest: settingsRequest.onAsked,
    /** Electron reports a failure by returning a message. Pages expect a rejection. */
    async openLogsFolder() {
      const problem = await shell.openPath(logsFolder)
      if (problem) throw new Error(problem)
    },
  }
}
