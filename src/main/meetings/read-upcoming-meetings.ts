/*
 * Asks the server for the calendar's meetings and turns each kind of answer into one
 * `MeetingsRead`. A refusal is mapped by its code, while an unreachable server or a body that
 * isn't a list becomes `try-later`. A good list is checked record by record, then gets its guests'
 * pictures, and is sorted last. Nothing is kept between calls.
 */
import { z } from 'zod'
import type { Workspace } from '../../bridge/account/workspace-choice'
import { CALL_SOURCES } from '../../bridge/calls/call-values'
import { endOfTomorrow } from '../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import type { Refused } from '../backend/api/api-answer'
import { offeredWorkspaces } from '../backend/api/create-calls-requests'
import type { VemraClient } from '../backend/api/create-vemra-client'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'

const UPCOMING_PATH = '/api/desktop/meetings/upcoming'
const MAX_GUESTS = 500
const MAX_NAME = 1024

export type MeetingWithLink = UpcomingMeeting & { readonly meetingUrl: string }

export type MeetingsRead =
  | { readonly kind: 'meetings'; readonly meetings: readonly MeetingWithLink[] }
  | { readonly kind: 'try-later'; readonly retryAfterMs: number | null }
  | { readonly kind: 'needs-workspace'; readonly workspaces: readonly Workspace[] }
  | { readonly kind: 'signed-out' | 'forbidden' | 'recorder-off' | 'calendar-not-connected' | 'calendar-reconnect' }

/**
 * For the cases where no server answer gives a waiting time, hence the null.
 */
export const TRY_LATER: MeetingsRead = { kind: 'try-later', retryAfterMs: null }

/**
 * An address that is empty or longer than 2048 characters fails here. The guest then loses the
 * picture but keeps the name.
 */
const pictureUrlSchema = z.string().min(1).max(2048)
/**
 * The inner catches save one field when the other is bad: a numeric name becomes null and the
 * picture address stays. The outer one covers an entry that isn't an object, so parsing a guest
 * doesn't throw.
 */
const guestSchema = z
  .object({ name: z.string().nullable().catch(null), pictureUrl: pictureUrlSchema.nullable().catch(null) })
  .catch({ name: null, pictureUrl: null })
/**
 * The id, both times and the meeting address are required, and a record without one of them fails.
 * An unknown platform becomes `generic`, and attendees that aren't a list become none. A title may
 * be missing or null, but one of another type fails the record.
 */
const meetingSchema = z.object({
  id: z.string().min(1),
  title: z.string().nullish().transform(textOrNull),
  startsAt: z.iso.datetime({ offset: true }),
  endsAt: z.iso.datetime({ offset: true }),
  platform: z.enum(CALL_SOURCES).catch('generic'),
  meetingUrl: z.string().min(1),
  attendees: z.array(z.unknown()).catch([]).transform(readAttendees),
})
type Meeting = z.infer<typeof meetingSchema>

type Deps = {
  readonly vemra: Pick<VemraClient, 'send'>
  readonly photos: PeoplePhotos
  readonly log: Log
  readonly now: () => number
}

/** The person's calendar meetings until the end of tomorrow, sorted by start. */
export async function readUpcomingMeetings(workspaceId: string | null, deps: Deps): Promise<MeetingsRead> {
  const { vemra, photos, log, now } = deps
  // Spreading null or an empty string adds no key, so `merchantId` is left out when there is no
  // workspace.
  const query = { ...(workspaceId && { merchantId: workspaceId }), until: endOfTomorrow(new Date(now())).toISOString() }
  const answer = await vemra.send({ method: 'GET', path: UPCOMING_PATH, query })
  if (answer.kind === 'signed-out') return { kind: 'signed-out' }
  if (answer.kind === 'unreachable') return TRY_LATER
  if (answer.kind === 'refused') {
    log.warn('meetings.not_read', { status: answer.status, code: answer.code })
    return refusalOf(answer)
  }
  // Logged as an error, yet the caller is only told to try later, as with an unreachable server.
  if (!Array.isArray(answer.body)) {
    log.error('meetings.unexpected_reply', { status: answer.status })
    return TRY_LATER
  }
  const meetings = await Promise.all(readMeetings(answer.body, log).map((meeting) => withPhotos(meeting, photos)))
  return { kind: 'meetings', meetings: sortedByStart(meetings) }
}

export function sortedByStart(meetings: readonly MeetingWithLink[]): MeetingWithLink[] {
  // Compares instants and not text, because the offsets can differ: 10:00+02:00 is 08:00Z and so
  // comes before 09:00Z. `toSorted` leaves the given list as it was.
  return meetings.toSorted((a, b) => Date.parse(a.startsAt) - Date.parse(b.startsAt))
}

function refusalOf({ code, body, retryAfterMs }: Refused): MeetingsRead {
  switch (code) {
    case 'workspace_required':
      return { kind: 'needs-workspace', workspaces: offeredWorkspaces(body) }
    case 'not_found':
      return { kind: 'recorder-off' }
    case 'calendar_not_connected':
      return { kind: 'calendar-not-connected' }
    case 'calendar_reconnect_required':
      return { kind: 'calendar-reconnect' }
    case 'forbidden':
      return { kind: 'forbidden' }
    default:
      // A code not listed above counts as temporary, and the waiting time from the refusal is
      // passed on.
      return { kind: 'try-later', retryAfterMs }
  }
}

/** One unreadable record doesn't cost the others their reminders. */
function readMeetings(records: readonly unknown[], log: Log): Meeting[] {
  // A failed parse has no `data`, and the empty list in its place flattens to nothing. The
  // difference in length is thus the number left out: 5 records with 2 bad ones give 3 meetings
  // and a count of 2.
  const meetings = records.flatMap((record) => meetingSchema.safeParse(record).data ?? [])
  const count = records.length - meetings.length
  if (count > 0) log.warn('meetings.unreadable_left_out', { count })
  return meetings
}

function readAttendees(entries: readonly unknown[]) {
  // The cut comes before the parsing, so a list of 2000 entries costs 500 parses and gives 500
  // guests.
  return entries.slice(0, MAX_GUESTS).map((entry) => {
    const guest = guestSchema.parse(entry)
    const name = textOrNull(guest.name)
    // Cut by code points, so that no emoji is split.
    return { ...guest, name: name && name.length > MAX_NAME ? [...name].slice(0, MAX_NAME).join('') : name }
  })
}

function textOrNull(text: string | null | undefined): string | null {
  // `||` also catches the empty string that trimming leaves: '  ' becomes null, and ' Weekly '
  // becomes 'Weekly'.
  return text?.trim() || null
}

async function withPhotos(meeting: Meeting, photos: PeoplePhotos): Promise<MeetingWithLink> {
  const attendees = meeting.attendees.map(async ({ name, pictureUrl }) => {
    const picture = pictureUrl && (await photos.get(pictureUrl))
    // The picture's address is dropped here. A guest without a picture has no `picture` key at
    // all, rather than a null one.
    return picture ? { name, picture } : { name }
  })
  return { ...meeting, attendees: await Promise.all(attendees) }
}
