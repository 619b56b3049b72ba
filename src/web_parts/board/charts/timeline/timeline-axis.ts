import type { TimelineBars } from '../../series/timeline/timeline-series'
import { dayOfEpoch, MONTH_SHORT, shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { CHART_AXIS_ALL_TICKS_MAX } from '../plot/chart-constants'
import { estimateChartTextWidth } from '../plot/chart-text'

/** The days or months under a timeline. Days are whole days since 1970-01-01. */

/** A longer span has months. */
const TIMELINE_DAY_TICKS_MAX_SPAN = 92
const DAY_TICK_STEPS = [1, 2, 7, 14, 28]
const MONTH_TICK_STEPS = [1, 2, 3, 6, 12, 24, 60, 120]
/** For the room of a label. */
const DAYS_PER_MONTH = 30

export type TimelineDomain = TimelineBars['domain']

export interface TimelineTick {
  readonly day: number
  /** Parts of the plot's width, from 0 to 1. The room ends at the next tick. */
  readonly fraction: number
  readonly room: number
  readonly label: string | null
  /** Under the label, where a new year begins. */
  readonly year: string | null
}

export interface TimelineTickLabel {
  readonly x: number
  readonly label: string
  readonly year: string | null
}

/** Between two labels, in px. */
const LABEL_GAP = 8
const NAMES_YEAR = /\b\d{4}$/

type BareTick = Pick<TimelineTick, 'day' | 'label' | 'year'>

export function timelineSpan({ startDay, endDayExclusive }: TimelineDomain): number {
  return Math.max(1, endDayExclusive - startDay)
}

export function timelineAxisTicks(domain: TimelineDomain): readonly TimelineTick[] {
  const { startDay } = domain
  const span = timelineSpan(domain)
  const { ticks, stepDays } = span < TIMELINE_DAY_TICKS_MAX_SPAN ? dayTicks(domain) : monthTicks(domain)
  return ticks.map((tick, index) => {
    const roomDays = (ticks[index + 1]?.day ?? startDay + span) - tick.day
    const isCut = index === ticks.length - 1 && !hasRoom(roomDays, stepDays)
    return {
      ...tick,
      label: isCut ? null : tick.label,
      year: isCut ? null : tick.year,
      fraction: (tick.day - startDay) / span,
      room: roomDays / span,
    }
  })
}

/** Whether the days up to the end of the axis are enough for the label of its last tick. */
function hasRoom(days: number, stepDays: number): boolean {
  return days >= stepDays / 2
}

/** The labels that a plot of this width has room for. No year gets lost: another label takes it over. */
export function timelineTickLabels(ticks: readonly TimelineTick[], width: number): readonly TimelineTickLabel[] {
  const labels = fittingLabels(ticks, width)
  const [first, ...others] = labels
  if (!first || labels.some(({ label, year }) => year !== null || NAMES_YEAR.test(label))) return labels
  // The label with the year had no room.
  const label = `${first.label} ${dayOfEpoch(first.day).slice(0, 4)}`
  const end = first.x + estimateChartTextWidth(label) + LABEL_GAP
  return [{ ...first, label }, ...others.filter(({ x }) => x >= end)]
}

function fittingLabels(ticks: readonly TimelineTick[], width: number) {
  const widest = Math.max(0, ...ticks.map(({ label }) => estimateChartTextWidth(label ?? '')))
  const room = Math.min(1, ...ticks.slice(0, -1).map((tick) => tick.room)) * width
  const every = Math.max(1, Math.ceil((widest + LABEL_GAP) / room))
  const january = ticks.findIndex(({ label }) => label !== null && /^\d{4}$/.test(label))
  let year: string | null = null
  return ticks.flatMap((tick, index) => {
    year = tick.year ?? year
    const x = tick.fraction * width
    const isShown = index % every === Math.max(0, january) % every
    const fits = tick.label !== null && x + estimateChartTextWidth(tick.label) <= width + LABEL_GAP
    if (!isShown || !fits) return []
    const shown = { x, day: tick.day, label: tick.label ?? '', year }
    year = null
    return [shown]
  })
}

function dayTicks(domain: TimelineDomain) {
  const span = timelineSpan(domain)
  const step = firstStep(DAY_TICK_STEPS, span)
  const ticks: BareTick[] = []
  for (let day = domain.startDay; day < domain.startDay + span; day += step) {
    const text = dayOfEpoch(day)
    const year = text.slice(0, 4)
    const previous = ticks.at(-1)
    const isNewYear = !previous || dayOfEpoch(previous.day).slice(0, 4) !== year
    ticks.push({ day, label: shortUtcMonthDay(text), year: isNewYear ? year : null })
  }
  return { ticks, stepDays: step }
}

function monthTicks({ startDay, endDayExclusive }: TimelineDomain) {
  const [first, last] = [monthOf(startDay), monthOf(endDayExclusive - 1)]
  const step = firstStep(MONTH_TICK_STEPS, last - first + 1)
  const months = Array.from({ length: last - first + 1 }, (_, index) => first + index).filter(
    (month) => month % step === 0 && firstDayOf(month) >= startDay,
  )
  const stepDays = step * DAYS_PER_MONTH
  const hasJanuary = months.some(
    (month, index) =>
      month % 12 === 0 && (index < months.length - 1 || hasRoom(endDayExclusive - firstDayOf(month), stepDays)),
  )
  const ticks = months.map((month, index): BareTick => {
    const [year, name] = [String(Math.floor(month / 12)), MONTH_SHORT[month % 12] ?? '']
    const label = month % 12 === 0 ? year : index === 0 && !hasJanuary ? `${name} ${year}` : name
    return { day: firstDayOf(month), label, year: null }
  })
  return { ticks, stepDays }
}

/** The smallest step with few enough ticks. */
function firstStep(steps: readonly number[], count: number): number {
  return steps.find((step) => Math.ceil(count / step) <= CHART_AXIS_ALL_TICKS_MAX) ?? steps.at(-1) ?? 1
}

/** Months are counted from the year 0, and January is one that 12 divides. */
function monthOf(day: number): number {
  const date = new Date(Date.parse(dayOfEpoch(day)))
  return date.getUTCFullYear() * 12 + date.getUTCMonth()
}

function firstDayOf(month: number): number {
  return Date.UTC(Math.floor(month / 12), month % 12, 1) / (24 * 60 * 60 * 1000)
}
