import type { SeriesRefusal } from '../categories/category-series'

/** The columns that a timeline reads. */
export type TimelineColumns = {
  readonly label: string
  readonly start: string
  /** The last day counts. */
  readonly end: string
  readonly lane?: string | undefined
}

export type TimelineBar = {
  readonly label: string
  /** Nothing when the bars have no lanes. */
  readonly lane: string | null
  readonly laneIndex: number
  /** Bars that overlap stand below each other in their lane. */
  readonly subRow: number
  readonly start: string
  readonly end: string
  /** Whole days since 1970-01-01. */
  readonly startDay: number
  readonly endDay: number
}

export type TimelineBars = {
  readonly kind: 'bars'
  /** In the order of the rows. */
  readonly bars: readonly TimelineBar[]
  readonly lanes: readonly { readonly name: string; readonly subRows: number }[]
  readonly domain: { readonly startDay: number; readonly endDayExclusive: number }
  readonly captions: readonly string[]
}

export type TimelineSeries = TimelineBars | { readonly kind: 'empty'; readonly note: string } | SeriesRefusal

/** A bar for each row of a table, from its first day to its last. */
// Not built yet.
export function normalizeTimelineSeries(_payload: unknown, _columns: TimelineColumns): TimelineSeries | null {
  return null
}
