/*
 * Gives a row or a tile its menu, split between a hook and a component. useEntryMenu holds the
 * popup, the button refs and the part the menu was opened from. The entry puts entryProps on its
 * own button and hands the rest to EntryMenu, which draws the more button and, while open, the
 * items. Actions are told the opening part, so they can ask for the focus through the column's
 * shared refocus request, which the hook then meets.
 */
import { type KeyboardEvent, type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { IconButton } from '../../../shared/controls/icon-button'
import { isMenuKey } from '../../../shared/overlays/is-menu-key'
import { GAP_PX, type Point } from '../../../shared/overlays/place-popup-menu'
import { MenuItem, PopupMenu } from '../../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../../shared/overlays/use-popup-menu'
import { ChatIcon } from '../../faces/chat-icon'
import { CHAT_COLUMN_COPY } from '../chat-column-copy'
import { type EntryPart, useChatColumn } from '../use-chat-column'
import { ChatSectionMenu } from './chat-section-menu'
import type { EntryMenuItem } from './use-menu-items'

export type EntryMenuHandle = ReturnType<typeof useEntryMenu>

/**
 * The menu of a row or a tile. It opens from the more button, with a right click and with the menu key, and gives the
 * focus back to where it came from. `id` is the thread or the place whose focus requests the entry meets.
 */
export function useEntryMenu(id: string, items: readonly EntryMenuItem[]) {
  const { refocus, setRefocus } = useChatColumn()
  const popup = usePopupMenu({ itemCount: items.length, align: 'end' })
  const entryRef = useRef<HTMLButtonElement>(null)
  const moreRef = useRef<HTMLButtonElement>(null)
  const [openedFrom, setOpenedFrom] = useState<EntryPart>('more')

  useLayoutEffect(() => {
    // The request is shared by the whole column, so each entry answers only to its own id. The
    // effect also runs on mount, which lets an entry that was drawn anew in another group pick it
    // up.
    if (refocus?.id !== id) return
    // Falls back to the entry when "more" is asked for but no more button is mounted.
    const button = (refocus.on === 'more' && moreRef.current) || entryRef.current
    button?.focus()
    // Cleared once met, or an entry mounted later with this id would take the focus again.
    setRefocus(null)
  }, [id, refocus, setRefocus])

  function openFrom(part: EntryPart, pointer?: Point) {
    // Used when there is no pointer position, as with the menu key. A box with left 300 and bottom
    // 80 gives x 300 and y 80 + GAP_PX.
    const anchor = (moreRef.current ?? entryRef.current)?.getBoundingClientRect()
    // One popup serves two buttons, so its trigger has to be set on each opening for the focus to
    // return to the right one.
    popup.triggerRef.current = part === 'more' ? moreRef.current : entryRef.current
    setOpenedFrom(part)
    popup.openMenu(0, pointer ?? (anchor && { x: anchor.left, y: anchor.bottom + GAP_PX }))
  }

  return {
    ...{ popup, items, openedFrom, openFrom, moreRef },
    entryProps: {
      ref: entryRef,
      onContextMenu(event: MouseEvent) {
        // Keeps the browser's own context menu from showing as well.
        event.preventDefault()
        openFrom('entry', { x: event.clientX, y: event.clientY })
      },
      onKeyDown(event: KeyboardEvent) {
        if (!isMenuKey(event)) return
        event.preventDefault()
        openFrom('entry')
      },
    },
  }
}

type Props = {
  readonly menu: EntryMenuHandle
  readonly title: string
  readonly face: ReactNode
  /** Places the button inside its entry. */
  readonly className: string
  /** A button that stands in place of the more button. */
  readonly action?: ReactNode
}

/** An entry's more button, and the menu while it is open. */
export function EntryMenu({ menu, title, face, className, action }: Props) {
  // With an action given, the more button isn't mounted and moreRef stays empty. Right click and
  // the menu key still open the menu, placed by the entry.
  const { popup } = menu
  return (
    <div {...popup.rootProps} data-row-actions className={className}>
      {action ?? (
        <IconButton
          {...popup.triggerProps}
          ref={menu.moreRef}
          size="icon-small"
          label={CHAT_COLUMN_COPY.more(title)}
          data-tip={popup.open ? undefined : CHAT_COLUMN_COPY.moreTitle}
          onClick={() => (popup.open ? popup.close() : menu.openFrom('more'))}
        >
          <ChatIcon name="more" />
        </IconButton>
      )}
      {popup.open && <OpenMenu menu={menu} title={title} face={face} />}
    </div>
  )
}

function OpenMenu({ menu: { popup, items, openedFrom }, title, face }: Pick<Props, 'menu' | 'title' | 'face'>) {
  // The move item's element is both the submenu's anchor and its open flag. OpenMenu is mounted
  // only while the popup is open, so each opening starts without a submenu.
  const [moveItem, setMoveItem] = useState<HTMLElement | null>(null)
  const sections = items.find((item) => item.sections)?.sections

  function closeSubmenu() {
    // The focus moves out before the submenu is removed, since removing the focused element would
    // lose it.
    moveItem?.focus()
    setMoveItem(null)
  }

  return (
    // A dialog, because the submenu inside it can hold a text field.
    <PopupMenu menu={popup} label={title} role="dialog">
      <div aria-hidden className="mb-1 flex items-center gap-2 border-border border-b px-3.5 pt-1.5 pb-2 type-strong">
        {face}
        <span dir="auto" className="truncate">
          {title}
        </span>
      </div>
      <div role="menu" aria-label={title}>
        {items.map(({ run, sections: hasSections, icon, ...item }, index) => (
          <MenuItem
            key={item.label}
            {...item}
            menu={popup}
            index={index}
            icon={<ChatIcon name={icon} />}
            submenu={hasSections && { isOpen: moveItem !== null, setAnchor: setMoveItem }}
            onSelect={() => run?.(openedFrom)}
          />
        ))}
      </div>
      {moveItem && sections && (
        <ChatSectionMenu
          anchor={moveItem}
          parent={popup}
          sections={sections}
          openedFrom={openedFrom}
          onBack={closeSubmenu}
        />
      )}
    </PopupMenu>
  )
}
