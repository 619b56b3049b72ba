import { join } from 'node:path'
import { BrowserWindow, type BrowserWindowConstructorOptions, type WebPreferences } from 'electron'
import { widgetFrameOf } from '../../../bridge/widgets/widget-frame-address'
import { errorMessage } from '../../backend/error-message'
import { logger } from '../../backend/logger'
import { APP_URL, isAppUrl } from '../security/app-page'
import { openOutside } from '../security/open-outside'
import { reloadLostPage } from './reload-lost-page'
import { showTextMenuAtRightClick } from './show-text-menu'
import { fixedZoomWindow, keepAtActualSize } from './window-zoom'

const log = logger.create('windows')

/**
 * Every window of the app: a sandboxed page with the bridge, from which links lead to the browser. The `hash` tells the
 * page what to render. `fixedSize` is about the page, not the window: it can't be zoomed.
 */
export function createAppWindow(
  options: BrowserWindowConstructorOptions,
  hash = '',
  fixedSize = true,
  webPreferences: WebPreferences = {},
): BrowserWindow {
  const window = new BrowserWindow({
    ...options,
    autoHideMenuBar: true,
    webPreferences: appWebPreferences(webPreferences),
  })
  const { webContents } = window
  const leave = (url: string) =>
    void openOutside(url).catch((error) => log.error('link.not_opened', { error: errorMessage(error) }))

  webContents.setWindowOpenHandler(({ url }) => {
    leave(url)
    return { action: 'deny' }
  })
  webContents.on('will-frame-navigate', (event) => {
    if (event.isMainFrame ? isAppUrl(event.url, APP_URL) : widgetFrameOf(event.url)) return
    event.preventDefault()
    if (event.isMainFrame) leave(event.url)
    else log.warn('window.frame_navigation_refused')
  })
  webContents.setWebRTCIPHandlingPolicy('disable_non_proxied_udp') // No content policy keeps a widget from using WebRTC.
  reloadLostPage(window, log)
  showTextMenuAtRightClick(window)
  if (fixedSize) keepAtActualSize(fixedZoomWindow(webContents), process.platform, log)

  window.loadURL(hash ? `${APP_URL}#${hash}` : APP_URL).catch((error) => {
    if (!window.isDestroyed()) log.error('window.load_failed', { error: errorMessage(error) }) // Closing ends a load too.
  })
  return window
}

/** The caller's preferences, overridden by the security settings that every window must have. */
function appWebPreferences(extras: WebPreferences): WebPreferences {
  return {
    ...extras,
    preload: join(import.meta.dirname, '../preload/preload.cjs'),
    sandbox: true,
    contextIsolation: true,
    nodeIntegration: false,
    nodeIntegrationInSubFrames: false,
    nodeIntegrationInWorker: false,
    webviewTag: false,
    webSecurity: true,
    enableBlinkFeatures: 'BlockingFocusWithoutUserActivation', // A widget could otherwise take what is typed elsewhere.
  }
}
