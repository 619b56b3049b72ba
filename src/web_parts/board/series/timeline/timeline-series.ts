/*
 * Turns the rows of a table into bars on a timeline, with lanes, sub-rows, a range of days and
 * captions for what was left out. The columns are looked up first, and a name that fits none ends
 * in a refusal. Rows then become candidates, which are cut twice, first to the lanes that fit and
 * then to the bars that start latest. Only what remains sets the range of days and is packed into
 * sub-rows. The order of these steps matters, as each count in a caption is the difference between
 * two of them.
 */
import { boundTabularDataset } from '../../data/datasets/bound-tabular-dataset'
import { columnNamed, quotedList, rowCellText } from '../../data/datasets/dataset-cells'
import type { DatasetColumn, DatasetRow } from '../../data/datasets/tabular-dataset'
import { quotedMeasure } from '../categories/category-labels'
import type { SeriesRefusal } from '../categories/category-series'
import { epochDay } from '../weeks/calendar-days'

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

export const TIMELINE_MAX_LANES = 12
export const TIMELINE_MAX_BARS = 60
const TIMELINE_UNTITLED_LABEL = 'Untitled'
const TIMELINE_NO_LANE = 'No group'

type Candidate = Omit<TimelineBar, 'lane' | 'laneIndex' | 'subRow'> & { readonly laneName: string }
type DateColumns = { readonly start: DatasetColumn; readonly end: DatasetColumn }

/** A bar for each row of a table, from its first day to its last. Rows without such days are left out and counted. */
export function normalizeTimelineSeries(payload: unknown, columns: TimelineColumns): TimelineSeries | null {
  const bound = boundTabularDataset(payload)
  if (!bound) return null
  const { dataset } = bound
  const find = (name: string) => columnNamed(dataset.columns, name)
  const [label, start, end] = [find(columns.label), find(columns.start), find(columns.end)]
  // A blank lane name means a timeline without lanes. A name that is filled in but fits no column
  // is refused below.
  const laneName = columns.lane?.trim() ?? ''
  const lane = laneName ? find(laneName) : null
  const unknown = (name: string): SeriesRefusal => {
    return { kind: 'refusal', code: 'unknown-column', reason: timelineUnknownColumnReason(name, dataset.columns) }
  }
  if (!label) return unknown(columns.label)
  if (!start) return unknown(columns.start)
  if (!end) return unknown(columns.end)
  if (laneName && !lane) return unknown(laneName)

  const { candidates, droppedForDates, droppedForBackwards } = readCandidates(dataset.rows, { label, start, end, lane })
  const dateCaptions = [
    ...(droppedForDates > 0 ? [timelineDatesDroppedCaption(droppedForDates, { start, end })] : []),
    ...(droppedForBackwards > 0 ? [timelineBackwardsDroppedCaption(droppedForBackwards, { start, end })] : []),
  ]
  // When rows were dropped for running backwards, the captions explain the gap, including the one
  // for missing days. Otherwise a general sentence does, also for a table without rows.
  if (candidates.length === 0) {
    return {
      kind: 'empty',
      note: droppedForBackwards > 0 ? dateCaptions.join(' ') : timelineEmptyStateNote({ start, end }),
    }
  }

  // Lanes stand in the order in which the rows first name them. They are cut before the bars, so
  // that rows of a 13th lane take none of the 60 places.
  const laneOrder = [...new Set(candidates.map((bar) => bar.laneName))].slice(0, TIMELINE_MAX_LANES)
  const inLanes = candidates.filter((bar) => laneOrder.includes(bar.laneName))
  // Sorting a copy leaves `inLanes` in the order of the rows, and bars with the same start keep
  // that order too. `packSubRows` relies on the order by first day.
  const latest = inLanes.toSorted((a, b) => a.startDay - b.startDay).slice(-TIMELINE_MAX_BARS)
  const kept = new Set(latest)
  // `latest` holds at least one bar here, because the case without candidates has returned. An
  // empty list would give infinite ends.
  const startDay = Math.min(...latest.map((bar) => bar.startDay))
  const endDayExclusive = Math.max(...latest.map((bar) => bar.endDay)) + 1
  const minDays = timelineMinBarDays(endDayExclusive - startDay)

  const packed = laneOrder.map((name) => {
    return {
      name,
      ...packSubRows(
        latest.filter((bar) => bar.laneName === name),
        minDays,
      ),
    }
  })
  // A lane that lost all its bars has 0 sub-rows and isn't listed. `packed` still holds it, so
  // that positions in `laneOrder` fit `packed` as well.
  const lanes = packed.flatMap(({ name, subRows }) => (subRows > 0 ? [{ name, subRows }] : []))
  return {
    kind: 'bars',
    bars: inLanes.flatMap((bar): TimelineBar[] => {
      // `kept` and `places` find a bar by identity, so the candidates must stay the same objects
      // from `readCandidates` to here. A copy made on the way would be missing from both.
      if (!kept.has(bar)) return []
      const { laneName: name, ...days } = bar
      const laneIndex = laneOrder.indexOf(name)
      // Without a lane column `lane` is null, and so is the bar's lane, instead of the empty name
      // used for grouping.
      return [{ ...days, lane: lane && name, laneIndex, subRow: packed[laneIndex]?.places.get(bar) ?? 0 }]
    }),
    lanes,
    domain: { startDay, endDayExclusive },
    captions: [
      ...dateCaptions,
      ...(inLanes.length < candidates.length
        ? [timelineLanesDroppedCaption(candidates.length - inLanes.length, lanes.length)]
        : []),
      ...(latest.length < inLanes.length ? [timelineCapDroppedCaption(latest.length, inLanes.length)] : []),
    ],
  }
}

