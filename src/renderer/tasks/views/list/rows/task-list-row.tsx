/*
 * Draws one task as a row of the list: its handles, its title or title box, its tools, a cell for
 * each column, and the menu of the cell that is open. The task and everything about the list come
 * in as props. The row itself keeps only whether it is being renamed and which cell menu is open,
 * and it reports either of these, or an open task menu, through `onHold`. Edits from the title box
 * and from the cell menus leave by the same path, `actions.onEdit` with the task's id, and the row
 * then shows whatever task it is handed next.
 */
import { type MouseEvent, memo, useState } from 'react'
import type { Task, TaskPerson, TaskStatus } from '../../../../../bridge/tasks/task'
import { IconButton } from '../../../../shared/controls/icon-button'
import { cx } from '../../../../shared/cx'
import { TaskIcon } from '../../../common/task-icon'
import { hideSubtasksOf, showSubtasksOf, subtaskOfLabel } from '../../../common/task-labels'
import type { ListColumn } from '../../../controls/list-columns'
import type { TaskViewActions } from '../../../data/use-view-actions'
import type { TaskDraft } from '../../../edits/task-draft'
import { ListsChip } from '../../../lists/list-memberships'
import { useFocusLater } from '../../../pickers/use-focus-later'
import { useOpenMenu } from '../../../pickers/use-open-menu'
import { dragHandleLabel, ROW_COPY, renameLabel } from '../../row-copy'
import { type TaskSelect, TaskSelectBox } from '../../task-select-box'
import { TaskTitleInput } from '../../task-title-input'
import { useHold } from '../../use-hold'
import { useTaskMenu } from '../../use-task-menu'
import { CARET_CLASS, GRID_CLASS, indentOf, TITLE_CELL_CLASS } from '../list-look'
import type { RowDrag } from '../list-row-drag'
import { CellMenu, RowCell } from './row-cell'

/** The row's tools take no room from the title until they show. They stay in the Tab order. */
const TOOLS_CLASS =
  'flex w-0 shrink-0 group-focus-within/row:w-auto group-hover/row:w-auto has-aria-expanded:w-auto overflow-hidden [&_button]:-outline-offset-2 any-pointer-coarse:w-auto'
/**
 * Hover and selection set the same `--row-tint` variable. `group/row` is what the tools'
 * `group-hover/row` and `group-focus-within/row` answer to, and `relative` is what the drop line
 * is placed against.
 */
const ROW_CLASS =
  'list-row group/row relative h-full border-divider border-b transition-none! hover:[--row-tint:var(--hover)] data-[selected=true]:[--row-tint:var(--selected)]'

type TaskListRowProps = {
  /**
   * Names the row in the list's items and is what `onHold` reports. It is not the task's id, since
   * the list view allows for a task that has more than one row.
   */
  readonly itemKey: string
  readonly task: Task
  /**
   * 0 for a task at the top of its branch. Only such a row can have a grip, and deeper ones get
   * the subtask icon.
   */
  readonly depth: number
  /** The parent's title. */
  readonly subtaskOf?: string
  /** Whether its subtasks show. Undefined when it has none to show. */
  readonly expanded?: boolean
  /** It is the task in the panel. */
  readonly open: boolean
  readonly columns: readonly ListColumn[]
  readonly people: readonly TaskPerson[]
  readonly statuses: readonly TaskStatus[]
  readonly today: string
  readonly actions: TaskViewActions
  readonly onOpen: (taskId: string) => void
  readonly onToggle: (task: Task) => void
  /** The row is held while its menu, a cell's menu or its title box is open. */
  readonly onHold: (itemKey: string, isHeld: boolean) => void
  readonly select: TaskSelect
  /**
   * Brings the ref of the drop target, the props of the grip, whether the row is being carried,
   * and at which edge a drop line is due.
   */
  readonly drag: RowDrag
}

/**
 * `memo` skips the redraw while every prop is identical, so a handler that the parent made anew on
 * each render would have every row drawn again.
 */
