/*
 * Draws the header row of a table: the select-all box, a cell for each column with its sort
 * button, menu, grip and resize handle, and a last cell for adding columns. Everything but the
 * renaming of a column is controlled from outside, so a press calls a handler and the new state
 * comes back through props. Each cell enters its element in the shared headerCells map, from which
 * the frozen first column is found and measured. The props are handed down whole from component to
 * component, each level adding the column, the sort direction or the grip.
 */
import {
  ArrowDownNarrowWide,
  ArrowDownWideNarrow,
  ArrowUp,
  ChevronDown,
  EyeOff,
  Pencil,
  Plus,
  Trash2,
  X,
} from 'lucide-react'
import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from 'react'
import { buttonClass } from '../../renderer/shared/controls/button-class'
import { cx } from '../../renderer/shared/cx'
import { InlineField } from '../../renderer/shared/fields/inline-field'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { Checkbox } from './checkbox'
import { ColumnDndProvider } from './columns/column-dnd-provider'
import { cellPosition } from './columns/column-drag-rules'
import { isWall } from './columns/column-order'
import { ActiveColumnGrip, type ColumnGrip, SortableHeaderCell } from './columns/sortable-header-cell'
import { TableMenu, type TableMenuItem } from './table-menu'
import { columnName, type TableColumn } from './table-model'
import type { TableProps } from './table-props'
import { type HeaderCells, type useColumnResize, widthInForce } from './use-column-resize'
import type { TableSort } from './use-column-sort'

/**
 * One press of an arrow key on a resize handle changes the width by this much.
 */
const RESIZE_STEP_PX = 16
/**
 * The custom property is set on the table's frame, so whatever lies inside the frame can read it.
 */
export const FROZEN_LEAD_WIDTH = '--frozen-lead-width'

const HEADER_COPY = {
  selectAll: 'Select all rows',
  addColumn: 'Add column',
  options: (name: string) => `${name} column options`,
  sortBy: (name: string) => `Sort by ${name}`,
  resize: (name: string) => `Resize column ${name}`,
  rename: 'Rename column',
  name: 'Column name',
  ascending: 'Sort ascending',
  descending: 'Sort descending',
  clearSort: 'Clear sort',
  hide: 'Hide column',
  remove: 'Delete column',
}
/**
 * TableSort uses short names, while aria-sort needs the full words.
 */
const ARIA_SORT = { asc: 'ascending', desc: 'descending' } as const
/**
 * The tools are made transparent, not removed, so Tab still reaches them and the focus makes them
 * visible. An open menu keeps its trigger in view, and with a coarse pointer they show without
 * hover.
 */
const TOOL_CLASS =
  'opacity-0 group-focus-within/head:opacity-100 group-hover/head:opacity-100 aria-expanded:opacity-100 any-pointer-coarse:opacity-100'

type Resize = ReturnType<typeof useColumnResize>

type TableHeaderProps<Row> = Pick<
  TableProps<Row>,
  | 'clearSortInMenu'
  | 'onHideColumn'
  | 'onDeleteColumn'
  | 'onColumnRename'
  | 'addColumnItems'
  | 'renderAddColumnControl'
  | 'headerUppercase'
  | 'headerDividers'
  | 'headerGripSeat'
> & {
  readonly columns: readonly TableColumn<Row>[]
  readonly rowHeight: number
  /**
   * Filled by the cells as they mount and emptied as they unmount. It is a mutable map, so a
   * change in it causes no render.
   */
  readonly headerCells: HeaderCells
  readonly selectable: boolean
  readonly allSelected: boolean
  /**
   * It may be true together with allSelected, and the box is then checked, not indeterminate.
   */
  readonly someSelected: boolean
  readonly onToggleAll: () => void
  readonly sort: TableSort | null
  /**
   * Null takes the sort away.
   */
  readonly onColumnSort: (sort: TableSort | null) => void
  /** A press on the column's name. */
  readonly onToggleSort: (key: string) => void
  /** Undefined when columns keep their widths. */
  readonly resize: Resize | undefined
  readonly reorderable: boolean
  readonly onMoveColumn: (key: string, targetKey: string) => void
  readonly trailingFiller: boolean
  readonly stickyLeadColumn: boolean
  readonly leadGutter: boolean
}

