import type { BrowserWindow } from 'electron'
import type { Log } from '../../backend/logger'

/** A page that crashes again this soon would crash in a loop. */
const CRASH_LOOP_MS = 60_000

/**
 * Reloads a page whose process has gone, which would otherwise leave the window blank. The window's owner goes first:
 * a card's window is destroyed instead, and is then left alone.
 */
export function reloadLostPage(window: BrowserWindow, log: Log) {
  const contents = window.webContents
  let lostAt = Number.NEGATIVE_INFINITY
  contents.on('render-process-gone', (_event, { reason }) => {
    if (reason === 'clean-exit') return
    log.error('window.page_lost', { reason })
    const isRare = performance.now() - lostAt > CRASH_LOOP_MS
    lostAt = performance.now()
    if (isRare) setImmediate(() => window.isDestroyed() || contents.reload())
  })
}
