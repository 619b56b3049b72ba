import { addDays } from '../../../../renderer/shared/dates/day-text'
import { formatMetricValue } from '../../contract/figure-format'
import { ownEntry } from '../../contract/surface-spec'
import { daySpanLabel, shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { weekEndOf } from '../../series/weeks/iso-weeks'
import type { Ad, Maker, MetricRow, Week } from './records'

/** How the creative board writes its figures, weeks and advertisements. */

/** Stands where a figure would be, and there is none. */
export const NO_VALUE = '-'

type Value = number | null

/** In whole dollars. */
export function usd(value: Value): string {
  return formatted(value, 'currency', 0)
}

export function usdCents(value: Value): string {
  return formatted(value, 'currency', 2)
}

export function formatRoas(value: Value): string {
  return formatted(value, 'number', 2)
}

export function countText(value: Value): string {
  return formatted(value, 'number', 0)
}

export function formatPct(value: Value, digits = 1): string {
  return formatted(value, 'percent', digits)
}

function formatted(value: Value, format: string, digits: number): string {
  return value === null ? NO_VALUE : formatMetricValue(value, format, 'USD', digits)
}

/** "1 client", "3 clients". */
export function countPeek(count: number, one: string, many: string): string {
  return `${countText(count)} ${count === 1 ? one : many}`
}

type Metric = { readonly label: string; readonly write: (value: Value) => string; readonly isCost?: true }

const METRICS: Readonly<Record<string, Metric>> = {
  spend: { label: 'Spend', write: usd },
  revenue: { label: 'Attributed revenue', write: usd },
  roas: { label: 'ROAS', write: formatRoas },
  cpa: { label: 'CPA', write: usdCents, isCost: true },
  launched: { label: 'New creatives', write: countText },
  newWinners: { label: 'New winners', write: countText },
}

/** A key that this app doesn't know stands for itself. */
export function metricLabel(key: string): string {
  return ownEntry(METRICS, key)?.label ?? key
}

export function metricText(key: string, value: Value): string {
  const write = ownEntry(METRICS, key)?.write
  return write ? write(value) : value === null ? NO_VALUE : formatMetricValue(value)
}

export function isCostMetric(key: string): boolean {
  return ownEntry(METRICS, key)?.isCost ?? false
}

/** One bad week is no trend. */
const TREND_MIN_WEEKS = 2

/** "Down 3 wks" for a figure that keeps getting worse. */
export function trendText({ key, worseWeeks }: MetricRow): string | null {
  if (worseWeeks === null || worseWeeks < TREND_MIN_WEEKS) return null
  return `${isCostMetric(key) ? 'Up' : 'Down'} ${worseWeeks} wks`
}

/** "Mar 2". */
export function weekShortLabel({ start }: Week): string {
  return shortUtcMonthDay(start)
}

/** "Mar 2–8". */
export function weekRangeLabel({ start }: Week): string {
  return daySpanLabel(start, weekEndOf(start))
}

export function weekHeading(week: Week): string {
  return `Week of ${weekRangeLabel(week)}`
}

const TRACKER_WEEKS = 6

/** The weeks of the tracker's columns, the oldest first. */
export function trackerWeeks(latestWeek: Week | null): readonly Week[] {
  if (!latestWeek) return []
  return Array.from({ length: TRACKER_WEEKS }, (_, index) => {
    return { start: addDays(latestWeek.start, (index + 1 - TRACKER_WEEKS) * 7) }
  })
}

const MAKER_LABELS: Readonly<Record<Maker, string>> = {
  zarn: 'Zarn Creative',
  brand: 'In-house',
  other: 'Another agency',
}

/** `null` when nobody knows who made it. */
export function makerLabel(maker: Maker | null): string | null {
  return maker && MAKER_LABELS[maker]
}

/** "HH-12 Hear the difference". */
export function adTitle({ code, headline }: Pick<Ad, 'code' | 'headline'>): string {
  return present([code, headline]).join(' ')
}

/** The parts that there are, as one line. */
export function joined(parts: readonly (string | null)[]): string {
  return present(parts).join(' · ')
}

/** "Angle: Quiet rooms", or nothing without a value. */
export function labelled(label: string, value: string | null): string | null {
  return value ? `${label}: ${value}` : null
}

export function present(parts: readonly (string | null)[]): string[] {
  return parts.filter((part): part is string => Boolean(part))
}
