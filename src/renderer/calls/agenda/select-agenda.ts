// Which meetings the agenda shows. `now` is in milliseconds, and days are local.
import { endOfToday, hasEnded } from '../../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { MINUTE_MS } from '../../../bridge/time/time-units'
import { todayYmd } from '../../shared/dates/day-text'

type Meetings = readonly UpcomingMeeting[]

const AGENDA_MAX = 3
/** How long after its start a meeting that is still running can be joined from the list. */
const STARTED_KEPT_MS = 60 * MINUTE_MS
const DAY_HEADING = new Intl.DateTimeFormat('en-US', { weekday: 'long', month: 'short', day: 'numeric' })

const startOf = ({ startsAt }: UpcomingMeeting) => Date.parse(startsAt)
const byStart = (meetings: Meetings) => meetings.toSorted((a, b) => startOf(a) - startOf(b))
const dayOf = (meeting: UpcomingMeeting) => todayYmd(new Date(meeting.startsAt))

/** The instances of one calendar event share its id. */
export const meetingKey = ({ id, startsAt }: UpcomingMeeting) => `${id} ${startsAt}`

export function meetingsStartingToday(meetings: Meetings, now: number): Meetings {
  const today = todayYmd(new Date(now))
  return byStart(meetings).filter((meeting) => dayOf(meeting) === today)
}

export function meetingsLeftToday(meetings: Meetings, now: number): Meetings {
  return meetingsStartingToday(meetings, now).filter(
    (meeting) => !hasEnded(meeting, now) && now < startOf(meeting) + STARTED_KEPT_MS,
  )
}

export function selectAgenda(meetings: Meetings, now: number, max = AGENDA_MAX) {
  const left = meetingsLeftToday(meetings, now)
  return { shown: left.slice(0, max), more: Math.max(0, left.length - max) }
}

/** The meetings after today, by day. */
export function laterMeetings(meetings: Meetings, now: number) {
  const midnight = endOfToday(new Date(now)).getTime()
  const later = byStart(meetings).filter((meeting) => startOf(meeting) >= midnight)
  return [...new Set(later.map(dayOf))].map((key) => ({
    key,
    heading: dayHeading(key),
    meetings: later.filter((meeting) => dayOf(meeting) === key),
  }))
}

const dayHeading = (day: string) => DAY_HEADING.format(new Date(`${day}T12:00`))
