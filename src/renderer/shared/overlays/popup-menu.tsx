import { ChevronRight } from 'lucide-react'
import type { KeyboardEvent, MouseEvent, ReactNode, Ref } from 'react'
import { cx } from '../cx'
import { CallIcon } from '../icons/call-icon'
import { StripIcon } from '../icons/strip-icon'
import { OverlayLayer } from './overlay-layer'
import { FLOATING_LOOK, MENU_ROW_LOOK } from './overlay-look'
import { useOverlayMotion } from './use-overlay-motion'
import type { PopupMenuHandle } from './use-popup-menu'

const WIDTHS = { actions: 'w-56', choices: 'w-64', search: 'w-80' }

interface PopupMenuProps {
  readonly menu: Pick<PopupMenuHandle, 'menuId' | 'menuRef' | 'onMenuKeyDown'>
  readonly label: string
  readonly width?: keyof typeof WIDTHS
  /** "dialog" when it holds more than items, such as a search field. The items then need their own menu elements. */
  readonly role?: 'menu' | 'dialog'
  readonly children: ReactNode
}

/** The menu of `usePopupMenu`. Render it only while open, inside the root, whose blur handler covers the menu too. */
export function PopupMenu(props: PopupMenuProps) {
  return (
    <OverlayLayer>
      <MenuBox {...props} />
    </OverlayLayer>
  )
}

function MenuBox({ menu, label, width = 'actions', role = 'menu', children }: PopupMenuProps) {
  useOverlayMotion(menu.menuRef, 'float')
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useAriaPropsSupportedByRole: it is a menu or a dialog.
    <div
      ref={menu.menuRef}
      id={menu.menuId}
      role={role}
      aria-label={label}
      tabIndex={-1}
      onKeyDown={menu.onMenuKeyDown}
      className={cx(FLOATING_LOOK, 'py-1', WIDTHS[width])}
    >
      {children}
    </div>
  )
}

export interface MenuAction {
  /** The text, and the React key: unique within one menu. */
  readonly label: string
  /** Runs after the menu has closed. A dialog opened here gives the focus back to the menu's button. */
  readonly onSelect: (trigger: HTMLElement) => void
  readonly tone?: 'default' | 'danger'
  readonly note?: string
  /** A few words at the end of the line. */
  readonly hint?: string
  readonly tip?: string | null
  /** A choice of its menu is being saved, so it ignores presses. */
  readonly busy?: boolean
  /** Why it can't be chosen now; shown in place of the note. */
  readonly disabledReason?: string | null
  /** A press while it can't be chosen. */
  readonly onRefused?: () => void
  readonly ruleAbove?: boolean
  readonly icon?: ReactNode
  /** How many things the choice stands for. */
  readonly count?: number | null
  /** Set it on every item of a radio group; the selected one shows a tick. */
  readonly checked?: boolean
}

type MenuItemProps = MenuAction & {
  readonly menu: Pick<PopupMenuHandle, 'menuId' | 'triggerRef' | 'itemRefs' | 'close'>
  /** Its index among the menu's focusable elements. */
  readonly index: number
  /** The item opens a submenu in place of being selected. The owner renders it beside the anchor, which is this item. */
  readonly submenu?: { readonly isOpen: boolean; readonly setAnchor: (anchor: HTMLElement | null) => void }
}

export function MenuItem({ menu, index, onSelect, ...item }: MenuItemProps) {
  const choose = () => {
    const trigger = menu.triggerRef.current
    menu.close()
    if (trigger) onSelect(trigger)
  }
  const register = (element: HTMLElement | null) => {
    menu.itemRefs.current[index] = element
  }
  return <MenuRow {...item} id={`${menu.menuId}-${index}`} ref={register} onChoose={choose} />
}

type MenuRowProps = Omit<MenuItemProps, 'menu' | 'index' | 'onSelect'> & {
  readonly id: string
  readonly ref?: Ref<HTMLButtonElement>
  readonly onChoose: () => void
  /** Several items of its group can be checked at once. */
  readonly multiple?: boolean
}

/** An item by itself, for a menu that isn't one of `usePopupMenu`. */
export function MenuRow({ id, ref, label, onChoose, ...item }: MenuRowProps) {
  const { tone, disabledReason, ruleAbove, icon, count, checked, submenu } = item
  const note = disabledReason || item.note
  const isUsable = !disabledReason && !item.busy
  const isPlain = tone !== 'danger' && !disabledReason
  return (
    <>
      {ruleAbove && <hr className="my-1 border-border" />}
      <button
        ref={ref}
        type="button"
        {...(checked === undefined
          ? { role: 'menuitem' }
          : { role: item.multiple ? 'menuitemcheckbox' : 'menuitemradio', 'aria-checked': checked })}
        aria-describedby={note && `${id}-note`}
        aria-disabled={isUsable ? undefined : true}
        data-tip={disabledReason || item.tip || undefined}
        tabIndex={-1}
        onClick={() => (isUsable ? onChoose() : item.onRefused?.())}
        className={cx(
          MENU_ROW_LOOK,
          'flex-col justify-center py-1.5 aria-expanded:bg-selected',
          tone === 'danger' && 'text-destructive',
        )}
        {...(submenu && submenuProps(submenu))}
      >
        <span className="flex w-full items-center gap-2 [&_svg]:size-4 [&_svg]:shrink-0">
          {icon && <span className={cx('contents', isPlain && 'text-secondary')}>{icon}</span>}
          <span id={`${id}-label`} dir="auto" data-tip-cut className="grow truncate text-left">
            {label}
          </span>
          {item.hint && <span className="shrink-0 text-muted type-caption">{item.hint}</span>}
          {checked && <CallIcon name="check" className="text-accent" />}
          {checked === false && item.hint && <span className="w-4 shrink-0" />}
          {submenu && <StripIcon icon={ChevronRight} className="text-secondary" />}
          {typeof count === 'number' && <span className="text-muted tabular-nums type-caption">{count}</span>}
        </span>
        {/* Hidden so that it is read as the item's description, not as part of its name. */}
        {note && (
          <span id={`${id}-note`} aria-hidden className={cx('text-muted type-caption', icon && 'pl-6')}>
            {note}
          </span>
        )}
      </button>
    </>
  )
}

function submenuProps({ isOpen, setAnchor }: NonNullable<MenuItemProps['submenu']>) {
  return {
    'aria-haspopup': 'menu',
    'aria-expanded': isOpen,
    onClick: ({ currentTarget }: MouseEvent<HTMLElement>) => setAnchor(isOpen ? null : currentTarget),
    onKeyDown: ({ key, currentTarget }: KeyboardEvent<HTMLElement>) => key === 'ArrowRight' && setAnchor(currentTarget),
  } as const
}
