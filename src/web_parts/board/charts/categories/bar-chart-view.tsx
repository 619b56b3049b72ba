import type { CategorySeries } from '../../series/categories/category-series'
import { A2uiPrintUnsupported } from '../card/card-notes'

type BarChartViewProps = {
  readonly title: string
  readonly series: CategorySeries
  readonly look?: 'track' | undefined
}

// Not built yet.
export function BarChartView({ title }: BarChartViewProps) {
  return <A2uiPrintUnsupported title={title} />
}
