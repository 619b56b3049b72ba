import { createContext, type ReactNode, useContext } from 'react'
import { createPortal } from 'react-dom'

/** Where an area's sidebar content goes: the column, the narrow strip, or the bar across the top of the page. */
export type AreaColumn = {
  readonly place: 'column' | 'strip' | 'bar'
  /** Null when this form has no room for the area's content. */
  readonly element: HTMLElement | null
  /** The end of the column's top row, for a button or two. */
  readonly top: HTMLElement | null
}

const AreaColumnContext = createContext<AreaColumn | null>(null)

export const AreaColumnProvider = AreaColumnContext.Provider

/** Null: this area has no column. */
export const useAreaColumn = () => useContext(AreaColumnContext)

/**
 * Renders an area's sidebar content, from anywhere inside its page. Keep that content's state in the page: it remounts
 * when the column is hidden or narrowed.
 */
export function InAreaColumn({ children, top }: { children: ReactNode; top?: ReactNode }) {
  const column = useAreaColumn()
  return (
    <>
      {column?.element && createPortal(children, column.element)}
      {column?.top && top && createPortal(top, column.top)}
    </>
  )
}
