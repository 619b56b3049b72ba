import { z } from 'zod'
import { numberOrNull } from '../../contract/payload-readers'
import type { TrendSeries, TrendSeriesOptions } from '../../series/trends/trend-series'
import { calendarDays } from '../../series/weeks/calendar-days'
import { columnFacts } from '../measures/column-facts'

/** The account's spend by day, out of its rows of insights. */

const META_SOURCE = 'meta.ads_insights'
/** @public */
export const META_SPEND_BY_DAY_KEY_TOKEN = 'spend_by_day'
/** Marks a block that was made of a component. */
const A2UI_SYNTHETIC_BLOCK_TITLE = 'a2ui'
const MAX_DAYS = 31
const BY_DAY_PARAMS: ReadonlySet<string> = new Set(['object_id', 'fields', 'level', 'date_preset'])
const DECIMAL = /^-?\d+(?:\.\d+)?$/

const day = z.string().regex(/^\d{4}-\d{2}-\d{2}$/)
const metaSpendByDayPayloadSchema = z.looseObject({
  source: z.literal(META_SOURCE),
  since: day,
  until: day,
  data: z.array(z.record(z.string(), z.unknown())),
})

/** A chart that names one of these doesn't mean the spend. */
const OTHER_MEASURE = /click|conversion|ctr|cp[acm]|frequency|impression|lead|purchase|reach|return|roas|view/i

/**
 * Nothing when a day's spend can't be read, since its bar would be too short, when a row holds the spend of several days,
 * when there are several currencies, and for another measure.
 */
export function metaSpendByDaySeries(
  payload: unknown,
  metric?: string | null,
  { params }: TrendSeriesOptions = {},
): TrendSeries | null {
  const read = metaSpendByDayPayloadSchema.safeParse(payload)
  const days = read.success ? windowDays(read.data.since, read.data.until) : null
  if (!read.success || !days) return null
  if (OTHER_MEASURE.test(metric ?? '')) return null
  const { currencies, completeness } = columnFacts(META_SOURCE, payload, 'spend', params)
  const { data: rows } = read.data
  // A read that stopped at its limit is whole where each day has its one row. A missing one would be drawn as 0.
  const datesRead = new Set(rows.map(({ date_start: date }) => date)).size
  const hasEachDayOnce = datesRead === rows.length && datesRead === days.length
  if (currencies.length > 1 || (completeness !== 'complete' && !hasEachDayOnce)) return null
  const spendByDay = new Map(days.map((date) => [date, 0]))
  for (const { date_start: date, date_stop: lastDate, spend } of rows) {
    const before = typeof date === 'string' ? spendByDay.get(date) : undefined
    if (typeof date !== 'string' || before === undefined) continue
    const value = spendValue(spend)
    if (value === null || (lastDate ?? date) !== date) return null
    spendByDay.set(date, before + value)
  }
  const points = Array.from(spendByDay, ([label, value]) => ({ label, value }))
  return { points, isMoney: true, currency: currencies[0] ?? null, unit: 'spend', grain: 'day' }
}

function windowDays(since: string, until: string): string[] | null {
  const days = calendarDays(since, until, MAX_DAYS)
  return days && days.length > 0 ? days : null
}

function spendValue(value: unknown): number | null {
  return numberOrNull(typeof value === 'string' && DECIMAL.test(value) ? Number(value) : value)
}

type LegacyBlock = {
  readonly kind: string
  readonly source?: string | undefined
  readonly title?: string | undefined
  readonly metric?: string | undefined
  readonly groupBy?: string | undefined
  readonly params?: Readonly<Record<string, unknown>> | undefined
}

/**
 * Whether a block of an older page asks for the spend by day.
 *
 * @public
 */
export function isMetaSpendByDayBlock({ kind, source, title, metric, groupBy, params }: LegacyBlock): boolean {
  const isTrend = kind === 'trend' && source === META_SOURCE && title !== A2UI_SYNTHETIC_BLOCK_TITLE
  return isTrend && metric === 'spend' && groupBy === 'day' && metaParamsAllowSpendByDay(params)
}

function metaParamsAllowSpendByDay(params: LegacyBlock['params'] = {}): boolean {
  const { level, date_preset: preset } = params
  return (
    Object.keys(params).every((param) => BY_DAY_PARAMS.has(param)) &&
    (level === undefined || level === 'account') &&
    (preset === undefined || preset === 'last_7d')
  )
}
