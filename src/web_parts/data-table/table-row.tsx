/*
 * Draws one row of the table: an optional cell for selecting, a cell for each column and an
 * optional filler. What all rows share comes in one context object and what is the row's own in
 * props, so `memo` can skip a row for which neither changed. The caller's callbacks are read from
 * `latest` when an event happens, so new callbacks alone don't render the rows again. The pointer
 * or a menu key reports the row through the context, for the handle that the table draws outside
 * the row.
 */
import { type KeyboardEvent, type MouseEvent, memo, type PointerEvent, type ReactNode, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { isMenuKey } from '../../renderer/shared/overlays/is-menu-key'
import { Checkbox } from './checkbox'
import type { MenuRow } from './row-handle'
import type { RowLookups } from './rows/row-dnd-context'
import { DisabledGrip, LockedRowGrip, RowDragGrip } from './rows/row-grips'
import type { RowGrip } from './rows/use-row-dnd-table'
import { memberOf, type TableColumn, type TableRowEntry } from './table-model'
import type { TableProps } from './table-props'

/** What is pressed for its own sake. */
const INTERACTIVE =
  'a, button, input, select, textarea, label, summary, [contenteditable], [role="button"], [role="link"], [role="checkbox"], [role="menuitem"], [tabindex], [data-owns-clicks]'

/**
 * Indexes count from 0 and the texts from 1, like the number drawn in the row: index 0 gives
 * "Select row 1".
 */
const ROW_COPY = {
  select: (index: number) => `Select row ${index + 1}`,
  cell: (key: string, index: number) => `${key} for row ${index + 1}`,
  empty: 'Empty',
}

/** Where a dragged row will land. */
const DROP_LINE_CLASS =
  'data-[drop-line=above]:*:shadow-[inset_0_2px_var(--accent)] data-[drop-line=below]:*:shadow-[inset_0_-2px_var(--accent)]'

/** With the row's height, so that a control can fill the cell. */
export const CELL_CLASS = 'h-[inherit] border-divider border-b py-0 align-middle'
/**
 * `CellContent` cancels this padding with `-mx-3` and sets it again inside, and the input of
 * `EditableCell` repeats it. Change them together, or the texts of a column no longer line up.
 */
export const CELL_PADDING_CLASS = 'px-3'
/** It covers the cells that scroll under it, so it repeats the row's tint. */
export const FROZEN_CLASS =
  'sticky left-(--lead-left) z-1 bg-(--ground) bg-[linear-gradient(var(--row-tint,transparent)_0_0)] shadow-[1px_0_var(--divider)]'

/** The same for all rows of a table. It changes only when they all must be rendered again. */
export type RowContext<Row> = {
  /**
   * In the order drawn. The first is the one that `stickyLeadColumn` freezes.
   */
  readonly columns: readonly TableColumn<Row>[]
  readonly selectable: boolean
  readonly trailingFiller: boolean
  readonly stickyLeadColumn: boolean
  readonly leadGutter: boolean
  readonly isActivatable: boolean
  readonly hasMenu: boolean
  /** The callbacks of the newest render. */
  readonly latest: { readonly current: TableProps<Row> }
  /**
   * `isRange` is true for a click with Shift held.
   */
  readonly onToggle: (id: string, isRange: boolean) => void
  readonly onMenuRow: (row: MenuRow | null) => void
  /** Undefined while no row moves. */
  readonly moves: { readonly containerKey: string; readonly lookups: RowLookups } | undefined
}

type TableRowProps<Row> = {
  readonly context: RowContext<Row>
  readonly entry: TableRowEntry<Row>
  readonly entryIndex: number
  readonly itemKey: string
  readonly rowIndex: number
  readonly height: number
  readonly selected: boolean
  readonly className: string | undefined
  readonly zoneKey: string
  readonly grip: RowGrip
  /** The row's title, or why it can't be moved. */
  readonly gripText: string
  /**
   * It reaches the DOM only when the grip is "active", together with the row's id and zone.
   */
  readonly dragging: boolean
}

function TableRowInner<Row>(props: TableRowProps<Row>) {
  const { context, entry, entryIndex, itemKey, rowIndex, height, selected, className } = props
  const { columns, latest, hasMenu } = context
  const { id } = entry

  // Does nothing in a table without a row menu, so the pointer handler can call it for every row.
  // `byKey` tells a menu key from the pointer.
  function showHandle(element: HTMLElement, byKey: boolean) {
    if (hasMenu) context.onMenuRow({ id, index: entryIndex, element, byKey })
  }
  function onPointerEnter(event: PointerEvent<HTMLElement>) {
    showHandle(event.currentTarget, false)
    latest.current.onRowPointerEnter?.(id, event)
  }
  function onPointerLeave(event: PointerEvent<HTMLElement>) {
    if (hasMenu) context.onMenuRow(null)
    latest.current.onRowPointerLeave?.(id, event)
  }
  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (!isMenuKey(event)) return
    event.preventDefault()
    showHandle(event.currentTarget, true)
  }
  function onClick({ target, currentTarget }: MouseEvent<HTMLElement>) {
    // A click in an overlay that a cell renders bubbles here as well.
    if (!(target instanceof Element) || !currentTarget.contains(target)) return
    // `closest` also climbs past the row, so a match counts only if it lies inside the row. The
    // table's frame, for example, has a `tabindex` while it is a stop for scrolling: a click on
    // plain text then finds the frame, which the row doesn't contain, and the row is still
    // activated. A click on a button in a cell, or in a cell with `data-owns-clicks`, stops here.
    const control = target.closest(INTERACTIVE)
    if (control && currentTarget.contains(control)) return
    latest.current.onRowActivate?.(id)
  }

  return (
    <tr
      aria-rowindex={rowIndex}
      data-item-key={itemKey}
      data-entry-id={id}
      data-selected={selected}
      {...(props.grip === 'active' && {
        'data-row-id': id,
        'data-row-scope': props.zoneKey,
        'data-dragging': props.dragging,
      })}
      style={{ height }}
      onPointerEnter={onPointerEnter}
      onPointerLeave={onPointerLeave}
      onKeyDown={hasMenu ? onKeyDown : undefined}
      onClickCapture={(event) => latest.current.onRowClickCapture?.(id, event)}
      onClick={context.isActivatable ? onClick : undefined}
      className={cx(
        'list-row group/row transition-none! hover:[--row-tint:var(--hover)] data-[selected=true]:[--row-tint:var(--selected)]',
        context.moves && DROP_LINE_CLASS,
        context.isActivatable && 'cursor-pointer',
        className,
      )}
    >
      {context.selectable && <SelectCell {...props} />}
      {columns.map((column, index) => (
        <BodyCell key={column.key} {...props} column={column} frozen={context.stickyLeadColumn && index === 0} />
      ))}
      {context.trailingFiller && <td aria-hidden className={cx(CELL_CLASS, 'px-0')} />}
    </tr>
  )
}

