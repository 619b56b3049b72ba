/*
 * Shows the agents' schedules as a table in which the cadence and the status can be changed in
 * place. Each row keeps its two choices in useSavedChoice, which shows a pick at once and calls a
 * writer from useScheduleWrites behind it. A writer reports failure by its return value and not by
 * throwing, and useSavedChoice then goes back to what was saved last. A new cadence can also bring
 * a new next run, which the row holds in its own state.
 */
import { CalendarClock } from 'lucide-react'
import { useState } from 'react'
import { Pill } from '../../../renderer/shared/controls/pill'
import { cx } from '../../../renderer/shared/cx'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { webReload } from '../../../renderer/shared/web/web-signals'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { useToast } from '../../kit/overlays/toasts'
import { mayHaveLanded, reportFailure } from '../../runtime/failures/describe-failure'
import { Link } from '../../runtime/navigation/link'
import { changeOk } from '../../runtime/relay/request-ok'
import { RecurringTaskAvatar } from './inbox-agent-avatar-bubble'
import { formatNextRun } from './next-run-text'
import type { AgentSchedule } from './recurring-read'
import { RECURRING_ROW_CLASS, RecurringTable } from './recurring-table'
import { SelectPopover } from './select-popover'
import { useSavedChoice } from './use-saved-choice'

/**
 * A cadence that isn't listed here is still shown, as the raw word from the server.
 */
const CADENCE_LABELS: Readonly<Record<string, string>> = {
  minutes: 'Minutes',
  hourly: 'Hourly',
  daily: 'Daily',
  weekly: 'Weekly',
  monthly: 'Monthly',
}
/**
 * The list of choices has room for "Every few minutes", while the cell shows the shorter
 * "Minutes".
 */
const CADENCE_OPTIONS = Object.entries(CADENCE_LABELS).map(([value, label]) => ({
  value,
  label: value === 'minutes' ? 'Every few minutes' : label,
}))
const STATUS_OPTIONS = [
  { value: 'active', label: 'Active' },
  { value: 'inactive', label: 'Inactive' },
]
/**
 * A description of 15 words is cut to its first 14 and gets an ellipsis. One of 14 stays as it is.
 */
const DESCRIPTION_WORDS = 14
const COLUMNS = [
  { title: 'Agent' },
  { title: 'Cadence', width: 'w-30' },
  { title: 'Status', width: 'w-28' },
  { title: 'Next run', width: 'w-44' },
]

type RecurringTasksListProps = {
  readonly items: readonly AgentSchedule[]
  /** Names the table. */
  readonly label: string
}

/** The schedules of the workspace's agents. */
export function RecurringTasksList({ items, label }: RecurringTasksListProps) {
  if (items.length === 0) {
    return (
      <FoundationEmptyState
        icon={<CalendarClock strokeWidth={1.5} />}
        title="No recurring tasks yet"
        description="Scheduled agent work will appear here once an agent has an hourly, daily, weekly, or monthly cadence."
      />
    )
  }
  return (
    <RecurringTable label={label} columns={COLUMNS} minWidth="min-w-180">
      {items.map((item) => (
        <RecurringTaskRow key={item.id} item={item} />
      ))}
    </RecurringTable>
  )
}

