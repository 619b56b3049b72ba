/*
 * Makes up a year of calls from the topic lists, relative to the given time. Each week adds its
 * team and client calls; those not yet over are dropped, and three calls set close to now are
 * added. Chance comes from seeded numbers and ids from names, so the same company and time give
 * the same history. The calls build on `callDefaults`, whose values they override.
 */
import type { CallSource, RecorderLiveState } from '../../../src/bridge/calls/call-values'
import { DAY_MS, MINUTE_MS, WEEK_MS } from '../../../src/bridge/time/time-units'
import type { Company } from '../company/create-company'
import { PEOPLE, type Person } from '../company/people'
import { stableId } from '../company/stable-id'
import type { Script } from './call-scripts'
import { CLIENT_TOPICS, TEAM_MEETINGS } from './call-topics'
import { ROUND_MS } from './recording/recording-routes'

type Client = Company['clients'][number]
export type Capture = 'notetaker' | 'desktop' | 'fathom'
export type Tag = { readonly id: string; readonly name: string; readonly defaultKind: string | null }
/** The outcome of generating a call's notes. */
type Notes = 'succeeded' | 'failed' | 'not_attempted' | 'transcript_too_long'

export type Verdict = 'approved' | 'rejected' | 'applied'

/** The notetaker's pauses in a call, and when it left. Times are epoch milliseconds. */
export type NotetakerVisit = {
  /**
   * An `until` of null means that the pause has no end yet.
   */
  readonly pauses: readonly { readonly from: number; readonly until: number | null }[]
  readonly left: { readonly at: number; readonly why: 'stopped' | 'left_for_pause' | 'pause_unconfirmed' } | null
}

/**
 * Readonly throughout: the store changes a call by putting a new object in its place.
 */
export type RecordedCall = {
  readonly id: string
  readonly title: string | null
  readonly source: CallSource
  readonly startedAt: number
  /**
   * Zero for the live call and for one that the notetaker could not join.
   */
  readonly durationMs: number
  readonly team: readonly Person[]
  readonly guests: readonly string[]
  readonly recorder: Person
  readonly capture: Capture
  readonly audioOnly: boolean
  readonly client: Client | null
  readonly clientProposed: boolean
  readonly tag: Tag | null
  readonly script: Script
  readonly notes: Notes
  /** Other calls have only some of their script's findings. */
  readonly hasEveryFinding?: boolean
  /**
   * When set, the call has no transcript lines and its media link is refused.
   */
  readonly joinFailure: string | null
  /**
   * Null once a call is finished. "processing" also counts as live for the media link, which is
   * refused until then.
   */
  readonly live: RecorderLiveState | null
  /** Its notetaker could not pause in the meeting. */
  readonly leftForPause: boolean
  /** Set for a call whose notetaker is simulated live. */
  readonly visit: NotetakerVisit | null
  /** Set for a call that the app recorded: it is being processed until then. */
  readonly readyAt?: number
  /** Absent on the seeded calls, which are all Tidewell's. */
  readonly workspaceId?: string
  readonly tagSource: 'agent' | 'person'
  readonly sharedWith: readonly string[]
  readonly sharedWithTeam: boolean
  /** What people decided about the agents' proposals, by action. */
  readonly verdicts: Readonly<Partial<Record<string, Verdict>>>
}
export type PlannedCall = Pick<RecordedCall, 'id' | 'title' | 'startedAt' | 'team'>

const WEEKS = 52

/** The call whose notes hold every kind of item, in every state. */
export const FULL_REVIEW_CALL_ID = stableId('call', 'full review')

/**
 * Built while the module loads, which works because `tag` is a hoisted function declaration.
 */
export const CALL_TAGS = {
  project: tag('Project'),
  sales: tag('Sales'),
  team: tag('Team', 'internal'),
  site: tag('Site visit'),
}

/** A year of calls, newest first. `copies` multiplies them, for benchmarks. */
export function createCallHistory({ clients }: Company, now: number, copies = 1) {
  const monday = startOfWeek(now)
  const past: RecordedCall[] = []
  for (let copy = 0; copy < copies; copy += 1) {
    for (let weeksAgo = 0; weeksAgo < WEEKS; weeksAgo += 1) {
      // Weeks are numbered from 52, the current one, down to 1. The number, not the date, seeds
      // the chance, so the pattern moves along with the calendar.
      const week = { start: monday - weeksAgo * WEEK_MS, number: WEEKS - weeksAgo, copy }
      past.push(...teamCalls(week), ...clientCalls(week, clients))
    }
  }
  // The current week also yields calls that lie ahead or are still running. Only those that ended
  // more than 20 minutes ago stay.
  const ended = past.filter(({ startedAt, durationMs }) => startedAt + durationMs < now - 20 * MINUTE_MS)
  return {
    recorded: [
      liveCall(now, clients),
      justEnded(now, clients),
      ...[fullReview(now, clients), ...ended].sort((a, b) => b.startedAt - a.startedAt),
    ],
    planned: plannedCalls(now),
  }
}

