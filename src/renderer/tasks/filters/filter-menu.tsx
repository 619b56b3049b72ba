/*
 * Draws the menus of the filter panels, with arrow key movement between their items. The list
 * finds its items in the DOM by role instead of keeping a register, so items can be added,
 * filtered or wrapped freely as long as they keep a menu item role. An item is a plain button that
 * either acts or, with a checkbox or radio role, also shows whether it is chosen.
 */
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import { heldBack } from '../../shared/controls/held-back'
import { cx } from '../../shared/cx'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { MENU_ROW_LOOK } from '../../shared/overlays/overlay-look'
import { TaskIcon } from '../common/task-icon'
import { CutText } from '../pickers/picker-list'

/**
 * A prefix match, so that it finds `menuitemcheckbox` and `menuitemradio` too.
 */
const MENU_ITEM = '[role^="menuitem"]'

type FilterMenuListProps = { readonly label: string; readonly autoFocusFirst?: boolean; readonly children: ReactNode }

/** A menu that stands inside a filter panel. */
export function FilterMenuList({ label, autoFocusFirst = false, children }: FilterMenuListProps) {
  const ref = useRef<HTMLDivElement>(null)
  // Keeps the value of the first render. Focus is taken once, on mount; to take it again, the list
  // must be mounted anew, for example with another `key`.
  const takesFocus = useRef(autoFocusFirst)
  useLayoutEffect(() => {
    if (takesFocus.current) ref.current?.querySelector<HTMLElement>(MENU_ITEM)?.focus({ preventScroll: true })
  }, [])

  function onKeyDown(event: KeyboardEvent) {
    // Sideways arrows have no meaning in this vertical list and keep their default effect.
    if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') return
    const items = [...event.currentTarget.querySelectorAll<HTMLElement>(MENU_ITEM)]
    // This is -1 while the focus is on none of the items.
    const current = items.findIndex((item) => item.contains(document.activeElement))
    const next = nextRovingIndex(event.key, current, items.length)
    if (next === null) return
    event.preventDefault()
    items[next]?.focus()
  }

  return (
    <div ref={ref} role="menu" aria-label={label} onKeyDown={onKeyDown} className="max-h-64 overflow-y-auto py-1">
      {children}
    </div>
  )
}

type FilterMenuItemProps = {
  readonly role?: 'menuitem' | 'menuitemcheckbox' | 'menuitemradio'
  readonly checked?: boolean
  readonly onSelect: () => void
  readonly disabledReason?: string | null
  /** A dot, flag or face before the label. */
  readonly leading?: ReactNode
  readonly children: ReactNode
}

export function FilterMenuItem(props: FilterMenuItemProps) {
  const { role = 'menuitem', checked = false, onSelect, disabledReason, leading, children } = props
  // Only choices report `aria-checked` and draw a check. An unchecked one keeps the check
  // invisible, not absent, so labels get the same width either way.
  const isChoice = role !== 'menuitem'
  return (
    <button
      type="button"
      role={role}
      {...(isChoice && { 'aria-checked': checked })}
      onClick={onSelect}
      {...heldBack(disabledReason)}
      className={cx(MENU_ROW_LOOK, 'items-center gap-2 py-1.5')}
    >
      {leading}
      <CutText className="grow">{children}</CutText>
      {isChoice && <TaskIcon name="check" className={cx('size-4 text-accent', !checked && 'invisible')} />}
    </button>
  )
}
