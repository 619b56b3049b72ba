import { useEffect, useEffectEvent, useRef } from 'react'
import type { AreaId } from '../../shared/navigation/areas'

const REPORT_SETTLE_MS = 500
const REPORT_AGAIN_MS = 30_000

/** Keeps main told what the window shows and whether work in it is unsaved. Draws nothing. */
export function WindowReport({ area }: { area: AreaId }) {
  const lastSent = useRef<string | null>(null)

  const report = useEffectEvent((shown: AreaId, unsavedWork = hasUnsavedWork(document.body)) => {
    const next = { area: shown, unsavedWork }
    const text = JSON.stringify(next)
    if (text === lastSent.current) return
    lastSent.current = text
    vemra.app.reportWindow(next).catch((error) => {
      lastSent.current = null // The next look sends it again.
      console.error('app.report_window_failed', error)
    })
  })

  useEffect(() => report(area), [area])

  // After a sign-out nobody can save any more: main must not wait for it.
  const reportNothingUnsaved = useEffectEvent(() => report(area, false))
  useEffect(() => () => reportNothingUnsaved(), [])

  // The look walks the whole page, so it waits until the page has come to rest.
  useEffect(() => {
    let settling: ReturnType<typeof setTimeout> | undefined
    const lookSoon = () => {
      clearTimeout(settling)
      settling = setTimeout(() => report(area), REPORT_SETTLE_MS)
    }
    const again = setInterval(lookSoon, REPORT_AGAIN_MS)
    const changes = new MutationObserver(lookSoon)
    changes.observe(document.body, { childList: true, subtree: true })
    window.addEventListener('input', lookSoon, { capture: true })
    return () => {
      clearTimeout(settling)
      clearInterval(again)
      changes.disconnect()
      window.removeEventListener('input', lookSoon, { capture: true })
    }
  }, [area])

  return null
}

const EDITABLE = '[contenteditable=""], [contenteditable="true"], [contenteditable="plaintext-only"]'

/** Words that someone has typed and not sent or saved: forms of one line don't count. */
function hasUnsavedWork(part: ParentNode): boolean {
  const typed = [...part.querySelectorAll('textarea')].some(({ value }) => value.trim() !== '')
  return typed || [...part.querySelectorAll(EDITABLE)].some(({ textContent }) => textContent?.trim())
}
