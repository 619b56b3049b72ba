import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { WidgetView } from '../../../bridge/cortex/cortex-widget'
import { webFetch } from '../../runtime/relay/web-fetch'
import { readWidgets, widgetsPath } from '../widget-requests'
import { createStateSaver, type SaveError, stateSavesSettled } from './create-state-saver'

const FLASH_MS = 1_500
/** Records that have had a frame. The next frame may begin with a newer state. */
const framedRecords = new WeakSet<WidgetView>()

type Options = {
  readonly slug: string
  readonly widgetId: string
  /** What the frame is made from. Without it, each save replaces the stored state. */
  readonly record?: WidgetView
  readonly onStateSaved?: () => void
  readonly patchFetch?: typeof webFetch
}

/** Saves a live widget's state, and tells how that went. */
export function useWidgetState({ slug, widgetId, record, onStateSaved, patchFetch = webFetch }: Options) {
  const reportSaved = useEffectEvent(() => onStateSaved?.())
  const saverRef = useRef<ReturnType<typeof createStateSaver>>(null)
  const [saveError, setSaveError] = useState<SaveError | null>(null)
  const [savedCount, setSavedCount] = useState(0)
  const [flashedCount, setFlashedCount] = useState(0)

  const [first] = useState(record)
  useEffect(() => {
    const isOld = first && framedRecords.has(first)
    const readStored = () =>
      readWidgets(slug).then(
        (widgets) => widgets.find(({ id }) => id === widgetId)?.state,
        () => undefined,
      )
    const saver = createStateSaver({
      ...(first && {
        readStored,
        // A record is also old if it was read while this page was still saving.
        opened: stateSavesSettled().then((saves) => (isOld || saves.length > 0 ? readStored() : (first.state ?? null))),
      }),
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
    return () => {
      window.removeEventListener('pagehide', saver.onPageHide)
      saver.stop()
    }
  }, [slug, widgetId, first, patchFetch])
  useEffect(() => void (record && framedRecords.add(record)), [record])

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
