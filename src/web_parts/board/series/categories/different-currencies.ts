import { isMoneyColumn, payloadCurrencies } from '../../data/measures/column-facts'
import type { ChartMark } from './category-series'

/** Why the money under these columns can't share an axis: the payload or its rows name several currencies. */
export function differentCurrenciesRefusal(
  source: string,
  data: unknown,
  columns: readonly string[],
  mark: ChartMark,
): string | null {
  return columns.some((column) => isMoneyColumn(source, column)) ? severalCurrenciesReason(data, mark) : null
}

/** The same for money whose column has no name of its own. */
export function severalCurrenciesReason(data: unknown, mark: ChartMark): string | null {
  const currencies = payloadCurrencies(data)
  if (currencies.length === 0) return null
  const effect = mark === 'slices' ? 'they have no common total' : `their ${mark} cannot share one axis`
  return `These amounts are in different currencies (${currencies.join(', ')}), so ${effect}.`
}
