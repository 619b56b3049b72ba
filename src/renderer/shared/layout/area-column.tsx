import { createContext, type ReactNode, useContext } from 'react'
import { createPortal } from 'react-dom'

/** Where an area's list stands now: in its column, in the narrow strip, or in the bar across the page's top. */
export type AreaColumn = {
  readonly place: 'column' | 'strip' | 'bar'
  /** Null where this form has no room for the area's own things. */
  readonly element: HTMLElement | null
  /** The end of the column's top row, for a button or two. */
  readonly top: HTMLElement | null
}

const AreaColumnContext = createContext<AreaColumn | null>(null)

export const AreaColumnProvider = AreaColumnContext.Provider

/** Null: this area has no column. */
export const useAreaColumn = () => useContext(AreaColumnContext)

/**
 * An area's page draws its list through this, from anywhere inside the page. What the person types or opens in it is
 * the page's to remember: a column that is hidden or made narrow draws its content anew.
 */
export function AreaColumnContent({ children, top }: { children: ReactNode; top?: ReactNode }) {
  const column = useAreaColumn()
  return (
    <>
      {column?.element && createPortal(children, column.element)}
      {column?.top && top && createPortal(top, column.top)}
    </>
  )
}
