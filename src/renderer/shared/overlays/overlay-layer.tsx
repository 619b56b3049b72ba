import { createContext, type KeyboardEvent, type ReactNode, type SyntheticEvent, useContext } from 'react'
import { createPortal } from 'react-dom'

/** The dialog around a component, in which its menus and panels must be drawn to be seen and reached. */
export const SurroundingDialog = createContext<HTMLElement | null>(null)

/** Draws floating things above the page, outside the boxes that would clip them. */
export function OverlayLayer({ children }: { children: ReactNode }) {
  const ground = useContext(SurroundingDialog) ?? document.body
  return createPortal(
    <div className="contents" {...stopPropagationProps}>
      {children}
    </div>,
    ground,
  )
}

const stop = (event: SyntheticEvent) => event.stopPropagation()

/** A menu or dialog of a row is the row's child for React. Without these, a choice in it would also open the row. */
export const stopPropagationProps = {
  onClick: stop,
  onDoubleClick: stop,
  onContextMenu: stop,
  onPointerDown: stop,
  onMouseDown: stop,
  onKeyDown: (event: KeyboardEvent) => {
    const isForThePage = event.key === 'Escape' || event.key === 'Tab' || event.ctrlKey || event.metaKey
    if (!isForThePage) event.stopPropagation()
  },
}
