import type { MouseEvent, PointerEvent, ReactNode } from 'react'
import type { TableMenuItem } from './table-menu'
import type { TableColumn, TableSection, TableSummary } from './table-model'
import type { TableSort } from './use-column-sort'

/** Give `data` or `sections`. */
export type TableProps<Row> = {
  readonly ariaLabel: string
  readonly data?: readonly Row[]
  readonly sections?: readonly TableSection<Row>[]
  readonly columns: readonly TableColumn<Row>[]
  readonly getRowId: (row: Row) => string

  // Rows
  readonly rowHeight?: number
  readonly getRowHeight?: (row: Row, entryIndex: number) => number
  readonly rowClassName?: (row: Row) => string | undefined
  readonly loading?: boolean
  readonly skeletonRows?: number
  readonly emptyState?: ReactNode
  readonly summaryRow?: TableSummary

  // Frame
  /** Of the whole table, with its header. */
  readonly height?: number
  /** Pixels, or a length such as "calc(100dvh - 240px)". A long table needs this or `height`, or all rows are drawn. */
  readonly maxHeight?: number | string
  readonly minWidth?: number
  readonly className?: string
  /** Nothing in the table takes the focus, so the table itself does while it scrolls. */
  readonly readOnly?: boolean
  /** A last, empty column that takes the spare width. On by default. */
  readonly trailingFiller?: boolean
  readonly trailingTrackMinPx?: number
  /** Keeps the first column in place while the others scroll sideways. */
  readonly stickyLeadColumn?: boolean
  /** Draws the selection column as a margin. */
  readonly leadGutter?: boolean

  // Columns
  readonly resizable?: boolean
  readonly minColumnWidth?: number
  readonly onColumnResize?: (key: string, width: number) => void
  readonly reorderable?: boolean
  readonly onColumnOrderChange?: (keys: string[]) => void
  readonly sort?: TableSort | null
  readonly defaultSort?: TableSort | null
  readonly onSortChange?: (sort: TableSort | null) => void
  readonly clearSortInMenu?: boolean
  readonly onHideColumn?: (key: string) => void
  readonly onDeleteColumn?: (key: string, index: number) => void
  readonly onColumnRename?: (key: string, name: string) => void
  readonly addColumnItems?: readonly TableMenuItem[]
  readonly renderAddColumnControl?: () => ReactNode
  readonly headerUppercase?: boolean
  readonly headerDividers?: boolean
  /** "before" keeps room for the grip; otherwise it stands in the cell's padding. */
  readonly headerGripSeat?: 'padding' | 'before'

  // Selection
  readonly selectable?: boolean
  readonly selectedRowIds?: readonly string[]
  readonly defaultSelectedRowIds?: readonly string[]
  readonly onSelectionChange?: (ids: string[]) => void

  // What rows do
  readonly onRowActivate?: (id: string) => void
  readonly onRowPointerEnter?: (id: string, event: PointerEvent<HTMLElement>) => void
  readonly onRowPointerLeave?: (id: string, event: PointerEvent<HTMLElement>) => void
  readonly onRowClickCapture?: (id: string, event: MouseEvent<HTMLElement>) => void
  /** Gets the whole text after every change of it. */
  readonly onCellEdit?: (id: string, columnKey: string, text: string) => void
  readonly onInsertRow?: (index: number, side: 'before' | 'after') => void
  readonly onDeleteRow?: (id: string, index: number) => void

  // Moves of rows. They need `selectable`, and a `RowDndProvider` around the table.
  readonly rowReorderable?: boolean
  readonly canReorderRow?: (row: Row) => boolean
  /** Why this row can't be moved. */
  readonly rowReorderDisabledReason?: (row: Row) => string | undefined
  /** Why no row can be moved now. */
  readonly rowReorderLockedReason?: string
  /** The zone of a table without sections. */
  readonly rowScopeKey?: string
  readonly containerKey?: string
}
