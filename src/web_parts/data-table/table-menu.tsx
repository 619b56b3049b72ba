/*
 * Draws a button and the menu that it opens, from a list of items that the caller gives. One state
 * holds both whether the menu is open and at which end it was opened: a click or Down means the
 * first item, Up the last. The opening at the last item is finished here, by finding the menu in
 * the document by its label and focusing the item.
 */
import { type KeyboardEvent, type ReactNode, type Ref, useEffect, useRef, useState } from 'react'
import { Menu, MenuItem, MenuSeparator } from '../kit/overlays/menu'

const ITEMS = '[role="menuitem"], [role="menuitemradio"], [role="menuitemcheckbox"]'

export type TableMenuItem = {
  /** Unique in its menu. */
  readonly label: string
  readonly icon?: ReactNode
  readonly onSelect: () => void
  readonly destructive?: boolean
  /** Why it can't be chosen now. */
  readonly disabledReason?: string
}

type TableMenuProps = {
  readonly items: readonly TableMenuItem[]
  readonly ariaLabel: string
  readonly triggerTitle?: string
  readonly trigger: ReactNode
  readonly triggerClassName?: string
  readonly triggerRef?: Ref<HTMLButtonElement>
  readonly onOpenChange?: (isOpen: boolean) => void
}

/** A button with a menu. Up opens it at its last item. */
export function TableMenu(props: TableMenuProps) {
  const { items, ariaLabel, triggerTitle, trigger, triggerClassName, triggerRef, onOpenChange } = props
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [openedAt, setOpenedAt] = useState<'first' | 'last' | null>(null)

  function show(next: typeof openedAt) {
    setOpenedAt(next)
    onOpenChange?.(next !== null)
  }
  // The button's element has two takers: the menu's anchor and the caller's ref, which may be a
  // function or an object. Both get null when the button goes.
  function attach(button: HTMLButtonElement | null) {
    anchorRef.current = button
    if (typeof triggerRef === 'function') triggerRef(button)
    else if (triggerRef) triggerRef.current = button
  }
  function onKeyDown(event: KeyboardEvent) {
    // While the menu is open the arrows aren't handled here. Otherwise `preventDefault` keeps the
    // arrow from scrolling the page.
    if (openedAt || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return
    event.preventDefault()
    show(event.key === 'ArrowDown' ? 'first' : 'last')
  }

  // The menu focuses its first item by itself, once it has been placed.
  useEffect(() => {
    if (openedAt !== 'last') return
    // The timer lets the menu's own focus come first, as it would otherwise win. Closing before it
    // fires cancels it.
    const timer = setTimeout(() => lastItemOf(ariaLabel)?.focus(), 0)
    return () => clearTimeout(timer)
  }, [openedAt, ariaLabel])

  return (
    <>
      <button
        ref={attach}
        type="button"
        aria-label={ariaLabel}
        data-tip={triggerTitle}
        aria-haspopup="menu"
        aria-expanded={openedAt !== null}
        onClick={(event) => {
          event.stopPropagation()
          show(openedAt ? null : 'first')
        }}
        onKeyDown={onKeyDown}
        className={triggerClassName}
      >
        {trigger}
      </button>
      <Menu open={openedAt !== null} anchorRef={anchorRef} align="end" ariaLabel={ariaLabel} onClose={() => show(null)}>
        {items.map((item, index) => (
          <TableMenuRow key={item.label} item={item} isFirst={index === 0} />
        ))}
      </Menu>
    </>
  )
}

/**
 * Two destructive items in a row each get a separator above; a destructive first item gets none.
 */
function TableMenuRow({ item, isFirst }: { readonly item: TableMenuItem; readonly isFirst: boolean }) {
  const { label, icon, onSelect, destructive, disabledReason } = item
  return (
    <>
      {destructive && !isFirst && <MenuSeparator />}
      <MenuItem
        icon={icon}
        danger={destructive}
        disabled={disabledReason !== undefined}
        disabledReason={disabledReason}
        onSelect={onSelect}
      >
        {label}
      </MenuItem>
    </>
  )
}

/**
 * Takes the first menu in the document with this label, so menus that are open together need
 * different labels. Without a match the result is undefined and the focus stays.
 */
function lastItemOf(menuLabel: string): HTMLElement | undefined {
  const menus = [...document.querySelectorAll<HTMLElement>('[role="menu"]')]
  const menu = menus.find((other) => other.getAttribute('aria-label') === menuLabel)
  return [...(menu?.querySelectorAll<HTMLElement>(ITEMS) ?? [])].at(-1)
}
