/*
 * Keeps the split of two panes as a ratio that dragging, arrow keys, Home, End and a double click
 * can change. The caller must put attachRow on the row element, since the measured width decides
 * the limits and no drag starts without the row. The preference state holds the wanted ratio; each
 * render clamps it to the current width and derives the left pane's style and the separator's
 * values from the result. A drag updates the state on each move but is stored once, at its end.
 */
import { type CSSProperties, type KeyboardEvent, type PointerEvent, useCallback, useRef, useState } from 'react'
import { followDrag } from '../../../shared/layout/follow-drag'
import { writePreference } from '../../../shared/page-preference'
import { clampPaneRatio, type PaneSizes, paneSplitBounds, ratioFromPointer, storedRatio } from './pane-split'

type Options = PaneSizes & {
  readonly storageKey: string
  readonly defaultRatio: number
  readonly keyboardStepPx: number
  readonly label: string
  readonly leftPaneId: string
}

/** The keyboard step, used until the row has been measured. */
const UNMEASURED_STEP_RATIO = 0.02

/** Two panes in one row. The chosen ratio is stored; a narrow window clamps it without overwriting it. */
export function usePaneSplit(options: Options) {
  const { storageKey, defaultRatio, dividerPx, keyboardStepPx } = options
  const [preference, setPreference] = useState(() => storedRatio(storageKey) ?? defaultRatio)
  const [rowWidth, setRowWidth] = useState(0)
  const [dragging, setDragging] = useState(false)
  const row = useRef<HTMLElement | null>(null)
  const endDrag = useRef<(() => void) | null>(null)

  // A stable ref callback: a new function on each render would detach and reattach it.
  const attachRow = useCallback((element: HTMLElement | null) => {
    if (!element) return
    row.current = element
    const measure = () => setRowWidth(element.getBoundingClientRect().width)
    measure()
    const observer = globalThis.ResizeObserver && new ResizeObserver(measure)
    observer?.observe(element)
    // Runs when the row is detached, and also ends a drag that is still going on.
    return () => {
      observer?.disconnect()
      endDrag.current?.()
      row.current = null
    }
  }, [])

  const isMeasured = rowWidth > 0
  // An unmeasured row has width 0, and paneSplitBounds would divide by it.
  const bounds = isMeasured ? paneSplitBounds(rowWidth, options) : { minRatio: 0, maxRatio: 1 }
  const ratio = isMeasured ? clampPaneRatio(preference, bounds) : preference
  const percent = Math.round(ratio * 100)

  const keep = (share: number) => writePreference(storageKey, String(share), 'calls.pane_split_persist_failed')

  function onKeyDown(event: KeyboardEvent) {
    // A step of 24 px in a row of 1000 px is a ratio of 0.024. It is applied to the clamped ratio,
    // so a press moves the divider from where it is seen.
    const step = isMeasured ? keyboardStepPx / rowWidth : UNMEASURED_STEP_RATIO
    const places: Readonly<Record<string, number>> = {
      ArrowLeft: ratio - step,
      ArrowRight: ratio + step,
      Home: bounds.minRatio,
      End: bounds.maxRatio,
    }
    const place = places[event.key]
    if (place === undefined) return
    event.preventDefault()
    const next = clampPaneRatio(place, bounds)
    setPreference(next)
    keep(next)
  }

  function onDoubleClick() {
    setPreference(clampPaneRatio(defaultRatio, bounds))
    writePreference(storageKey, null, 'calls.pane_split_reset_failed')
  }

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    // Takes the main button only, and one drag at a time: a second pointer is ignored until onEnd
    // has cleared endDrag.
    if (event.button !== 0 || !row.current || endDrag.current) return
    event.preventDefault()
    // Stays null until the pointer moves, so a plain click stores nothing.
    let last: number | null = null
    setDragging(true)
    endDrag.current = followDrag(event.currentTarget, event.pointerId, {
      captureFailed: 'calls.pane_split_capture_failed',
      onMove(pointerX) {
        // Measured again on each move, because rowWidth in this closure is the value from the
        // render in which the drag began.
        const { left = 0, width = 0 } = row.current?.getBoundingClientRect() ?? {}
        if (width <= 0) return
        last = clampPaneRatio(ratioFromPointer(pointerX, left, width, dividerPx), paneSplitBounds(width, options))
        setPreference(last)
      },
      onEnd() {
        endDrag.current = null
        setDragging(false)
        if (last !== null) keep(last)
      },
    })
  }

  const leftPaneStyle: CSSProperties = { flexBasis: `${ratio * 100}%` }
  return {
    attachRow,
    ratio,
    leftPaneStyle,
    dragging,
    separatorProps: {
      'aria-label': options.label,
      'aria-controls': options.leftPaneId,
      'aria-valuenow': percent,
      'aria-valuemin': Math.round(bounds.minRatio * 100),
      'aria-valuemax': Math.round(bounds.maxRatio * 100),
      'aria-valuetext': `Left pane ${percent}%`,
      onKeyDown,
      onDoubleClick,
      onPointerDown,
    },
  }
}
