/*
 * Draws a task's priority as a coloured flag, with its label or alone. Both components render
 * nothing for `none`, so a caller needs no check of its own. The labels come from the shared
 * table, not from the one in `tasks-copy`.
 */
import type { TaskPriority } from '../../../bridge/tasks/task'
import { cx } from '../../shared/cx'
import { PRIORITY_LABELS, PRIORITY_TEXT } from '../../shared/tasks/priority-labels'
import { TaskIcon } from './task-icon'

/** `className` sets the text size. */
export function PriorityFlag({ priority, className = 'type-caption' }: { priority: TaskPriority; className?: string }) {
  if (priority === 'none') return null
  return (
    <span className={cx('inline-flex items-center gap-1 font-medium', PRIORITY_TEXT[priority], className)}>
      <TaskIcon name="flag" className="size-3" />
      {PRIORITY_LABELS[priority]}
    </span>
  )
}

/** The flag alone, beside a label that names the priority. */
export function PriorityMark({ priority }: { priority: TaskPriority }) {
  return priority === 'none' ? null : <TaskIcon name="flag" className={cx('size-3.5', PRIORITY_TEXT[priority])} />
}
