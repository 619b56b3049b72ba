import { formatMetricValue } from '../../contract/figure-format'
import type { MeasureSeries } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import { shopifyOrdersSliceOrders } from '../../series/stores/store-series'
import { CHART_CHIP_ORDERS_LABEL } from '../plot/chart-hover-chip'

/** What the lines say at one date. `gap` stands for a missing value. */
export function readoutFor(label: string, series: readonly MeasureSeries[], index: number, gap: string): string {
  return [label, ...valueLines(series, index, gap)].join(' · ')
}

/** The same on a line each. A single store also says how many orders are behind its revenue. */
export function stackedReadoutFor(label: string, series: readonly MeasureSeries[], index: number, gap: string): string {
  const lines = [label, ...valueLines(series, index, gap)]
  const orders = series.length === 1 ? shopifyOrdersSliceOrders(series[0]?.slices[index]) : null
  if (orders !== null) lines.push(`${CHART_CHIP_ORDERS_LABEL}: ${formatMetricValue(orders, 'number', undefined, 0)}`)
  return lines.join(CHART_READOUT_SEPARATOR)
}

function valueLines(series: readonly MeasureSeries[], index: number, gap: string): string[] {
  return series.map((measure) => {
    const value = measure.slices[index]?.value ?? null
    return `${measure.measure}: ${value === null ? gap : formatCategoryMeasureValue(measure, value)}`
  })
}