export function TableHeader<Row>(props: TableHeaderProps<Row>) {
  const { columns, rowHeight, headerCells, selectable, reorderable, trailingFiller, stickyLeadColumn } = props
  const headRef = useRef<HTMLTableSectionElement>(null)
  // An undefined key means that no column is frozen, and the hook then watches nothing.
  useFrozenLeadWidth(headRef, headerCells, stickyLeadColumn ? columns[0]?.key : undefined)

  const labelClassName = props.headerUppercase ? 'text-[0.65625rem] uppercase tracking-wider font-medium' : 'type-label'
  // The cells stick to the top and need a background, or the rows would show through as they
  // scroll beneath. The layers rise from 2 for a plain cell to 3 for the frozen first column and 4
  // for a frozen select-all cell, so that each covers the ones that slide under it.
  const cellClassName = cx(
    'sticky top-0 z-2 h-[inherit] border-border border-b p-0 text-left font-normal text-muted',
    props.headerUppercase ? 'bg-subtle' : 'bg-(--ground)',
  )
  // Built once and used with or without the drag provider. The key is the column's, so a cell
  // keeps its state, such as an open rename field, when the order changes.
  const cells = columns.map((column, index) => (
    <HeaderCell
      key={column.key}
      {...props}
      column={column}
      index={index}
      labelClassName={labelClassName}
      className={cx(
        cellClassName,
        props.headerDividers && index > 0 && 'border-l',
        stickyLeadColumn && index === 0 && 'left-(--lead-left) z-3 shadow-[1px_0_var(--divider)]',
      )}
    />
  ))

  // This is row 1 for screen readers, and the body counts on from 2.
  return (
    <thead ref={headRef}>
      <tr aria-rowindex={1} style={{ height: rowHeight }} className="group/heads select-none copied:select-text">
        {selectable && <SelectAllCell {...props} className={cellClassName} />}
        {reorderable ? (
          <ColumnDndProvider {...{ columns, selectable, labelClassName }} onMoveColumn={props.onMoveColumn}>
            {cells}
          </ColumnDndProvider>
        ) : (
          cells
        )}
        {trailingFiller && <TrailingCell {...props} className={cellClassName} />}
      </tr>
    </thead>
  )
}

type CellLook = { readonly className: string }

function SelectAllCell<Row>(props: TableHeaderProps<Row> & CellLook) {
  // The box is transparent while nothing is selected and shows on hover or focus of the header
  // row. One selected row is enough to keep it in view.
  const { allSelected, someSelected, onToggleAll, stickyLeadColumn, leadGutter, className } = props
  return (
    <th scope="col" className={cx(className, stickyLeadColumn && 'left-0 z-4', leadGutter && 'border-transparent')}>
      <div
        className={cx(
          'flex h-full items-center pl-4',
          !someSelected &&
            'opacity-0 group-focus-within/heads:opacity-100 group-hover/heads:opacity-100 any-pointer-coarse:opacity-100',
        )}
      >
        <Checkbox
          aria-label={HEADER_COPY.selectAll}
          checked={allSelected}
          indeterminate={someSelected && !allSelected}
          onCheckedChange={onToggleAll}
        />
      </div>
    </th>
  )
}

