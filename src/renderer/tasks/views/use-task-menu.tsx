import type { KeyboardEvent, MouseEvent } from 'react'
import { errorName } from '../../../bridge/error-name'
import type { Task } from '../../../bridge/tasks/task'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { isMenuKey } from '../../shared/overlays/is-menu-key'
import { stopPropagationProps } from '../../shared/overlays/overlay-layer'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { writeToClipboard } from '../../shared/write-to-clipboard'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { UNDO_COPY } from '../common/tasks-copy'
import type { TaskViewActions } from '../data/use-view-actions'
import { TASK_MENU_HEIGHT_PX, type TaskMenuItem } from '../pickers/task-menu-button'
import { actionsFor, ROW_COPY } from './row-copy'

type TaskMenuOptions = {
  readonly task: Task
  readonly actions: TaskViewActions
  readonly onOpen: () => void
  readonly onRename: () => void
  /** Decides when the more button shows. */
  readonly moreClass?: string
}

/** A task's menu. The owner, a row or a card, places `more` and spreads `ownerProps` for the right click and the menu key. */
export function useTaskMenu({ moreClass, ...options }: TaskMenuOptions) {
  const items = menuItems(options)
  const menu = usePopupMenu({ itemCount: items.length, align: 'end', tallest: TASK_MENU_HEIGHT_PX })
  const label = actionsFor(options.task.title)

  function onContextMenu(event: MouseEvent) {
    event.preventDefault()
    event.stopPropagation()
    if (!menu.open) menu.openMenu(0, { x: event.clientX, y: event.clientY })
  }
  function onKeyDown(event: KeyboardEvent) {
    if (!isMenuKey(event)) return
    event.preventDefault()
    menu.openMenu()
  }

  const { onClick, onDoubleClick, onPointerDown } = stopPropagationProps
  const more = (
    <div {...menu.rootProps} {...{ onClick, onDoubleClick, onPointerDown }} className={cx('flex', moreClass)}>
      <IconButton
        label={label}
        size="icon-small"
        data-control="more"
        {...menu.triggerProps}
        {...(menu.open && { 'data-tip': undefined })}
      >
        <TaskIcon name="dots" />
      </IconButton>
      {menu.open && (
        <PopupMenu menu={menu} label={label}>
          {items.map(({ key, icon, run, off, danger, ...item }, index) => (
            <MenuItem
              key={key}
              {...{ ...item, menu, index }}
              icon={<TaskIcon name={icon} />}
              tone={danger && !off ? 'danger' : 'default'}
              disabledReason={off}
              onSelect={(anchor) => run?.(anchor)}
            />
          ))}
        </PopupMenu>
      )}
    </div>
  )
  return { isOpen: menu.open, ownerProps: { onContextMenu, onKeyDown }, more }
}

function menuItems({ task, actions, onOpen, onRename }: TaskMenuOptions): (TaskMenuItem & { icon: TaskIconName })[] {
  const changeOff = task.canEdit ? undefined : ROW_COPY.cannotChange
  const deleteOff = task.canDelete ? undefined : UNDO_COPY.deleteOff
  // biome-ignore format: one item per line
  return [
    { key: 'open', label: ROW_COPY.openTask, icon: 'expand', run: () => onOpen() },
    { key: 'rename', label: ROW_COPY.rename, icon: 'pencil', run: () => onRename(), off: changeOff },
    { key: 'copy-link', label: ROW_COPY.copyLink, icon: 'link', run: () => actions.copyLink(task), ruleAbove: true },
    { key: 'open-web', label: ROW_COPY.openOnWeb, icon: 'share', run: () => actions.openOnWeb(task) },
    { key: 'copy-id', label: ROW_COPY.copyId, icon: 'copy', run: () => void copyTaskId(task.id, actions.say) },
    { key: 'follow', label: ROW_COPY.follow, icon: 'bell', off: ROW_COPY.followOff, ruleAbove: true },
    { key: 'move', label: ROW_COPY.moveToList, icon: 'moveTo', run: (anchor) => actions.onMove(task, anchor), off: changeOff },
    { key: 'delete', label: UNDO_COPY.deleteTask, icon: 'trash', run: () => actions.onDelete(task), off: deleteOff, ruleAbove: true, danger: true },
  ]
}

async function copyTaskId(taskId: string, say: (text: string) => void) {
  try {
    await writeToClipboard(taskId)
    say(ROW_COPY.copied)
  } catch (error) {
    console.warn('tasks.copy_id_failed', { error: errorName(error) })
    say(ROW_COPY.copyFailed)
  }
}
