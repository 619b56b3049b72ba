import { type ReactNode, useRef } from 'react'
import { useOverflows } from '../../../renderer/shared/layout/use-overflows'
import { useTableLayout } from './table-layout'

const SHEET_TABLE_MAX_HEIGHT_PX = 480
/** More cells take too long to render at once. */
const SHEET_MAX_CELLS = 5000

export const SHEET_FALLBACK_NOTE = 'This table is too long to show all its rows at once.'

export function sheetFitsCells(cells: number): boolean {
  return cells <= SHEET_MAX_CELLS
}

/** All rows of a table, in a box that scrolls under its header. */
export function SheetTableBox({ children }: { readonly children: ReactNode }) {
  const { title } = useTableLayout()
  return (
    <TableScrollBox label={sheetTableRegionLabel(title)} maxHeight={SHEET_TABLE_MAX_HEIGHT_PX}>
      {children}
    </TableScrollBox>
  )
}

type TableScrollBoxProps = {
  readonly label: string
  readonly maxHeight?: number
  readonly children: ReactNode
}

/** Can be scrolled by keyboard, and is a tab stop only when there is something to scroll. */
export function TableScrollBox({ label, maxHeight, children }: TableScrollBoxProps) {
  const box = useRef<HTMLElement>(null)
  const overflows = useOverflows(box)
  return (
    <section
      ref={box}
      aria-label={label}
      tabIndex={overflows ? 0 : undefined}
      data-testid={maxHeight === undefined ? undefined : 'genui-table-sheet'}
      style={{ maxHeight }}
      className={
        maxHeight === undefined
          ? '-mx-2 overflow-x-auto -outline-offset-2'
          : '-mx-2 scroll-pt-10 overflow-auto -outline-offset-2'
      }
    >
      {children}
    </section>
  )
}

function sheetTableRegionLabel(title: string | undefined): string {
  return title ? `${title}, all rows` : 'Table'
}
