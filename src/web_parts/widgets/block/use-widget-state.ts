/*
 * Ties a state saver to a mounted widget: states go in through `onStateMessage`, and outcomes come
 * back as React state for the caption and the notice. The effect makes the saver and hands over
 * its last state at the end, so a new slug or id gets a saver of its own.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { webFetch } from '../../runtime/relay/web-fetch'
import { widgetsPath } from '../widget-requests'
import { createStateSaver, type SaveError } from './create-state-saver'

const FLASH_MS = 1_500

type Options = {
  readonly slug: string
  readonly widgetId: string
  readonly onStateSaved?: () => void
  readonly patchFetch?: typeof webFetch
}

/** Saves a live widget's state, and tells how that went. */
export function useWidgetState({ slug, widgetId, onStateSaved, patchFetch = webFetch }: Options) {
  const reportSaved = useEffectEvent(() => onStateSaved?.())
  const saverRef = useRef<ReturnType<typeof createStateSaver>>(null)
  const [saveError, setSaveError] = useState<SaveError | null>(null)
  const [savedCount, setSavedCount] = useState(0)
  const [flashedCount, setFlashedCount] = useState(0)

  useEffect(() => {
    const saver = createStateSaver({
      send: (init) => patchFetch(widgetsPath(slug, widgetId, 'state'), init),
      onOutcome(outcome) {
        setSaveError(outcome === 'saved' ? null : outcome)
        if (outcome !== 'saved') return
        setSavedCount((count) => count + 1)
        reportSaved()
      },
    })
    saverRef.current = saver
    window.addEventListener('pagehide', saver.onPageHide)
    // `send` keeps the slug and id of its own effect run, so a state still waiting goes to the old
    // widget's path.
    return () => {
      window.removeEventListener('pagehide', saver.onPageHide)
      saver.stop()
    }
  }, [slug, widgetId, patchFetch])

  // The flash shows while `savedCount` is ahead. A save at 0 ms and another at 1000 ms restart the
  // timer, so it ends at 2500 ms.
  useEffect(() => {
    if (savedCount === 0) return
    const timer = setTimeout(() => setFlashedCount(savedCount), FLASH_MS)
    return () => clearTimeout(timer)
  }, [savedCount])

  return {
    onStateMessage: (state: unknown) => saverRef.current?.take(state),
    savedFlash: savedCount > flashedCount,
    saveError,
    savedSession: savedCount > 0,
  }
}
