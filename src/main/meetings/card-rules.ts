// Which meeting's card is due, and when a call makes a reminder needless. Moments are in milliseconds.
import type { CardLook } from '../../bridge/meetings/meeting-card'
import type { UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { MINUTE_MS } from '../../bridge/time/time-units'

const CARD_BEFORE_MS = 5 * MINUTE_MS
const CARD_AFTER_MS = 10 * MINUTE_MS
/**
 * A call with the meeting's title may begin this long before it. Any other call that begins before the card's time is
 * another one, which may be over by then.
 */
const EARLY_JOIN_MS = 10 * MINUTE_MS

/** The recorder's statuses in which calls get recorded. */
export const RECORDS_CALLS: ReadonlySet<RecorderState['status']> = new Set([
  'idle',
  'call-detected',
  'preparing',
  'recording',
  'failed',
  'skipped',
])

const startOf = (meeting: UpcomingMeeting) => Date.parse(meeting.startsAt)

/** A meeting that was moved gets a new key, and so a new reminder. */
export const reminderKey = (meeting: UpcomingMeeting) => `${meeting.id}@${startOf(meeting)}`

export const cardLook = (meeting: UpcomingMeeting, now: number): CardLook => (now < startOf(meeting) ? 'soon' : 'now')

export function cardEndsAt(meeting: UpcomingMeeting): number {
  const endsAt = Date.parse(meeting.endsAt)
  const latest = startOf(meeting) + CARD_AFTER_MS
  return endsAt > startOf(meeting) ? Math.min(endsAt, latest) : latest
}

export function isInCardTime(meeting: UpcomingMeeting, now: number): boolean {
  return now >= startOf(meeting) - CARD_BEFORE_MS && now < cardEndsAt(meeting)
}

/** The next moment at which one of these meetings' cards begins, changes its look or ends. */
export function nextCardChangeAt(meetings: readonly UpcomingMeeting[], now: number): number | null {
  const moments = meetings.flatMap((meeting) => [
    startOf(meeting) - CARD_BEFORE_MS,
    startOf(meeting),
    cardEndsAt(meeting),
  ])
  const ahead = moments.filter((moment) => moment > now)
  return ahead.length > 0 ? Math.min(...ahead) : null
}

/**
 * A call that began while an earlier meeting was under way belongs to that one: people join late, or again. Unless its
 * title says otherwise, as for a call during a workshop of half a day.
 */
export function countsAsJoined(
  meeting: UpcomingMeeting,
  callSince: number | null,
  listed: readonly UpcomingMeeting[],
  callTitle: string | null = null,
): boolean {
  const earlyMs = callTitle === meeting.title ? EARLY_JOIN_MS : CARD_BEFORE_MS
  if (callSince === null || callSince < startOf(meeting) - earlyMs) return false
  const hasOwnTitle = (earlier: UpcomingMeeting) => callTitle === meeting.title && callTitle !== earlier.title
  return !listed.some(
    (earlier) =>
      !(callTitle && hasOwnTitle(earlier)) &&
      startOf(earlier) < startOf(meeting) &&
      startOf(earlier) <= callSince &&
      callSince < Date.parse(earlier.endsAt),
  )
}

export function isNewlyNoticedCall(previous: RecorderState, next: RecorderState): boolean {
  const callId = callIdOf(next)
  return callId !== null && callId !== callIdOf(previous)
}

/** Since when the recorder has been on the call that `next` is about. `since` is the answer for `previous`. */
export function callNoticedSince(previous: RecorderState, next: RecorderState, since: number | null, now: number) {
  if (callIdOf(next) === null) return null
  if (since !== null && !isNewlyNoticedCall(previous, next)) return since
  if (next.status === 'call-detected') return Date.parse(next.noticedAt)
  return next.status === 'recording' ? Date.parse(next.startedAt) : now
}

export const callTitleOf = (state: RecorderState) => ('meeting' in state && state.meeting.title?.trim()) || null

/** A recording by hand is no call: it doesn't mean that the person has joined their meeting. */
function callIdOf(state: RecorderState): string | null {
  if (!('meeting' in state)) return null
  const { id, title, app } = state.meeting
  if (state.status === 'call-detected') return id
  // Before and after it runs, it shows only in having neither a title nor an app.
  const isByHand = state.status === 'recording' ? state.byHand : title === null && app === null
  return isByHand ? null : id
}
