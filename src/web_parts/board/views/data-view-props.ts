import type { DataViewKind } from '../contract/chart-fallback'
import type { DatasetAggregation } from '../data/datasets/dataset-aggregations'
import type { TrendCompareRequest } from '../series/trends/trend-compare-request'
import type { A2uiBarLook } from '../spec/catalogue/category-chart-nodes'
import type { A2uiComponentOf } from '../spec/catalogue/component-schema'

type Table = A2uiComponentOf<'DataTable'>

/** The input of `DataView`, and of every view of a connected tool. */
export type DataViewProps = {
  readonly kind: DataViewKind
  /** Empty when no source is known. */
  readonly source: string
  /** The payload, with the card's row filter applied. */
  readonly data: unknown
  readonly title?: string | undefined
  readonly params?: Readonly<Record<string, unknown>> | undefined

  /** The measure of a chart, and its category axis or time bucket. */
  readonly metric?: string | undefined
  readonly groupBy?: string | undefined
  readonly compare?: TrendCompareRequest | undefined
  readonly trendLayout?: 'line' | undefined
  readonly barLook?: A2uiBarLook | undefined

  /** For a card with one figure. The columns belong to spreadsheets. */
  readonly measure?: string | undefined
  readonly format?: string | undefined
  readonly column?: string | undefined
  readonly aggregate?: DatasetAggregation | undefined
  readonly compareColumn?: string | undefined
  readonly compareSwitch?: 'on' | 'off' | null | undefined

  /** The id of a table's component. */
  readonly tableId?: string | undefined
} & { readonly [Option in TableOption]?: Table[Option] }

export type TableOption =
  | 'columns'
  | 'totals'
  | 'colorScale'
  | 'changeColumns'
  | 'rowTintBy'
  | 'limit'
  | 'sortBy'
  | 'order'
  | 'rates'
  | 'rowGroups'
  | 'layout'
  | 'shareOf'
