import { formatDurationSeconds, formatMetricValue } from '../../contract/figure-format'
import type { ValueFormat } from './category-series'

/** The text of one value of a series. */
export function formatCategoryMeasureValue({ format, currency, decimals }: ValueFormat, value: number): string {
  return format === 'duration' ? formatDurationSeconds(value) : formatMetricValue(value, format, currency, decimals)
}
