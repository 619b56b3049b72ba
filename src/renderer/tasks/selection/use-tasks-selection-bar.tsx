/*
 * Connects a place's ticked ids to the tasks that the view shows, and derives from them what the
 * bar and the bulk actions need. The shown tasks are worked out first, because the selection drops
 * ids that aren't among them. The remaining ids are turned back into tasks, and these give the
 * shared statuses, the common assignee and the common list. The bar is drawn only while at least
 * one such task is left.
 */
import { useCallback, useMemo, useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { Task, TaskList, TaskStatus } from '../../../bridge/tasks/task'
import type { TaskViewData, TaskViewName } from '../../../bridge/tasks/task-view'
import { tasksOf } from '../common/find-task'
import type { TaskWork } from '../data/use-task-work'
import { SelectionBar } from './selection-bar'
import { SELECTION_COPY } from './selection-copy'
import { useBulkActions } from './use-bulk-actions'
import { type HeldSelection, useClearSelectionOnEscape, useTaskSelection } from './use-task-selection'

/**
 * One shared array, so the first state keeps its identity.
 */
const NO_TASKS: readonly Task[] = []

type SelectionBarOptions = {
  readonly held: HeldSelection
  readonly tab: TaskViewName
  readonly work: TaskWork
  readonly spaces: SpaceTree
  readonly today: string
  /** The keys of the statuses that the list hides. */
  readonly hiddenStatuses: readonly string[]
  readonly hint: string | null
  readonly say: (text: string) => void
}

/**
 * A place's selection, its bulk actions, and the bar while anything is ticked. The list tells `onSubtasks` of the
 * subtasks that it shows, because those that were read on opening a row aren't in the view's data.
 */
export function useTasksSelectionBar(options: SelectionBarOptions) {
  const { held, tab, work, spaces, today, hiddenStatuses, hint, say } = options
  const { data } = work
  const [subtasks, setSubtasks] = useState(NO_TASKS)
  // Keeps the old array when both are empty; a fresh empty one would make `shown` be computed
  // again and cause another render.
  const onSubtasks = useCallback(
    (next: readonly Task[]) => setSubtasks((now) => (now.length === 0 && next.length === 0 ? now : next)),
    [],
  )
  // Null before the data is there and on the timeline. The ticks are then all kept, but no task is
  // found for them, so there is no bar.
  const shown = useMemo(
    () => (data && data.view !== 'timeline' ? selectable(data, subtasks, hiddenStatuses) : null),
    [data, subtasks, hiddenStatuses],
  )

  const selection = useTaskSelection(held, shown)
  useClearSelectionOnEscape(selection)
  // Keeps the order of ticking; an id without a shown task adds nothing.
  const selected = [...selection.ids].flatMap((id) => shown?.get(id) ?? [])
  const movable = selected.filter((task) => !shown || !movesAlong(task, shown, selection.ids))
  const select = (taskIds: readonly string[]) => selection.setMany(taskIds, true)
  const bulk = useBulkActions({ work, selected, movable, select, surface: tab === 'board' ? 'board' : 'list', say })

  const listIds = [...new Set(selected.map(({ listId }) => listId))]
  // Nobody counts as a value of its own: all unassigned gives one entry, null, while one assigned
  // and one unassigned task give two, and the bar gets undefined.
  const assigneeIds = [...new Set(selected.map(({ assignee }) => assignee?.id ?? null))]
  const bar = data && selected.length > 0 && (
    <SelectionBar
      count={selected.length}
      people={data.members}
      statuses={sharedStatuses(data.lists, listIds)}
      assigneeId={assigneeIds.length === 1 ? assigneeIds[0] : undefined}
      spaces={spaces}
      onlyListId={listIds.length === 1 ? (listIds[0] ?? null) : null}
      today={today}
      deleteOff={selected.every(({ canDelete }) => canDelete) ? null : SELECTION_COPY.deleteOff}
      actions={bulk}
      onClear={selection.clear}
      hint={hint}
    />
  )
  return { selection, bulk, bar, onSubtasks }
}

/** What is hidden can't stay ticked. A subtask shows with its parent, whatever its status. */
function selectable(data: TaskViewData, subtasks: readonly Task[], hidden: readonly string[]) {
  if (data.view !== 'list' || hidden.length === 0) return tasksOf(data, subtasks)
  // Only the rows of the sections are filtered by status; the subtasks are added as they are.
  const rows = data.sections.flatMap(({ tasks }) => tasks).filter(({ status }) => !hidden.includes(status.key))
  // For an id that is in both, the row wins, because a later entry replaces an earlier one in a
  // Map.
  return new Map([...subtasks, ...rows].map((task) => [task.id, task]))
}

/** Whether a task above it is ticked. */
function movesAlong({ parentId }: Task, shown: ReadonlyMap<string, Task>, ticked: ReadonlySet<string>): boolean {
  const seen = new Set<string>()
  // Climbs parent by parent and ends at a task without a parent or one that isn't shown. With a
  // above b above c, and a and c ticked, c passes b and finds a, so it moves along. `seen` ends
  // the loop if the parents form a circle.
  for (let id = parentId; id !== null && !seen.has(id); id = shown.get(id)?.parentId ?? null) {
    if (ticked.has(id)) return true
    seen.add(id)
  }
  return false
}

/** In the order of the first list. */
function sharedStatuses(lists: readonly TaskList[], listIds: readonly (string | null)[]): TaskStatus[] {
  const [first = [], ...others] = listIds.map((listId) => lists.find(({ id }) => id === listId)?.statuses ?? [])
  return first.filter((status) => others.every((statuses) => statuses.some(({ key }) => key === status.key)))
}
