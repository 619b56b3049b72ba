import { useEffect, useEffectEvent, useRef } from 'react'
import { useBriefsAtRisk } from '../../shared/kept-text/kept-briefs'
import type { AreaId } from '../../shared/navigation/areas'
import { useKeptPages } from '../../shared/reads/kept-pages'
import { createHeldTexts } from '../../shared/unsent/held-texts'
import { isWorkUnderWay } from '../../shared/unsent/unsent-work'

const REPORT_SETTLE_MS = 500
const REPORT_AGAIN_MS = 30_000

let reportNow: (() => Promise<void>) | null = null

/** Reports at once what was typed a moment ago: main is about to decide whether the window's page may go. */
export const reportWindowNow = async () => reportNow?.()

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
  const heldTexts = useKeptPages()?.of(createHeldTexts)

  const report = useEffectEvent(
    (
      shown: AreaId,
      unsavedWork = isAtRisk || isWorkUnderWay() || heldTexts?.any() || hasUnsavedWork(document.body),
    ) => {
      const next = { area: shown, unsavedWork }
      const text = JSON.stringify(next)
      if (text === lastSent.current) return
      lastSent.current = text
      return vemra.app.reportWindow(next).catch((error) => {
        lastSent.current = null // The next check sends it again.
        console.error('app.report_window_failed', error)
      })
    },
  )

  useEffect(() => void report(area, isAtRisk || undefined), [area, isAtRisk])

  // Nothing can be saved after a sign-out, so main must not wait for it.
  const reportNothingUnsaved = useEffectEvent(() => report(area, false))
  useEffect(() => () => void reportNothingUnsaved(), [])

  useEffect(() => {
    reportNow = async () => report(area)
    return () => {
      reportNow = null
    }
  }, [area])

  // The check walks the whole DOM, so it is debounced.
  useEffect(() => {
    let debounceTimer: ReturnType<typeof setTimeout> | undefined
    const scheduleReport = () => {
      clearTimeout(debounceTimer)
      debounceTimer = setTimeout(() => report(area), REPORT_SETTLE_MS)
    }
    const interval = setInterval(scheduleReport, REPORT_AGAIN_MS)
    const changes = new MutationObserver(scheduleReport)
    changes.observe(document.body, { childList: true, subtree: true, attributeFilter: ['data-testid'] })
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

/** The root of a web part. Its editors always hold text, and say by other means whether that is saved. */
const WEB_PIECE = '[data-ui="v2"]'
/** The document editor's save line, in every state but "saved". */
const EDITOR_NOT_SAVED = ['conflict', 'overcap', 'save-error', 'saving', 'dirty']
  .map((state) => `[data-testid="cortex-doc-${state}"]`)
  .join(', ')

const hasUnsavedWork = (part: ParentNode) => part.querySelector(EDITOR_NOT_SAVED) !== null || holdsTypedText(part)

/** Whether typed text would be lost. Single-line fields don't count, nor does a textarea marked `data-saved`. */
export function holdsTypedText(part: ParentNode): boolean {
  const boxes = [...part.querySelectorAll<HTMLTextAreaElement>('textarea:not([data-saved])')]
  const editors = [...part.querySelectorAll(EDITABLE)].filter((editor) => !editor.closest(WEB_PIECE))
  return boxes.some(({ value }) => value.trim()) || editors.some(({ textContent }) => textContent?.trim())
}
