/*
 * Sorts the open deals into six monthly buckets, beginning with the current UTC month, and answers
 * with the buckets and their totals. The clock is the state's own, so the labels move with it
 * while the deals keep their distance in months.
 */
import { formatYmd, monthLabel, shiftMonth } from '../../../../../src/renderer/shared/dates/day-text'
import { type BoardSource, bound } from '../../board-source'
import { OPEN_DEALS } from '../../sales-pipeline'

const MONTHS = 6

/** The open deals by the month in which they should be decided, whole and weighted by their chances. */
export const SOURCE: BoardSource = {
  id: 'hubspot.sales_forecast',
  read({ state }) {
    const now = new Date(state.now())
    // The index is the number of months ahead and is matched against `closesIn`; 0 is the current
    // month. A month without deals keeps its bucket, with zeros.
    const buckets = Array.from({ length: MONTHS }, (_, closesIn) => {
      // getUTCMonth counts from 0, hence the 1 added: December comes out as 11 and is passed on as
      // 12.
      const { year, month } = shiftMonth(now.getUTCFullYear(), now.getUTCMonth() + 1, closesIn)
      const deals = OPEN_DEALS.filter((deal) => deal.closesIn === closesIn)
      return {
        period: formatYmd(year, month, 1).slice(0, 7),
        label: monthLabel(year, month),
        dealCount: deals.length,
        pipelineValue: deals.reduce((sum, { value }) => sum + value, 0),
        forecastValue: Math.round(deals.reduce((sum, { value, chance }) => sum + value * chance, 0)),
      }
    })
    // Adds up values already rounded per month, so the total equals the sum of the forecasts
    // shown.
    const sum = (key: 'pipelineValue' | 'forecastValue') => buckets.reduce((all, bucket) => all + bucket[key], 0)
    return bound({
      ...{ source: 'hubspot.sales_forecast', horizon: 'monthly', currency_code: 'USD', buckets },
      projected_revenue: sum('forecastValue'),
      pipeline_value: sum('pipelineValue'),
      deal_count: OPEN_DEALS.length,
    })
  },
}
