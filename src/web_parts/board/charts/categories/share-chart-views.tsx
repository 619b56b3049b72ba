import type { CategorySeries } from '../../series/categories/category-series'
import { A2uiPrintUnsupported } from '../card/card-notes'

type ShareChartViewProps = { readonly title: string; readonly series: CategorySeries }

// Not built yet.
export function PieChartView({ title }: ShareChartViewProps) {
  return <A2uiPrintUnsupported title={title} />
}

// Not built yet.
export function DonutChartView({ title }: ShareChartViewProps) {
  return <A2uiPrintUnsupported title={title} />
}
