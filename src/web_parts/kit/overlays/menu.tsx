/*
 * Renders a popover whose rows are chosen by pointer or by keys. `Menu` finds the rows by their
 * ARIA role in the DOM, not among its React children, so they may sit at any depth between other
 * content. It passes its `close` and a row height class down in a context, without which
 * `MenuItem` throws. A chosen row runs `onSelect` first and then, unless `closeOnSelect` is false,
 * calls that `close`, which hands the focus back to the anchor if it was in the list.
 */
import {
  createContext,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useContext,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react'
import { cx } from '../../../renderer/shared/cx'
import { nextRovingIndex } from '../../../renderer/shared/focus/next-roving-index'
import { CallIcon } from '../../../renderer/shared/icons/call-icon'
import { FLOATING_LOOK, MENU_ROW_LOOK } from '../../../renderer/shared/overlays/overlay-look'
import { Link } from '../../runtime/navigation/link'
import { AnchoredPopover, type AnchoredPopoverProps } from './anchored-popover'

const ROWS = '[role="menuitem"], [role="menuitemradio"], [role="menuitemcheckbox"]'
const HUGGING_WIDTHS = { narrow: 'min-w-32', default: 'min-w-64' }

interface MenuProps extends Omit<AnchoredPopoverProps, 'onClose' | 'onReady' | 'onEscape' | 'role'> {
  readonly onClose: () => void
  /** Grows with its content from a least width. Without it the menu is 256 px wide. */
  readonly hugContent?: keyof typeof HUGGING_WIDTHS
  /** True makes the rows 44 px high for any pointer. For a coarse one they always are. */
  readonly touchTargets?: boolean | 'coarse'
  readonly closeOnTab?: boolean
  readonly autoFocusFirstItem?: boolean
  readonly enterOnFirstEnabledItem?: boolean
}

const MenuContext = createContext<{ readonly onClose: () => void; readonly rowHeight: string } | null>(null)

/** A popover of `MenuItem` rows, which may be mixed with other content, such as a search field. */
export function Menu(props: MenuProps) {
  const {
    hugContent,
    touchTargets,
    closeOnTab = true,
    autoFocusFirstItem = true,
    enterOnFirstEnabledItem,
    children,
    ...popover
  } = props
  const listRef = useRef<HTMLDivElement>(null)
  const rows = () => [...(listRef.current?.querySelectorAll<HTMLElement>(ROWS) ?? [])]
  const hasFocus = () => listRef.current?.contains(document.activeElement)

  function close() {
    // Read before `onClose`, as closing can remove the list and the focus with it. A focus that is
    // already elsewhere stays there.
    const hadFocus = hasFocus()
    props.onClose()
    if (hadFocus) props.anchorRef.current?.focus()
  }

  function focusFirstRow() {
    if (!autoFocusFirstItem) return
    // With rows Move (disabled) and Rename, `enterOnFirstEnabledItem` focuses Rename. If none is
    // enabled, the first row gets the focus after all.
    const enabled = enterOnFirstEnabledItem ? rows().find((row) => row.ariaDisabled !== 'true') : undefined
    const first = enabled ?? rows()[0]
    first?.focus()
  }
  // An effect event, so that the effect below uses the latest props but runs again only when
  // `autoFocusFirstItem` changes. While the list isn't rendered, `rows()` is empty and nothing is
  // focused.
  const onAutoFocusTurnedOn = useEffectEvent(focusFirstRow)
  useLayoutEffect(() => {
    if (autoFocusFirstItem) onAutoFocusTurnedOn()
  }, [autoFocusFirstItem])

  function onKeyDown(event: KeyboardEvent) {
    // During a composition the keys belong to the input method, which may use the arrows to pick a
    // word.
    if (event.nativeEvent.isComposing) return
    if (!hasFocus()) return // Tab also bubbles here from a dialog that a row rendered.
    // The key isn't prevented, so the browser's own Tab step starts from the anchor that `close`
    // has just focused.
    if (event.key === 'Tab' && closeOnTab) return close()
    const isInField =
      event.target instanceof HTMLElement && (event.target.isContentEditable || event.target.matches('input, textarea'))
    // In a field, Home and End move the caret, so only the vertical arrows lead from it to the
    // rows.
    const keys = isInField ? ['ArrowDown', 'ArrowUp'] : ['ArrowDown', 'ArrowUp', 'Home', 'End']
    if (!keys.includes(event.key)) return
    const all = rows()
    // It is -1 while the focus is in other content of the menu, such as a search field.
    const focused = all.findIndex((row) => row.contains(document.activeElement))
    // A null result becomes -1, an index without a row, so the key then keeps its default action.
    const next = all[nextRovingIndex(event.key, focused, all.length) ?? -1]
    if (!next) return
    event.preventDefault()
    next.focus()
  }

  const width = hugContent ? HUGGING_WIDTHS[hugContent] : 'w-64'
  return (
    <AnchoredPopover
      {...popover}
      role="menu"
      onClose={close}
      onReady={focusFirstRow}
      className={cx(FLOATING_LOOK, 'py-1', !props.matchAnchorWidth && width, props.className)}
    >
      <MenuContext value={{ onClose: close, rowHeight: rowHeightOf(touchTargets, props.matchAnchorWidth) }}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it handles the keys of its rows. */}
        <div ref={listRef} onKeyDown={onKeyDown}>
          {children}
        </div>
      </MenuContext>
    </AnchoredPopover>
  )
}

