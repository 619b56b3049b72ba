/*
 * Lays unsaved and just-saved changes over a view that was read, without writing to what was read.
 * `withEdits` picks the added tasks whose list is in the view, then hands over to the code for its
 * kind of view. There, added tasks that the read already holds are dropped, drafts are applied,
 * and tasks are sorted again into columns, or into dated and undated. Totals move by the
 * difference in loaded tasks, since they can count more than are loaded.
 */
import type { SubtasksByParent, Task } from '../../../bridge/tasks/task'
import type {
  BoardColumn,
  CalendarViewData,
  ListSection,
  TaskViewData,
  TimelineViewData,
} from '../../../bridge/tasks/task-view'
import { placeIn } from './drop-place'
import { applyDraft, type CardMove, type TaskDrafts } from './task-draft'

type DaysViewData = CalendarViewData | TimelineViewData

/**
 * The view with drafts and card moves laid over it, and with the tasks that this app added and a read may not show yet. With nothing
 * to lay over it is the very same record, so a screen that compares by identity does no work.
 */
export function withEdits(
  data: TaskViewData,
  drafts: TaskDrafts,
  added: readonly Task[],
  moves: readonly CardMove[] = [],
): TaskViewData {
  const addedHere = added.filter(({ listId }) => data.lists.some(({ id }) => id === listId))
  if (drafts.size === 0 && addedHere.length === 0 && moves.length === 0) return data
  switch (data.view) {
    case 'list':
      return { ...data, sections: data.sections.map((section) => editedSection(section, drafts, addedHere)) }
    case 'board':
      return { ...data, columns: editedColumns(data.columns, drafts, addedHere, moves) }
    case 'calendar':
    case 'timeline':
      return withDays(data, editedDays(data, drafts, addedHere))
  }
}

/** Changes the rows of every level of subtasks. */
export function mapLevels(levels: SubtasksByParent, change: (tasks: readonly Task[]) => readonly Task[]) {
  return Object.fromEntries(Object.entries(levels).map(([parentId, tasks]) => [parentId, change(tasks)]))
}

/** The timeline's total follows its bars, or it would say that some of them aren't shown. */
export function withDays(data: DaysViewData, days: Pick<DaysViewData, 'tasks' | 'unscheduled'>): DaysViewData {
  // A null total stays null, as there is no number to adjust. Otherwise 1 bar less 1 removed task
  // gives 0.
  if (data.view === 'calendar' || data.totalBars === null) return { ...data, ...days }
  return { ...data, ...days, totalBars: data.totalBars + days.tasks.length - data.tasks.length }
}

function editedSection(section: ListSection, drafts: TaskDrafts, added: readonly Task[]): ListSection {
  const { list, tasks, subtasks } = section
  const own = added.filter(({ listId }) => listId === list.id)
  return {
    ...section,
    tasks: withDrafts([...tasks, ...notAmong(tasks, own)], drafts),
    ...(subtasks && { subtasks: mapLevels(subtasks, (level) => withDrafts(level, drafts)) }),
  }
}

function editedColumns(
  columns: readonly BoardColumn[],
  drafts: TaskDrafts,
  added: readonly Task[],
  moves: readonly CardMove[],
): BoardColumn[] {
  // A draft can name a status that has no column here. Its card then stays in the column it was
  // read in, or it would vanish from the board.
  const keys = new Set(columns.map(({ status }) => status.key))
  function card(read: Task, from: string) {
    const task = applyDraft(read, drafts.get(read.id))
    return { task, from, to: keys.has(task.status.key) ? task.status.key : from }
  }
  const shown = columns.flatMap(({ tasks }) => tasks)
  const cards = [
    ...columns.flatMap(({ status, tasks }) => tasks.map((task) => card(task, status.key))),
    ...notAmong(shown, added).map((task) => card(task, task.status.key)),
  ]

  return columns.map((column) => {
    const { key } = column.status
    const here = cards.filter(({ to }) => to === key)
    // Cards that were already in this column keep their order and come first. Without this split,
    // a card from a column further left would land above them.
    const inOrder = [...here.filter(({ from }) => from === key), ...here.filter(({ from }) => from !== key)]
    let tasks = inOrder.map(({ task }) => task)
    // Moves run in turn, each on the result of the one before. In a column without the card or its
    // anchor, `placeIn` changes nothing, so each move can be tried on every column.
    for (const { taskId, place } of moves) tasks = placeIn(tasks, taskId, place)
    // With 60 in total, 3 loaded and 2 left after the edits, this gives 59.
    return { ...column, tasks, total: column.total + tasks.length - column.tasks.length }
  })
}

function editedDays(data: DaysViewData, drafts: TaskDrafts, added: readonly Task[]) {
  // Both groups are pooled and split again after the drafts, so a task can go either way when its
  // dates change.
  const shown = [...data.tasks, ...data.unscheduled.tasks]
  const all = withDrafts([...shown, ...notAmong(shown, added)], drafts)
  const isDated = ({ dueDay, startDay }: Task) => dueDay !== null || (data.view === 'timeline' && startDay !== null)
  const undated = all.filter((task) => !isDated(task))
  // With 5 in total, none of them loaded, and one task that lost its date, this gives 6.
  const total = data.unscheduled.total + undated.length - data.unscheduled.tasks.length
  return { tasks: all.filter(isDated), unscheduled: { total, tasks: undated } }
}

function withDrafts(tasks: readonly Task[], drafts: TaskDrafts): Task[] {
  return tasks.map((task) => applyDraft(task, drafts.get(task.id)))
}

function notAmong(shown: readonly Task[], added: readonly Task[]): Task[] {
  // Where a read and this app both have a task, the one from the read is kept.
  return added.filter((task) => !shown.some(({ id }) => id === task.id))
}