export const TaskListRow = memo(function TaskListRow(props: TaskListRowProps) {
  const { task, open, columns, people, statuses, today, actions, select, drag } = props
  const [isRenaming, setRenaming] = useState(false)
  const { ref: titleCellRef, focusLater } = useFocusLater()
  // One menu serves all cells of the row: `name` is the key of the column whose menu is open, or
  // null.
  const cellMenu = useOpenMenu<string>()
  const title = task.title || ROW_COPY.untitled

  const openTask = () => props.onOpen(task.id)
  const edit = (draft: TaskDraft) => actions.onEdit(task.id, draft)
  const menu = useTaskMenu({ task, actions, onOpen: openTask, onRename: () => setRenaming(true) })
  // One flag for the three causes, so the row stays held until none of them is left.
  useHold(menu.isOpen || isRenaming || cellMenu.name !== null, (isHeld) => props.onHold(props.itemKey, isHeld))

  // The title button is not rendered while the box is, so its focus has to wait for the next
  // render. It is moved only after closing by key; otherwise focus stays wherever the person has
  // put it.
  function endRenaming(byKey: boolean) {
    setRenaming(false)
    if (byKey) focusLater('[data-task-title]')
  }
  // `closest` also finds the button around an icon that was hit. Two quick clicks on the caret or
  // a tool therefore don't open the task, while the title's own button is let through. During a
  // rename a double click belongs to the text box, where it selects a word.
  function onDoubleClick({ target }: MouseEvent) {
    const isOnControl = target instanceof Element && target.closest('button:not([data-task-title])')
    if (!isRenaming && !isOnControl) openTask()
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a row is no fieldset, whose buttons would be a form's.
    <div
      role="group"
      aria-label={title}
      ref={drag.setDropRef}
      data-task-id={task.id}
      data-selected={open || select.on}
      data-dragging={drag.carried}
      {...menu.ownerProps}
      onDoubleClick={onDoubleClick}
      className={cx(GRID_CLASS, ROW_CLASS)}
    >
      <div ref={titleCellRef} className={TITLE_CELL_CLASS}>
        <RowHandles {...props} title={title} />
        {isRenaming ? (
          <TaskTitleInput
            title={task.title}
            onSave={(next) => edit({ title: next })}
            onClose={endRenaming}
            className="-ml-1.25 grow"
          />
        ) : (
          <>
            <button
              type="button"
              data-task-title
              aria-expanded={open}
              aria-label={props.subtaskOf === undefined ? undefined : `${title}, ${subtaskOfLabel(props.subtaskOf)}`}
              onClick={openTask}
              className="flex h-full min-w-0 grow items-center rounded-control px-1 -outline-offset-2"
            >
              <span dir="auto" data-tip-cut className={cx('truncate', task.status.closed && 'text-muted line-through')}>
                {title}
              </span>
            </button>
            <ListsChip taskId={task.id} />
          </>
        )}
        <div className={cx(TOOLS_CLASS, isRenaming && 'hidden')}>
          {task.canEdit && (
            <IconButton
              label={renameLabel(title)}
              data-tip={ROW_COPY.rename}
              size="icon-small"
              onClick={() => setRenaming(true)}
            >
              <TaskIcon name="pencil" className="size-3.5" />
            </IconButton>
          )}
          {menu.more}
        </div>
      </div>

      {columns.map((column) => (
        <RowCell
          key={column.key}
          {...{ column, task, people, today, statuses }}
          trigger={cellMenu.triggerProps(column.key)}
        />
      ))}
      {cellMenu.card && (
        <CellMenu
          key={cellMenu.name}
          columnKey={cellMenu.name}
          card={cellMenu.card}
          {...{ task, people, today, statuses }}
          onEdit={(draft) => {
            props.onHold(props.itemKey, false) // Together with the edit, or a long list would be grouped twice.
            edit(draft)
          }}
        />
      )}
      {drag.line && (
        <div
          className={cx('absolute inset-x-0 z-2 h-0.5 bg-accent', drag.line === 'above' ? '-top-px' : '-bottom-px')}
        />
      )}
    </div>
  )
})

/** What stands before the title. The grip and the tick box lie in the page's margin. */
function RowHandles({ task, title, depth, expanded, onToggle, select, drag }: TaskListRowProps & { title: string }) {
  // A row whose `expanded` is undefined gets the "show" label here too, but never uses it: it
  // draws an empty span with the caret's class, which keeps its title in line with the others.
  const toggleLabel = expanded ? hideSubtasksOf(title) : showSubtasksOf(title)
  return (
    <>
      {task.canEdit && depth === 0 && (
        <button
          type="button"
          data-row-actions
          data-control="grip"
          aria-label={dragHandleLabel(title)}
          data-tip={dragHandleLabel(title)}
          {...drag.grip}
          // Between the sidebar's resizer and the tick box, whose enlarged area it lies over.
          className="absolute left-1.5 z-1 grid h-6 w-2 cursor-grab touch-none place-content-center overflow-clip rounded-tick text-muted -outline-offset-2 any-pointer-coarse:left-3 any-pointer-coarse:w-3.5"
        >
          <TaskIcon name="grip" className="size-3" />
        </button>
      )}
      <TaskSelectBox title={title} select={select} className="-mr-0.5 -ml-5.5" />
      <span style={{ width: indentOf(depth) }} className="shrink-0" />
      {expanded === undefined ? (
        <span className={CARET_CLASS} />
      ) : (
        <button
          type="button"
          data-control="subtasks"
          data-fold
          aria-label={toggleLabel}
          data-tip={toggleLabel}
          aria-expanded={expanded}
          onClick={() => onToggle(task)}
          // Lies over the tick box's enlarged area, and has none that would lie over the box.
          className={cx(CARET_CLASS, 'relative hover:bg-selected')}
        >
          <TaskIcon name="next" className={cx('size-3.5', expanded && 'rotate-90')} />
        </button>
      )}
      {depth > 0 && <TaskIcon name="subtask" className="ml-0.5 size-3.5 text-muted" />}
    </>
  )
}
