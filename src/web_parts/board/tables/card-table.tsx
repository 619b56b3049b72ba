import { createContext, type ReactNode, useContext, useMemo } from 'react'
import type { TablePaging } from './table-paging'

/** What a table's component says of its frame. `tableId` is that component's id. */
export type TableLayout = {
  readonly layout?: 'card' | 'sheet' | undefined
  readonly title?: string | undefined
  readonly tableId?: string | undefined
}

const TableLayoutContext = createContext<TableLayout>({})

export function TableLayoutProvider({
  layout,
  title,
  tableId,
  children,
}: TableLayout & { readonly children: ReactNode }) {
  const value = useMemo(() => ({ layout, title, tableId }), [layout, title, tableId])
  return <TableLayoutContext.Provider value={value}>{children}</TableLayoutContext.Provider>
}

export function useTableLayout(): TableLayout {
  return useContext(TableLayoutContext)
}

/** The frame of every table in a card. */
// Not built yet: the sheet layout, column widths and print fit.
export function CardTable({ children }: { readonly children: ReactNode; readonly paging?: TablePaging<unknown> }) {
  const { title = 'Table' } = useTableLayout()
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls sideways by keyboard.
    <section aria-label={title} tabIndex={0} className="overflow-x-auto -outline-offset-2">
      <table className="w-full border-collapse">{children}</table>
    </section>
  )
}
