import { isRecord } from '../../contract/bound-answer'
import { extractGa4Report, ga4NumericString } from '../../data/ga4/ga4-report'
import { capitalise } from '../../data/labels/field-label'
import { isShortGa4Read } from '../../data/measures/column-facts'
import { isShopifyAnalyticsRate } from '../../data/measures/shopify-analytics-measures'
import {
  extractShopifyAnalytics,
  type ShopifyAnalyticsData,
  shopifyAnalyticsRateLineStands,
  shopifyAnalyticsRatePercent,
} from '../../data/shopify/shopify-analytics'
import { shopifyAnalyticsPriorYearValue } from '../../data/shopify/shopify-analytics-prior'
import { SHOPIFY_ANALYTICS_UNKNOWN_RATE_NOTE } from '../../data/shopify/shopify-analytics-reading'
import { extractShopifyOrders } from '../../data/shopify/shopify-orders'
import { type A2uiWeeklyGridSource, weeklyGridMeasureUnit } from '../../data/sources/weekly-grid-sources'
import { priorYearGapNote } from '../../series/trends/prior-year'
import { extractKlaviyoWeekly, extractTripleWhaleSummary, type WeeklyReport } from '../../series/trends/weekly-report'
import { isCalendarDate } from '../../series/weeks/calendar-days'
import { withoutFixedWeeksNote } from '../../series/weeks/whole-weeks'

/** The payload of each source that a weekly grid can read, as one figure for each day or week of a measure. */

/** A source that reports weeks dates them by their Mondays. */
export type GridDay = { readonly day: string; readonly value: number | null }
type DaysByMeasure = ReadonlyMap<string, readonly GridDay[]>

export type WeeklyGridDays = {
  readonly grain: 'day' | 'week'
  /** A rate is a fraction: 0.034 is 3.4%. */
  readonly measures: DaysByMeasure
  readonly currency: string | null
  /** The day up to which the source counted its weeks, if it says so. */
  readonly today: string | null
  /** Why a measure can't be shown this year. */
  readonly notes?: ReadonlyMap<string, string>
  readonly lastYear?: GridLastYear
  /** What the source adds about its figures. */
  readonly sourceNotes?: readonly string[]
}

export type GridLastYear =
  | { readonly ok: false; readonly busy: boolean }
  | {
      readonly ok: true
      /** Each figure is dated by the week of this year that it stands beside. */
      readonly measures: DaysByMeasure
      /** Why a week has none, where the source says so. */
      readonly gapReason: (measure: string, weekStart: string) => string | null
    }

const EARLIEST_TODAY = '2000-01-01'

/** Nothing for a payload that can't be read week by week. */
export function readA2uiWeeklyGridDays(source: A2uiWeeklyGridSource, payload: unknown): WeeklyGridDays | null {
  const days = READERS[source](payload)
  return days && { ...days, today: todayOf(payload) }
}

const READERS: Readonly<Record<A2uiWeeklyGridSource, (payload: unknown) => Omit<WeeklyGridDays, 'today'> | null>> = {
  'shopify.orders': readOrders,
  'ga4.report': readGa4,
  'shopify.analytics': readAnalytics,
  'triple_whale.summary': (payload) => readWeeklyReport('triple_whale.summary', extractTripleWhaleSummary(payload)),
  'klaviyo.revenue': (payload) => readWeeklyReport('klaviyo.revenue', extractKlaviyoWeekly(payload)),
}

function todayOf(payload: unknown): string | null {
  const today = isRecord(payload) ? payload.today : null
  return typeof today === 'string' && isCalendarDate(today) && today >= EARLIEST_TODAY ? today : null
}

function readOrders(payload: unknown): Omit<WeeklyGridDays, 'today'> | null {
  if (!isRecord(payload) || !Array.isArray(payload.days)) return null
  const orders = extractShopifyOrders(payload)
  if (!orders) return null
  const daysOf = (measure: 'orderCount' | 'grossRevenue') =>
    orders.points.map((point) => ({ day: point.label, value: point[measure] }))
  const measures = new Map([
    ['orderCount', daysOf('orderCount')],
    ['grossRevenue', daysOf('grossRevenue')],
  ])
  return { grain: 'day', measures, currency: orders.currencies.length > 0 ? null : orders.currency }
}

