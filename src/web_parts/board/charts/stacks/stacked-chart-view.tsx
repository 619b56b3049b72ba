import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { ChartLoading } from '../card/chart-loading'
import type { StackedBarChartProps } from './stacked-bar-chart'

const StackedBarChartView = lazyComponent(async () => (await import('./stacked-bar-chart')).StackedBarChartView)

/** With its legend. */
const STACKED_LOADING_HEIGHT = 210

/** Parts on top of each other, loaded when a board first needs them. */
export function StackedChartView(props: StackedBarChartProps) {
  return <StackedBarChartView {...props} fallback={<ChartLoading height={STACKED_LOADING_HEIGHT} />} />
}
