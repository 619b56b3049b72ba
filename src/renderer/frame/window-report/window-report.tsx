import { useEffect, useEffectEvent, useRef } from 'react'
import { useBriefsAtRisk } from '../../shared/kept-text/kept-briefs'
import type { AreaId } from '../../shared/navigation/areas'

const REPORT_SETTLE_MS = 500
const REPORT_AGAIN_MS = 30_000

type Props = {
  readonly area: AreaId
  /** A chat holds a draft, which may not be on screen. */
  readonly draftWaiting?: boolean
}

/** Reports the current area, and whether there is unsaved work, to main. Renders nothing. */
export function WindowReport({ area, draftWaiting = false }: Props) {
  const lastSent = useRef<string | null>(null)
  const briefsAtRisk = useBriefsAtRisk()
  const isAtRisk = draftWaiting || briefsAtRisk

  const report = useEffectEvent((shown: AreaId, unsavedWork = isAtRisk || hasUnsavedWork(document.body)) => {
    const next = { area: shown, unsavedWork }
    const text = JSON.stringify(next)
    if (text === lastSent.current) return
    lastSent.current = text
    vemra.app.reportWindow(next).catch((error) => {
      lastSent.current = null // The next check sends it again.
      console.error('app.report_window_failed', error)
    })
  })

  useEffect(() => report(area, isAtRisk || undefined), [area, isAtRisk])

  // Nothing can be saved after a sign-out, so main must not wait for it.
  const reportNothingUnsaved = useEffectEvent(() => report(area, false))
  useEffect(() => () => reportNothingUnsaved(), [])

  // The check walks the whole DOM, so it is debounced.
  useEffect(() => {
    let debounceTimer: ReturnType<typeof setTimeout> | undefined
    const scheduleReport = () => {
      clearTimeout(debounceTimer)
      debounceTimer = setTimeout(() => report(area), REPORT_SETTLE_MS)
    }
    const interval = setInterval(scheduleReport, REPORT_AGAIN_MS)
    const changes = new MutationObserver(scheduleReport)
    changes.observe(document.body, { childList: true, subtree: true })
    window.addEventListener('input', scheduleReport, { capture: true })
    return () => {
      clearTimeout(debounceTimer)
      clearInterval(interval)
      changes.disconnect()
      window.removeEventListener('input', scheduleReport, { capture: true })
    }
  }, [area])

  return null
}

const EDITABLE = '[contenteditable=""], [contenteditable="true"], [contenteditable="plaintext-only"]'

/** Whether a textarea or an editor holds text. Single-line fields don't count, nor does a textarea marked `data-saved`. */
function hasUnsavedWork(part: ParentNode): boolean {
  const typed = [...part.querySelectorAll<HTMLTextAreaElement>('textarea:not([data-saved])')].some(
    ({ value }) => value.trim() !== '',
  )
  return typed || [...part.querySelectorAll(EDITABLE)].some(({ textContent }) => textContent?.trim())
}
