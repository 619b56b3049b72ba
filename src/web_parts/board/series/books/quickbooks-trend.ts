/*
 * Draws one total of a profit and loss as a trend by month. The wording of the metric is matched
 * to the nearest total, so an unclear one still gives a chart, of net.
 */
import { isRecord } from '../../contract/bound-answer'
import type { TrendPoint, TrendSeries } from '../trends/trend-series'
import { figureAt, isProfitAndLoss } from './monthly-pnl'
import { quickbooksPnlLineNearestTotal } from './pnl-lines'

/** One total of the books by month. A month without activity on it is 0. */
export function fromQuickbooksProfitAndLoss(data: unknown, metric?: string | null): TrendSeries | null {
  if (!isProfitAndLoss(data)) return null
  const { months, series, currency } = data
  if (!Array.isArray(months) || !isRecord(series)) return null
  const line = quickbooksPnlLineNearestTotal(metric)
  const total = (key: string, place: number) => figureAt(series[key], place) ?? 0
  // Net is worked out only where the server sends no list of it. A list with gaps is still used,
  // and its gaps count as 0.
  const isWorkedOut = line === 'net' && !Array.isArray(series.net)
  const points = months.flatMap((label: unknown, place): TrendPoint[] => {
    // A month that is no text is skipped, but `place` still counts it, so later months keep their
    // own figures.
    if (typeof label !== 'string') return []
    const value = isWorkedOut ? total('income', place) - total('expenses', place) : total(line, place)
    return [{ label, value }]
  })
  if (points.length === 0) return null
  return { points, isMoney: true, currency: typeof currency === 'string' ? currency : null, unit: line }
}
