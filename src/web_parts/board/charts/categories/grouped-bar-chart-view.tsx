import type { ReactNode } from 'react'
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { ChartLoading } from '../card/chart-loading'
import { CategoryChartLoading } from './category-cards'
import type { GroupedBarChartProps } from './grouped-bar-chart'

const GroupedBarChart = lazyComponent(async () => (await import('./category-charts')).CATEGORY_CHARTS.GroupedBarChart)
const UprightGroupedBarChart = lazyComponent(
  async () => (await import('./category-charts')).CATEGORY_CHARTS.UprightGroupedBarChart,
)

/** With its legend. */
const UPRIGHT_LOADING_HEIGHT = 230

export type GroupedBarChartViewProps = Omit<GroupedBarChartProps, 'table'> & {
  /** Shown when the data can't be drawn as groups. */
  readonly fallback: ReactNode
}

/** Several measures for each category, as sideways bars. */
export function GroupedBarChartView({ fallback, ...props }: GroupedBarChartViewProps) {
  return <GroupedBarChart {...props} table={fallback} fallback={<CategoryChartLoading />} />
}

/** The same as upright bars over a number scale. */
export function UprightGroupedBarChartView({ fallback, ...props }: GroupedBarChartViewProps) {
  return <UprightGroupedBarChart {...props} table={fallback} fallback={<UprightGroupedBarChartLoading />} />
}

function UprightGroupedBarChartLoading() {
  return <ChartLoading height={UPRIGHT_LOADING_HEIGHT} />
}