function TrailingCell<Row>({
  addColumnItems = [],
  renderAddColumnControl,
  className,
}: TableHeaderProps<Row> & CellLook) {
  // A control from the caller goes before the menu. Only null or undefined from it falls back to
  // the menu, and the menu needs at least one item.
  const control =
    renderAddColumnControl?.() ??
    (addColumnItems.length > 0 && (
      <TableMenu
        items={addColumnItems}
        ariaLabel={HEADER_COPY.addColumn}
        triggerTitle={HEADER_COPY.addColumn}
        trigger={<StripIcon icon={Plus} size={16} />}
        triggerClassName={cx(buttonClass('quiet', 'icon-small'), 'rounded-full')}
      />
    ))
  // Without a control the cell is still drawn, so that the header has as many cells as the rows,
  // but it is hidden from screen readers.
  if (!control) return <td aria-hidden className={className} />
  return (
    <th scope="col" className={className}>
      <div className="flex h-full items-center px-1">{control}</div>
    </th>
  )
}

type HeaderCellProps<Row> = TableHeaderProps<Row> &
  CellLook & { readonly column: TableColumn<Row>; readonly index: number; readonly labelClassName: string }

function HeaderCell<Row>(props: HeaderCellProps<Row>) {
  const { column, index, sort, selectable, reorderable, headerCells, className } = props
  // Undefined for each column but the sorted one, which leaves aria-sort off those cells.
  const direction = sort?.key === column.key ? sort.direction : undefined
  // It is a new function on each render, so on the plain th React calls the old one with null and
  // the new one with the cell. The entry is back before effects run, which the measuring of the
  // frozen column relies on.
  function register(cell: HTMLElement | null) {
    if (cell) headerCells.set(column.key, cell)
    else headerCells.delete(column.key)
  }
  // Both kinds of cell share these attributes. The label names the column alone, without the texts
  // of the buttons inside.
  const cell = {
    scope: 'col',
    'aria-label': columnName(column),
    'aria-sort': direction && ARIA_SORT[direction],
    className: cx(className, 'group/head'),
  } satisfies ComponentProps<'th'>

  // A column that isWall picks out gets a plain cell without a grip, even where others can be
  // moved.
  if (!reorderable || isWall(column)) {
    return (
      <th ref={register} {...cell}>
        <HeaderCellContent {...props} direction={direction} />
      </th>
    )
  }
  // The sortable cell passes its grip to the content by a function, and the content decides where
  // it stands.
  return (
    <SortableHeaderCell {...cell} columnKey={column.key} position={cellPosition(index, selectable)} register={register}>
      {(grip) => <HeaderCellContent {...props} direction={direction} grip={grip} />}
    </SortableHeaderCell>
  )
}

type HeaderCellContentProps<Row> = HeaderCellProps<Row> & {
  readonly direction: TableSort['direction'] | undefined
  readonly grip?: ColumnGrip
}

function HeaderCellContent<Row>(props: HeaderCellContentProps<Row>) {
  const { column, resize, grip, headerGripSeat, labelClassName, onColumnRename } = props
  // Each cell keeps this for itself, so renaming one column leaves the others as they are.
  const [isRenaming, setRenaming] = useState(false)
  const name = columnName(column)
  // The list is new on each render, so putting an item in front of it changes nothing that is
  // shared. Rename comes first when there is a handler for it.
  const menu = columnMenuItems(props)
  if (onColumnRename) {
    menu.unshift({ label: HEADER_COPY.rename, icon: <StripIcon icon={Pencil} />, onSelect: () => setRenaming(true) })
  }

  // While the name is edited the menu goes away and the field takes the place of the label. The
  // grip and the resize handle stay, as they lie over the cell and don't take part in its row.
  return (
    <div
      className={cx(
        'relative flex h-full min-w-0 items-center gap-1 px-3',
        column.align === 'right' && 'flex-row-reverse',
        grip && headerGripSeat === 'before' && 'pl-5',
      )}
    >
      {grip && <ActiveColumnGrip grip={grip} name={name} className={cx('absolute left-0', TOOL_CLASS)} />}
      {isRenaming ? (
        <InlineField
          aria-label={HEADER_COPY.name}
          defaultValue={name}
          onSave={(text) => {
            setRenaming(false)
            // An empty or unchanged name closes the field without a call to the handler.
            if (text && text !== name) onColumnRename?.(column.key, text)
          }}
          onCancel={() => setRenaming(false)}
          className="-mx-1 min-h-7 w-full px-1"
        />
      ) : (
        <HeaderLabel {...props} />
      )}
      {menu.length > 0 && !isRenaming && (
        <TableMenu
          items={menu}
          ariaLabel={HEADER_COPY.options(name)}
          trigger={<StripIcon icon={ChevronDown} size={14} />}
          triggerClassName={cx(
            'grid size-5 shrink-0 place-items-center rounded-tick -outline-offset-2 hover:bg-hover hover:text-primary',
            labelClassName,
            TOOL_CLASS,
          )}
        />
      )}
      {resize && <ResizeHandle column={column} resize={resize} />}
    </div>
  )
}

