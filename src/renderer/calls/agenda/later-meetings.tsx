/*
 * Lists the meetings of later days, one section for each day, by a clock of its own. All days
 * share one join control, so its error stands once, above them. A day's heading also goes to its
 * rows, where it replaces the time until the start.
 */
import { useNow } from '../../shared/dates/use-now'
import { FormError } from '../../shared/fields/form-error'
import { CallGroupSection } from '../library/items/call-group-heading'
import type { MeetingsView } from './agenda-copy'
import { MeetingRow } from './meeting-row'
import { laterMeetings, meetingKey } from './select-agenda'
import { useJoin } from './use-join'

/** The meetings after today, under the agenda's card. */
export function LaterMeetings({ state }: { readonly state: MeetingsView }) {
  const now = useNow()
  const days = state.status === 'on' ? laterMeetings(state.meetings, now) : []
  const { join, error } = useJoin(days.flatMap(({ meetings }) => meetings))
  // This must come after the hooks, which have to run also when there are no days.
  if (days.length === 0) return null
  return (
    <div className="@container/agenda grid grid-cols-1 gap-4 pt-6 pb-2">
      {error && <FormError>{error}</FormError>}
      {days.map(({ key, heading, meetings }) => (
        <CallGroupSection key={key} groupKey={`meetings-${key}`} label={heading} className="pb-3">
          <ol className="divide-y divide-divider rounded-card border border-border bg-surface">
            {meetings.map((meeting) => (
              <MeetingRow key={meetingKey(meeting)} dayHeading={heading} {...{ meeting, now, join }} />
            ))}
          </ol>
        </CallGroupSection>
      ))}
    </div>
  )
}