/** Rendered again only when its own inputs change. `memo` drops the type parameter. */
export const TableRow = memo(TableRowInner) as typeof TableRowInner

/**
 * The number and the checkbox lie in the same grid place and swap by opacity. The checkbox shows
 * on hover, with the focus in the row, on touch screens, and in every row once something is
 * selected. It is never removed, so the keyboard can reach it while it can't be seen. A click made
 * by a key has `detail` 0, so Shift with Space toggles one row, while Shift with a pointer click
 * asks for a range.
 */
function SelectCell<Row>(props: TableRowProps<Row>) {
  const { context, entry, entryIndex, selected } = props
  return (
    <td
      // With Shift held, a press would select the text between two rows.
      onMouseDown={(event) => event.shiftKey && event.preventDefault()}
      className={cx(
        CELL_CLASS,
        'relative pr-0 pl-4',
        context.stickyLeadColumn && cx(FROZEN_CLASS, 'left-0! shadow-none!'),
        context.leadGutter && 'border-transparent',
      )}
    >
      <SelectCellGrip {...props} />
      <div className="grid items-center *:col-start-1 *:row-start-1">
        <span
          className={cx(
            'text-muted tabular-nums type-caption group-focus-within/row:opacity-0 group-hover/row:opacity-0 group-data-selecting/table:opacity-0 any-pointer-coarse:opacity-0',
            selected && 'opacity-0',
          )}
        >
          {entryIndex + 1}
        </span>
        <Checkbox
          aria-label={ROW_COPY.select(entryIndex)}
          checked={selected}
          onCheckedClick={(_, event) => context.onToggle(entry.id, event.shiftKey && event.detail > 0)}
          className={cx(
            'w-max group-focus-within/row:opacity-100 group-hover/row:opacity-100 group-data-selecting/table:opacity-100 any-pointer-coarse:opacity-100',
            !selected && 'opacity-0',
          )}
        />
      </div>
    </td>
  )
}

