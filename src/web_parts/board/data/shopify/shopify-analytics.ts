import { isRecord } from '../../contract/bound-answer'
import { numberOrNull } from '../../contract/payload-readers'
import {
  isShopifyAnalyticsRate,
  SHOPIFY_ANALYTICS_MEASURES,
  type ShopifyAnalyticsMeasure,
} from '../measures/shopify-analytics-measures'

/** Shopify's own figures by day, week or month, and those of a year before. */
export type ShopifyAnalyticsData = {
  readonly grain: ShopifyAnalyticsGrain
  /** In the order of `SHOPIFY_ANALYTICS_MEASURES`. */
  readonly measures: readonly ShopifyAnalyticsMeasure[]
  /** In the order of time. */
  readonly rows: readonly { readonly period: string; readonly values: MeasureValues }[]
  readonly rateUnit: RateUnit
  /** Only when last year was asked for. */
  readonly compare?: ShopifyAnalyticsCompare
}

export type ShopifyAnalyticsGrain = 'day' | 'week' | 'month'
export type MeasureValues = Readonly<Partial<Record<ShopifyAnalyticsMeasure, number | null>>>
/** "percent" is 0 to 100, "fraction" 0 to 1. A rate of an unknown unit isn't shown, unless it is 0. */
export type RateUnit = 'percent' | 'fraction' | 'unknown'

export type ShopifyAnalyticsCompare =
  | { readonly ok: false; readonly busy: boolean }
  | {
      readonly ok: true
      readonly rateUnit: RateUnit
      /** Last year's figures, by the period of this year that they stand beside. */
      readonly byPeriod: ReadonlyMap<string, PriorRow>
    }

export type PriorRow = {
  readonly priorPeriod: string | null
  readonly missing: PriorMissing | null
  readonly values: MeasureValues
}

const PRIOR_MISSING = ['no_such_week', 'not_returned', 'no_sessions', 'outside_range'] as const
export type PriorMissing = (typeof PRIOR_MISSING)[number]

const GRAINS: readonly ShopifyAnalyticsGrain[] = ['day', 'week', 'month']

export function extractShopifyAnalytics(data: unknown): ShopifyAnalyticsData | null {
  if (!isRecord(data) || data.source !== 'shopify.analytics') return null
  const { rows, measures: read } = data
  const grain = GRAINS.find((known) => known === data.grain)
  if (!grain || !Array.isArray(rows) || !Array.isArray(read)) return null
  const measures = SHOPIFY_ANALYTICS_MEASURES.filter((measure) => read.includes(measure))
  return {
    grain,
    measures,
    rows: rows
      .flatMap((row: unknown) =>
        isRecord(row) && typeof row.period === 'string'
          ? [{ period: row.period, values: valuesOf(row, measures) }]
          : [],
      )
      .sort((a, b) => (a.period < b.period ? -1 : a.period > b.period ? 1 : 0)),
    rateUnit: narrowRateUnit(data.rate_unit),
    ...('compare' in data && { compare: extractCompare(data.compare, measures) }),
  }
}

function extractCompare(block: unknown, measures: readonly ShopifyAnalyticsMeasure[]): ShopifyAnalyticsCompare {
  if (!isRecord(block) || block.ok !== true || !Array.isArray(block.rows)) {
    return { ok: false, busy: isRecord(block) && block.ok === false && block.reason === 'throttled' }
  }
  const byPeriod = new Map<string, PriorRow>()
  for (const row of block.rows as readonly unknown[]) {
    if (!isRecord(row) || typeof row.period !== 'string') continue
    const priorPeriod = typeof row.prior_period === 'string' ? row.prior_period : null
    const named = PRIOR_MISSING.find((reason) => reason === row.missing)
    const values = valuesOf(isRecord(row.values) ? row.values : {}, measures)
    byPeriod.set(row.period, { priorPeriod, missing: named ?? (priorPeriod === null ? 'not_returned' : null), values })
  }
  return { ok: true, rateUnit: narrowRateUnit(block.rate_unit), byPeriod }
}

/** The digits after the point of every rate. */
export const SHOPIFY_ANALYTICS_RATE_DIGITS = 1

/** A rate as a percentage. Nothing for a missing one, and for one whose unit isn't known. */
export function shopifyAnalyticsRatePercent(value: number | null | undefined, unit: RateUnit): number | null {
  if (value === null || value === undefined) return null
  if (unit === 'unknown') return value === 0 ? 0 : null
  return unit === 'percent' ? value : value * 100
}

/** Whether a rate can be drawn: its unit is known, or all its values are 0. */
export function shopifyAnalyticsRateLineStands(
  unit: RateUnit,
  values: readonly (number | null | undefined)[],
): boolean {
  return unit !== 'unknown' || values.every((value) => !value)
}

/** Whether a figure of last year holds beside the reason that something is missing there. */
export function priorValueStands(reason: PriorMissing | null, measure: ShopifyAnalyticsMeasure): boolean {
  return reason === null || (reason === 'no_sessions' && !isShopifyAnalyticsRate(measure))
}

/** A period that the answer doesn't list wasn't returned. */
export function priorRowFor(compare: Extract<ShopifyAnalyticsCompare, { ok: true }>, period: string): PriorRow {
  return compare.byPeriod.get(period) ?? { priorPeriod: null, missing: 'not_returned', values: {} }
}

export function narrowRateUnit(unit: unknown): RateUnit {
  return unit === 'percent' || unit === 'fraction' ? unit : 'unknown'
}

function valuesOf(row: Readonly<Record<string, unknown>>, measures: readonly ShopifyAnalyticsMeasure[]): MeasureValues {
  return Object.fromEntries(measures.map((measure) => [measure, numberOrNull(row[measure])]))
}
