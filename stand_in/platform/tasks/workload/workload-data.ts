/*
 * Works out which tasks the workload page shows for a span of weeks and shapes them for its
 * answer. `workloadWindow` fixes the span first, `tasksInWindow` and `undatedWork` then pick from
 * the same tasks, and `workloadTaskJson` turns each pick into plain JSON. Days are texts from year
 * to day, so comparing them as strings compares them as dates.
 */
import { addDays, weekdayOf } from '../../../../src/renderer/shared/dates/day-text'
import type { PlatformState } from '../../state'
import { localDay } from '../local-day'
import { type StoredTask, statusOf } from '../task-model'

/** The planner counts the rest. */
const UNDATED_LISTED_MAX = 50
const momentOf = (day: string | null) => day && `${day}T00:00:00.000Z`

export type WorkloadWindow = { readonly weekStart: string; readonly weekEnd: string; readonly today: string }

/** Whole weeks from the Monday of `day`, or of today. */
export function workloadWindow({ now }: PlatformState, day: string | null, weeks: number): WorkloadWindow {
  const today = localDay(now())
  const weekStart = mondayOf(day ?? today)
  // Both ends belong to the window, hence the minus one: a single week runs from its Monday to 6
  // days later, its Sunday.
  return { weekStart, weekEnd: addDays(weekStart, weeks * 7 - 1), today }
}

/** The dated tasks of a window. With the current week come all open tasks that were due before the window. */
export function tasksInWindow(tasks: readonly StoredTask[], { weekStart, weekEnd, today }: WorkloadWindow) {
  const hasCurrentWeek = weekStart <= today && today <= weekEnd
  return tasks.filter((task) => {
    const { dueDay } = task
    // A task belongs to a window by its due day alone. Finished tasks stay in if they are due
    // inside it, but from before the window only open ones come along.
    if (dueDay === null || dueDay > weekEnd) return false
    return dueDay >= weekStart || (hasCurrentWeek && isOpen(task))
  })
}

/** What still waits for a day, without the work of agents, which the planner has no row for. */
export function undatedWork(tasks: readonly StoredTask[]) {
  // Unassigned tasks pass, since only the type 'agent' is left out. The count is taken before the
  // cut: 60 waiting tasks give 50 listed and a count of 60.
  const waiting = tasks.filter((task) => task.dueDay === null && isOpen(task) && task.assignee?.type !== 'agent')
  return { listed: waiting.slice(0, UNDATED_LISTED_MAX), count: waiting.length }
}

export function workloadTaskJson(state: PlatformState, task: StoredTask) {
  const { id, title, status, priority, list } = task
  const { folder } = list
  // Lists outside a real folder hang on one marked `folderless`, which must not show up as a
  // client.
  const client = folder.folderless ? null : folder
  return {
    ...{ id, title, status, priority },
    statusCategory: statusOf(task).category,
    assignee: assigneeJson(state, task),
    plannedStartAt: momentOf(task.startDay),
    dueDate: momentOf(task.dueDay),
    timeEstimateMs: task.estimateMs,
    listId: list.id,
    listName: list.name,
    clientName: client?.name ?? null,
    clientColor: client?.color ?? null,
    folderId: client?.id ?? null,
  }
}

function assigneeJson({ company }: PlatformState, { assignee }: StoredTask) {
  if (!assignee) return { kind: 'unassigned', id: null, label: 'Unassigned', role: null }
  const { id } = assignee
  if (assignee.type === 'agent') {
    const agent = [company.manager, ...company.agents].find((candidate) => candidate.id === id)
    return { kind: 'agent', id, label: agent?.name ?? 'Agent', role: agent?.purpose ?? null }
  }
  // An id that matches nobody still gives a row with a general label, so one unknown assignee
  // doesn't break the page.
  const person = company.people.find((candidate) => candidate.id === id)
  return { kind: 'human', id, label: person?.name ?? 'Teammate', role: person?.job ?? null }
}

function isOpen(task: StoredTask): boolean {
  const { category } = statusOf(task)
  return category !== 'done' && category !== 'cancelled'
}

/**
 * Steps back to the Monday: weekday 1 gives (1 + 6) % 7 = 0 days, 3 gives 2, and Sunday as 0 gives
 * 6. A day whose weekday can't be told counts as a Monday and stays as it is.
 */
const mondayOf = (day: string) => addDays(day, -(((weekdayOf(day) ?? 1) + 6) % 7))
