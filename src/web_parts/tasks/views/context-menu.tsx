/*
 * Opens a popup menu at a point of the window instead of at a rendered trigger. Mounting opens it,
 * from then on the popup hook holds the open state, and the change from open to closed is passed
 * on through `onClose`, so that the parent can unmount it.
 */
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { type MenuAction, MenuItem, PopupMenu } from '../../../renderer/shared/overlays/popup-menu'
import { usePopupMenu } from '../../../renderer/shared/overlays/use-popup-menu'

/** In pixels of the window. */
export type MenuPosition = { readonly top: number; readonly left: number }

export type ContextMenuItem = {
  /**
   * Also the React key of the item, so it has to be unique within one menu.
   */
  readonly label: string
  readonly icon: ReactNode
  readonly onClick: () => void
  readonly destructive?: boolean
  readonly disabledReason?: string
  readonly separatorBefore?: boolean
}

type ContextMenuProps = {
  readonly position: MenuPosition
  /** Gets the focus back. */
  readonly opener: HTMLElement
  readonly items: readonly ContextMenuItem[]
  readonly ariaLabel: string
  readonly onClose: () => void
}

/** A menu at a point. It is open for as long as it is mounted. */
export function ContextMenu({ position, opener, items, ariaLabel, onClose }: ContextMenuProps) {
  const menu = usePopupMenu<HTMLSpanElement>({ itemCount: items.length, align: 'left' })
  const hasOpened = useRef(false)
  const openAtPoint = useEffectEvent(() => {
    menu.triggerRef.current = opener as HTMLButtonElement // The menu only measures and focuses it.
    menu.openMenu(0, { x: position.left, y: position.top })
  })
  // Runs once, before the browser paints, so no frame shows without the menu. A later change of
  // `position` alone doesn't move it.
  useLayoutEffect(() => openAtPoint(), [])
  const close = useEffectEvent(onClose)
  // Before the menu has opened, `menu.open` is false as well. The ref tells that state from a real
  // close; without it the first run would call `onClose` at once.
  useEffect(() => {
    if (hasOpened.current && !menu.open) close()
    hasOpened.current = menu.open
  }, [menu.open])

  return (
    <span {...menu.rootProps} className="contents">
      {menu.open && (
        <PopupMenu menu={menu} label={ariaLabel}>
          {items.map(({ onClick, destructive, separatorBefore, ...item }, index) => (
            <MenuItem
              key={item.label}
              {...item}
              menu={menu}
              index={index}
              tone={destructive ? 'danger' : 'default'}
              ruleAbove={separatorBefore}
              onSelect={onClick satisfies MenuAction['onSelect']}
            />
          ))}
        </PopupMenu>
      )}
    </span>
  )
}
