/*
 * Builds a weekly table of sales, ad spend and the ratios between them, with last year's weeks
 * beside it when lastYearOf finds them. The chosen days are first turned into whole weeks, the
 * ledger's days are grouped by week, and figureOf works out each measure for a group. Both years
 * go through figuresOf, so they hold the same measures.
 */
import {
  isTripleWhaleSummaryMetric,
  TRIPLE_WHALE_SUMMARY_METRICS,
  type TripleWhaleSummaryMetric,
} from '../../../../../src/web_parts/board/series/trends/weekly-report'
import { type BoardSource, bound } from '../../board-source'
import { lastYearOf, wholeWeeksOf } from '../../earlier-periods'
import { byPeriod, storesToRead } from '../../shop/shop-figures'
import { type Days, revenueCents, type ShopDay, shopLedger } from '../../shop/shop-ledger'
import { adSpendCents } from '../../shop/shop-marketing'

export const SOURCE: BoardSource = {
  id: 'triple_whale.summary',
  read(read) {
    const ledger = shopLedger(read.state)
    const { days, record } = wholeWeeksOf(read.days, ledger.today())
    const stores = storesToRead(read)
    const daysOf = (range: Days) => ledger.days(range, stores)
    const asked: readonly unknown[] = Array.isArray(read.params.measures) ? read.params.measures : []
    // Drops what is not a text or not a known metric. If nothing is left, the full list is used
    // instead of answering with empty rows.
    const named = asked.filter((id): id is string => typeof id === 'string').filter(isTripleWhaleSummaryMetric)
    const measures = named.length > 0 ? named : TRIPLE_WHALE_SUMMARY_METRICS
    const figuresOf = (of: readonly ShopDay[]) =>
      Object.fromEntries(measures.map((measure) => [measure, figureOf(measure, of)]))
    const rows = byPeriod(daysOf(days), 'week').map(([period, of]) => ({ period, ...figuresOf(of) }))
    const periods = rows.map(({ period }) => period)
    // Needs the periods of the finished rows, so it has to come after them.
    const lastYear = lastYearOf(read, 'week', periods, (range) => figuresOf(daysOf(range)))
    // A week of last year that has no values gets an empty object in place of null in the
    // comparison.
    return bound({
      source: 'triple_whale.summary',
      grain: 'week',
      today: ledger.today(),
      since: days.start,
      until: days.end,
      currency: 'EUR',
      measures,
      rows,
      ...record,
      ...(lastYear && {
        compare: { ok: true, ...lastYear, rows: lastYear.rows.map((row) => ({ ...row, values: row.values ?? {} })) },
      }),
    })
  },
}

/** The ratios are worked out of the sums of the whole time. */
export function figureOf(metric: TripleWhaleSummaryMetric, days: readonly ShopDay[]): number | null {
  // Adds up whole cents and divides once at the end, so fractions of a euro do not gather rounding
  // errors.
  const sum = (centsOf: (day: ShopDay) => number) => days.reduce((cents, day) => cents + centsOf(day), 0) / 100
  const spend = sum(adSpendCents)
  if (metric === 'ad_spend') return spend
  const sales = sum((day) => revenueCents(day.orders))
  if (metric === 'total_sales') return sales
  // Only ratios are left from here on, and all of them divide by the spend; null says that there
  // is no ratio, which differs from a ratio of 0.
  if (spend === 0) return null
  const newSales = sum((day) => revenueCents(day.orders.filter(({ isFirst }) => isFirst)))
  // Sales of 900 on a spend of 400 give 2.25 for both blended_roas and mer, and 500 from first
  // orders gives a new_customer_roas of 1.25.
  const earned = { blended_roas: sales, new_customer_roas: newSales, mer: sales }[metric]
  return Math.round((earned / spend) * 100) / 100
}
