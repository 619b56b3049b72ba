/*
 * Draws a task's priority as a coloured flag, with or without its label. Both forms share one icon
 * and one colour table, and draw nothing for `none`.
 */
import { Flag } from 'lucide-react'
import type { TaskPriority } from '../../../bridge/tasks/task'
import { cx } from '../cx'
import { StripIcon } from '../icons/strip-icon'
import { PRIORITY_LABELS, PRIORITY_TEXT } from './priority-labels'

/** `className` sets the text size. */
export function PriorityFlag({ priority, className = 'type-caption' }: { priority: TaskPriority; className?: string }) {
  // This also narrows the type: `PRIORITY_TEXT` has no entry for `none`, so the lookup below
  // depends on returning first.
  if (priority === 'none') return null
  return (
    <span className={cx('inline-flex items-center gap-1 font-medium', PRIORITY_TEXT[priority], className)}>
      <FlagIcon className="size-3" />
      {PRIORITY_LABELS[priority]}
    </span>
  )
}

/** The flag alone, beside a label that names the priority. */
export function PriorityMark({ priority }: { priority: TaskPriority }) {
  return priority === 'none' ? null : <FlagIcon className={cx('size-3.5', PRIORITY_TEXT[priority])} />
}

function FlagIcon({ className }: { className: string }) {
  return <StripIcon icon={Flag} className={cx('shrink-0', className)} />
}
