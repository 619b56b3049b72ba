import { A2uiPrintUnsupported } from '../charts/card/card-notes'
import { isTabularSourceId } from '../data/datasets/tabular-sources'
import type { DataViewProps } from './data-view-props'
import { DatasetView } from './dataset-view'

/** The view that a source has for a figure, a table, or what no chart can show. */
// Not built yet: the views of connected tools.
export function DataViewBody(props: DataViewProps) {
  const { title = '', source } = props
  return isTabularSourceId(source) ? <DatasetView {...props} /> : <A2uiPrintUnsupported title={title} />
}
