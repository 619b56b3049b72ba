/*
 * Keeps a calendar of meetings in memory and serves each person's upcoming ones. The store starts
 * with the planned calls and a few meetings for tomorrow, and grows through the command or the
 * first successful read when that option is set. Links are derived from a meeting's id instead of
 * being stored, and the record routes receive the same meetings with the same links. That shared
 * derivation is what lets a pasted link be matched to its meeting.
 */
import { MINUTE_MS } from '../../../src/bridge/time/time-units'
import { callStore } from '../calls/call-store'
import { PEOPLE, type Person } from '../company/people'
import { stableId } from '../company/stable-id'
import type { Command, Domain } from '../domain'
import { type Answer, json, type ProductRequest, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'
import { photoAddress } from '../storage/picture-routes'
import { recordRoutes } from './record-routes'

const { maren, noor, idris, lucia, aiko, priya, tomasz, elena, samuel, yusuf } = PEOPLE

type NewMeeting = {
  readonly title: string | null
  readonly startsAt: number
  readonly id?: string
  readonly minutes?: number
  readonly platform?: string
  /** Whose calendars hold it. By default everybody's, and no colleague is listed as a guest. */
  readonly team?: readonly Person[]
  /** The names of guests from outside. */
  readonly guests?: readonly (string | null)[]
  readonly meetingUrl?: string
}

export const meetingStore = defineStore((state) => {
  const meetings: (NewMeeting & { readonly id: string })[] = []
  // The spread comes last, so an id that the meeting brings replaces the one made from the current
  // count.
  const add = (meeting: NewMeeting) => void meetings.push({ id: stableId('meeting', `${meetings.length}`), ...meeting })
  const today = new Date(state.startedAt)
  // Uses the machine's local time. `Date` carries the day over a month's end, so 31 January plus
  // one becomes 1 February.
  const tomorrowAt = (hour: number) =>
    new Date(today.getFullYear(), today.getMonth(), today.getDate() + 1, hour).getTime()

  // Planned calls keep their own id. The record routes compare it with the planned calls to answer
  // `already_scheduled`.
  for (const { id, title, startedAt, team } of callStore(state).planned) add({ id, title, startsAt: startedAt, team })
  add({
    title: 'Studio stand-up',
    startsAt: tomorrowAt(9),
    minutes: 15,
    platform: 'slack',
    team: [maren, noor, idris, lucia, aiko, priya, tomasz, elena],
  })
  add({
    title: 'Larkfield Hospital: ward noise',
    startsAt: tomorrowAt(11),
    minutes: 60,
    platform: 'teams',
    team: [maren, idris, priya],
    guests: ['Grace Adeyemi'],
  })
  add({
    title: 'Sundial Hotels: lobby Q&A',
    startsAt: tomorrowAt(15),
    platform: 'zoom',
    team: [maren, elena, priya],
    guests: ['Rui Matos', null],
  })
  return { all: () => meetings, add, wasRead: false }
})

const meetingCommand: Command = {
  usage: 'meeting <minutes> [title]',
  help: "add a meeting that starts in so many minutes to everybody's calendar",
  run([minutes, ...words], state) {
    // Text that isn't a number gives null. Zero and negative numbers pass: -10 adds a meeting that
    // began ten minutes ago and, at the default 30 minutes, is still listed.
    if (!minutes || !Number.isFinite(Number(minutes))) return null
    const title = words.join(' ') || 'Quick sync'
    meetingStore(state).add({ title, startsAt: state.now() + Number(minutes) * MINUTE_MS, guests: ['Sunniva Lie'] })
    return `Added "${title}". The app reads the calendar every five minutes, and when the computer wakes.`
  },
}

/**
 * The record routes get a function rather than a list, so they also find meetings that were added
 * after the routes were set up.
 */
export const meetingsDomain = {
  productRoutes: (state) => [
    { method: 'GET', path: '/api/desktop/meetings/upcoming', answer: (request) => upcoming(request, state) },
    ...recordRoutes(state, () =>
      meetingStore(state)
        .all()
        .map((meeting) => ({ ...meeting, meetingUrl: linkOf(meeting) })),
    ),
  ],
  commands: [meetingCommand],
  options: { firstMeeting: 'a meeting starts so many minutes after the calendar is first read (npm start: 4)' },
} satisfies Domain

function upcoming({ person, query }: ProductRequest, state: PlatformState): Answer {
  // These two callers stand for calendars that can't be read. They are compared by identity, so
  // the caller must be the very object from `PEOPLE`.
  if (person === samuel) return refuse(409, 'calendar_not_connected')
  if (person === yusuf) return refuse(409, 'calendar_reconnect_required')
  const until = Date.parse(query.get('until') ?? '')
  // Returns before `wasRead` is set, so a request with a missing or unreadable `until` doesn't use
  // up the first meeting.
  if (Number.isNaN(until)) return refuse(400, 'invalid_query')

  const store = meetingStore(state)
  const { firstMeeting } = state.options
  if (!store.wasRead && firstMeeting !== undefined) {
    // Counts from this first read, not from the start of the platform. The set below keeps the
    // caller from appearing twice when they are already one of the two colleagues.
    const startsAt = state.now() + firstMeeting * MINUTE_MS
    store.add({
      title: 'Harbour Hall: reflector review',
      startsAt,
      team: [...new Set([person, idris, lucia])],
      guests: ['Sunniva Lie'],
    })
  }
  store.wasRead = true

  const listed = store.all().filter((meeting) => {
    // A meeting without a team is in everybody's calendar.
    const isInvited = meeting.team?.includes(person) ?? true
    // A meeting that is running stays listed until it ends, while one that starts exactly at
    // `until` is left out.
    return isInvited && meeting.startsAt < until && endOf(meeting) > state.now()
  })
  return json(listed.map((meeting) => meetingJson(meeting, person, state)))
}

const endOf = ({ startsAt, minutes = 30 }: NewMeeting) => startsAt + minutes * MINUTE_MS

/** Has the platform's real form, so that it can be pasted to send the notetaker. */
function linkOf({ id = '', platform = 'meet', meetingUrl }: NewMeeting): string {
  if (meetingUrl) return meetingUrl
  // The same id must give the same link each time, because links are matched later. Id "a1b2c3"
  // leaves 123, padded to 1230000000.
  const digits = id.replace(/\D/g, '').padEnd(10, '0').slice(0, 10)
  // Each digit picks the letter at its place, so 1230000000 becomes cdfbbbbbbb, and the `meet`
  // form splits that into cdf-bbbb-bbb.
  const letters = digits.replace(/\d/g, (digit) => 'bcdfghjkmn'.charAt(Number(digit)))
  if (platform === 'zoom') return `https://zoom.us/j/${digits}`
  if (platform === 'teams') return `https://teams.microsoft.com/meet/${digits}`
  if (platform === 'meet') return `https://meet.google.com/${letters.replace(/(...)(....)/, '$1-$2-')}`
  return `https://${platform}.example.com/${id}`
}

function meetingJson(meeting: NewMeeting, viewer: Person, { backendUrl }: PlatformState) {
  const { id, title, startsAt, platform = 'meet', team = [], guests = [] } = meeting
  // The viewer isn't listed as an attendee of their own meeting. Without a team, just the guests
  // appear.
  const colleagues = team.filter((colleague) => colleague !== viewer)
  return {
    id,
    title,
    startsAt: new Date(startsAt).toISOString(),
    endsAt: new Date(endOf(meeting)).toISOString(),
    platform,
    meetingUrl: linkOf(meeting),
    attendees: [
      ...colleagues.map((colleague) => ({ name: colleague.name, pictureUrl: photoAddress(backendUrl, colleague) })),
      ...guests.map((name) => ({ name, pictureUrl: null })),
    ],
  }
}
