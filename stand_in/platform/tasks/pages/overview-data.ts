/*
 * Computes the figures of an overview page: totals at a glance, a row per list and a count per
 * status. Everything starts from the lists the caller can see in the given place, so hidden tasks
 * don't show in any total. "Today" is worked out once and handed down, so that late and due tasks
 * are judged by the same day throughout.
 */
import { TASK_PRIORITIES } from '../../../../src/bridge/tasks/task'
import type { GlanceCell } from '../../../../src/bridge/tasks/task-pages'
import type { Caller } from '../../route'
import type { PlatformState } from '../../state'
import { localDay } from '../local-day'
import { visibleLists } from '../task-access'
import { type List, type Place, type StoredTask, statusOf, usualStatusOf, type WorkspaceTasks } from '../task-model'
import { tasksByList } from '../tasks-by-list'

/** The figures of an Overview, for what the caller can see. Subtasks don't count, as on the other task screens. */
export function overviewData(state: PlatformState, caller: Caller, store: WorkspaceTasks, place: Place) {
  const lists = visibleLists(caller, store, place)
  const tasks = [...tasksByList(store, lists).values()].flat()
  const today = localDay(state.now())

  const byStatus: Record<string, number> = {}
  // Lists may have their own statuses, so tasks are counted under the usual one that each maps to.
  // A status that no task has is absent, not 0.
  for (const task of tasks) byStatus[usualStatusOf(task)] = (byStatus[usualStatusOf(task)] ?? 0) + 1

  return {
    glanceStats: glanceStats(tasks, today),
    lists: lists.map((list) => listRow(state, list, tasksByList(store, [list]).get(list) ?? [], today)),
    workload: { byStatus },
  }
}

/**
 * Start and end are the earliest start day and the latest due day among the list's tasks, done
 * ones included, and null if none is set. The priority is the first in the order of
 * `TASK_PRIORITIES` that an open task has, or null.
 */
function listRow({ company }: PlatformState, list: List, own: readonly StoredTask[], day: string) {
  const { folder } = list
  const open = own.filter(isOpen)
  // The nearest lead wins: the list's own, then the folder's, then the space's. With several on
  // one level, the first is taken.
  const leadId = [...list.members, ...folder.members, ...folder.space.members].find(([, role]) => role === 'lead')?.[0]
  const lead = company.people.find(({ id }) => id === leadId)
  return {
    id: list.id,
    name: list.name,
    color: list.color,
    folderColor: folder.color,
    folderId: folder.folderless ? null : folder.id,
    folderName: folder.folderless ? null : folder.name,
    totalTaskCount: own.length,
    doneTaskCount: own.filter((task) => statusOf(task).category === 'done').length,
    activeTaskCount: open.length,
    overdueTaskCount: open.filter((task) => isLate(task, day)).length,
    startedAt: momentOf(own.flatMap(({ startDay }) => startDay ?? []).toSorted()[0]),
    endsAt: momentOf(
      own
        .flatMap(({ dueDay }) => dueDay ?? [])
        .toSorted()
        .at(-1),
    ),
    priority: TASK_PRIORITIES.find((priority) => open.some((task) => task.priority === priority)) ?? null,
    owner: lead ? { id: lead.id, name: lead.name, email: lead.email } : null,
  }
}

function glanceStats(tasks: readonly StoredTask[], today: string) {
  const open = tasks.filter(isOpen)
  // The week ends on Sunday and is counted from today, so a task due earlier in the week is
  // overdue and not also "due this week".
  const lastDay = sundayFrom(today)
  const stat = (key: GlanceCell, label: string, value: number, tone = 'neutral') => ({ key, label, value, tone })
  return [
    stat('total', 'All tasks', tasks.length),
    stat('open', 'Open', open.length),
    stat('overdue', 'Overdue', open.filter((task) => isLate(task, today)).length, 'critical'),
    stat(
      'due_this_week',
      'Due this week',
      open.filter(({ dueDay }) => dueDay !== null && dueDay >= today && dueDay <= lastDay).length,
    ),
    stat('unassigned', 'Unassigned', open.filter(({ assignee }) => assignee === null).length),
    stat('done', 'Done', tasks.filter((task) => statusOf(task).category === 'done').length),
  ]
}

/**
 * Tasks of any other category, done ones among them, are neither open nor late, however old their
 * due day is.
 */
function isOpen(task: StoredTask): boolean {
  const { category } = statusOf(task)
  return category === 'open' || category === 'active'
}

/**
 * Days are text with year, month and day in that order, so comparing the strings compares the
 * dates. A task due today isn't late yet.
 */
const isLate = ({ dueDay }: StoredTask, today: string) => dueDay !== null && dueDay < today
const momentOf = (day: string | undefined) => (day === undefined ? null : `${day}T00:00:00.000Z`)

/**
 * Sunday is day 0, so Wednesday (3) moves on by 4 and Monday (1) by 6. The `% 7` keeps a Sunday
 * where it is instead of jumping a week. Reading and writing in UTC keeps the computer's time zone
 * from shifting the day, and `setUTCDate` rolls over the end of a month.
 */
function sundayFrom(day: string): string {
  const date = new Date(`${day}T00:00:00.000Z`)
  date.setUTCDate(date.getUTCDate() + ((7 - date.getUTCDay()) % 7))
  return date.toISOString().slice(0, 10)
}
