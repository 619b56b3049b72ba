import type { TimelineChange } from '../../../../../bridge/tasks/saved-views'
import type { Task } from '../../../../../bridge/tasks/task'
import { addDays } from '../../../../shared/dates/day-text'

export type TaskDates = Pick<Task, 'startDay' | 'dueDay'>
export type TimelineDateChange = { readonly task: Task; readonly before: TaskDates; readonly after: TaskDates }
/** "move" shifts both days, "start" and "end" one of them. */
export type DragMode = 'move' | 'start' | 'end'

export function movedDates({ startDay, dueDay }: TaskDates, mode: DragMode, days: number): TaskDates {
  if (days === 0) return { startDay, dueDay }
  if (mode === 'move' || startDay === null || dueDay === null) {
    return { startDay: startDay && addDays(startDay, days), dueDay: dueDay && addDays(dueDay, days) }
  }
  const moved = addDays(mode === 'start' ? startDay : dueDay, days)
  if (mode === 'start') return { startDay: moved > dueDay ? dueDay : moved, dueDay }
  return { startDay, dueDay: moved < startDay ? startDay : moved }
}

/** The days of `after` that differ. */
export function changedDates(before: TaskDates, after: TaskDates): Partial<TaskDates> {
  return {
    ...(before.startDay !== after.startDay && { startDay: after.startDay }),
    ...(before.dueDay !== after.dueDay && { dueDay: after.dueDay }),
  }
}

export function dateChange(task: Task, after: TaskDates): TimelineDateChange {
  return { task, before: { startDay: task.startDay, dueDay: task.dueDay }, after }
}

/** By task id, the days that have changed since a version, as they were then. */
export function previewDatesOf(changes: readonly TimelineChange[], { lastSeq }: { readonly lastSeq: number }) {
  const dates = new Map<string, Partial<TaskDates>>()
  // Newest first, so that the earliest change of a field is written last.
  for (const { taskId, field, before } of changes.filter(({ seq }) => seq > lastSeq).sort((a, b) => b.seq - a.seq)) {
    dates.set(taskId, { ...dates.get(taskId), [field === 'start' ? 'startDay' : 'dueDay']: before })
  }
  return dates
}
