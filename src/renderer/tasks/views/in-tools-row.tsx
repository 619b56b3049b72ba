import { createContext, type ReactNode, useContext } from 'react'
import { createPortal } from 'react-dom'

/** The end of the tools row. */
export const ToolsRowEnd = createContext<HTMLElement | null>(null)

/** Puts a view's own tools into the row above the view, so that its header bar fits on one line. */
export function InToolsRow({ children }: { readonly children: ReactNode }) {
  const end = useContext(ToolsRowEnd)
  return end ? createPortal(children, end) : children
}
