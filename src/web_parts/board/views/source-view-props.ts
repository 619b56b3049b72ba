import type { TableTotalsRequest } from '../tables/resolve-table-totals'
import type { TableRowShapeRequest } from '../tables/table-sort'
import type { DataViewProps } from './data-view-props'

/** What the views of a source get: the card's own options, worked out for tables. */
export type SourceViewProps = Omit<DataViewProps, 'title' | 'totals'> & {
  readonly title: string
  readonly totals: TableTotalsRequest | null
  readonly shape: TableRowShapeRequest | undefined
}

/** What a board can ask of every table of rows. */
export type TableOptions = Pick<SourceViewProps, 'title' | 'colorScale' | 'changeColumns' | 'shape'>