type Week = { readonly start: number; readonly number: number; readonly copy: number }

function teamCalls({ start, number, copy }: Week): RecordedCall[] {
  // The index is taken after the filter, so it counts only this week's meetings. In week 52 the
  // tenders meeting has index 3 and gets the team tag; in week 51 the listening club does.
  return TEAM_MEETINGS.filter(({ every }) => number % every === 0).map((meeting, index) => {
    const { title, people, weekday, hour, minutes, source, script } = meeting
    const team = people.map((who) => PEOPLE[who])
    // Draws depend on their order: a new `random` call between the fields below would change all
    // later values of the same meeting.
    const random = seededRandom('team', index, number, copy)
    return {
      ...callDefaults(`${title} ${number} ${copy}`, team),
      title,
      source,
      startedAt: start + weekday * DAY_MS + hour * 60 * MINUTE_MS + (copy * 7 + random(5)) * MINUTE_MS,
      durationMs: wholeRounds((minutes + random(9) - 4) * MINUTE_MS),
      audioOnly: source === 'slack',
      capture: source === 'slack' ? 'desktop' : 'notetaker',
      tag: index % 3 === 0 ? CALL_TAGS.team : null,
      script,
      notes: random(31) === 7 ? 'failed' : 'succeeded',
    }
  })
}

function clientCalls({ start, number, copy }: Week, clients: readonly Client[]): RecordedCall[] {
  return CLIENT_TOPICS.flatMap(({ client: name, team: who, source, topics }, index) => {
    const client = clients.find((candidate) => candidate.name === name)
    const random = seededRandom(name, number, copy)
    // A client counts from the week in which its `since` date falls, so no call comes before that
    // week.
    const isClientYet = client && Date.parse(client.since) < start + WEEK_MS
    // Leaves out one week in three, shifted by the client's index so that clients pause in
    // different weeks.
    if (!isClientYet || (number + index) % 3 === 0) return []
    const team = rotate(
      who.map((one) => PEOPLE[one]),
      number,
    )
    // Drawn first because length, notes, `joinFailure` and `leftForPause` all depend on it: a call
    // that nobody let the notetaker into has no recording and no notes. Among the others, notes
    // draw from 0 to 39: up to 37 they succeed, 38 is "not_attempted" and 39
    // "transcript_too_long".
    const failedToJoin = random(41) === 3
    return [
      {
        ...callDefaults(`${name} ${number} ${copy}`, team),
        title: titleOf(name, topics[Math.floor(number / 2) % topics.length] ?? '', random(3) === 0),
        source,
        startedAt: start + ((index + number) % 5) * DAY_MS + (8 * 60 + random(34) * 15 + copy * 4) * MINUTE_MS,
        durationMs: failedToJoin ? 0 : wholeRounds((14 + random(52)) * MINUTE_MS),
        guests: [client.contact.name],
        capture: (['notetaker', 'notetaker', 'notetaker', 'desktop', 'fathom'] as const)[random(5)] ?? 'notetaker',
        client,
        clientProposed: random(6) === 0,
        tag: [CALL_TAGS.project, CALL_TAGS.project, CALL_TAGS.sales, CALL_TAGS.site, null][random(5)] ?? null,
        notes: failedToJoin
          ? 'not_attempted'
          : ((['succeeded', 'succeeded', 'succeeded', 'not_attempted', 'transcript_too_long'] as const)[
              Math.max(0, random(40) - 35)
            ] as Notes),
        joinFailure: failedToJoin ? 'not_admitted' : null,
        leftForPause: !failedToJoin && random(29) === 4,
      },
    ]
  })
}

/** Some name the client first, as calendars do; most say only what it is about. */
function titleOf(client: string, topic: string, isFormal: boolean): string {
  return isFormal ? `${client}: ${topic}` : topic.charAt(0).toUpperCase() + topic.slice(1)
}

/** The call that the notetaker is recording right now. */
function liveCall(now: number, clients: readonly Client[]): RecordedCall {
  const client = clients.find(({ name }) => name === 'Harbour Hall') ?? null
  return {
    ...callDefaults('live', [PEOPLE.maren, PEOPLE.noor, PEOPLE.idris]),
    title: 'Harbour Hall: panels for the side walls',
    source: 'teams',
    startedAt: now - 6 * MINUTE_MS,
    durationMs: 0,
    guests: client ? [client.contact.name] : [],
    client,
    notes: 'not_attempted',
    live: 'recording',
    visit: { pauses: [], left: null },
  }
}

/**
 * Ended 23 minutes ago, 64 less 41, and still in processing.
 */
