import { formatMetricValue } from '../../charts/figure-format'
import type { ValueFormat } from './category-series'

/** The text of one value of a series. */
export function formatCategoryMeasureValue({ format, currency, decimals }: ValueFormat, value: number): string {
  if (format === 'currency') return formatMetricValue(value, format, currency)
  return formatMetricValue(value, format, undefined, format === 'percent' ? decimals : undefined)
}
