/*
 * Holds two pieces that the category charts share: the placeholder while their code loads, and the
 * total with its label under a chart.
 */
import type { CategorySeries } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { ChartLoading } from '../card/chart-loading'
import { totalLabel } from './category-values'

const CATEGORY_CHART_LOADING_HEIGHT = 180

export function CategoryChartLoading() {
  return <ChartLoading height={CATEGORY_CHART_LOADING_HEIGHT} />
}

interface ChartSummaryProps {
  readonly series: CategorySeries
  /** Nothing where the values have none. */
  readonly total: number | null
}

/**
 * Only null hides the total. A total of 0 is a figure and is shown.
 */
export function ChartSummary({ series, total }: ChartSummaryProps) {
  if (total === null) return null
  return (
    <div className="mt-3">
      <p className="wrap-anywhere text-primary tabular-nums type-strong">{formatCategoryMeasureValue(series, total)}</p>
      <p className="text-muted type-caption">{totalLabel(series)}</p>
    </div>
  )
}
