import type { TrendCompareRequest } from '../../series/trends/trend-compare-request'
import type { TrendSeries } from '../../series/trends/trend-series'
import { A2uiPrintUnsupported } from '../card/card-notes'

export type TrendChartViewProps = {
  readonly title: string
  readonly series: TrendSeries
  readonly variant?: 'bars' | 'area'
  readonly compare?: TrendCompareRequest | null | undefined
  readonly layout?: 'line' | undefined
}

// Not built yet.
export function TrendChartView({ title }: TrendChartViewProps) {
  return <A2uiPrintUnsupported title={title} />
}
