/*
 * Gives a timeline row its popup menu and the handlers that open it. The hook returns the menu's
 * button and popup as one element, together with handlers for a right click, for the menu key and
 * for keys pressed on the bar. The button, the right click and the menu key work on the same menu
 * state, and the popup is in the tree only while that state is open. Choices leave through the two
 * callbacks, so the hook itself changes no task.
 */
import type { KeyboardEvent, MouseEvent } from 'react'
import type { Task } from '../../../../../bridge/tasks/task'
import { TASK_SWATCHES } from '../../../../../bridge/tasks/task-colors'
import { IconButton } from '../../../../shared/controls/icon-button'
import { cx } from '../../../../shared/cx'
import { isMenuKey } from '../../../../shared/overlays/is-menu-key'
import { stopPropagationProps } from '../../../../shared/overlays/overlay-layer'
import { MenuItem, PopupMenu } from '../../../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../../../shared/overlays/use-popup-menu'
import { TaskIcon } from '../../../common/task-icon'
import { UNDO_COPY } from '../../../common/tasks-copy'
import { TASK_MENU_HEIGHT_PX } from '../../../pickers/task-menu-button'
import { ToneDot } from '../../../pickers/value-marks'
import { SWATCH_NAMES } from '../../../structure/structure-copy'
import { actionsFor } from '../../row-copy'
import { TIMELINE_MENU_COPY } from '../timeline-copy'

export const TIMELINE_COLORS = TASK_SWATCHES

/** A row's menu: delete, and the bar's colour. `more` holds its button and the menu itself. */
export function useTimelineTaskMenu(
  task: Task,
  onDelete: (task: Task) => void,
  onColor: (task: Task, color: string) => void,
) {
  // The count must match the indexes given to the items below: delete is 0 and the colours follow
  // from 1. With 8 swatches that makes 9 items, numbered 0 to 8. The rule and the caption between
  // them take no index.
  const menu = usePopupMenu({ itemCount: 1 + TIMELINE_COLORS.length, align: 'end', tallest: TASK_MENU_HEIGHT_PX })

  // The default is prevented so that the browser's own context menu doesn't appear as well. The
  // pointer's position goes along as the place to open at.
  function onContextMenu(event: MouseEvent) {
    event.preventDefault()
    event.stopPropagation()
    menu.openMenu(0, { x: event.clientX, y: event.clientY })
  }
  // Other keys return before the default is prevented, so they keep their normal effect.
  function onKeyDown(event: KeyboardEvent) {
    if (!isMenuKey(event)) return
    event.preventDefault()
    menu.openMenu()
  }
  // Without the right to delete, the key is left untouched and nothing is called.
  function onBarKeyDown(event: KeyboardEvent) {
    if ((event.key !== 'Delete' && event.key !== 'Backspace') || !task.canDelete) return
    event.preventDefault()
    onDelete(task)
  }

  // The click handler is the one thing taken from the shared set, so a click in the menu doesn't
  // reach the row while the other events still bubble.
  const { onClick } = stopPropagationProps
  const more = (
    <div
      {...menu.rootProps}
      {...{ onClick }}
      className={cx('flex', !menu.open && 'opacity-0 group-focus-within/row:opacity-100 group-hover/row:opacity-100')}
    >
      <IconButton
        label={actionsFor(task.title)}
        size="icon-small"
        {...menu.triggerProps}
        {...(menu.open && { 'data-tip': undefined })}
      >
        <TaskIcon name="dots" />
      </IconButton>
      {menu.open && (
        <PopupMenu menu={menu} label={TIMELINE_MENU_COPY.menuLabel}>
          <MenuItem
            menu={menu}
            index={0}
            label={TIMELINE_MENU_COPY.delete}
            icon={<TaskIcon name="trash" />}
            tone={task.canDelete ? 'danger' : 'default'}
            disabledReason={task.canDelete ? null : UNDO_COPY.deleteOff}
            onSelect={() => onDelete(task)}
          />
          <hr className="my-1 border-border" />
          <p className="px-3.5 py-1 text-muted type-caption">{TIMELINE_MENU_COPY.barColor}</p>
          {TIMELINE_COLORS.map((color, index) => (
            <MenuItem
              key={color}
              menu={menu}
              index={1 + index}
              label={SWATCH_NAMES[color]}
              icon={<ToneDot tone={color} />}
              checked={task.timelineColor === color}
              disabledReason={task.canEdit ? null : TIMELINE_MENU_COPY.colorOff}
              onSelect={() => onColor(task, color)}
            />
          ))}
        </PopupMenu>
      )}
    </div>
  )
  return { more, onContextMenu, onKeyDown, onBarKeyDown }
}
