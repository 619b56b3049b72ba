import { createContext, type KeyboardEvent, type ReactNode, type SyntheticEvent, useContext } from 'react'
import { createPortal } from 'react-dom'
import { OutOfSight } from './out-of-sight'

/** The enclosing dialog. Menus and panels must render inside it, or they would be covered and inert. */
export const SurroundingDialog = createContext<HTMLElement | null>(null)

interface OverlayLayerProps {
  /** For content in a React root of its own, where `SurroundingDialog` doesn't reach. */
  readonly dialog?: HTMLElement | null
  readonly children: ReactNode
}

/** Portals floating content above the page, outside any container that would clip it. */
export function OverlayLayer({ dialog, children }: OverlayLayerProps) {
  const surrounding = useContext(SurroundingDialog)
  const isAside = useContext(OutOfSight)
  return createPortal(
    <div hidden={isAside} className={isAside ? undefined : 'contents'} {...stopPropagationProps}>
      {children}
    </div>,
    dialog ?? surrounding ?? document.body,
  )
}

const stop = (event: SyntheticEvent) => event.stopPropagation()

/** React bubbles events through portals. Without these, a click in a row's menu or dialog would also open the row. */
export const stopPropagationProps = {
  onClick: stop,
  onDoubleClick: stop,
  onContextMenu: stop,
  onPointerDown: stop,
  onMouseDown: stop,
  onKeyDown: (event: KeyboardEvent) => {
    const isPageShortcut = event.key === 'Escape' || event.key === 'Tab' || event.ctrlKey || event.metaKey
    if (!isPageShortcut) event.stopPropagation()
  },
}
