/*
 * Builds rows of visit and customer measures by period, with comparisons against a benchmark and
 * last year. COUNTS reads one number from a day, and figureOf adds it up over a group of days or
 * divides two such sums for a rate. With a weekly grain the chosen days are first replaced by
 * whole weeks, and the rows and comparisons then use that range.
 */
import {
  isShopifyAnalyticsRate,
  RATE_COUNT,
  SHOPIFY_ANALYTICS_MEASURES,
  type ShopifyAnalyticsMeasure,
} from '../../../../../src/web_parts/board/data/measures/shopify-analytics-measures'
import { type BoardSource, bound } from '../../board-source'
import { lastYearOf, wholeWeeksOf } from '../../earlier-periods'
import { byPeriod, comparisonsOf, grainOf, storesToRead } from '../../shop/shop-figures'
import { type Days, type ShopDay, shopLedger } from '../../shop/shop-ledger'

/**
 * Leaves the rates out, so the compiler demands a reader in COUNTS for each measure that is not a
 * rate.
 */
type Count = Exclude<ShopifyAnalyticsMeasure, keyof typeof RATE_COUNT>

const COUNTS: Readonly<Record<Count, (day: ShopDay) => number>> = {
  sessions: (day) => day.sessions,
  added_to_cart: (day) => day.addedToCart,
  reached_checkout: (day) => day.reachedCheckout,
  completed_checkout: (day) => day.orders.length,
  // Counts orders, not people. Together with returning_customers it adds up to completed_checkout.
  new_customers: (day) => day.orders.filter((order) => order.isFirst).length,
  returning_customers: (day) => day.orders.filter((order) => !order.isFirst).length,
}

export const SOURCE: BoardSource = {
  id: 'shopify.analytics',
  read(read) {
    const grain = grainOf(read)
    const ledger = shopLedger(read.state)
    const weeks = grain === 'week' ? wholeWeeksOf(read.days, ledger.today()) : null
    const range = weeks?.days ?? read.days
    const stores = storesToRead(read)
    const daysOf = (of: Days) => ledger.days(of, stores)
    const { measures } = read.params
    // Without a list of measures, all of them are read. The known list is filtered rather than the
    // request, which keeps a fixed order and drops duplicates and unknown names.
    const asked: readonly unknown[] = Array.isArray(measures) ? measures : SHOPIFY_ANALYTICS_MEASURES
    // The counts behind a rate come with it, since the rate of several periods is worked out of them.
    const measuresRead = SHOPIFY_ANALYTICS_MEASURES.filter(
      (measure) =>
        asked.includes(measure) ||
        measure === 'sessions' ||
        asked.some((rate) => typeof rate === 'string' && isShopifyAnalyticsRate(rate) && RATE_COUNT[rate] === measure),
    )
    const figuresOf = (of: readonly ShopDay[]) =>
      Object.fromEntries(measuresRead.map((measure) => [measure, figureOf(measure, of)]))
    const rows = byPeriod(daysOf(range), grain).map(([period, of]) => ({ period, ...figuresOf(of) }))
    const periods = rows.map(({ period }) => period)
    // The comparisons get a rate as a percentage while the rows keep the fraction, so 0.032
    // becomes 3.2 here. Null has to be caught first, since null * 100 would be 0 in JavaScript.
    const changeOf = (measure: ShopifyAnalyticsMeasure) => {
      const isRate = isShopifyAnalyticsRate(measure)
      const of = (period: Days) => {
        const value = figureOf(measure, daysOf(period))
        return value === null || !isRate ? value : value * 100
      }
      return [measure, { unit: isRate ? 'rate' : 'count', of }]
    }
    const lastYear = lastYearOf(read, grain, periods, (of) => figuresOf(daysOf(of)))
    return bound({
      source: 'shopify.analytics',
      grain,
      since: range.start,
      until: range.end,
      rate_unit: 'fraction',
      measures: measuresRead,
      rows,
      ...comparisonsOf(Object.fromEntries(measuresRead.map(changeOf)), range, read.benchmark, 'EUR'),
      ...weeks?.record,
      ...(lastYear && { compare: { ok: true, rate_unit: 'fraction', ...lastYear } }),
    })
  },
}

export function figureOf(measure: ShopifyAnalyticsMeasure, days: readonly ShopDay[]): number | null {
  const sum = (count: Count) => days.reduce((all, day) => all + COUNTS[count](day), 0)
  if (!isShopifyAnalyticsRate(measure)) return sum(measure)
  const sessions = sum('sessions')
  // Dividing the sums lets busy days weigh more than an average of daily rates would. 30 checkouts
  // in 1200 sessions give 0.025, and no sessions give null.
  return sessions > 0 ? sum(RATE_COUNT[measure]) / sessions : null
}
