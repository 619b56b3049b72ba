/*
 * Puts the open deals into six monthly buckets from the current UTC month on, each with its full
 * value and its value weighted by chance. It answers with the buckets alone, without totals.
 */
import { monthLabel, shiftMonth } from '../../../../src/renderer/shared/dates/day-text'
import { type BoardSource, bound } from '../board-source'
import { OPEN_DEALS } from '../sales-pipeline'

const MONTHS = 6

/** The open deals by the month in which they should be decided, whole and weighted by their chances. */
export const SOURCE: BoardSource = {
  id: 'hubspot.sales_forecast',
  read({ state }) {
    const now = new Date(state.now())
    const buckets = Array.from({ length: MONTHS }, (_, closesIn) => {
      // The month is passed counted from 1, while getUTCMonth counts from 0.
      const { year, month } = shiftMonth(now.getUTCFullYear(), now.getUTCMonth() + 1, closesIn)
      // A deal that closes six or more months ahead is in no bucket.
      const deals = OPEN_DEALS.filter((deal) => deal.closesIn === closesIn)
      return {
        label: monthLabel(year, month),
        pipelineValue: deals.reduce((sum, { value }) => sum + value, 0),
        forecastValue: Math.round(deals.reduce((sum, { value, chance }) => sum + value * chance, 0)),
      }
    })
    return bound({ source: 'hubspot.sales_forecast', currency_code: 'EUR', buckets })
  },
}
