import { BrowserWindow } from 'electron'

/**
 * A page holds its window while a picture uploads. Electron shows no warning for that: it would silently cancel the quit,
 * and leave an app whose services have shut down.
 */
export function overrulePages() {
  for (const { webContents } of BrowserWindow.getAllWindows()) webContents.on('will-prevent-unload', unloadAnyway)
}

export function heedPages() {
  for (const { webContents } of BrowserWindow.getAllWindows()) webContents.off('will-prevent-unload', unloadAnyway)
}

function unloadAnyway(event: Electron.Event) {
  event.preventDefault()
}