function readCandidates(
  rows: readonly DatasetRow[],
  { label, start, end, lane }: DateColumns & { readonly label: DatasetColumn; readonly lane: DatasetColumn | null },
) {
  const candidates: Candidate[] = []
  let [droppedForDates, droppedForBackwards] = [0, 0]
  for (const row of rows) {
    const [first, last] = [row[start.key], row[end.key]]
    const [startDay, endDay] = [dayOf(first), dayOf(last)]
    // Missing days are tested before the order of the days, so a row is counted under one reason
    // only.
    if (typeof first !== 'string' || typeof last !== 'string' || startDay === null || endDay === null) {
      droppedForDates += 1
    } else if (endDay < startDay) {
      droppedForBackwards += 1
    } else {
      const text = rowCellText(row, label.key) ?? TIMELINE_UNTITLED_LABEL
      const laneName = lane ? (rowCellText(row, lane.key) ?? TIMELINE_NO_LANE) : ''
      candidates.push({ label: text, laneName, start: first, end: last, startDay, endDay })
    }
  }
  return { candidates, droppedForDates, droppedForBackwards }
}

/** Each bar takes the first sub-row that is free on its first day. `bars` stand in the order of their first days. */
function packSubRows<Bar extends Pick<TimelineBar, 'startDay' | 'endDay'>>(
  bars: readonly Bar[],
  minDays: number,
): { readonly places: ReadonlyMap<Bar, number>; readonly subRows: number } {
  // Holds for each sub-row the first day on which it can take another bar.
  const freeFrom: number[] = []
  const places = new Map<Bar, number>()
  for (const bar of bars) {
    // With `minDays` 1, bars on days 0–2, 1–1 and 3–3 take sub-rows 0, 1 and 0: the third fits
    // again because sub-row 0 is free from day 3.
    const free = freeFrom.findIndex((day) => day <= bar.startDay)
    const subRow = free < 0 ? freeFrom.length : free
    // The last day is taken, hence the 1. A short bar holds its place for longer: with `minDays`
    // 4, a bar on day 10 alone frees its sub-row on day 14, not 11.
    freeFrom[subRow] = Math.max(bar.endDay + 1, bar.startDay + minDays)
    places.set(bar, subRow)
  }
  return { places, subRows: freeFrom.length }
}

/** A short bar still needs room for the start of its label. */
function timelineMinBarDays(spanDays: number): number {
  // A sixteenth of the range, rounded up: 60 days give 4, and up to 16 days give 1.
  return Math.max(1, Math.ceil(spanDays / 16))
}

function timelineUnknownColumnReason(name: string, columns: readonly DatasetColumn[]): string {
  const lead = `${quotedMeasure(name)} does not name a column in this data.`
  return columns.length > 0 ? `${lead} The columns are ${quotedList(columns.map(({ label }) => label))}.` : lead
}

/** `laneCount` lanes are drawn: fewer than fit, when none of a lane's bars is among the latest. */
function timelineLanesDroppedCaption(rowCount: number, laneCount: number): string {
  // If one of the first 12 lanes has lost all its bars, `laneCount` is 11 and the caption says so
  // instead of claiming 12.
  const few = laneCount === 1 ? 'only 1 lane is shown' : `only ${laneCount} lanes are shown`
  const shown = laneCount >= TIMELINE_MAX_LANES ? `only the first ${TIMELINE_MAX_LANES} are shown` : few
  return `${rowsText(rowCount)} left out — more than ${TIMELINE_MAX_LANES} lanes, so ${shown}.`
}

function timelineDatesDroppedCaption(count: number, { start, end }: DateColumns): string {
  return `${rowsText(count)} left out — no day in ${quotedMeasure(start.label)} or ${quotedMeasure(end.label)}.`
}

function timelineBackwardsDroppedCaption(count: number, { start, end }: DateColumns): string {
  return `${rowsText(count)} left out — ${quotedMeasure(end.label)} is before ${quotedMeasure(start.label)}.`
}

function timelineCapDroppedCaption(kept: number, total: number): string {
  return `Showing the ${kept} of ${total} bars that start latest.`
}

function timelineEmptyStateNote({ start, end }: DateColumns): string {
  return `No row has a day in both ${quotedMeasure(start.label)} and ${quotedMeasure(end.label)} yet.`
}

function rowsText(count: number): string {
  return count === 1 ? '1 row' : `${count} rows`
}

/**
 * Null stands for a missing day, whether the cell isn't text or `epochDay` finds no day in it.
 */
function dayOf(cell: unknown): number | null {
  return typeof cell === 'string' ? epochDay(cell) : null
}
