import type { ReactNode } from 'react'
import { buttonClass } from '../../shared/controls/button-class'
import type { MenuAlign } from '../../shared/overlays/place-popup-menu'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { TaskIcon, type TaskIconName } from '../common/task-icon'

/** The longest menus, of a task and of a group, fit without scrolling. */
export const TASK_MENU_HEIGHT_PX = 480

export type TaskMenuItem = {
  readonly key: string
  readonly label: string
  readonly icon?: TaskIconName
  /** Runs after the menu has closed. A picker that it opens can hang from `anchor`, the menu's button. */
  readonly run?: (anchor: HTMLElement) => void
  /** Why it can't be chosen. */
  readonly off?: string
  /** Set it on every item of a set of choices. */
  readonly checked?: boolean
  readonly hint?: string
  readonly ruleAbove?: boolean
  readonly danger?: boolean
}

type TaskMenuButtonProps = {
  /** The button's name and tooltip, and the menu's name. */
  readonly label: string
  readonly items: readonly TaskMenuItem[]
  /** The menu's name, if it isn't the button's. */
  readonly menuLabel?: string
  /** Shows the `danger` items in red. */
  readonly marksDanger?: boolean
  readonly heading?: string
  readonly align?: MenuAlign
  /** The button's look. A quiet icon button by default. */
  readonly className?: string
  /** The name of a data attribute for the element that holds the button. */
  readonly rootMark?: `data-${string}`
  readonly rootClassName?: string
  readonly children: ReactNode
}

/** A button that opens a menu of task actions. */
export function TaskMenuButton(props: TaskMenuButtonProps) {
  const { label, items, heading, align = 'end', rootMark, children } = props
  const { className = buttonClass('quiet', 'icon'), rootClassName = 'inline-flex' } = props
  const firstUsable = items.findIndex(({ off }) => !off)
  const menu = usePopupMenu({
    itemCount: items.length,
    initialIndex: Math.max(0, firstUsable),
    align,
    tallest: TASK_MENU_HEIGHT_PX,
  })
  const hasIcons = items.some(({ icon }) => icon)
  return (
    <div {...menu.rootProps} {...(rootMark && { [rootMark]: '' })} className={rootClassName}>
      <button
        type="button"
        aria-label={label}
        data-tip={menu.open ? undefined : label}
        {...menu.triggerProps}
        className={className}
      >
        {children}
      </button>
      {menu.open && (
        <PopupMenu menu={menu} label={props.menuLabel ?? label}>
          {heading && (
            <p aria-hidden className="truncate px-3.5 pt-1.5 pb-1 text-muted type-label">
              {heading}
            </p>
          )}
          {items.map(({ key, icon, run, off, danger, ...item }, index) => (
            <MenuItem
              key={key}
              {...item}
              menu={menu}
              index={index}
              tone={danger && props.marksDanger ? 'danger' : undefined}
              icon={icon ? <TaskIcon name={icon} /> : hasIcons && <span className="w-4 shrink-0" />}
              disabledReason={off}
              onSelect={(anchor) => run?.(anchor)}
            />
          ))}
        </PopupMenu>
      )}
    </div>
  )
}
