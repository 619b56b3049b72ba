/*
 * Shows the scheduled tasks with their cadence and whether they are active, or an empty state that
 * leads to the agents. It is a read-only view: nothing is kept in state, so a new list from the
 * caller shows up on the next render. The link to the full list appears only when there is at
 * least one task.
 */
import { CalendarClock } from 'lucide-react'
import { cx } from '../../../../renderer/shared/cx'
import type { RecurringTask } from '../fixed-cards-draw'
import { ActionLink, CARD_LIST, CARD_ROW, CardLink, Dot } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'

const NAME_MAX_WORDS = 8

export function RecurringTasksCard({ initial }: { readonly initial: readonly RecurringTask[] }) {
  return (
    <DashboardCardChrome
      title="Recurring tasks"
      count={initial.length}
      icon={CalendarClock}
      actions={initial.length > 0 && <CardLink href="/recurring-tasks">View all</CardLink>}
    >
      {initial.length === 0 ? (
        <CardEmptyState
          icon={CalendarClock}
          message="No recurring tasks scheduled yet."
          action={<ActionLink href="/agents">Schedule an agent</ActionLink>}
        />
      ) : (
        <ul className={CARD_LIST}>
          {initial.map((task) => (
            <RecurringTaskRow key={task.id} task={task} />
          ))}
        </ul>
      )}
    </DashboardCardChrome>
  )
}

/**
 * The name may be shortened for the row, so the full text travels along in data-tip.
 */
function RecurringTaskRow({ task: { name, cadence, status } }: { readonly task: RecurringTask }) {
  return (
    <li className={CARD_ROW}>
      <span data-tip={name} className="min-w-0 flex-1 text-pretty">
        {clampToWords(name, NAME_MAX_WORDS)}
      </span>
      <span className="shrink-0 text-muted type-caption">{cadence}</span>
      <RecurringTaskStatus status={status} />
    </li>
  )
}

/**
 * Each status other than 'active' reads as 'Paused'. The dot has no colour of its own: bg-current
 * takes the text colour set on the parent.
 */
function RecurringTaskStatus({ status }: { readonly status: string }) {
  const isActive = status === 'active'
  return (
    <span className={cx('flex shrink-0 items-center gap-1.5 type-caption', isActive ? 'text-success' : 'text-muted')}>
      <Dot className="bg-current" />
      {isActive ? 'Active' : 'Paused'}
    </span>
  )
}

/**
 * Ten words with a limit of 8 become the first eight, joined by single spaces, and an ellipsis.
 * Eight words or fewer return the original text untouched, with its spacing; an empty text counts
 * as one word and comes back empty too.
 */
function clampToWords(text: string, limit: number): string {
  const words = text.trim().split(/\s+/)
  return words.length > limit ? `${words.slice(0, limit).join(' ')}…` : text
}