function HeaderLabel<Row>({ column, direction, labelClassName, onToggleSort }: HeaderCellContentProps<Row>) {
  // A custom header gets no sort button, even when the column is sortable. Its menu still offers
  // the sorting.
  if (column.customHeader) return <div className="min-w-0 grow">{column.header}</div>
  const look = cx('min-w-0 truncate', labelClassName)
  // Plain text stands here instead of a button, so there is no tab stop that does nothing.
  if (!column.sortable) {
    return (
      <div dir="auto" data-tip-cut className={look}>
        {column.header}
      </div>
    )
  }
  // One arrow serves both directions: it points up for ascending and is turned by 180 degrees for
  // descending. On an unsorted column it is transparent until hover but keeps its space, so the
  // label doesn't shift.
  return (
    <button
      type="button"
      data-tip={HEADER_COPY.sortBy(columnName(column))}
      onClick={() => onToggleSort(column.key)}
      className={cx(
        'flex h-full min-w-0 items-center gap-1 rounded-control -outline-offset-2 hover:text-primary',
        column.align === 'right' && 'flex-row-reverse',
        direction && 'text-primary',
      )}
    >
      <span dir="auto" className={look}>
        {column.header}
      </span>
      <StripIcon
        icon={ArrowUp}
        size={12}
        className={cx(
          'shrink-0',
          !direction && 'opacity-0 group-hover/head:opacity-100',
          direction === 'desc' && 'rotate-180',
        )}
      />
    </button>
  )
}

function ResizeHandle<Row>({ column, resize }: { readonly column: TableColumn<Row>; readonly resize: Resize }) {
  // Only the start names the column. Moves and the end pass just the event, so the resize hook has
  // to remember which column is being dragged. A cancelled pointer ends the resize just as a
  // release does.
  const { startResize, moveResize, endResize, stepResize } = resize
  function onKeyDown(event: KeyboardEvent) {
    // Other keys pass through untouched, so Tab still leaves the handle.
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return
    // The arrow would otherwise scroll the table as well, and handlers around the header would see
    // it.
    event.preventDefault()
    event.stopPropagation()
    // The step is relative: left passes -16 and right 16. The sign follows the key, whatever the
    // alignment of the column.
    stepResize(column.key, event.key === 'ArrowLeft' ? -RESIZE_STEP_PX : RESIZE_STEP_PX)
  }
  const label = HEADER_COPY.resize(columnName(column))
  // A separator that can take the focus needs a current value, and 0 stands for a column with no
  // width in force.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be moved.
    <div
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-label={label}
      aria-valuenow={widthInForce(column, resize.widths) ?? 0}
      data-tip={label}
      onPointerDown={(event) => startResize(column.key, event)}
      onPointerMove={moveResize}
      onPointerUp={endResize}
      onPointerCancel={endResize}
      onKeyDown={onKeyDown}
      className={cx(
        'absolute inset-y-0 right-0 w-2 cursor-col-resize touch-none rounded-tick -outline-offset-2 after:absolute after:inset-y-2 after:right-0 after:w-0.5 after:rounded-full after:bg-border hover:after:bg-edge',
        TOOL_CLASS,
      )}
    />
  )
}