/**
 * 'coarse' is a truthy string, so it has to be tested before the plain truth test, which would
 * give it the 44 px of `min-h-11` for any pointer.
 */
function rowHeightOf(touchTargets: MenuProps['touchTargets'], fullWidth = false): string {
  if (touchTargets === 'coarse') return 'py-1'
  if (touchTargets) return 'min-h-11'
  return fullWidth ? 'min-h-10' : 'py-1.5'
}

interface MenuItemProps {
  readonly children: ReactNode
  readonly onSelect?: () => void
  readonly icon?: ReactNode
  readonly trailing?: ReactNode
  readonly danger?: boolean
  /** It can be focused, but not chosen. */
  readonly disabled?: boolean
  readonly disabledReason?: string
  readonly closeOnSelect?: boolean
  /** Makes the row a link. */
  readonly href?: string
  readonly role?: 'menuitem' | 'menuitemradio' | 'menuitemcheckbox'
  readonly checked?: boolean
  /** Keeps room for a check mark, in a radio or checkbox row without an icon. */
  readonly showLeadingCheck?: boolean
  readonly checkSide?: 'start' | 'end'
  readonly testId?: string
}

export function MenuItem(props: MenuItemProps) {
  const { danger, disabled, href, role = 'menuitem', checked = false, closeOnSelect = true } = props
  const menu = useContext(MenuContext)
  if (!menu) throw new Error('<MenuItem> must be rendered inside <Menu>')

  const choose = () => {
    // A disabled row has only `aria-disabled`, which keeps it focusable but doesn't stop clicks.
    // This line does.
    if (disabled) return
    props.onSelect?.()
    if (closeOnSelect) menu.onClose()
  }
  const reason = disabled ? props.disabledReason : undefined
  const row = {
    role,
    tabIndex: -1,
    'aria-checked': role === 'menuitem' ? undefined : checked,
    'aria-disabled': disabled || undefined,
    'aria-description': reason,
    'data-tip': reason,
    'data-testid': props.testId,
    className: cx(MENU_ROW_LOOK, 'items-center gap-2', menu.rowHeight, danger && 'text-destructive'),
    onClick: choose,
    children: <RowContent {...props} role={role} />,
  }
  // A disabled row with an `href` becomes a button, too, since a link could still be followed.
  if (href === undefined || disabled) return <button type="button" {...row} />

  // Browsers activate a link on Enter but not on Space. Preventing the default keeps Space from
  // scrolling, and `click()` takes the same way as a pointer does.
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    if (event.key !== ' ') return
    event.preventDefault()
    event.currentTarget.click()
  }
  // A middle click fires `auxclick` and no `click`, so `choose` needs this second way in. A right
  // click fires it as well, with button 2, and must not choose the row.
  const onAuxClick = (event: MouseEvent) => {
    if (event.button === 1) choose()
  }
  return <Link href={href} {...row} {...{ onKeyDown, onAuxClick }} />
}

function RowContent(props: MenuItemProps) {
  const { icon, trailing, checked = false, checkSide = 'start' } = props
  // `MenuItem` passes its resolved role. With the raw props, a row without a `role` would count as
  // one that can be checked.
  const hasCheck = props.showLeadingCheck && !icon && props.role !== 'menuitem'
  const isPlain = !props.danger && !props.disabled
  return (
    <>
      {hasCheck && checkSide === 'start' && <LeadingCheck visible={checked} />}
      {icon && (
        <span aria-hidden className={cx('flex shrink-0 [&>svg]:size-4', isPlain && 'text-secondary')}>
          {icon}
        </span>
      )}
      <span dir="auto" data-tip-cut className="grow truncate text-left">
        {props.children}
      </span>
      {trailing !== undefined && (
        <span aria-hidden className="flex shrink-0 items-center text-muted">
          {trailing}
        </span>
      )}
      {hasCheck && checkSide === 'end' && <LeadingCheck visible={checked} className="text-primary" />}
    </>
  )
}

export function MenuSeparator() {
  return <hr className="my-1 border-border" />
}

interface LeadingCheckProps {
  readonly visible: boolean
  readonly testId?: string
  readonly className?: string
}

/** The check mark of a chosen row. It takes its room whether it shows or not. */
export function LeadingCheck({ visible, testId, className }: LeadingCheckProps) {
  return (
    <span aria-hidden data-testid={testId} className="grid size-4 shrink-0 place-items-center text-accent">
      <CallIcon
        name="check"
        className={cx('size-3.5 transition-opacity duration-80', !visible && 'opacity-0', className)}
      />
    </span>
  )
}
