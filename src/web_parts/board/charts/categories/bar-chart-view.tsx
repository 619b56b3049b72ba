/*
 * Loads the bar chart's code through a dynamic import, with a loading card as its fallback.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import type { BarChartProps } from './bar-chart'
import { CategoryChartLoading } from './category-cards'

/**
 * `BarChartProps` is a type import, so it pulls in no chart code.
 */
const BarChart = lazyComponent(async () => (await import('./category-charts')).CATEGORY_CHARTS.BarChart)

/** One measure by category, as bars. */
export function BarChartView(props: BarChartProps) {
  return <BarChart {...props} fallback={<CategoryChartLoading />} />
}
