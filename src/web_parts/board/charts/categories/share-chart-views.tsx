import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { CategoryChartLoading } from './category-cards'
import type { ShareChartProps } from './share-charts'

const PieChart = lazyComponent(async () => (await import('./category-charts')).CATEGORY_CHARTS.PieChart)
const DonutChart = lazyComponent(async () => (await import('./category-charts')).CATEGORY_CHARTS.DonutChart)

/** The shares of a total. */
export function PieChartView(props: ShareChartProps) {
  return <PieChart {...props} fallback={<CategoryChartLoading />} />
}

/** The same as a ring, with the total in its hole. */
export function DonutChartView(props: ShareChartProps) {
  return <DonutChart {...props} fallback={<CategoryChartLoading />} />
}
