import { useMemo, useState } from 'react'
import { type TaskDays, TIMELINE_DAYS_MAX } from '../../../../../bridge/tasks/task-view'
import { addDays } from '../../../../shared/dates/day-text'

/** From the finest to the coarsest. `ppd` is pixels per day. */
const ZOOMS = {
  day: { label: 'Day', ppd: 120, stepDays: 3 },
  week: { label: 'Week', ppd: 40, stepDays: 7 },
  month: { label: 'Month', ppd: 12, stepDays: 30 },
  quarter: { label: 'Quarter', ppd: 4, stepDays: 91 },
  year: { label: 'Year', ppd: 1.25, stepDays: 365 },
}
export type TimelineZoom = keyof typeof ZOOMS

export const TIMELINE_ZOOM_GROUP: readonly TimelineZoom[] = ['day', 'week', 'month', 'quarter']
const ZOOM_ORDER: readonly TimelineZoom[] = [...TIMELINE_ZOOM_GROUP, 'year']
const DEFAULT_TIMELINE_ZOOM: TimelineZoom = 'week'
/** To each side of the focus. A window under two screens wide would be read again on every scroll. */
const WINDOW_REACH = { minPx: 2_500, screens: 1.25, maxDays: TIMELINE_DAYS_MAX / 2 - 1 }

/** The middle of `day` is to stand `x` pixels from the left edge of the visible lanes. */
type ScrollAnchor = { readonly day: string; readonly x: number | 'middle' }
type DaysState = {
  readonly zoom: TimelineZoom
  readonly focus: string
  readonly target: ScrollAnchor & { readonly seq: number }
}
export type TimelineDays = ReturnType<typeof useTimelineDays>

export const zoomOf = (zoom: TimelineZoom) => ZOOMS[zoom]

export function stepZoom(zoom: TimelineZoom, by: -1 | 1): TimelineZoom {
  return ZOOM_ORDER[ZOOM_ORDER.indexOf(zoom) + by] ?? zoom
}

export function timelineWindow(focus: string, zoom = DEFAULT_TIMELINE_ZOOM): TaskDays {
  const reachPx = Math.max(WINDOW_REACH.minPx, WINDOW_REACH.screens * window.innerWidth)
  const reach = Math.min(Math.ceil(reachPx / zoomOf(zoom).ppd), WINDOW_REACH.maxDays)
  return { from: addDays(focus, -reach), to: addDays(focus, reach) }
}

/** The days that the timeline reads, and where its lanes should scroll to. */
export function useTimelineDays(today: string) {
  const [state, setState] = useState<DaysState>({
    zoom: DEFAULT_TIMELINE_ZOOM,
    focus: today,
    target: { day: today, x: 'middle', seq: 0 },
  })
  return useMemo(() => {
    const { zoom, focus, target } = state
    const goTo = (anchor: ScrollAnchor, nextZoom = zoom) =>
      setState((now) => ({ zoom: nextZoom, focus: anchor.day, target: { ...anchor, seq: now.target.seq + 1 } }))
    return {
      zoom,
      target,
      days: timelineWindow(focus, zoom),
      setZoom(next: TimelineZoom, anchor: ScrollAnchor) {
        if (next !== zoom) goTo(anchor, next)
      },
      readAround: (middle: string) => setState((now) => (now.focus === middle ? now : { ...now, focus: middle })),
      goToday: () => goTo({ day: today, x: 'middle' }),
      step: (by: -1 | 1, middle: string) => goTo({ day: addDays(middle, by * zoomOf(zoom).stepDays), x: 'middle' }),
    }
  }, [state, today])
}