function justEnded(now: number, clients: readonly Client[]): RecordedCall {
  return {
    ...callDefaults('just ended', [PEOPLE.noor, PEOPLE.maren]),
    title: 'Grain Street Offices: open floor, three options',
    source: 'meet',
    startedAt: now - 64 * MINUTE_MS,
    durationMs: 41 * MINUTE_MS,
    guests: ['Femke Visser'],
    client: clients.find(({ name }) => name === 'Grain Street Offices') ?? null,
    notes: 'not_attempted',
    live: 'processing',
  }
}

/**
 * The name given to `callDefaults` must stay the same as in `FULL_REVIEW_CALL_ID`, or that id no
 * longer finds this call.
 */
function fullReview(now: number, clients: readonly Client[]): RecordedCall {
  return {
    ...callDefaults('full review', [PEOPLE.maren, PEOPLE.idris]),
    title: 'Harbour Hall: the echo from the balcony',
    source: 'zoom',
    startedAt: now - 150 * MINUTE_MS,
    durationMs: wholeRounds(18 * MINUTE_MS),
    guests: ['Sunniva Lie'],
    client: clients.find(({ name }) => name === 'Harbour Hall') ?? null,
    tag: CALL_TAGS.project,
    notes: 'succeeded',
    hasEveryFinding: true,
  }
}

function plannedCalls(now: number): PlannedCall[] {
  // Rounds up to the next quarter of an hour: at 10:07, `at(20)` is 10:27 and becomes 10:30.
  const at = (minutes: number) => Math.ceil((now + minutes * MINUTE_MS) / (15 * MINUTE_MS)) * 15 * MINUTE_MS
  return [
    { id: stableId('planned', '1'), title: 'Maren and Noor', startedAt: at(20), team: [PEOPLE.maren, PEOPLE.noor] },
    {
      id: stableId('planned', '2'),
      title: 'Museum of Tides: the sound of an empty room',
      startedAt: at(130),
      team: [PEOPLE.maren, PEOPLE.aiko, PEOPLE.noor],
    },
    { id: stableId('planned', '3'), title: null, startedAt: at(215), team: [PEOPLE.noor, PEOPLE.daniel] },
  ]
}

/**
 * Spread this first, so that a call's own fields win. The id follows from the name alone, so two
 * calls with the same name would collide. `as const` keeps the literal types that `RecordedCall`
 * asks for.
 */
export function callDefaults(name: string, team: readonly Person[]) {
  return {
    id: stableId('call', name),
    team,
    guests: [],
    recorder: team[0] ?? PEOPLE.maren,
    capture: 'notetaker',
    audioOnly: false,
    client: null,
    clientProposed: false,
    tag: null,
    script: 'client',
    joinFailure: null,
    live: null,
    leftForPause: false,
    visit: null,
    tagSource: 'agent',
    sharedWith: [],
    sharedWithTeam: true,
    verdicts: {},
  } as const
}

/** Rounds a duration to whole loops of the sample recording, so that it matches the media's length. */
export function wholeRounds(ms: number): number {
  // The inner rounding finds the number of loops, the outer one makes the result whole
  // milliseconds. If a loop took 40 s, 61 s would become 80 s. Less than half a loop gives 0.
  return Math.round(Math.round(ms / ROUND_MS) * ROUND_MS)
}

/** A seeded random source: each call returns an integer from 0 to below `sides`. */
export function seededRandom(...seed: readonly (string | number)[]) {
  const digits = stableId('chance', seed.join(' ')).replaceAll('-', '')
  let at = 0
  return (sides: number) => {
    // Steps of 5 modulo 27 visit all 27 starting places before one repeats: 5, 10, 15, 20, 25, 3
    // and so on. The highest, 26, still leaves five digits to read if the id has 32.
    at = (at + 5) % 27
    return Number.parseInt(digits.slice(at, at + 5), 16) % sides
  }
}

function rotate<Item>(list: readonly Item[], by: number): readonly Item[] {
  // Three people in week 52 give 52 % 3, so the second one comes first. An empty list stays empty.
  const at = by % list.length
  return [...list.slice(at), ...list.slice(0, at)]
}

/** Monday at midnight, in UTC. */
export function startOfWeek(now: number): number {
  const today = new Date(now)
  // Turns JavaScript's Sunday-first count into Monday 0 to Sunday 6.
  const weekday = (today.getUTCDay() + 6) % 7
  // The day may fall below 1, and `Date.UTC` then goes back into the month before. For Wednesday
  // the 1st it gets -1, two days earlier.
  return Date.UTC(today.getUTCFullYear(), today.getUTCMonth(), today.getUTCDate() - weekday)
}

/**
 * The id comes from the name, so renaming a tag also gives it a new id.
 */
function tag(name: string, defaultKind: string | null = null): Tag {
  return { id: stableId('call tag', name), name, defaultKind }
}
