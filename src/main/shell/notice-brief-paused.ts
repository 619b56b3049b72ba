import { BrowserWindow } from 'electron'
import { systemNotices } from './system-notices'

const BRIEF_PAUSED =
  'A brief isn’t being saved. It was changed somewhere else; your text is kept. Open Vemra to choose.'

/** For somebody who has left the app. In the app, the editor says it. */
export function noticeBriefPaused(openMainWindow: () => void) {
  if (BrowserWindow.getFocusedWindow() || !systemNotices.isSupported()) return
  const notice = systemNotices.create(BRIEF_PAUSED)
  notice.onClick(openMainWindow)
  notice.show()
}
