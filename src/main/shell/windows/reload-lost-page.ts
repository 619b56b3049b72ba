import type { WebContents } from 'electron'
import type { Log } from '../../backend/logger'

/** A page that is lost again so soon would be lost for ever. */
const SOON_MS = 60_000

/** A page without its process is an empty area. It starts anew, as the person would do it. */
export function reloadLostPage(contents: WebContents, log: Log) {
  let lostAt = Number.NEGATIVE_INFINITY
  contents.on('render-process-gone', (_event, { reason }) => {
    if (reason === 'clean-exit') return
    log.error('window.page_lost', { reason })
    const isRare = performance.now() - lostAt > SOON_MS
    lostAt = performance.now()
    if (isRare) contents.reload()
  })
}
