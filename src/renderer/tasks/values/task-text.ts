import { collapseWhiteSpace } from '../../../bridge/collapse-white-space'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { leadingDay, shortDay } from '../../shared/tasks/days'
import { formatDuration } from '../../shared/tasks/durations'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'

/** A typed title as it is saved: on one line, with single spaces. */
export function tidyTitle(typed: string): string {
  return collapseWhiteSpace(typed)
}

/** A changed value in a task's activity. `field` is the server's name for it. Null when it was cleared. */
export function valueText(field: string, value: string | number | boolean | null): string | null {
  if (value === null) return null
  if (field === 'timeEstimateMs' && typeof value === 'number') return formatDuration(value)
  const text = String(value)
  if (field === 'dueDate' || field === 'plannedStartAt') return shortDay(leadingDay(text) ?? text)
  if (field !== 'priority') return text
  const priority = TASK_PRIORITIES.find((known) => known === text)
  return priority ? PRIORITY_LABELS[priority] : text.replaceAll('_', ' ')
}
