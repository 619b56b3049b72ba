/*
 * Turns one item of the list's flat sequence into the element that stands at its place. The item's
 * kind picks the component, and its section's shape and the shared context supply the rest.
 * Nothing here holds React state of its own: ticks, folds, open add boxes and failures are read
 * from the context, and clicks go back through its callbacks, after which the items are rendered
 * anew. Groups and rows are addressed by keys built from the list id, so these must match the keys
 * that the item sequence is built with.
 */
import { useMemo } from 'react'
import type { ListViewData, TaskScope } from '../../../../bridge/tasks/task-view'
import { cx } from '../../../shared/cx'
import type { ListViewModel } from '../../controls/use-list-view-model'
import type { TaskPaging } from '../../data/use-task-more'
import type { TaskAdding } from '../../data/use-task-work'
import type { TaskViewActions } from '../../data/use-view-actions'
import { listScope } from '../../screen/placed-scope'
import type { BulkActions } from '../../selection/use-bulk-actions'
import type { TaskSelection } from '../../selection/use-task-selection'
import { GROUP_COPY, STATUS_EDIT_COPY } from '../../statuses/status-copy'
import { groupStatusEdits, type StatusEditing } from '../../statuses/use-status-edits'
import { ListGroupHead } from './list-group-head'
import type { ListItem, ListSectionShape } from './list-items'
import { ListMoreRow, ListRowFailure, SubtasksNote } from './list-lines'
import { LINE_CLASS } from './list-look'
import { listProgress } from './list-progress'
import { ListQuickAdd } from './list-quick-add'
import { SectionDrop, useRowDrag } from './list-row-drag'
import { ListSectionHead } from './list-section-head'
import { TaskListRow } from './rows/task-list-row'
import { controlIn } from './use-list-focus'
import type { ListGroups } from './use-list-groups'
import type { SubtaskTree } from './use-subtask-tree'

export type ListViewProps = {
  readonly data: ListViewData
  readonly model: ListViewModel
  readonly today: string
  readonly openTaskId: string | null
  /** Keep its identity, or every row renders again. */
  readonly onOpenTask: (taskId: string) => void
  readonly onOpenScope: (scope: TaskScope) => void
  readonly actions: TaskViewActions
  readonly adding: TaskAdding
  readonly more: TaskPaging
  readonly selection: TaskSelection
  readonly rowMoves: RowMoves
  readonly statusEditing: StatusEditing
}

/** What a drop of rows can do. `say` tells why one was refused. */
export type RowMoves = Pick<BulkActions, 'move' | 'reorder'> & { readonly say: (text: string) => void }

/** The view's props and its state, as every item gets them. */
export type ListContext = ListViewProps & {
  readonly shapes: readonly ListSectionShape[]
  readonly groups: ListGroups
  readonly tree: SubtaskTree
  /** The ids of all rows' tasks, each once. */
  readonly rowOrder: readonly string[]
  /** Ticks the range of rows that ends at this task. It keeps its identity. */
  readonly onExtend: (taskId: string) => void
  /**
   * Where a closing add box looks for the control that gets the focus. While it is null, the focus
   * isn't moved.
   */
  readonly box: HTMLElement | null
  readonly onHold: (itemKey: string, isHeld: boolean) => void
}

/**
 * Narrows the union of items to one kind, so that `ItemProps<'group'>` can read `group` and `open`
 * without a check. Without an argument it takes every kind.
 */
type ItemProps<Kind = ListItem['kind']> = {
  readonly item: ListItem & { readonly kind: Kind }
  readonly shape: ListSectionShape
  readonly context: ListContext
}

/**
 * The switch has no default, so a kind added to `ListItem` needs its case here, or its place in
 * the list stays blank.
 */
export function ListItemView({ item, shape, context }: ItemProps) {
  const { section } = shape
  const { data, actions, more, tree, groups } = context
  const listId = section.list.id
  switch (item.kind) {
    case 'section':
      // `count` covers the loaded tasks, and `isPart` tells that there are further pages. The
      // scope decides the other two: with a list id `solo` is true and `folder` false, with just a
      // folder id both are false, and with neither `folder` is true.
      return (
        <SectionDrop itemKey={item.key} listId={listId}>
          <ListSectionHead
            list={section.list}
            count={section.tasks.length}
            isPart={section.nextCursor !== null}
            solo={data.scope.listId !== null}
            folder={data.scope.listId === null && data.scope.folderId === null}
            open={shape.open}
            onToggle={() => groups.toggleSection(listId)}
            onOpenList={() => context.onOpenScope(listScope(data.scope.spaceId, listId))}
            progress={listProgress(section)}
            progressChoice={context.model.progress}
          />
        </SectionDrop>
      )
    case 'note':
      return (
        <p role="status" className={cx(LINE_CLASS, 'text-muted type-caption')}>
          {GROUP_COPY.loadedOnly}
        </p>
      )
    case 'group':
      return <GroupItem {...{ item, shape, context }} />
    case 'add':
      // A status means the box inside a group. The section's foot has none, and of the two it
      // alone takes dropped rows for the list.
      if (item.status) return <AddItem {...{ item, shape, context }} />
      return (
        <SectionDrop itemKey={item.key} listId={listId}>
          <AddItem {...{ item, shape, context }} />
        </SectionDrop>
      )
    case 'row':
      return <RowItem {...{ item, shape, context }} />
    case 'failure': {
      const { id } = item.task
      // The failure is looked up at render. If it has been settled since the items were built, the
      // line is empty.
      const failure = actions.failures.get(id)
      return (
        failure && (
          <ListRowFailure
            failure={failure}
            onRetry={() => actions.onRetry(id)}
            onDismiss={() => actions.onDismiss(id)}
          />
        )
      )
    }
    case 'subtasks':
      return <SubtasksNote state={item.state} depth={item.depth} onRetry={() => tree.retry(item.parent, listId)} />
    case 'more':
      return <ListMoreRow more={more.section(listId)} unavailable={more.unavailable} />
  }
}