function RecurringTaskRow({ item }: { readonly item: AgentSchedule }) {
  const { agentName } = item
  // Starts from the item and then changes with replies to cadence writes. A later item under the
  // same key doesn't reset it.
  const [nextRun, setNextRun] = useState({ at: item.nextRunAt, timezone: item.schedule.timezone })
  const save = useScheduleWrites(item)
  // The server may use other words for a paused agent, so all but "active" become "inactive", the
  // one other value that the picker offers.
  const [status, setStatus] = useSavedChoice<string>(item.status === 'active' ? 'active' : 'inactive', save.status)
  const [cadence, setCadence] = useSavedChoice(item.schedule.cadence, async (chosen, workspaceId) => {
    const reply = await save.cadence(chosen, workspaceId)
    // A reply without a next run leaves the old one standing. One without a zone keeps the zone
    // held now, which is read in the updater because this function may belong to an earlier
    // render.
    if (reply?.at) setNextRun(({ timezone }) => ({ at: reply.at ?? '', timezone: reply.timezone ?? timezone }))
    // Null means that the write failed. A reply whose body had no usable fields still counts as
    // saved.
    return reply !== null
  })
  const isActive = status === 'active'

  return (
    <tr className={cx(RECURRING_ROW_CLASS, 'h-19')}>
      <td className="px-4">
        <Link
          href={`/agents/${item.agentId}`}
          className="-mx-2 flex min-w-0 items-center gap-3 rounded-control px-2 py-1.5 hover:bg-hover"
        >
          <RecurringTaskAvatar item={item} />
          <span className="grid min-w-0">
            <span dir="auto" data-tip-cut className="truncate type-strong">
              {agentName}
            </span>
            <span dir="auto" className="truncate text-secondary type-caption">
              {truncateWords(item.description)}
            </span>
          </span>
        </Link>
      </td>
      <td className="pl-2">
        <SelectPopover
          value={cadence}
          options={CADENCE_OPTIONS}
          onSelect={setCadence}
          ariaLabel={`Change cadence for ${agentName}`}
          triggerContent={CADENCE_LABELS[cadence] ?? cadence}
        />
      </td>
      <td className="pl-2">
        <SelectPopover
          value={status}
          options={STATUS_OPTIONS}
          onSelect={setStatus}
          ariaLabel={`Change status for ${agentName}`}
          triggerContent={<Pill tone={isActive ? 'green' : 'gray'}>{isActive ? 'Active' : 'Inactive'}</Pill>}
          disabledReason={item.isManager ? 'The Manager Agent is always on and cannot be paused.' : undefined}
        />
      </td>
      <td className="px-4 tabular-nums">{formatNextRun(nextRun.at, nextRun.timezone)}</td>
    </tr>
  )
}

/** The two writes of a schedule. A failed one says so, wherever the person is by then. */
function useScheduleWrites({ id, agentId, agentName }: AgentSchedule) {
  const { showToast } = useToast()
  // A ref and not a plain value, so that send reads it when the failure arrives and not when the
  // write began.
  const isMounted = useIsMounted()

  // Pausing goes by the agent's id, whereas the cadence goes by the schedule's own.
  async function status(chosen: string, workspaceId: string): Promise<boolean> {
    const body = { action: chosen === 'active' ? 'resume' : 'pause' }
    return (await send('status', 'POST', `/api/agents/${agentId}/status`, body, workspaceId)) !== null
  }

  async function cadence(chosen: string, workspaceId: string) {
    const response = await send(
      'cadence',
      'PATCH',
      `/api/inbox/recurring-tasks/${id}`,
      { cadence: chosen },
      workspaceId,
    )
    // The write has already succeeded here, so a body that isn't JSON becomes null instead of an
    // error.
    const reply: unknown = await response?.json().catch(() => null)
    return response && { at: textOf(reply, 'nextRunAt'), timezone: textOf(reply, 'timezone') }
  }

  async function send(
    what: 'status' | 'cadence',
    method: 'POST' | 'PATCH',
    path: string,
    body: object,
    workspaceId: string,
  ) {
    try {
      // The workspace is the one handed in by useSavedChoice, fixed when the run of saves began,
      // so a switch in between doesn't redirect a waiting write.
      return await changeOk(method, path, workspaceId, body)
    } catch (error) {
      reportFailure(error, { context: `recurring.${what}` })
      const isUnconfirmed = mayHaveLanded(error)
      // Once the row is gone, nothing near the message tells whose it is, so it starts with the
      // agent's name, as in "Survey: Could not update the cadence."
      const failed = isMounted.current ? FAILED[what] : `${agentName}: ${FAILED[what]}`
      showToast({ message: isUnconfirmed ? unconfirmed(agentName, what) : failed, tone: 'error' })
      // The row falls back to the last confirmed choice, which may differ from what the server now
      // holds. A plain failure needs no reload.
      if (isUnconfirmed) webReload()
      return null
    }
  }

  return { status, cadence }
}

const FAILED = {
  status: 'Could not update the agent status. Please try again.',
  cadence: 'Could not update the cadence. Please try again.',
}
const unconfirmed = (agentName: string, what: string) =>
  `We couldn't reach Vemra, so the ${what} of ${agentName} may or may not have been changed.`

/**
 * Undefined for a body that isn't an object, for a missing field and for one that isn't a string,
 * so callers need no checks of their own.
 */
function textOf(body: unknown, name: string): string | undefined {
  const value: unknown = typeof body === 'object' && body !== null ? Reflect.get(body, name) : undefined
  return typeof value === 'string' ? value : undefined
}

function truncateWords(text: string): string {
  const words = text.split(/\s+/)
  return words.length > DESCRIPTION_WORDS ? `${words.slice(0, DESCRIPTION_WORDS).join(' ')}…` : text
}
