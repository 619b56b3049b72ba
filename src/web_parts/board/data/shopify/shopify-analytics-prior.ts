/*
 * Turns a value of Shopify's analytics into a figure to display, and a value of last year into
 * either a figure or a typed gap. `priorFigure` decides between the two and `priorGapClause` puts
 * a gap into words. `shopifyAnalyticsPriorYearValue` joins both for one period of a chart, and
 * hands back a bare number instead of a figure. Last year's rates are read in the unit of the
 * comparison, which is kept apart from this year's unit.
 */
import type { Figure } from '../../contract/figure-format'
import {
  isShopifyAnalyticsRate,
  SHOPIFY_ANALYTICS_MEASURE_LABELS,
  type ShopifyAnalyticsMeasure,
} from '../measures/shopify-analytics-measures'
import {
  type PriorMissing,
  type PriorRow,
  priorRowFor,
  priorValueStands,
  type RateUnit,
  SHOPIFY_ANALYTICS_RATE_DIGITS,
  type ShopifyAnalyticsCompare,
  type ShopifyAnalyticsData,
  type ShopifyAnalyticsGrain,
  shopifyAnalyticsRateLineStands,
  shopifyAnalyticsRatePercent,
} from './shopify-analytics'

/** Last year's figures, each with the reason why it can be missing. */

export const NO_ANALYTICS_FIGURE = '—'

/**
 * `missing` carries the reason given for a whole row, while `blank` is about one measure without a
 * value in a row that is otherwise usable.
 */
export type PriorGap =
  | { readonly kind: 'failed'; readonly busy: boolean }
  | { readonly kind: 'rate_unit' }
  | { readonly kind: 'blank'; readonly measure: ShopifyAnalyticsMeasure }
  | { readonly kind: 'missing'; readonly missing: PriorMissing }

type ReadCompare = Extract<ShopifyAnalyticsCompare, { ok: true }>

export function shopifyAnalyticsFigure(
  measure: ShopifyAnalyticsMeasure,
  value: number | null | undefined,
  rateUnit: RateUnit,
): Figure {
  if (!isShopifyAnalyticsRate(measure)) {
    // A count of 0 is a figure. Null, undefined, NaN and the infinities become the dash.
    return typeof value === 'number' && Number.isFinite(value)
      ? { value, format: 'number' }
      : { text: NO_ANALYTICS_FIGURE }
  }
  // The figure holds a percentage, not a fraction: 0.25 with the unit `fraction` becomes 25, and
  // 25 with `percent` stays as it is.
  const percent = shopifyAnalyticsRatePercent(value, rateUnit)
  if (percent === null) return { text: NO_ANALYTICS_FIGURE }
  return { value: percent, format: 'percent', fractionDigits: SHOPIFY_ANALYTICS_RATE_DIGITS }
}

export function priorFigure(
  compare: ReadCompare,
  prior: PriorRow,
  measure: ShopifyAnalyticsMeasure,
): { readonly figure: Figure; readonly gap: null } | { readonly figure: null; readonly gap: PriorGap } {
  const value = prior.values[measure] ?? null
  // The row's reason is checked before the blank value, so that the broader cause is the one
  // reported. Under `no_sessions` a count still stands and goes on to the checks below, while a
  // rate stops here.
  if (prior.missing && !priorValueStands(prior.missing, measure)) {
    return { figure: null, gap: { kind: 'missing', missing: prior.missing } }
  }
  if (value === null) return { figure: null, gap: { kind: 'blank', measure } }
  // Only this one value is judged. With an unknown unit a 0 passes, as it is 0 in either unit, and
  // 2.5 doesn't.
  if (isShopifyAnalyticsRate(measure) && !shopifyAnalyticsRateLineStands(compare.rateUnit, [value])) {
    return { figure: null, gap: { kind: 'rate_unit' } }
  }
  return { figure: shopifyAnalyticsFigure(measure, value, compare.rateUnit), gap: null }
}

/** In the middle of a sentence, without its full stop. */
export function priorGapClause(gap: PriorGap, grain: ShopifyAnalyticsGrain, which: 'this' | 'that'): string {
  if (gap.kind === 'failed') {
    return gap.busy
      ? 'Shopify is busy, so last year’s figures couldn’t be read'
      : 'last year’s figures couldn’t be read right now'
  }
  if (gap.kind === 'rate_unit') return 'last year’s rate unit couldn’t be confirmed'
  if (gap.kind === 'blank') {
    const label = SHOPIFY_ANALYTICS_MEASURE_LABELS[gap.measure].toLowerCase()
    return `Shopify reported no ${label} for ${which} ${grain} last year`
  }
  // The record is keyed by `PriorMissing`, so a new reason without words here is a type error.
  const clauses: Readonly<Record<PriorMissing, string>> = {
    no_such_week: 'last year had no week 53 to compare with',
    not_returned: `Shopify returned no figures for ${which} ${grain} last year`,
    no_sessions: `no sessions were recorded for ${which} ${grain} last year`,
    outside_range: 'last year’s range was too long to read in one go',
  }
  return clauses[gap.missing]
}

export type PriorYearValue = {
  /** A percentage for a rate. */
  readonly value: number | null
  /**
   * Kept beside a gap too, if the comparison names the period.
   */
  readonly priorPeriod: string | null
  readonly gap: string | null
}

/** Last year's value of one period, to be drawn beside it. A rate's unit is judged for the whole line. */
export function shopifyAnalyticsPriorYearValue(
  { compare, grain }: ShopifyAnalyticsData,
  period: string,
  measure: ShopifyAnalyticsMeasure,
): PriorYearValue | null {
  // Null says that last year wasn't asked for. A failed comparison is a value with a gap instead.
  if (!compare) return null
  const without = (gap: PriorGap, priorPeriod: string | null): PriorYearValue => {
    return { value: null, priorPeriod, gap: priorGapClause(gap, grain, 'that') }
  }
  if (!compare.ok) return without({ kind: 'failed', busy: compare.busy }, null)
  const prior = priorRowFor(compare, period)
  const { priorPeriod } = prior
  const isRate = isShopifyAnalyticsRate(measure)
  // Takes in every row of last year, not just this period. With an unknown unit, a line of 0 and
  // 2.5 loses its 0 as well, though `priorFigure` alone would keep it. The check comes before the
  // row's own reason, so each period of such a line reports the unit.
  const line = [...compare.byPeriod.values()].map((row) => row.values[measure])
  if (isRate && !shopifyAnalyticsRateLineStands(compare.rateUnit, line)) {
    return without({ kind: 'rate_unit' }, priorPeriod)
  }
  const { gap } = priorFigure(compare, prior, measure)
  if (gap) return without(gap, priorPeriod)
  const raw = prior.values[measure] ?? null
  const value = isRate ? shopifyAnalyticsRatePercent(raw, compare.rateUnit) : raw
  return value === null ? without({ kind: 'blank', measure }, priorPeriod) : { value, priorPeriod, gap: null }
}
