/*
 * Reads the latest automation runs at a location and lists them, with a filter by outcome. The
 * read depends on the view being shown, and its state picks what is drawn: an error first, then
 * loading, then the empty state, then the rows. The filter works on the runs already read and asks
 * for nothing new. Each row pairs a run with its rule, takes its second line from runDetail, and
 * links to the task when the task's place is known.
 */
import { Clock } from 'lucide-react'
import { useState } from 'react'
import { Pill } from '../../../renderer/shared/controls/pill'
import type { Tone } from '../../../renderer/shared/controls/tone-class'
import { inboxAge } from '../../../renderer/shared/dates/inbox-age'
import { useReadOnReturn } from '../../../renderer/shared/reads/use-window-return'
import { FailedState } from '../../../renderer/shared/states/failed-state'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { Link } from '../../runtime/navigation/link'
import { useAsync } from '../../runtime/query/use-async'
import { taskHref } from '../../tasks/list-href'
import { type AutomationRun, listAutomationRuns } from '../recipe/automation-requests'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'
import { ruleAccessibleName } from '../recipe/recipe-words'
import { FilterChip } from './filter-chip'
import { runDetail } from './run-words'

/**
 * Stands for no filter. It must differ from every outcome, or choosing that outcome would show all
 * runs.
 */
const ALL = 'all'
/**
 * The keys also make the filter's choices, in this order, so an outcome added here gets both a
 * colour and a choice. An outcome that isn't here has a gray pill and shows only under "All
 * outcomes".
 */
const OUTCOME_TONES: Readonly<Record<string, Tone>> = { Succeeded: 'green', Skipped: 'gray', Failed: 'red' }
const OUTCOMES = [
  { value: ALL, label: 'All outcomes' },
  ...Object.keys(OUTCOME_TONES).map((outcome) => ({ value: outcome, label: outcome })),
]

type AutomationActivityProps = {
  /** Whether its view is shown. It reads only then. */
  readonly active: boolean
  readonly location: AutomationLocation
  readonly rules: readonly AutomationRule[]
  /** The person follows a run to its task. */
  readonly onLeave: () => void
}

/** The latest runs at one place. */
export function AutomationActivity({ active, location, rules, onLeave }: AutomationActivityProps) {
  const { data: runs, isLoading, error, refetch } = useAsync(() => listAutomationRuns(location), { enabled: active })
  const [outcome, setOutcome] = useState(ALL)
  // An empty list is truthy, so a place without runs counts as read here too. The value is falsy
  // while the view is hidden or nothing has been read.
  useReadOnReturn(active && runs, () => void refetch())

  // Comes before the checks on runs, so an error is shown even if an earlier read left rows.
  if (error) {
    return (
      <FailedState busy={isLoading} onRetry={() => void refetch()}>
        {error.message}
      </FailedState>
    )
  }
  // An empty list that is being read again counts as loading, since a run may have come in
  // meanwhile. A list with rows stays on screen during the read. A hidden view with nothing read
  // and no read under way draws nothing.
  if (!runs || (isLoading && runs.length === 0)) {
    return active || isLoading ? (
      <p role="status" className="py-6 text-secondary">
        Loading activity…
      </p>
    ) : null
  }
  // Looks at all the runs, not the filtered ones. A filter that matches none keeps its chip below,
  // so the person can undo it.
  if (runs.length === 0) {
    return (
      <FoundationEmptyState
        icon={<Clock strokeWidth={1.5} />}
        title="No activity yet"
        description="Automation runs at this location will appear here."
      />
    )
  }
  const shown = runs.filter((run) => outcome === ALL || run.outcome === outcome)
  return (
    <div className="grid grid-cols-1 gap-3">
      <div className="flex items-center gap-3">
        <FilterChip label="Outcome" value={outcome} defaultValue={ALL} options={OUTCOMES} onChange={setOutcome} />
        <span className="text-secondary type-caption">The latest runs</span>
      </div>
      {shown.length === 0 && <p className="py-6 text-secondary">None of the latest runs has this outcome.</p>}
      <ul className="grid grid-cols-1 divide-y divide-divider rounded-card border border-border empty:hidden">
        {shown.map((run) => (
          <RunRow key={run.id} run={run} rule={rules.find(({ id }) => id === run.ruleId) ?? null} onLeave={onLeave} />
        ))}
      </ul>
    </div>
  )
}

/**
 * The rule is null when the run's rule isn't among those given to the view, so a row must be able
 * to do without it.
 */
type RunRowProps = { readonly run: AutomationRun; readonly rule: AutomationRule | null }

function RunRow({ run, rule, onLeave }: RunRowProps & { readonly onLeave: () => void }) {
  const { task } = run
  // The address needs both the space and the list. A task that lacks either is still named in its
  // row, but without a link.
  const place = task?.listId && task.spaceId ? { spaceId: task.spaceId, listId: task.listId } : null
  const body = <RunRowBody run={run} rule={rule} />
  return (
    <li>
      {task && place ? (
        <Link
          href={taskHref(place, task.id)}
          onClick={onLeave}
          className="flex items-center gap-3 rounded-card px-4 py-2.5 -outline-offset-2 transition-colors duration-80 hover:bg-hover hover:[--muted:var(--secondary)]"
        >
          {body}
        </Link>
      ) : (
        <div className="flex items-center gap-3 px-4 py-2.5">{body}</div>
      )}
    </li>
  )
}

/**
 * The heading is the task's title, else the rule's name, else "No task". The second line is left
 * out when runDetail has nothing to tell, as for a skipped run without a reason.
 */
function RunRowBody({ run, rule }: RunRowProps) {
  const detail = runDetail(run, rule)
  return (
    <>
      <span className="w-20 shrink-0">
        <Pill tone={OUTCOME_TONES[run.outcome] ?? 'gray'}>{run.outcome}</Pill>
      </span>
      <span className="grid min-w-0 flex-1">
        <span dir="auto" data-tip-cut className="truncate text-left type-strong">
          {run.task?.title ?? (rule ? ruleAccessibleName(rule) : 'No task')}
        </span>
        {detail && (
          <span dir="auto" title={detail} className="truncate text-left text-secondary type-caption">
            {detail}
          </span>
        )}
      </span>
      <time dateTime={run.startedAt} className="shrink-0 text-muted tabular-nums type-caption">
        {inboxAge(run.startedAt, Date.now())}
      </time>
    </>
  )
}
