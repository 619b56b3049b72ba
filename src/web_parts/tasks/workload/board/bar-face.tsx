/*
 * Draws a task's chip in two separate parts: the class names of the box, and the content that goes
 * in it. This lets a bar put both on a button, while the copy shown during a drag takes the box's
 * look and brings its own content.
 */
import { isCanonicalIssueStatus } from '../../../../bridge/tasks/task-colors'
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'
import { xeluStatusTone } from '../../../field-cells/status-vocabulary'
import { FoundationSpinner } from '../../../kit/controls/foundation-spinner'
import type { WorkloadTask } from '../model/workload-task'
import { hoursText, WORKLOAD_REDESIGN_COPY } from '../workload-copy'

/** For the statuses that a list has of its own. */
const CATEGORY_TONES = { open: 'slate', active: 'amber', done: 'green', cancelled: 'gray' } as const

/** The look of a chip in the calendar. */
export function barLook({ status, statusCategory }: WorkloadTask, late: boolean, className?: string): string {
  // Red for lateness wins over the rest, then comes the tone of a canonical status, then that of
  // the category. A list's own status in the category `active` is amber, and red once late.
  const ownTone = isCanonicalIssueStatus(status) ? xeluStatusTone(status) : undefined
  return cx(
    'block min-w-0 rounded-control px-1.5 py-0.75 text-left -outline-offset-2 inset-ring inset-ring-current/15 type-caption',
    TONE_CLASS[late ? 'red' : (ownTone ?? CATEGORY_TONES[statusCategory])],
    className,
  )
}

type BarFaceProps = { readonly task: WorkloadTask; readonly saving?: boolean }

/**
 * While saving, the estimate turns invisible but keeps its space, and the spinner lies over it, so
 * the chip doesn't change size. A null estimate has a text of its own, whereas 0 is formatted as
 * hours.
 */
export function BarFace({ task, saving = false }: BarFaceProps) {
  const { title, statusCategory, timeEstimateMs } = task
  return (
    <>
      <span dir="auto" data-tip-cut className={cx('block truncate', statusCategory === 'done' && 'line-through')}>
        {title}
      </span>
      {/* Generated content: the bar's name has the estimate in words. */}
      <span aria-hidden className="relative block tabular-nums">
        <span
          data-estimate={timeEstimateMs === null ? WORKLOAD_REDESIGN_COPY.noEstimate : hoursText(timeEstimateMs)}
          className={cx('before:content-[attr(data-estimate)]', saving && 'invisible')}
        />
        {saving && (
          <span data-testid="workload-bar-busy" className="absolute inset-y-0 left-0 flex items-center">
            <FoundationSpinner size="xs" tone="secondary" />
          </span>
        )}
      </span>
    </>
  )
}
