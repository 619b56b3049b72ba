import { A2uiPrintUnsupported } from '../charts/card/card-notes'
import type { DataViewProps } from './data-view-props'

/** The view that a source has for a figure, a table, or what no chart can show. */
// Not built yet.
export function DataViewBody({ title = '' }: DataViewProps) {
  return <A2uiPrintUnsupported title={title} />
}
