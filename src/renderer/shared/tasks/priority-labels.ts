/*
 * Tables of the words and text colours for task priorities.
 */
import type { TaskPriority } from '../../../bridge/tasks/task'

export const PRIORITY_LABELS: Readonly<Record<TaskPriority, string>> = {
  urgent: 'Urgent',
  high: 'High',
  medium: 'Medium',
  low: 'Low',
  none: 'No priority',
}

/**
 * `none` has no entry, so callers must rule it out before indexing.
 */
export const PRIORITY_TEXT: Readonly<Record<Exclude<TaskPriority, 'none'>, string>> = {
  urgent: 'text-destructive',
  high: 'text-warning',
  medium: 'text-info',
  low: 'text-muted',
}
