/*
 * Puts the table together from the caller's props. The columns are ordered first; the rows become
 * entries with ids, are sorted, and then become body items with heights, of which the virtual list
 * picks those to draw. Each step takes the result of the one before, so their order matters.
 * Selection, resizing, moves of rows and the row handle have hooks of their own, whose results go
 * to the header, the body and the frame. What rows share is kept in one memoized context, which
 * keeps a change elsewhere from rendering them all.
 */
import { type CSSProperties, useCallback, useMemo, useRef, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { useOverflows } from '../../renderer/shared/layout/use-overflows'
import { useVirtualItems } from '../../renderer/shared/layout/use-virtual-items'
import { useLatest } from '../../renderer/shared/use-latest'
import { useColumnReorder } from './columns/column-order'
import { type MenuRow, RowHandle, useMenuRow } from './row-handle'
import { useRowDndTable } from './rows/use-row-dnd-table'
import { SectionedBody, SkeletonRows, TableSummaryRow } from './table-body'
import { FROZEN_LEAD_WIDTH, TableHeader } from './table-header'
import {
  bodyItemsOf,
  memberOf,
  rowItemKey,
  type TableBodyItem,
  type TableColumn,
  type TableRowEntry,
} from './table-model'
import type { TableProps } from './table-props'
import type { RowContext } from './table-row'
import { type ColumnWidths, SELECT_COLUMN_PX, tableFloorPx, useColumnResize, widthInForce } from './use-column-resize'
import { useColumnSort } from './use-column-sort'
import { useRowSelection } from './use-row-selection'

const ROW_HEIGHT_PX = 40
const MIN_COLUMN_PX = 80
const SKELETON_ROWS = 5

/**
 * Outside the component, so that the virtual list gets the same function in every render.
 */
const sizeOf = ({ size }: TableBodyItem) => size

/** A table of any length: only the rows in view are drawn. Its ground is that of a card, or `--table-ground`. */
export function Table<Row>(props: TableProps<Row>) {
  const { ariaLabel, columns, sections, loading, emptyState, summaryRow, skeletonRows = SKELETON_ROWS } = props
  const { rowHeight = ROW_HEIGHT_PX, getRowHeight, minColumnWidth = MIN_COLUMN_PX, trailingTrackMinPx } = props
  const { selectable = false, trailingFiller = true, stickyLeadColumn = false, leadGutter = false } = props
  const latest = useLatest(props)

  const { ordered, moveColumn } = useColumnReorder(columns, props.onColumnOrderChange)
  const entries = useEntries(props)
  const { sort, sortedEntries, changeSort, toggleSort } = useColumnSort(entries, ordered, props)
  // Sections keep the caller's order. `bodyItemsOf` hands out entries by position, so with
  // sections of 2 and 3 rows the first takes entries 0 and 1 and the second 2 to 4; sorted entries
  // would land under the wrong headers.
  const rowEntries = sections ? entries : sortedEntries
  // A `getRowHeight` that is made anew in each render builds this list anew each time.
  const items = useMemo(
    () => bodyItemsOf(sections, rowEntries, { rowHeight, getRowHeight }),
    [sections, rowEntries, rowHeight, getRowHeight],
  )
  // The rows that have an item, in the order of the body. Headers and footers have the index -1,
  // which finds no entry and adds nothing. Rows of a collapsed section have no item, so the
  // selection isn't given them.
  const shown = useMemo(() => items.flatMap(({ entryIndex }) => rowEntries[entryIndex] ?? []), [items, rowEntries])
  const { selected, allSelected, someSelected, toggleAll, toggleRow } = useRowSelection(shown, props)

  // One map for the life of the table, shared by the header and the resizing. It is changed in
  // place, and a change renders nothing.
  const [headerCells] = useState(() => new Map<string, HTMLElement>())
  const resize = useColumnResize(ordered, { headerCells, minColumnWidth, onColumnResize: props.onColumnResize })
  const frameRef = useRef<HTMLDivElement>(null)
  const titleOf = (entry: TableRowEntry<Row>) => titleIn(ordered[0], entry)
  const isScrollStop = useOverflows(frameRef, props.readOnly ?? false)
  const dnd = useRowDndTable({ ...props, entries: rowEntries, titleOf, frameRef })
  const { containerKey, lookups, heldRowId } = dnd
  // A part of the row context, so it must stay the same object until a member changes. `dnd`
  // itself isn't used as a dependency, only the members needed.
  const moves = useMemo(() => (dnd.isOn ? { containerKey, lookups } : undefined), [dnd.isOn, containerKey, lookups])

  /** This row stays drawn: it may have a picker open, or a text that its cell didn't take. */
  const [lastFocusedKey, setLastFocusedKey] = useState<string | null>(null)
  // The row held by the moves goes before the one focused last. `heldRowId` is a plain id and
  // needs `rowItemKey`, which makes "row:7" of "7"; `lastFocusedKey` was read from the DOM and is
  // such a key already.
  const { rendered, before, after, listProps } = useVirtualItems({
    items,
    sizeOf,
    heldKey: heldRowId === null ? lastFocusedKey : rowItemKey(heldRowId),
    keepsSelection: true,
    coveredTop: rowHeight,
  })

  const menuRow = useMenuRow()
  const { enter, leave } = menuRow
  const onMenuRow = useCallback((row: MenuRow | null) => (row ? enter(row) : leave()), [enter, leave])
  const latestToggle = useLatest(toggleRow)
  // `toggleRow` may differ from render to render. Reading it through a ref keeps `onToggle` the
  // same, and with it the context.
  const onToggle = useCallback((id: string, isRange: boolean) => latestToggle.current(id, isRange), [latestToggle])
  const isActivatable = props.onRowActivate !== undefined
  // One of the two callbacks is enough for a menu.
  const hasMenu = (props.onInsertRow ?? props.onDeleteRow) !== undefined
  // A new object here renders every drawn row again. A member added to it must also be a
  // dependency, and must not be made anew in each render.
  const context = useMemo<RowContext<Row>>(() => {
    const cells = { columns: ordered, selectable, trailingFiller, stickyLeadColumn, leadGutter }
    return { ...cells, isActivatable, hasMenu, latest, onToggle, onMenuRow, moves }
  }, [
    ordered,
    selectable,
    trailingFiller,
    stickyLeadColumn,
    leadGutter,
    isActivatable,
    hasMenu,
    latest,
    onToggle,
    onMenuRow,
    moves,
  ])

  // The span of a row that goes across the table: 3 columns with the selection and the filler make
  // 5.
  const cellCount = ordered.length + Number(selectable) + Number(trailingFiller)
  // The least width of the table, below which the frame scrolls sideways instead of squeezing the
  // columns. The sum is used when `tableFloorPx` gives none: one column with 120 in force and two
  // without a width, at a minimum of 80, make 280. A larger `minWidth` of the caller wins.
  const floor =
    tableFloorPx(ordered, resize.widths, selectable, trailingTrackMinPx) ??
    ordered.reduce((sum, column) => sum + (widthInForce(column, resize.widths) ?? minColumnWidth), 0)
  // The header gets the caller's props first and the computed values after them, so the ordered
  // columns and the defaults win. The handle is keyed by its row's id, so it starts afresh at
  // another row.
  return (
    <div
      ref={frameRef}
      data-table-frame
      tabIndex={isScrollStop ? 0 : undefined}
      style={frameStyle(props, rowHeight)}
      className={cx(
        'relative overflow-auto overscroll-x-contain bg-(--table-ground,var(--surface)) [overflow-anchor:none] -outline-offset-2',
        props.className,
      )}
    >
      <table
        {...listProps}
        onFocus={(event) => {
          // React's events come here from a cell's picker too.
          if (!event.currentTarget.contains(event.target)) return
          // This `onFocus` replaces the one spread from `listProps`, so that one has to be called
          // by hand.
          listProps.onFocus(event)
          // A focus outside any item finds no key, and the row focused last stays drawn.
          const key = event.target.closest('[data-item-key]')?.getAttribute('data-item-key')
          if (key) setLastFocusedKey(key)
        }}
        aria-label={ariaLabel}
        aria-rowcount={items.length + 1}
        aria-busy={loading || undefined}
        data-selecting={someSelected || undefined}
        style={{ minWidth: Math.max(props.minWidth ?? 0, floor) }}
        className="group/table w-full table-fixed [--ground:var(--table-ground,var(--surface))] border-separate border-spacing-0 type-body"
      >
        <ColumnTracks {...{ columns: ordered, widths: resize.widths, selectable, trailingFiller }} />
        <TableHeader
          {...props}
          {...{ columns: ordered, rowHeight, headerCells, selectable, allSelected, someSelected, sort }}
          {...{ trailingFiller, stickyLeadColumn, leadGutter }}
          reorderable={props.reorderable ?? false}
          resize={props.resizable ? resize : undefined}
          onToggleAll={toggleAll}
          onColumnSort={changeSort}
          onToggleSort={toggleSort}
          onMoveColumn={moveColumn}
        />
        <SectionedBody
          {...{ sections, rendered, before, after, cellCount, context, selected, dnd }}
          entries={rowEntries}
          rowClassName={props.rowClassName}
        />
        {loading && <SkeletonRows context={context} count={skeletonRows} rowHeight={rowHeight} />}
        {items.length === 0 && !loading && emptyState && (
          <tbody>
            <tr style={{ height: rowHeight }}>
              <td colSpan={cellCount} className="px-3 text-center text-muted">
                {emptyState}
              </td>
            </tr>
          </tbody>
        )}
        {summaryRow && <TableSummaryRow context={context} summary={summaryRow} rowHeight={rowHeight} />}
      </table>
      {menuRow.row && (
        <RowHandle
          key={menuRow.row.id}
          row={menuRow.row}
          onEnter={enter}
          onLeave={leave}
          onInsertRow={props.onInsertRow}
          onDeleteRow={props.onDeleteRow}
        />
      )}
    </div>
  )
}

/** What a row is called while it moves: its first column's text. */
function titleIn<Row>(column: TableColumn<Row> | undefined, { id, row }: TableRowEntry<Row>): string {
  // A `sortValue` of null or undefined falls back to the row's member. A number isn't taken as a
  // title: a first column that holds 42 gives the row's id.
  const text = column && (column.sortValue?.(row) ?? memberOf(row, column.key))
  return typeof text === 'string' && text ? text : id
}

/**
 * `sections` win over `data`, and their rows are joined in order, which `bodyItemsOf` relies on
 * when it counts. `getRowId` is read through a ref, so an inline function doesn't rebuild the
 * entries; ids are read again only when `data` or `sections` change.
 */
function useEntries<Row>({ data, sections, getRowId }: TableProps<Row>): readonly TableRowEntry<Row>[] {
  const latestId = useLatest(getRowId)
  return useMemo(() => {
    const rows = sections ? sections.flatMap((section) => section.rows) : (data ?? [])
    return rows.map((row) => ({ id: latestId.current(row), row }))
  }, [data, sections, latestId])
}

/** The focus scrolls a control clear of the header and of what is frozen at the left. */
function frameStyle<Row>(props: TableProps<Row>, rowHeight: number): CSSProperties & Record<'--lead-left', string> {
  const { height, maxHeight, selectable, stickyLeadColumn } = props
  // Where a frozen cell sticks: right after the selection column, or at the edge without one. The
  // unit must stay on the zero too, since `calc` can't add a bare 0 to a length.
  const leadLeft = `${selectable ? SELECT_COLUMN_PX : 0}px`
  return {
    height,
    maxHeight,
    '--lead-left': leadLeft,
    scrollPaddingTop: rowHeight,
    scrollPaddingLeft: stickyLeadColumn ? `calc(${leadLeft} + var(${FROZEN_LEAD_WIDTH}, 0px))` : undefined,
  }
}

type ColumnTracksProps<Row> = {
  readonly columns: readonly TableColumn<Row>[]
  readonly widths: ColumnWidths
  readonly selectable: boolean
  readonly trailingFiller: boolean
}

/**
 * In a fixed layout these tracks set the widths, so they must match the cells of a row in number
 * and order: selection, columns, filler. A width from resizing wins over the column's own.
 */
function ColumnTracks<Row>({ columns, widths, selectable, trailingFiller }: ColumnTracksProps<Row>) {
  return (
    <colgroup>
      {selectable && <col style={{ width: SELECT_COLUMN_PX }} />}
      {columns.map((column) => (
        <col key={column.key} style={{ width: widths[column.key] ?? column.width }} />
      ))}
      {trailingFiller && <col />}
    </colgroup>
  )
}
