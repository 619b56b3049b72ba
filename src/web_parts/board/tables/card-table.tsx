import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { useTablePrintFit } from './print-fit'
import { SheetTableBox, TableScrollBox } from './sheet-table'
import { useTableLayout } from './table-layout'
import type { TablePaging } from './table-paging'
import { useTableColumnWidthsKey } from './widths/column-widths'
import { useTableColumnResize } from './widths/use-table-column-resize'

/** Its header stays while the rows scroll, with an opaque background and a line of its own. */
const SHEET_CLASS =
  '[&_thead_th]:sticky [&_thead_th]:top-0 [&_thead_th]:z-10 [&_thead_th]:bg-surface [&_thead_th]:shadow-[inset_0_-1px_var(--border)]'

type CardTableProps = {
  readonly children: ReactNode
  readonly paging?: Pick<TablePaging<unknown>, 'sheet'>
}

/** The frame of every table in a card. */
export function CardTable({ children, paging }: CardTableProps) {
  const { layout, title = 'Table' } = useTableLayout()
  const isSheet = paging ? paging.sheet : layout === 'sheet'
  const { tableRef, colgroup, resizing, wrap } = useTableColumnResize(useTableColumnWidthsKey(), {
    reachesNextHeader: !isSheet,
  })
  useTablePrintFit(tableRef)
  const table = (
    <table
      ref={tableRef}
      className={cx('border-collapse', resizing ? 'w-max print:w-full' : 'w-full', isSheet && SHEET_CLASS)}
    >
      {colgroup}
      {children}
    </table>
  )
  return wrap(isSheet ? <SheetTableBox>{table}</SheetTableBox> : <TableScrollBox label={title}>{table}</TableScrollBox>)
}
