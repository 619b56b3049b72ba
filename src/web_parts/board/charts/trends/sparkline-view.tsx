import type { TrendSeries } from '../../series/trends/trend-series'
import { A2uiPrintUnsupported } from '../card/card-notes'

// Not built yet.
export function SparklineView({ title }: { readonly title: string; readonly series: TrendSeries }) {
  return <A2uiPrintUnsupported title={title} />
}
