/*
 * Shows the task counts of a place as one labelled bar per known status, in a fixed order. A
 * helper matches the counts to that order and scales them to the largest, so the bars compare
 * statuses with each other and aren't shares of the whole. Without data the failure notice takes
 * their place, and the card keeps its removal menu.
 */
import type { IssueStatus } from '../../../../bridge/tasks/task-colors'
import { cx } from '../../../../renderer/shared/cx'
import { CANONICAL_STATUS_LABEL } from '../../../field-cells/status-vocabulary'
import { OVERVIEW_COPY } from '../overview-copy'
import type { OverviewData } from '../overview-read'
import { WidgetFailed, WidgetKebab, WidgetShell } from '../widget-shell'

/** In the order of the bars, each in the tone of its status. */
const BARS: readonly (readonly [status: IssueStatus, fill: string])[] = [
  ['done', 'bg-(--t-green)'],
  ['open', 'bg-(--t-slate)'],
  ['in_progress', 'bg-(--t-amber)'],
  ['needs_revision', 'bg-(--t-terra)'],
  ['needs_scheduling', 'bg-(--t-slate)'],
  ['cancelled', 'bg-(--t-gray)'],
]

type WorkloadWidgetProps = {
  readonly cardId: string
  readonly data: OverviewData['workload']
  readonly onDelete: () => void
}

/** How many tasks of a place have each status. */
export function WorkloadWidget({ cardId, data, onDelete }: WorkloadWidgetProps) {
  return (
    <WidgetShell
      id={cardId}
      title={OVERVIEW_COPY.workload}
      menu={<WidgetKebab ariaLabel={OVERVIEW_COPY.workloadOptions} onDelete={onDelete} />}
    >
      {data ? (
        <ul className="grid gap-2.5 px-4 pt-1 pb-5">
          {workloadBars(data.byStatus).map(({ status, fill, count, percent }) => (
            <li key={status} className="grid grid-cols-[7rem_1fr_2.5rem] items-center gap-3">
              <span className="truncate text-secondary">{CANONICAL_STATUS_LABEL[status]}</span>
              <span aria-hidden className="h-2 overflow-hidden rounded-full bg-subtle">
                <span className={cx('block h-full rounded-full', fill)} style={{ width: `${percent}%` }} />
              </span>
              <span className="text-right tabular-nums">{count}</span>
            </li>
          ))}
        </ul>
      ) : (
        <WidgetFailed title={OVERVIEW_COPY.workloadFailed} />
      )}
    </WidgetShell>
  )
}

/** The longest bar is full. */
export function workloadBars(byStatus: Readonly<Record<string, number>>) {
  // A status missing from the record counts as 0 and keeps its row. A key that isn't among the
  // bars is left out.
  const counts = BARS.map(([status, fill]) => ({ status, fill, count: byStatus[status] ?? 0 }))
  // The 1 keeps the divisor above zero. With all counts at 0 the widths come out as 0%, not NaN.
  const most = Math.max(1, ...counts.map(({ count }) => count))
  // With 8 done and 3 open as the only counts, done gets 100 and open 38.
  return counts.map((bar) => ({ ...bar, percent: Math.round((bar.count / most) * 100) }))
}