/**
 * A group is known by its list and its key together, because two sections can have groups with the
 * same key.
 */
function GroupItem({ item: { group, open }, shape, context }: ItemProps<'group'>) {
  const { groups, model, selection, statusEditing } = context
  const { list } = shape.section
  const groupOfList = { listId: list.id, groupKey: group.key }

  // Folds the groups of all sections, not just of this one: two sections with three groups each
  // give six pairs. The inner `groups` are those of a shape and hide the outer one, which holds
  // the fold state.
  function collapseAll() {
    groups.collapseAll(
      context.shapes.flatMap(({ section, groups }) =>
        groups.map(({ key }) => ({ listId: section.list.id, groupKey: key })),
      ),
    )
  }
  const taskIds = () => group.tasks.map(({ id }) => id)
  const edits = groupStatusEdits(statusEditing, list.id, group.key, group.label)
  // False for a group that isn't a status, and spreading false adds no props, so such a head gets
  // none of these actions. Where statuses can't be edited, the reason takes the place of the
  // edits.
  const statusActions = group.mark?.kind === 'status' && {
    onAdd: list.canAdd ? () => groups.openAdd(groupOfList) : undefined,
    onHide: () => model.hideStatus(group.key),
    statuses: statusEditing.unavailable ? { off: STATUS_EDIT_COPY.needsNewer } : edits,
  }

  return (
    <ListGroupHead
      group={group}
      isPart={shape.section.nextCursor !== null}
      people={context.data.members}
      open={open}
      onToggle={() => groups.toggleGroup(groupOfList)}
      onCollapseAll={collapseAll}
      onSelectAll={() => selection.setMany(taskIds(), true)}
      {...statusActions}
    />
  )
}

/**
 * Without a status `group` stays undefined, and the quick add then shows its own button as the
 * section's foot.
 */
function AddItem({ item: { key, status }, shape, context: { adding, groups, box, onHold } }: ItemProps<'add'>) {
  const { list } = shape.section
  const group = status && {
    status,
    onClose(isExplicit: boolean) {
      groups.closeAdd({ listId: list.id, groupKey: status.key })
      // The box goes away with its item, so the focus is sent to the add control in the group's
      // head. The key must be spelled as the group's item spells it, which relies on a status
      // group having its status's key.
      if (isExplicit && box) controlIn(box, `group:${list.id}:${status.key}`, '[data-control="add"]')?.focus()
    },
  }
  return <ListQuickAdd list={list} adding={adding} group={group} onHold={(isHeld) => onHold(key, isHeld)} />
}

function RowItem({ item, shape, context }: ItemProps<'row'>) {
  const { key, task, depth, subtaskOf, expanded } = item
  const { selection, today, actions, onHold, onExtend } = context
  // Subtasks and tasks that can't be edited don't start a drag.
  const drag = useRowDrag(key, task.id, !task.canEdit || depth > 0)
  const on = selection.has(task.id)
  // Taken out of `selection` so that the memo below depends on the function and on this row's own
  // tick. A tick elsewhere then leaves `select` as it was, as long as `toggle` keeps its identity.
  const { toggle } = selection
  const select = useMemo(
    () => ({ on, toggle: () => toggle(task.id), extend: () => onExtend(task.id) }),
    [on, toggle, onExtend, task.id],
  )
  // The row gets `open` as a boolean instead of the open task's id, so opening another task
  // changes this prop just for the rows of the two tasks concerned.
  return (
    <TaskListRow
      {...{ task, depth, subtaskOf, expanded, today, actions, onHold, select, drag }}
      itemKey={key}
      columns={context.model.layout.shown}
      people={context.data.members}
      statuses={shape.section.list.statuses}
      open={task.id === context.openTaskId}
      onOpen={context.onOpenTask}
      onToggle={context.tree.toggle}
    />
  )
}
