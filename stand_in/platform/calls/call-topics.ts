/*
 * Holds the fixed lists from which a year of calls is made: client projects with their topics, and
 * recurring team meetings. `createCallHistory` walks both lists once for each week and adds dates,
 * lengths and chance. Positions count as well as values, because an entry's index goes into the
 * weekday, the skipped weeks or the random seed. Reordering entries therefore changes the calls
 * that come out.
 */
import type { PEOPLE } from '../company/people'
import type { Script } from './call-scripts'

/**
 * Names must be keys of `PEOPLE`, so a misspelt one fails the type check.
 */
type Who = keyof typeof PEOPLE
type Source = 'zoom' | 'meet' | 'teams' | 'slack' | 'generic'

/** What the team talks about with whom. Each client's calls follow the course of a project, and begin again. */
export const CLIENT_TOPICS: readonly {
  /**
   * Matched by exact name against the company's clients. A name that matches none produces no
   * calls.
   */
  readonly client: string
  /**
   * The order is rotated by the week's number, and whoever comes first then is the call's
   * recorder.
   */
  readonly team: readonly Who[]
  readonly source: Source
  /**
   * A topic holds for two week numbers before the next one follows. With eight topics, week 52
   * gives 26 % 8, the third topic.
   */
  readonly topics: readonly string[]
}[] = [
  {
    client: 'Harbour Hall',
    team: ['maren', 'idris', 'lucia'],
    source: 'teams',
    topics: [
      'the echo under the balcony',
      'panels for the side walls',
      'what the orchestra hears on stage',
      'curtain or absorber?',
      'first results from the model',
      'cost of the canopy',
      'opening night, last list',
      'who pays for the second balcony, with the city, both architects and the fire brigade',
    ],
  },
  {
    client: 'Ostrava Conservatory',
    team: ['tomasz', 'priya', 'idris'],
    source: 'meet',
    topics: [
      'practice rooms, first visit',
      'doors that keep the trumpets in',
      'measurements of the organ hall',
      'floating floors for percussion',
      'what fits into the summer break',
      'piano on the third floor, again',
      'a microphone for every jury',
    ],
  },
  {
    client: 'Alameda School',
    team: ['lucia', 'samuel'],
    source: 'zoom',
    topics: [
      'the canteen is too loud',
      'ceilings for twelve classrooms',
      'answers for the parents',
      'the city’s tender',
      'the gym, with forty children in it',
    ],
  },
  {
    client: 'Kiyose Library',
    team: ['aiko', 'maren'],
    source: 'zoom',
    topics: [
      'a quiet floor above a playground',
      'listening test with readers',
      'the architect’s new stairs',
      '静かな読書室について',
    ],
  },
  {
    client: 'Larkfield Hospital',
    team: ['samuel', 'noor', 'daniel'],
    source: 'teams',
    topics: [
      'alarms at night',
      'the new ward, noise map',
      'wall types and infection control',
      'framework contract',
      'doors that close without a bang',
    ],
  },
  {
    client: 'Sundial Hotels',
    team: ['priya', 'elena'],
    source: 'meet',
    topics: ['the lift behind room 12', 'standard room, second draft', 'roll-out to nine houses', 'breakfast in Porto'],
  },
  {
    client: 'Grain Street Offices',
    team: ['elena', 'samuel', 'noor'],
    source: 'meet',
    topics: ['phone booths that breathe', 'open floor, three options'],
  },
  { client: 'Museum of Tides', team: ['maren', 'aiko'], source: 'zoom', topics: ['the sound of an empty room'] },
]

/** Recurring meetings. `weekday` counts from Monday, 0; `every` counts weeks. */
export const TEAM_MEETINGS: readonly {
  /**
   * Part of the call's id, along with week and copy, so no two meetings may share a title. Null
   * goes in as the word "null", which leaves room for one untitled meeting.
   */
  readonly title: string | null
  /**
   * The first person is the recorder; there is no rotation here.
   */
  readonly people: readonly Who[]
  readonly weekday: number
  /**
   * In UTC. Up to four minutes are added by chance.
   */
  readonly hour: number
  /**
   * The usual length. A call runs up to four minutes shorter or longer before it is rounded.
   */
  readonly minutes: number
  /**
   * A meeting takes place when the week's number divides evenly: 3 gives weeks 51, 48, 45 and so
   * on.
   */
  readonly every: number
  /**
   * Calls from "slack" become audio only and count as captured by the desktop app.
   */
  readonly source: Source
  readonly script: Script
}[] = [
  {
    title: 'Monday planning',
    people: ['noor', 'maren', 'idris', 'lucia', 'tomasz', 'aiko', 'priya', 'samuel', 'elena'],
    weekday: 0,
    hour: 8,
    minutes: 32,
    every: 1,
    source: 'meet',
    script: 'planning',
  },
  {
    title: 'Maren and Noor',
    people: ['maren', 'noor'],
    weekday: 1,
    hour: 13,
    minutes: 26,
    every: 1,
    source: 'slack',
    script: 'planning',
  },
  {
    title: 'Measurement review',
    people: ['idris', 'tomasz', 'yusuf', 'maren'],
    weekday: 3,
    hour: 9,
    minutes: 51,
    every: 1,
    source: 'meet',
    script: 'review',
  },
  {
    title: 'Tenders: which ones do we want?',
    people: ['daniel', 'maren', 'priya', 'noor'],
    weekday: 2,
    hour: 14,
    minutes: 44,
    every: 2,
    source: 'meet',
    script: 'planning',
  },
  {
    title: 'Listening club',
    people: ['aiko', 'chloe', 'lucia', 'yusuf'],
    weekday: 4,
    hour: 15,
    minutes: 38,
    every: 3,
    source: 'generic',
    script: 'review',
  },
  {
    title: 'قاعة هادئة: جلسة استماع مع نور ويوسف',
    people: ['noor', 'yusuf', 'maren'],
    weekday: 2,
    hour: 11,
    minutes: 29,
    every: 2,
    source: 'zoom',
    script: 'review',
  },
  {
    title: 'Show and tell',
    people: ['lucia', 'tomasz', 'aiko', 'samuel', 'chloe', 'maren'],
    weekday: 4,
    hour: 13,
    minutes: 33,
    every: 2,
    source: 'meet',
    script: 'review',
  },
  // Untitled, so the app supplies a title.
  {
    title: null,
    people: ['maren', 'elena'],
    weekday: 4,
    hour: 10,
    minutes: 12,
    every: 4,
    source: 'slack',
    script: 'planning',
  },
]
