import type { AppInfo } from '../../bridge/app-info'
import type { WebPages } from './create-web-pages'
import type { createWindowReports } from './windows/create-window-reports'
import type { WindowRequest } from './windows/create-window-request'

type Deps = {
  readonly info: AppInfo
  readonly openPath: (path: string) => Promise<string>
  readonly openMainWindow: () => Promise<void>
  readonly webPages: WebPages
  readonly settingsRequest: WindowRequest
  readonly liveCallRequest: WindowRequest
  readonly reports: ReturnType<typeof createWindowReports>
  readonly onWake: (listener: () => void) => void
}

/** What pages ask of the app itself. */
export function createAppArea(deps: Deps) {
  const { info, openPath, openMainWindow, webPages, settingsRequest, liveCallRequest, reports, onWake } = deps
  return {
    getInfo: () => info,
    openMainWindow,
    openWebPage: webPages.open,
    onWake,
    reportWindow: reports.report,
    takeReopenArea: reports.takeReopenArea,
    showLiveCall: liveCallRequest.ask,
    takeLiveCallRequest: liveCallRequest.take,
    onLiveCallRequest: liveCallRequest.onAsked,
    takeSettingsRequest: settingsRequest.take,
    onSettingsRequest: settingsRequest.onAsked,
    /** Electron answers a failure with a sentence. It is thrown here, because pages count only a throw as one. */
    async openLogsFolder() {
      const problem = await openPath(info.logsFolder)
      if (problem) throw new Error(problem)
    },
  }
}
