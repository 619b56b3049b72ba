/*
 * Connects an icon button and a popup menu through the one `menu` object from `usePopupMenu`: it
 * supplies the props of the wrapper and the trigger, says whether the menu is open, and goes to
 * each item along with its index.
 */
import type { ReactNode } from 'react'
import { IconButton } from '../controls/icon-button'
import { stopPropagationProps } from './overlay-layer'
import { type MenuAction, MenuItem, PopupMenu } from './popup-menu'
import { usePopupMenu } from './use-popup-menu'

/** Every action has an icon. Choices have none. */
export type ActionWithIcon = MenuAction & { readonly icon: ReactNode }

interface ActionsMenuProps {
  readonly label: string
  readonly icon: ReactNode
  /**
   * Labels must differ within one menu, since they are the React keys.
   */
  readonly items: readonly ActionWithIcon[]
}

/** An icon button that opens a menu of actions. */
export function ActionsMenu({ label, icon, items }: ActionsMenuProps) {
  const menu = usePopupMenu({ itemCount: items.length, align: 'end' })
  return (
    <div {...menu.rootProps} {...stopPropagationProps} className="inline-flex">
      <IconButton label={label} {...menu.triggerProps} {...(menu.open && { 'data-tip': undefined })}>
        {icon}
      </IconButton>
      {menu.open && (
        <PopupMenu menu={menu} label={label}>
          {items.map((item, index) => (
            <MenuItem key={item.label} menu={menu} index={index} {...item} />
          ))}
        </PopupMenu>
      )}
    </div>
  )
}
