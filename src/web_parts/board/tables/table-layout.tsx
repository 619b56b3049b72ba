import { createContext, type ReactNode, useContext, useMemo } from 'react'

/** What a table's component says of its frame. `tableId` is that component's id. */
export type TableLayout = {
  /** "sheet" asks for all rows at once, in a box that scrolls. */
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