function readGa4(payload: unknown): Omit<WeeklyGridDays, 'today'> | null {
  const report = extractGa4Report(payload)
  const date = report ? report.dimensionHeaders.indexOf('date') : -1
  // A week without some of its days would be too small.
  if (!report || date < 0 || isShortGa4Read(report)) return null
  const measures = report.metricHeaders.map((metric, index) => {
    const days = report.rows.map(({ dims, metrics }) => ({
      day: (dims[date] ?? '').replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3'),
      value: ga4NumericString(metrics[index] ?? ''),
    }))
    return [metric, days] as const
  })
  return { grain: 'day', measures: new Map(measures), currency: null }
}

function readAnalytics(payload: unknown): Omit<WeeklyGridDays, 'today'> | null {
  const data = extractShopifyAnalytics(payload)
  if (data?.grain !== 'week') return null
  const notes = new Map<string, string>()
  const measures = data.measures.map((measure) => {
    const raw = data.rows.map(({ period, values }) => ({ day: period, value: values[measure] ?? null }))
    if (!isShopifyAnalyticsRate(measure)) return [measure, raw] as const
    const line = raw.map(({ value }) => value)
    if (!shopifyAnalyticsRateLineStands(data.rateUnit, line)) notes.set(measure, SHOPIFY_ANALYTICS_UNKNOWN_RATE_NOTE)
    const days = raw.map(({ day, value }) => ({
      day,
      value: asFraction(shopifyAnalyticsRatePercent(value, data.rateUnit)),
    }))
    return [measure, days] as const
  })
  const lastYear = analyticsLastYear(data)
  return { grain: 'week', measures: new Map(measures), currency: null, notes, ...(lastYear && { lastYear }) }
}

function analyticsLastYear(data: ShopifyAnalyticsData): GridLastYear | null {
  const { compare, measures } = data
  if (!compare) return null
  if (!compare.ok) return { ok: false, busy: compare.busy }
  const byMeasure = measures.map((measure) => {
    const days = [...compare.byPeriod.keys()].map((period) => {
      const value = shopifyAnalyticsPriorYearValue(data, period, measure)?.value ?? null
      return { day: period, value: isShopifyAnalyticsRate(measure) ? asFraction(value) : value }
    })
    return [measure, days] as const
  })
  return {
    ok: true,
    measures: new Map(byMeasure),
    gapReason(name, weekStart) {
      const measure = measures.find((known) => known === name)
      const gap = measure && shopifyAnalyticsPriorYearValue(data, weekStart, measure)?.gap
      return gap ? `${capitalise(gap)}.` : null
    },
  }
}

function readWeeklyReport(
  source: A2uiWeeklyGridSource,
  report: WeeklyReport | null,
): Omit<WeeklyGridDays, 'today'> | null {
  if (!report) return null
  const { rows, currency, compare, notes = [] } = report
  const byMeasure = (
    entries: readonly { readonly day: string; readonly values: WeeklyReport['rows'][0]['values'] }[],
  ) =>
    new Map(
      report.measures.map((measure) => {
        const isRate = weeklyGridMeasureUnit(source, measure) === 'rate'
        const days = entries.map(({ day, values }) => {
          const value = values[measure] ?? null
          return { day, value: isRate ? asFraction(value) : value }
        })
        return [measure, days] as const
      }),
    )
  return {
    grain: 'week',
    measures: byMeasure(rows.map(({ period, values }) => ({ day: period, values }))),
    currency,
    sourceNotes: withoutFixedWeeksNote(notes),
    ...(compare && {
      lastYear: compare.ok
        ? {
            ok: true,
            measures: byMeasure([...compare.byPeriod].map(([day, { values }]) => ({ day, values }))),
            gapReason(_measure, weekStart) {
              const missing = compare.byPeriod.get(weekStart)?.missing
              return missing ? priorYearGapNote(new Set([missing]), '') || null : null
            },
          }
        : { ok: false, busy: false },
    }),
  }
}

function asFraction(percent: number | null): number | null {
  return percent === null ? null : percent / 100
}