/**
 * Collects the items in a fixed order: sorting, hiding, deleting. An empty list means that the
 * cell shows no menu button, unless renaming adds an item.
 */
function columnMenuItems<Row>(props: HeaderCellProps<Row>): TableMenuItem[] {
  const { column, index, clearSortInMenu, onColumnSort, onHideColumn, onDeleteColumn } = props
  const { key, sortable, hideable, hideLockedReason, removable } = column
  const items: TableMenuItem[] = []
  // The rest is spread last, so it can override the three given fields.
  function add(label: string, icon: ReactNode, onSelect: () => void, rest?: Partial<TableMenuItem>) {
    items.push({ label, icon, onSelect, ...rest })
  }
  if (sortable) {
    add(HEADER_COPY.ascending, <StripIcon icon={ArrowDownNarrowWide} />, () => onColumnSort({ key, direction: 'asc' }))
    add(HEADER_COPY.descending, <StripIcon icon={ArrowDownWideNarrow} />, () =>
      onColumnSort({ key, direction: 'desc' }),
    )
    // Offered on each sortable column, not just the sorted one, since null clears the sort of the
    // whole table.
    if (clearSortInMenu) add(HEADER_COPY.clearSort, <StripIcon icon={X} />, () => onColumnSort(null))
  }
  // Both the column and the table must agree: the flag alone does nothing without a handler. With
  // a hideLockedReason the item stays in the menu and carries that reason.
  if (hideable && onHideColumn) {
    add(HEADER_COPY.hide, <StripIcon icon={EyeOff} />, () => onHideColumn(key), { disabledReason: hideLockedReason })
  }
  // The handler gets the position along with the key, counted among the columns passed to the
  // header.
  if (removable && onDeleteColumn) {
    add(HEADER_COPY.remove, <StripIcon icon={Trash2} />, () => onDeleteColumn(key, index), { destructive: true })
  }
  return items
}

/** Publishes the width of the frozen first column, so that the focus never scrolls a control under it. */
function useFrozenLeadWidth(
  headRef: RefObject<HTMLElement | null>,
  headerCells: HeaderCells,
  leadKey: string | undefined,
) {
  // Remembers what is being observed, so that a render which changes nothing leaves the observer
  // alone.
  const watched = useRef<{ frame: HTMLElement; cell: HTMLElement; stop: () => void } | null>(null)

  // It has no dependency list on purpose of the map: a new cell in headerCells triggers nothing by
  // itself, so each render has to look again.
  useEffect(() => {
    const frame = headRef.current?.closest<HTMLElement>('[data-table-frame]')
    const cell = leadKey === undefined ? undefined : headerCells.get(leadKey)
    // Same frame and same cell mean that the running observer still fits. Without this check each
    // render would tear it down and build a new one.
    if (watched.current?.frame === frame && watched.current?.cell === cell) return
    // The old observer has to stop first, or a former first column would go on writing its width
    // into the same property.
    watched.current?.stop()
    watched.current = null
    // Where ResizeObserver doesn't exist, nothing is measured and the header works without the
    // property.
    if (!frame || !cell || typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver((sizes) => {
      // The last entry is the newest. The border box counts padding and border, so the value is
      // the full width that the column covers.
      const width = sizes.at(-1)?.borderBoxSize[0]?.inlineSize
      if (width !== undefined) frame.style.setProperty(FROZEN_LEAD_WIDTH, `${width}px`)
    })
    // Observing reports the size once at the start, so the property is set without waiting for a
    // resize.
    observer.observe(cell)
    watched.current = { frame, cell, stop: () => observer.disconnect() }
  })
  // The cleanup stands in an effect of its own with an empty list, so it runs on unmount. In the
  // effect above it would disconnect the observer after every render.
  useEffect(() => () => watched.current?.stop(), [])
}
