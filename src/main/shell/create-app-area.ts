import { app, shell } from 'electron'
import type { AppInfo } from '../../bridge/app-info'
import type { Shell } from './create-shell'
import { windowFrameForPlatform } from './windows/main-window-frame'
import { notchPlatform } from './windows/notch-platform'

/** What pages ask of the app itself. */
export function createAppArea(appShell: Shell) {
  const { logsFolder, mainWindow, webPages, settingsRequest, liveCallRequest, reports, onWake } = appShell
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
    reportWindow: reports.report,
    takeReopenArea: reports.takeReopenArea,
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
