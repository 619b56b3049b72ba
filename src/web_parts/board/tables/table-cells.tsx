import { ChevronRight } from 'lucide-react'
import { Children, isValidElement, type ReactNode, useRef } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { A2uiTableChangeCell } from '../charts/changes/change-cells'
import { tableChangeCell } from '../charts/changes/table-changes'
import { ownEntry } from '../contract/surface-spec'
import { TABLE_ROW_TINT_PAINT_CLASS } from './row-tint'
import type { SortDirection } from './table-sort'
import { CellUnclampedProvider, textCellCap } from './text-cell-cap'
import { ColumnResizeHandle } from './widths/column-resize-handle'
import { useColumnUnclamped, useColumnWidthsContext, useHeaderColumn } from './widths/use-table-column-resize'

/** The table reaches past the card's text by the outer padding, so that a colored row doesn't touch its words. */
export const TABLE_CELL = 'px-3 py-2 first:ps-2 last:pe-2'

export function TableHead({ children }: { readonly children: ReactNode }) {
  return (
    <thead>
      <tr className="border-border border-b">{children}</tr>
    </thead>
  )
}

type ThProps = {
  readonly children: ReactNode
  readonly numeric?: boolean
  readonly sortDirection?: SortDirection | null | undefined
  /** Without it, only the board can sort by the column. */
  readonly onSort?: () => void
  /** What the column's width is stored under. Without it, that is the header's text. */
  readonly columnKey?: string
}

export function Th({ children, numeric = false, sortDirection, onSort, columnKey }: ThProps) {
  const text = headerTextOf(children)
  const widths = useColumnWidthsContext()
  const { thRef, attributes, key } = useHeaderColumn(text ? (columnKey ?? text) : null)
  const arrow = sortDirection && <span aria-hidden>{sortDirection === 'asc' ? '▲' : '▼'}</span>
  const content = (
    <>
      {children}
      {arrow}
    </>
  )
  return (
    <th
      ref={thRef}
      {...attributes}
      scope="col"
      aria-label={(widths && text) || undefined}
      aria-sort={sortDirection ? (sortDirection === 'asc' ? 'ascending' : 'descending') : undefined}
      className={cx(
        TABLE_CELL,
        'group/th relative whitespace-nowrap text-secondary type-label',
        numeric ? 'text-end' : 'text-start',
      )}
    >
      {onSort ? (
        <button
          type="button"
          className="inline-flex items-center gap-1 rounded-tick [text-transform:inherit] hover:text-primary"
          onClick={onSort}
        >
          {content}
        </button>
      ) : (
        <span className="inline-flex items-center gap-1">{content}</span>
      )}
      {widths && key !== null && (
        <ColumnResizeHandle
          columnLabel={text}
          width={ownEntry(widths.widths, key)}
          onResize={(width) => widths.setWidth(key, width)}
          onCommit={widths.persist}
        />
      )}
    </th>
  )
}

/** The plain text of a header. */
function headerTextOf(children: ReactNode): string {
  const texts = Children.toArray(children).map((child) => {
    if (typeof child === 'string' || typeof child === 'number') return String(child)
    return isValidElement<{ children?: ReactNode }>(child) ? headerTextOf(child.props.children) : ''
  })
  return texts.join('').trim()
}

type TdProps = {
  readonly children?: ReactNode
  readonly numeric?: boolean
  readonly title?: string | undefined
  readonly shadeClassName?: string | null | undefined
  /** For the details under a group row. */
  readonly indent?: boolean
  readonly change?: boolean
  readonly changeValue?: unknown
  readonly changeDisplay?: string | null | undefined
}

export function Td({
  children,
  numeric = false,
  title,
  shadeClassName,
  indent = false,
  change = false,
  changeValue,
  changeDisplay,
}: TdProps) {
  const cellRef = useRef<HTMLTableCellElement>(null)
  const isUnclamped = useColumnUnclamped(cellRef)
  const text = typeof children === 'string' ? children : null
  const changeCell = change ? tableChangeCell(changeValue, changeDisplay ?? text) : null
  const hover = (title ?? text)?.trim()
  // An id, a link or a code says nothing once it is cut.
  const isWhole = numeric || changeCell !== null || (hover !== undefined && !/\s/.test(hover))
  return (
    <td
      ref={cellRef}
      className={cx(
        TABLE_CELL,
        numeric ? 'text-end tabular-nums' : 'text-start',
        isWhole && 'whitespace-nowrap',
        indent && 'first:ps-10',
        shadeClassName,
      )}
    >
      <CellUnclampedProvider value={isUnclamped}>
        {changeCell ? (
          <A2uiTableChangeCell change={changeCell} />
        ) : isWhole || hover === undefined ? (
          children
        ) : (
          <div data-tip={hover} className={cx('truncate has-data-editing:overflow-visible', textCellCap(isUnclamped))}>
            {children}
          </div>
        )}
      </CellUnclampedProvider>
    </td>
  )
}

type TableRowProps = {
  readonly children: ReactNode
  /** The lead row of a group. */
  readonly heading?: boolean
  readonly testId?: string
  readonly tintClassName?: string | null | undefined
}

export function TableRow({ children, heading = false, testId, tintClassName }: TableRowProps) {
  return (
    <tr
      data-testid={testId}
      data-row-tint={tintClassName ? '' : undefined}
      className={cx(
        'border-divider border-b last:border-b-0 hover:bg-hover hover:[--muted:var(--secondary)]',
        heading && 'font-medium',
        tintClassName && cx('[--muted:var(--secondary)]', TABLE_ROW_TINT_PAINT_CLASS, tintClassName),
      )}
    >
      {children}
    </tr>
  )
}

export function EmptyCell() {
  return <span className="text-muted">—</span>
}

type RowGroupToggleProps = { readonly label: string; readonly expanded: boolean; readonly onToggle: () => void }

/** As wide as the slot that stands in its place in a group without details. */
export const ROW_GROUP_SLOT = 'inline-grid size-6 shrink-0 place-items-center'

export function RowGroupToggle({ label, expanded, onToggle }: RowGroupToggleProps) {
  return (
    <button
      type="button"
      data-testid="genui-table-group-toggle"
      data-muted-mark=""
      aria-expanded={expanded}
      aria-label={`${label} details`}
      className={cx(ROW_GROUP_SLOT, 'rounded-tick text-secondary hover:bg-hover')}
      onClick={onToggle}
    >
      <ChevronRight
        aria-hidden
        size={14}
        strokeWidth={1.5}
        className={cx('motion-safe:transition-transform', expanded && 'rotate-90')}
      />
    </button>
  )
}
