import { isCurrencyFreeMeasure, payloadCurrencies } from '../../data/measures/column-facts'
import type { ChartMark } from './category-series'

/** Why the money under these fields can't share an axis: the payload states several currencies. */
export function differentCurrenciesRefusal(data: unknown, keys: readonly string[], mark: ChartMark): string | null {
  const currencies = payloadCurrencies(data)
  if (currencies.length === 0 || keys.every(isCurrencyFreeMeasure)) return null
  const effect = mark === 'slices' ? 'they have no common total' : `their ${mark} cannot share one axis`
  return `These amounts are in different currencies (${currencies.join(', ')}), so ${effect}.`
}
