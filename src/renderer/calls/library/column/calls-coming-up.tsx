/*
 * Lists the scheduled meetings, each with its start in local time and the UTC time as a tooltip.
 * joinsAtLabel makes the visible label; if it gives null, the UTC label takes its place, and after
 * that the raw string, so a row is never without a time text.
 */
import type { CallListPage } from '../../../../bridge/calls/call-list'
import { useLocalToday } from '../../../shared/dates/local-day'
import { clock24, shortDay } from '../../../shared/dates/local-labels'
import { utcInstantLabel } from '../../../shared/dates/utc-day'
import { CallGroupSection } from '../items/call-group-heading'

const COMING_UP_LABEL = 'Coming up'
const COMING_UP_UNTITLED = 'Untitled meeting'
/**
 * Anchored at the start only, so a time and a zone may follow. It checks digits, not whether the
 * day exists.
 */
const UTC_DAY_SHAPE = /^\d{4}-\d{2}-\d{2}/

/** The meetings that the notetaker will join. */
export function CallsComingUp({ calls }: { calls: CallListPage['comingUp'] }) {
  const today = useLocalToday()
  if (calls.length === 0) return null
  return (
    <CallGroupSection groupKey="coming-up" label={COMING_UP_LABEL} count={calls.length} className="pt-4 pb-2">
      <ul className="divide-y divide-divider rounded-card border border-border bg-surface">
        {calls.map(({ id, title, scheduledStartISO }) => (
          <li key={id} className="flex min-h-9 items-center gap-4 px-3 py-1">
            <span dir="auto" data-tip-cut className="min-w-0 flex-auto truncate">
              {title ?? COMING_UP_UNTITLED}
            </span>
            <time
              dateTime={scheduledStartISO}
              data-tip={utcInstantLabel(scheduledStartISO) ?? scheduledStartISO}
              className="shrink-0 text-muted tabular-nums type-caption"
            >
              {joinsAtLabel(scheduledStartISO, today) ??
                `Joins ${utcInstantLabel(scheduledStartISO) ?? scheduledStartISO}`}
            </time>
          </li>
        ))}
      </ul>
    </CallGroupSection>
  )
}

/** In local time; null for an invalid date. */
export function joinsAtLabel(startISO: string, today: Date): string | null {
  const start = new Date(startISO)
  // Both tests are needed: the pattern rejects loose forms that Date may parse, such as 'Mar 10
  // 2026', and the NaN test rejects text of the right shape without a real date, such as
  // '2026-13-01'.
  if (!UTC_DAY_SHAPE.test(startISO) || Number.isNaN(start.getTime())) return null
  const time = clock24(start)
  // Compares local calendar days, so the time of day in `today` doesn't matter.
  if (start.toDateString() === today.toDateString()) return `Joins at ${time}`
  const isThisYear = start.getFullYear() === today.getFullYear()
  // The year is added only if it differs: seen from March 2026, a start on January 2, 2027 gives
  // 'Joins Jan 2, 2027 at 09:00'.
  return `Joins ${shortDay(start)}${isThisYear ? '' : `, ${start.getFullYear()}`} at ${time}`
}
