import type { ReactNode } from 'react'
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { ChartLoading } from '../card/chart-loading'
import type { LineChartProps } from './line-chart'

const LineChart = lazyComponent(async () => (await import('./line-chart')).LineChart)

/** With its legend. */
const LINE_CHART_LOADING_HEIGHT = 210

export type LineChartViewProps = Omit<LineChartProps, 'table'> & {
  /** Shown when the data can't be drawn as lines. */
  readonly fallback: ReactNode
}

/** Several measures over time, or one measure of each store or client. */
export function LineChartView({ fallback, ...props }: LineChartViewProps) {
  return <LineChart {...props} table={fallback} fallback={<ChartLoading height={LINE_CHART_LOADING_HEIGHT} />} />
}
