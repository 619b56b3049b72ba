/*
 * Shows the tasks of a place as a table that renders only part of its rows at a time. Data flows
 * one way: `useShapes` filters, sorts and groups each list's tasks, `listItems` flattens the
 * result into items with known sizes, `useVirtualItems` picks the ones to render, and `Section`
 * wraps them by list and group. Rows report back through `onHold`, and the newest hold feeds into
 * both the grouping and the virtual list. The same items also give the row order for selecting and
 * tell which open rows need their subtasks.
 */
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useMemo, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import type { ListViewData } from '../../../../bridge/tasks/task-view'
import { useVirtualItems } from '../../../shared/layout/use-virtual-items'
import { useLatest } from '../../../shared/use-latest'
import { findTask } from '../../common/find-task'
import { TasksEmpty } from '../../common/tasks-states'
import type { TaskOverlay } from '../../data/use-task-work'
import { TasksNoMatch } from '../../filters/task-filter-chips'
import { groupTasks } from './group-tasks'
import { columnHeadActions, ListHead, type SelectAll } from './list-head'
import { type ListContext, ListItemView, type ListViewProps } from './list-item-view'
import { type ListItem, type ListSectionShape, listItems, runsOf } from './list-items'
import { gridStyle, HEAD_HEIGHT_PX, LIST_BOX_CLASS } from './list-look'
import { ListRowDrag } from './list-row-drag'
import { listRowDrops } from './list-row-drops'
import { sortTasks } from './sort-tasks'
import { useListFocus } from './use-list-focus'
import { type ListGroups, useListGroups } from './use-list-groups'
import { useSubtaskTree } from './use-subtask-tree'

/**
 * Kept outside the component, so that the virtual list gets the same function on each render.
 */
const sizeOf = ({ size }: ListItem) => size

type TaskListViewProps = ListViewProps & {
  readonly overlay: TaskOverlay
  readonly onClearFilters: () => void
  /** Hears of the subtasks that have a row. */
  readonly onSubtasks: (shown: readonly Task[]) => void
  /** Hears how many tasks a drag carries, and 0 at its end. */
  readonly onDragging: (count: number) => void
}
type Rendered = { readonly item: ListItem; readonly gap: number }
/** `task` is the one at the top of a held row's branch, as it was then. A quick add has none. */
type Hold = { readonly key: string; readonly task: Task | undefined }

