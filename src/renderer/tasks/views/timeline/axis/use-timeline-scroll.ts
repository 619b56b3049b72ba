import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { daysBetween } from '../../../../shared/tasks/days'
import { useLatest } from '../../../../shared/use-latest'
import { dayAt, dayMiddle, type TimelineAxis } from './timeline-axis'
import { stepZoom, type TimelineDays } from './timeline-days'

const WHEEL_PER_STEP = 40
const MARGIN_MIN_DAYS = 2
/** The name column stays in place while the lanes scroll under it. In a narrow box it leaves them more room. */
const NAME_COLUMN = { widePx: 280, narrowPx: 192, narrowBelowPx: 600 }

type Placement = {
  readonly box: HTMLElement
  readonly axis: TimelineAxis
  readonly seq: number
  readonly lanesPx: number
}

/** Scrolls the lanes to their target, keeps them steady as the axis moves, and asks for more days near an end. */
export function useTimelineScroll(axis: TimelineAxis, days: TimelineDays, canReadMore: boolean) {
  const [box, attach] = useState<HTMLElement | null>(null)
  const width = useWidthOf(box)
  const namePx = width < NAME_COLUMN.narrowBelowPx ? NAME_COLUMN.narrowPx : NAME_COLUMN.widePx
  const [middle, setMiddle] = useState(days.target.day)
  const latest = useLatest({ axis, days, canReadMore })
  const placed = useRef<Placement | null>(null)
  const { target } = days

  useLayoutEffect(() => {
    if (!box || width === 0) return
    const lanesPx = Math.max(0, width - namePx)
    const before = placed.current?.box === box ? placed.current : null
    if (before?.seq !== target.seq) {
      // A view that opens after a long scroll finds its target off the axis, and shows the axis's middle.
      const isOnAxis = dayMiddle(target.day, axis) !== null
      const column = isOnAxis ? daysBetween(axis.from, target.day) + 0.5 : axis.days / 2
      const x = isOnAxis && target.x !== 'middle' ? target.x : lanesPx / 2
      box.scrollLeft = Math.max(0, column * axis.ppd - x)
    } else if (before.axis.ppd === axis.ppd) {
      // The middle day stays in the middle when the axis moves, and when a panel takes room from the lanes.
      const shift = daysBetween(axis.from, before.axis.from) * axis.ppd + (before.lanesPx - lanesPx) / 2
      if (shift !== 0) box.scrollLeft += shift
    }
    placed.current = { box, axis, seq: target.seq, lanesPx }
  }, [box, width, axis, target, namePx])

  const middleNow = useCallback(() => {
    const { axis, days } = latest.current
    return box ? dayAt(axis, box.scrollLeft + lanesWidth(box, namePx) / 2) : days.target.day
  }, [box, namePx, latest])

  const onScroll = useCallback(() => {
    if (!box?.clientWidth || placed.current?.box !== box) return
    const { axis, days, canReadMore } = latest.current
    setMiddle(middleNow())
    const visible = lanesWidth(box, namePx) / axis.ppd
    const first = box.scrollLeft / axis.ppd
    const remaining = Math.min(first, axis.days - first - visible)
    if (canReadMore && remaining < Math.max(visible / 2, MARGIN_MIN_DAYS)) days.readAround(middleNow())
  }, [box, namePx, latest, middleNow])

  // Lanes that reached their end during a slow read send no further scroll event, and nor does every new target.
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the moments at which to look again.
  useEffect(onScroll, [onScroll, canReadMore, target])

  // React's wheel listener is passive, so it couldn't keep the whole window from zooming.
  useEffect(() => {
    if (!box) return
    let sum = 0
    const onWheel = (event: WheelEvent) => {
      if (!event.ctrlKey) return
      event.preventDefault()
      sum += event.deltaY
      if (Math.abs(sum) < WHEEL_PER_STEP) return
      const { axis, days } = latest.current
      const x = Math.max(0, event.clientX - box.getBoundingClientRect().left - namePx)
      days.setZoom(stepZoom(days.zoom, sum < 0 ? -1 : 1), { day: dayAt(axis, box.scrollLeft + x), x })
      sum = 0
    }
    box.addEventListener('wheel', onWheel, { passive: false })
    return () => box.removeEventListener('wheel', onWheel)
  }, [box, namePx, latest])

  /** "off" over the names or past the lanes' ends, and null outside the box. */
  function dayAtPoint(x: number, y: number): string | null {
    if (!box) return null
    const { left, right, top, bottom } = box.getBoundingClientRect()
    if (x < left || x > right || y < top || y > bottom) return null
    const { axis } = latest.current
    const laneX = x - left - namePx + box.scrollLeft
    return x - left < namePx || laneX < 0 || laneX >= axis.days * axis.ppd ? 'off' : dayAt(axis, laneX)
  }

  return { attach, namePx, middle, middleNow, dayAtPoint, onScroll }
}

function useWidthOf(box: HTMLElement | null): number {
  const [width, setWidth] = useState(0)
  // After every render, so that the lanes are in place before a panel that has just opened is painted.
  useLayoutEffect(() => setWidth(box?.clientWidth ?? 0))
  useEffect(() => {
    if (!box || typeof ResizeObserver === 'undefined') return // Unit tests run without layout.
    const observer = new ResizeObserver(() => setWidth(box.clientWidth))
    observer.observe(box)
    return () => observer.disconnect()
  }, [box])
  return width
}

const lanesWidth = (box: HTMLElement, namePx: number) => Math.max(0, box.clientWidth - namePx)
