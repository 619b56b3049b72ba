import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { A2uiTableChangeCell } from '../charts/changes/change-cells'
import { tableChangeCell } from '../charts/changes/table-changes'
import type { SortDirection } from './table-sort'

const TABLE_TEXT_CELL_MAX_WIDTH = 'max-w-80'
const CELL = 'px-3 py-2 first:ps-0 last:pe-0'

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
  readonly onSort?: () => void
}

export function Th({ children, numeric = false, sortDirection, onSort }: ThProps) {
  const arrow = sortDirection && <span aria-hidden>{sortDirection === 'asc' ? '▲' : '▼'}</span>
  const content = (
    <>
      {children}
      {arrow}
    </>
  )
  return (
    <th
      scope="col"
      aria-sort={sortDirection ? (sortDirection === 'asc' ? 'ascending' : 'descending') : undefined}
      className={cx(CELL, 'whitespace-nowrap text-secondary type-label', numeric ? 'text-end' : 'text-start')}
    >
      {onSort ? (
        <button
          type="button"
          className="inline-flex items-center gap-1 rounded-tick hover:text-primary"
          onClick={onSort}
        >
          {content}
        </button>
      ) : (
        <span className="inline-flex items-center gap-1">{content}</span>
      )}
    </th>
  )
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
  const text = typeof children === 'string' ? children : null
  const changeCell = change ? tableChangeCell(changeValue, changeDisplay ?? text) : null
  const hover = (title ?? text)?.trim()
  // An id, a link or a code says nothing once it is cut.
  const isWhole = numeric || changeCell !== null || (hover !== undefined && !/\s/.test(hover))
  return (
    <td
      className={cx(
        CELL,
        numeric ? 'text-end tabular-nums' : 'text-start',
        isWhole && 'whitespace-nowrap',
        indent && 'ps-8 first:ps-8',
        shadeClassName,
      )}
    >
      {changeCell ? (
        <A2uiTableChangeCell change={changeCell} />
      ) : isWhole || hover === undefined ? (
        children
      ) : (
        <div data-tip={hover} className={cx('truncate', TABLE_TEXT_CELL_MAX_WIDTH)}>
          {children}
        </div>
      )}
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
      className={cx('border-divider border-b last:border-b-0 hover:bg-hover', heading && 'font-medium', tintClassName)}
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