/** A place's tasks as a table, one section for each list. Key it by the place: its folds and open rows belong to one. */
export function TaskListView({ overlay, onClearFilters, onSubtasks, onDragging, ...props }: TaskListViewProps) {
  const { data, model, more, actions, selection } = props
  const { layout } = model
  const groups = useListGroups(layout.group)
  const tree = useSubtaskTree(model.view.subtasks === 'expanded' && model.subtasksOff === null, overlay)
  // The newest counts. A quick add with unsaved text is held again once a row's menu has closed.
  const [holds, setHolds] = useState<readonly Hold[]>([])
  // Only the newest hold counts for the grouping too; one without a task leaves every task at its
  // current place.
  const shapes = useShapes(props, groups, holds.at(-1)?.task)
  const compact = model.view.density === 'compact'
  const items = useMemo(
    () => listItems(shapes, { compact, failed: actions.failures, tree }),
    [shapes, compact, actions.failures, tree],
  )

  // Runs again whenever the items, shapes or tree change, so `tree.need` is called repeatedly for
  // a row that stays open.
  useEffect(() => {
    for (const item of items) {
      const section = item.kind === 'row' && item.expanded && shapes[item.sectionIndex]?.section
      if (section) tree.need(item.task, section)
    }
  }, [items, shapes, tree])

  useLayoutEffect(() => {
    onSubtasks(items.flatMap((item) => (item.kind === 'row' && item.depth > 0 ? item.task : [])))
  }, [items, onSubtasks])
  // Kept apart from the effect above, whose cleanup would run at each change of the items. This
  // one reports an empty list when the view goes away.
  useLayoutEffect(() => () => onSubtasks([]), [onSubtasks])

  const [draggedKey, setDraggedKey] = useState<string | null>(null)
  // A drag comes before any hold, as the dragged row is the one that must stay rendered while the
  // list scrolls.
  const heldKey = draggedKey ?? holds.at(-1)?.key ?? null
  const { box, listProps, rendered, before, after } = useVirtualItems({
    items,
    sizeOf,
    heldKey,
    coveredTop: HEAD_HEIGHT_PX,
  })
  const focusProps = useListFocus(box, items)

  // A list that fits in its box never pages by itself, and a page that failed waits for Try again.
  const nearEnd = rendered.flatMap(
    ({ item }) => (item.kind === 'more' && data.sections[item.sectionIndex]?.list.id) || [],
  )
  // An effect event sees the current box and pages without being a reason to run again. A list 500
  // pixels high in a box of 600 stops at the first check.
  const loadNearEnd = useEffectEvent(() => {
    if (!box || box.scrollHeight <= box.clientHeight || more.unavailable) return
    for (const page of nearEnd.map(more.section)) if (page.state.status !== 'failed') page.load()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these can bring a section's end within reach.
  useEffect(() => loadNearEnd(), [nearEnd.join(), items.length, more.settled])

  // A task can have several rows, and the set keeps the place of the first. Extending a selection
  // and "select all" both go by this order.
  const rowOrder = useMemo(
    () => [...new Set(items.flatMap((item) => (item.kind === 'row' ? item.task.id : [])))],
    [items],
  )
  // Lets the two callbacks below read current values while staying the same functions, so the
  // memoised rows aren't all drawn again when the selection or the items change.
  const latest = useLatest({ selection, rowOrder, items })
  const onExtend = useCallback(
    (taskId: string) => latest.current.selection.extend(taskId, latest.current.rowOrder),
    [latest],
  )
  const onHold = useCallback(
    (key: string, isHeld: boolean) => {
      // Looked up at the moment of holding: this copy of the task is what later keeps the branch
      // at its old place.
      const hold = { key, task: topTaskOf(key, latest.current.items) }
      // The newest hold goes last. A release removes every hold of that key, and the one before it
      // counts again.
      setHolds((now) => (isHeld ? [...now, hold] : now.filter((other) => other.key !== key)))
    },
    [latest],
  )
  const context: ListContext = { ...props, shapes, groups, tree, rowOrder, box, onHold, onExtend }

  function onRowsDragged(itemKey: string | null, count: number) {
    setDraggedKey(itemKey)
    onDragging(count)
  }

  return (
    <ListRowDrag {...listRowDrops(items, context)} onDragging={onRowsDragged}>
      <div tabIndex={-1} className={LIST_BOX_CLASS}>
        <div style={gridStyle(layout.shown)} className="pb-6">
          <ListHead columns={layout.shown} actions={columnHeadActions(model)} selectAll={selectAllOf(context)} />
          <div {...focusProps}>
            <div {...listProps}>
              <div style={{ height: before }} />
              {runsOf(rendered, 'section').map(({ sectionIndex, entries }) => {
                const shape = shapes[sectionIndex]
                return shape && <Section key={shape.section.list.id} {...{ shape, entries, context }} />
              })}
              <div style={{ height: after }} />
            </div>
          </div>
          <EmptyNote data={data} onClearFilters={onClearFilters} />
        </div>
      </div>
    </ListRowDrag>
  )
}

/**
 * Finds the top row of the branch that a key belongs to. The colon added to both sides keeps one
 * key from passing for the start of another: `a:1:4` belongs to `a:1`, but `a:12` does not.
 */
function topTaskOf(key: string, items: readonly ListItem[]): Task | undefined {
  const top = items.find((item) => item.kind === 'row' && item.depth === 0 && `${key}:`.startsWith(`${item.key}:`))
  return top?.kind === 'row' ? top.task : undefined
}

/** A held task stays in its group and at its place there, or its open menu or name box would be lost. */
function useShapes(
  { data, model }: ListViewProps,
  { collapsedSections, isFolded, addingIn }: ListGroups,
  held: Task | undefined,
) {
  const { sections, members: people } = data
  const { sort, group, shown: columns } = model.layout
  const { hiddenKeys } = model
  const isFiltered = data.filter.conditions.length > 0
  // Only once it has changed: opening a menu sorts no long list again.
  const before = useMemo(() => (held && findTask(data, held.id) !== held ? held : undefined), [data, held])

  const grouped = useMemo(
    () =>
      sections.map((section) => {
        const { statuses } = section.list
        // Without a changed held task no id matches, so `now` is undefined and the section is
        // grouped as it stands.
        const now = section.tasks.find(({ id }) => id === before?.id)
        // The old copy takes the place of the new one through hiding, sorting and grouping. A task
        // held as "To do" and since set to "Done" is thus placed as "To do", even if "Done" is
        // hidden.
        const placed = before && now ? section.tasks.map((task) => (task === now ? before : task)) : section.tasks
        const tasks = placed.filter(({ status }) => !hiddenKeys.includes(status.key))
        const sorted = sortTasks(tasks, sort, statuses, { columns, people })
        const openGroup = addingIn?.listId === section.list.id ? addingIn.groupKey : null
        const groups = groupTasks(sorted, group, statuses, openGroup)
        if (!now) return { section, groups }
        // Swaps the current task back in once its place is settled, so the row shows the new
        // values at the old place.
        const shown = (task: Task) => (task === before ? now : task)
        return { section, groups: groups.map((own) => ({ ...own, tasks: own.tasks.map(shown) })) }
      }),
    [sections, hiddenKeys, sort, group, columns, people, addingIn, before],
  )

  // A memo of its own, so that folding a group or a section doesn't sort the tasks again. `note`
  // is set where a filter or a sort meets a list that still has pages to load.
  return useMemo(
    () =>
      grouped.map(({ section, groups }): ListSectionShape => {
        const listId = section.list.id
        return {
          section,
          groups,
          open: !collapsedSections.has(listId),
          folded: new Set(groups.map(({ key }) => key).filter((groupKey) => isFolded({ listId, groupKey }))),
          addingStatus: addingIn?.listId === listId ? addingIn.groupKey : null,
          note: (isFiltered || sort !== null) && section.nextCursor !== null,
        }
      }),
    [grouped, collapsedSections, isFolded, addingIn, isFiltered, sort],
  )
}

function selectAllOf({ selection, rowOrder }: ListContext): SelectAll | undefined {
  if (rowOrder.length === 0) return undefined
  // Counts only tasks that have a row. With three rows and one ticked the state is "some", and
  // changing it sets all three.
  const ticked = rowOrder.filter((id) => selection.has(id)).length
  const someOrAll = ticked === rowOrder.length ? 'all' : 'some'
  return { state: ticked === 0 ? 'none' : someOrAll, onChange: (on) => selection.setMany(rowOrder, on) }
}

type SectionProps = {
  readonly shape: ListSectionShape
  readonly entries: readonly Rendered[]
  readonly context: ListContext
}

/** The rendered items of one list, with those of each named group in an element of that name. */
function Section({ shape, entries, context }: SectionProps) {
  const { list } = shape.section
  return (
    <section aria-label={list.name} aria-busy={context.more.section(list.id).state.status === 'loading'}>
      {runsOf(entries, 'group').flatMap((run) => {
        const group = shape.groups[run.groupIndex]
        const items = run.entries.map(({ item, gap }) => (
          <div key={item.key} data-item-key={item.key} style={{ height: item.size, marginTop: gap }}>
            <ListItemView item={item} shape={shape} context={context} />
          </div>
        ))
        // A group without a mark, or an index that has no group, leaves its items bare, with no
        // named element around them.
        if (!group?.mark) return items
        return (
          // biome-ignore lint/a11y/useSemanticElements: these are rows, not the fields of a form.
          <div key={group.key} role="group" aria-label={group.label}>
            {items}
          </div>
        )
      })}
    </section>
  )
}

function EmptyNote({ data: { sections, filter }, onClearFilters }: { data: ListViewData; onClearFilters: () => void }) {
  // Goes by the data and not by the rows, so hiding every status doesn't bring the note. A list
  // with no tasks but a next page isn't known to be empty yet.
  if (sections.some(({ tasks, nextCursor }) => tasks.length > 0 || nextCursor !== null)) return null
  return (
    <div className="sticky left-0 w-[100cqw] max-w-full">
      {filter.conditions.length > 0 ? <TasksNoMatch onClear={onClearFilters} /> : <TasksEmpty />}
    </div>
  )
}