/**
 * Without `moves` the table doesn't move rows at all, and without `grip` this row shows none. Only
 * the "active" grip gets the lookups and the zone; the other two just give their reason.
 */
function SelectCellGrip<Row>({ context: { moves }, entry: { id }, zoneKey, grip, gripText }: TableRowProps<Row>) {
  if (!moves || !grip) return null
  if (grip === 'active') return <RowDragGrip {...moves} rowId={id} zoneKey={zoneKey} title={gripText} />
  return grip === 'locked' ? <LockedRowGrip reason={gripText} /> : <DisabledGrip reason={gripText} />
}

/**
 * Digits of equal width let the numbers of a right-aligned column line up. No alignment means
 * left.
 */
export const alignClass = (align: TableColumn<unknown>['align']) =>
  align === 'right' ? 'text-right tabular-nums' : 'text-left'

type BodyCellProps<Row> = TableRowProps<Row> & { readonly column: TableColumn<Row>; readonly frozen: boolean }

function BodyCell<Row>({ context, entry, entryIndex, column, frozen }: BodyCellProps<Row>) {
  const { key, align, fixed, decorative, ownsClicks } = column
  // A `cell` wins over `editable`: a column that has both is drawn by its `cell` and gets no
  // input. The cell of a text field has no padding, so that the input covers it whole and a press
  // near the edge still lands in it.
  const isTextField = column.editable && !column.cell
  return (
    <td
      aria-hidden={decorative}
      data-owns-clicks={ownsClicks ? '' : undefined}
      className={cx(
        CELL_CLASS,
        alignClass(align),
        frozen ? FROZEN_CLASS : 'truncate',
        isTextField ? 'px-0' : CELL_PADDING_CLASS,
        fixed && 'any-pointer-coarse:overflow-visible! any-pointer-coarse:px-0',
      )}
    >
      {isTextField ? (
        <EditableCell
          value={textOf(memberOf(entry.row, key))}
          label={ROW_COPY.cell(key, entryIndex)}
          onChange={(text) => context.latest.current.onCellEdit?.(entry.id, key, text)}
        />
      ) : (
        <CellContent frozen={frozen}>{contentOf(column, entry.row)}</CellContent>
      )}
    </td>
  )
}

function CellContent({ frozen, children }: { readonly frozen: boolean; readonly children: ReactNode }) {
  // As wide as the cell with its padding, like the text of the other cells.
  return frozen ? <div className="-mx-3 truncate px-3">{children}</div> : children
}

function contentOf<Row>({ cell, key }: TableColumn<Row>, row: Row): ReactNode {
  return cell ? cell(row) : textOf(memberOf(row, key))
}

/**
 * Only strings and numbers become text: 0 gives "0", while null, undefined, true and objects leave
 * the cell empty. A column with such values needs its own `cell`.
 */
function textOf(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

type EditableCellProps = {
  readonly value: string
  readonly label: string
  readonly onChange: (text: string) => void
}

/** While it has the focus it keeps what was typed, whatever the caller makes of it meanwhile. */
function EditableCell({ value, label, onChange }: EditableCellProps) {
  // Null means that nothing was typed since the last blur, and the caller's value shows. Say the
  // user types "1." and the caller stores "1": the input goes on showing "1." and turns to "1" on
  // blur. Without this state the caller's value would replace the text under the caret.
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <input
      size={1}
      dir="auto"
      aria-label={label}
      placeholder={ROW_COPY.empty}
      value={typed ?? value}
      onChange={({ target }) => {
        // An emptied input sets an empty string, not null, and `??` lets it stand, so the old
        // value doesn't come back while the user clears the text.
        setTyped(target.value)
        onChange(target.value)
      }}
      onBlur={() => setTyped(null)}
      className="h-full w-full bg-transparent px-3 text-inherit [text-align:inherit] -outline-offset-2 placeholder:text-muted focus:bg-selected focus:inset-ring focus:inset-ring-primary"
    />
  )
}
