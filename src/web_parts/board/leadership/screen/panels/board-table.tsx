import { type ReactNode, type Ref, useRef } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { useOverflows } from '../../../../../renderer/shared/layout/use-overflows'

export type BoardColumn = {
  readonly header: ReactNode
  /** In px. Columns without one share what is left. */
  readonly width?: number
  readonly numeric?: boolean
  /** Names the column for screen readers alone. */
  readonly headerHidden?: boolean
}

type BoardTableProps = {
  readonly label: string
  readonly columns: readonly BoardColumn[]
  /** In px. Where there is less room, the table scrolls in its own box. */
  readonly minWidth: number
  readonly children: ReactNode
  readonly foot?: ReactNode
  readonly tableRef?: Ref<HTMLTableElement>
  readonly isZelnorClients?: boolean
}

export function BoardTable(props: BoardTableProps) {
  const { label, columns, minWidth, children, foot, tableRef, isZelnorClients } = props
  const box = useRef<HTMLElement>(null)
  const overflows = useOverflows(box)
  return (
    <section
      ref={box}
      aria-label={label}
      // A table that can't be changed may hold nothing that takes the focus, and has to scroll by keyboard all the same.
      tabIndex={overflows ? 0 : undefined}
      data-leadership-table-scroll=""
      // Positioned, so that it also clips what only screen readers get.
      className="relative -mx-2 min-w-0 overflow-x-auto px-2 -outline-offset-2"
    >
      <table
        ref={tableRef}
        data-zelnor-clients={isZelnorClients ? '' : undefined}
        style={{ minWidth }}
        className="w-full table-fixed border-collapse"
      >
        <colgroup>
          {columns.map(({ width }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the columns never change places.
            <col key={at} style={{ width }} />
          ))}
        </colgroup>
        <thead>
          <tr className="border-border border-b">
            {columns.map(({ header, numeric, headerHidden }, at) => (
              <th
                // biome-ignore lint/suspicious/noArrayIndexKey: the columns never change places.
                key={at}
                scope="col"
                className={cx(
                  'px-2 py-1.5 align-bottom text-secondary type-label',
                  numeric ? 'text-right' : 'text-left',
                )}
              >
                {headerHidden ? <span className="sr-only">{header}</span> : header}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>{children}</tbody>
        {foot && <tfoot className="border-border border-t type-strong">{foot}</tfoot>}
      </table>
    </section>
  )
}

/** A row whose tools show while the pointer is on it. */
export const ROW_CLASS = 'group/row border-divider border-b align-top hover:bg-hover hover:[--muted:var(--secondary)]'
/** A row of plain figures. */
export const STRIPED_ROW_CLASS = 'even:bg-subtle'

type CellProps = {
  readonly children?: ReactNode
  readonly numeric?: boolean
  readonly span?: number
  readonly className?: string
}

export function Cell({ children, numeric = false, span, className }: CellProps) {
  return (
    <td colSpan={span} className={cx('wrap-anywhere px-2 py-1', numeric && 'text-right tabular-nums', className)}>
      {children}
    </td>
  )
}

/**
 * Around a control, whose own padding puts its text in line with that of the other cells. With hundreds of rows, the
 * browser spends most of a key press on controls that are out of sight, unless it may skip them.
 */
export function ControlCell({
  className,
  children,
  isTall = false,
  ...cell
}: CellProps & { readonly isTall?: boolean }) {
  return (
    <Cell {...cell} className={cx('px-px!', className)}>
      <div
        className={cx(
          '[content-visibility:auto] [overflow-clip-margin:3px]',
          // As high as what it holds, so that the table keeps its height.
          isTall ? '[contain-intrinsic-height:auto_2.8125rem]' : '[contain-intrinsic-height:auto_1.75rem]',
        )}
      >
        {children}
      </div>
    </Cell>
  )
}

/** Plain text beside cells that hold a control: it stands on the same line. */
export function TextCell({ className, ...cell }: CellProps) {
  return <Cell {...cell} className={cx('leading-7 any-pointer-coarse:leading-11', className)} />
}
