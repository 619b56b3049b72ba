/*
 * Draws the line above a group of tasks: a button that folds the group, its mark and count, and
 * tools that show up on hover or focus. For a status group the line can turn into a name box,
 * either to rename the status or to add one. The menu starts that by setting the naming state, and
 * the box ends it through its close handler. What the line offers follows from which optional
 * handlers the caller passes.
 */
import { useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import { Button } from '../../../shared/controls/button'
import { buttonClass } from '../../../shared/controls/button-class'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { PriorityMark } from '../../../shared/tasks/priority-flag'
import { PersonFace } from '../../common/person-face'
import { TaskIcon } from '../../common/task-icon'
import { CutText } from '../../pickers/picker-list'
import { TaskMenuButton, type TaskMenuItem } from '../../pickers/task-menu-button'
import { useFocusLater } from '../../pickers/use-focus-later'
import { ToneDot } from '../../pickers/value-marks'
import {
  addTaskInLabel,
  GROUP_COPY,
  groupActionsLabel,
  groupToggleLabel,
  hideStatusLabel,
  STATUS_EDIT_COPY,
} from '../../statuses/status-copy'
import { StatusNameBox } from '../../statuses/status-name-box'
import type { GroupStatusEdits } from '../../statuses/use-status-edits'
import type { TaskGroup } from './group-tasks'
import { CARET_CLASS, LINE_CLASS } from './list-look'

/**
 * The tools are made transparent and not removed, so the Tab key still reaches them. They show on
 * hover, with the focus inside, while their menu is open, and on touch devices, where there is no
 * hover.
 */
const TOOLS_CLASS =
  'flex shrink-0 items-center opacity-0 group-hover/head:opacity-100 focus-within:opacity-100 has-aria-expanded:opacity-100 any-pointer-coarse:opacity-100'

/**
 * Which name box is open: one filled with the current name, or an empty one for a new status.
 */
type Naming = 'rename' | 'new'

type ListGroupHeadProps = {
  readonly group: TaskGroup
  readonly people: readonly TaskPerson[]
  readonly open: boolean
  readonly onToggle: () => void
  readonly onCollapseAll: () => void
  readonly onSelectAll: () => void
  /** More pages of the list follow. */
  readonly isPart: boolean
  /** These three are for the group of a status. */
  readonly onAdd?: () => void
  /**
   * Also decides whether the menu has its status items: without it, renaming, adding, editing and
   * hiding are all left out.
   */
  readonly onHide?: () => void
  /**
   * Either the handlers for editing statuses, or a text in `off` that goes to the menu items in
   * their place.
   */
  readonly statuses?: GroupStatusEdits | { readonly off: string }
}

export function ListGroupHead(props: ListGroupHeadProps) {
  const { group, people, isPart, open, onToggle, onAdd, onHide, statuses } = props
  const { label, tasks } = group
  const [naming, setNaming] = useState<Naming | null>(null)
  const { ref, focusLater } = useFocusLater()
  // Null both when nothing was passed and when editing is off. The name boxes need it, so they
  // can't open in either case.
  const edits = statuses && 'onRename' in statuses ? statuses : null

  // After a key press the focus goes back to the fold button, since the box that had it
  // disappears. The button isn't on screen until the next render, so the focus has to be set
  // later. After a click elsewhere the focus is left alone.
  function endNaming(byKey: boolean) {
    setNaming(null)
    if (byKey) focusLater('[data-control="fold"]')
  }

  // A name box takes the place of the fold button, and the hide button gives way too. Should
  // `edits` go away during naming, the fold button returns. When more pages follow, the count
  // covers just the loaded tasks, so 30 of them read as "30+".
  return (
    <div ref={ref} className={cx(LINE_CLASS, 'group/head border-border border-b')}>
      {edits && naming === 'rename' && (
        <StatusNameBox
          initial={label}
          label={STATUS_EDIT_COPY.statusName}
          onSave={edits.onRename}
          onClose={endNaming}
        />
      )}
      {edits && naming === 'new' && (
        <StatusNameBox
          initial=""
          label={STATUS_EDIT_COPY.newStatusName}
          adding
          onSave={edits.onNew}
          onClose={endNaming}
        />
      )}
      {!(edits && naming) && (
        <button
          type="button"
          data-control="fold"
          aria-label={groupToggleLabel(label, tasks.length, isPart)}
          aria-expanded={open}
          onClick={onToggle}
          className="flex min-h-7 min-w-0 items-center gap-2 rounded-control pr-1 type-strong"
        >
          <span className={cx(CARET_CLASS, '-mr-1')}>
            <TaskIcon name="caret" className={cx('size-3.5', !open && '-rotate-90')} />
          </span>
          <GroupMark group={group} people={people} />
          <CutText>{label}</CutText>{' '}
          <span className="text-muted tabular-nums type-caption">{isPart ? `${tasks.length}+` : tasks.length}</span>
        </button>
      )}
      <div className={TOOLS_CLASS}>
        {onHide && !naming && (
          <IconButton label={hideStatusLabel(label)} size="icon-small" onClick={onHide}>
            <TaskIcon name="eyeOff" className="size-3.5" />
          </IconButton>
        )}
        {onAdd && (
          <Button data-control="add" variant="quiet" size="small" aria-label={addTaskInLabel(label)} onClick={onAdd}>
            <TaskIcon name="plus" className="size-3.5" />
            <span className="type-caption">{GROUP_COPY.addTask}</span>
          </Button>
        )}
        <TaskMenuButton
          label={groupActionsLabel(label)}
          heading={GROUP_COPY.options}
          align="left"
          items={groupMenu(props, setNaming)}
          className={buttonClass('quiet', 'icon-small')}
        >
          <TaskIcon name="dots" />
        </TaskMenuButton>
      </div>
    </div>
  )
}

/**
 * An ungrouped list has no mark. Once status and priority are ruled out only a person is left, and
 * null there draws a plain circle of the same size as a face, so the labels stay in line.
 */
function GroupMark({ group: { mark }, people }: Pick<ListGroupHeadProps, 'group' | 'people'>) {
  if (!mark) return null
  if (mark.kind === 'status') return <ToneDot tone={mark.status.tone} />
  if (mark.kind === 'priority') return <PriorityMark priority={mark.priority} />
  return mark.person ? (
    <PersonFace person={mark.person} people={people} size={20} />
  ) : (
    <span className="size-5 shrink-0 rounded-full bg-border" />
  )
}

/**
 * Builds the menu from what the head was given. Collapse acts only on an open group, because
 * `onToggle` would otherwise open a closed one. Its dividing line is drawn only when status items
 * stand above it.
 */
function groupMenu(head: ListGroupHeadProps, startNaming: (naming: Naming) => void): TaskMenuItem[] {
  const { open, onToggle, onCollapseAll, onSelectAll, onHide, statuses } = head
  // `statuses` may be missing or take either of two forms. The defaults give both names a value
  // first, and spreading undefined adds nothing, so one line reads all three cases.
  const { off, onEdit } = { off: undefined, onEdit: undefined, ...statuses }
  // biome-ignore format: one item per line
  const items: (TaskMenuItem | undefined)[] = [
    onHide && { key: 'rename', icon: 'pencil', label: GROUP_COPY.rename, run: () => startNaming('rename'), off },
    onHide && { key: 'new-status', icon: 'plus', label: GROUP_COPY.newStatus, run: () => startNaming('new'), off },
    onHide && { key: 'edit-statuses', icon: 'gear', label: GROUP_COPY.editStatuses, run: onEdit, off },
    { key: 'collapse', icon: 'collapse', label: GROUP_COPY.collapse, run: () => open && onToggle(), ruleAbove: !!onHide },
    onHide && { key: 'hide', icon: 'eyeOff', label: GROUP_COPY.hide, run: onHide },
    { key: 'select-all', icon: 'check', label: GROUP_COPY.selectAll, run: onSelectAll, ruleAbove: true },
    { key: 'collapse-all', icon: 'collapseAll', label: GROUP_COPY.collapseAll, run: onCollapseAll },
  ]
  // An item that depends on `onHide` is undefined without it. Dropping those leaves three items
  // for a group that isn't a status: collapse, select all and collapse all.
  return items.filter((item) => item !== undefined)
}
