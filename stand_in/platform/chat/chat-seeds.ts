/*
 * Describes the chats that exist from the start, as plain data with its types. A seed refers to
 * people and workspaces by key and to agents, clients and models by plain strings, and its lines
 * give the conversation in order. The chats differ on purpose-relevant points: some are between
 * one person and an agent, some are groups without an agent's line, and some mix both. Because the
 * people and workspaces are imported as types only, this data loads without running the company's
 * code.
 */
import type { Company } from '../company/create-company'
import type { PEOPLE } from '../company/people'

/**
 * A misspelt person is a compile error, both in a chat's people and as the author of a line.
 */
type PersonKey = keyof typeof PEOPLE

/** An agent's line without a text is its scripted answer to the line before. */
type Line = readonly [author: PersonKey | 'agent', text?: string]

/**
 * Only the title, the age and the lines are required. A chat that leaves out people and agents is
 * one between Maren and the manager.
 */
export type ChatSeed = {
  /**
   * No two seeds share a title, and none uses that of the card chat, "Next steps for the hall".
   */
  readonly title: string
  /**
   * Either an age in hours or the word 'unread' in its place, so code that computes a time must
   * handle the word first. The ages run from 2 to 9000 hours, which is 375 days.
   */
  readonly hoursAgo: number | 'unread'
  /** The owner first. Maren alone by default. */
  readonly people?: readonly PersonKey[]
  /** The lead first. The manager by default. */
  readonly agents?: readonly string[]
  /**
   * A plain string, like the names of the agents: the compiler won't notice if it matches no
   * client. Several chats may name the same one, as three do with Harbour Hall.
   */
  readonly client?: string
  /**
   * Only "Stage ceiling" sets it. It isn't checked against a list of models here.
   */
  readonly modelId?: string
  /**
   * Checked against the company's workspaces by the compiler. "School visits" and "Grant
   * application" name quietSchools, and the others leave it out.
   */
  readonly workspace?: keyof Company['workspaces']
  /**
   * Oldest first. A line of just ['agent'] needs a line before it to answer, so it can't open a
   * chat. The measurement log is computed: each index gives a question and an answer, so 100 make
   * 200 lines. Index 9 is seat 10, with 1.6 + 2 / 10 = 1.8 s, as 9 % 7 is 2, and 22 + 4 = 26 dB,
   * as 9 % 5 is 4.
   */
  readonly lines: readonly Line[]
}

/** 200 messages. */
const MEASUREMENT_LOG = Array.from({ length: 100 }, (_, index): Line[] => [
  ['maren', `What did we measure at seat ${index + 1}?`],
  [
    'agent',
    `At seat ${index + 1}:\n\n- reverberation **${(1.6 + (index % 7) / 10).toFixed(1)} s**\n- background noise ${22 + (index % 5)} dB`,
  ],
]).flat()

/**
 * The order here isn't that of age: "Studio day", 3 hours old, comes after "Stage ceiling" with
 * 400. The first person owns the chat, so Noor, Lucia and Elena own those that list them first,
 * and Maren is only a member there. "Balcony echo" ends with a line by Idris after the agent's
 * scripted answer, and "Measurement log" is the long one, with far more messages than the rest.
 */
export const CHAT_SEEDS: readonly ChatSeed[] = [
  {
    title: 'Balcony echo',
    hoursAgo: 'unread',
    people: ['maren', 'idris', 'tomasz'],
    agents: ['Survey'],
    client: 'Harbour Hall',
    lines: [
      ['maren', 'Can you research panels for the balcony?'],
      ['agent'],
      ['idris', 'Oak works for me. Sunniva wants to see a sample before Friday.'],
    ],
  },
  {
    title: 'Galway tender',
    hoursAgo: 'unread',
    agents: ['Tender'],
    lines: [
      ['maren', 'Tell me when the Galway tender is published.'],
      ['agent', 'It came out this morning. The deadline is in **three weeks**, and two of its four lots fit us.'],
    ],
  },
  {
    title: 'This week',
    hoursAgo: 2,
    lines: [
      ['maren', 'Add a task for each thing we promised on Monday.'],
      ['agent'],
      ['maren', 'Has the second invoice been paid?'],
      ['agent'],
    ],
  },
  {
    title: 'Monday’s calls',
    hoursAgo: 5,
    agents: ['Minutes'],
    lines: [
      ['maren', 'What did we promise in Monday’s calls?'],
      ['agent', 'Two things: a second measurement for Harbour Hall, and panel samples for Alameda School.'],
    ],
  },
  {
    title: 'Measurement log',
    hoursAgo: 27,
    agents: ['Survey'],
    lines: MEASUREMENT_LOG,
  },
  {
    title: 'Mail to Pavel',
    hoursAgo: 75,
    agents: ['Follow-up'],
    lines: [
      ['maren', 'Draft a short mail to Pavel about the practice rooms.'],
      [
        'agent',
        '> Dear Pavel,\n>\n> the practice rooms met their target in all but one case. We will come back for room 4 next week.\n\nShall I make it more formal?',
      ],
    ],
  },
  {
    title: 'Hours by client',
    hoursAgo: 220,
    lines: [['maren', 'Make a dashboard of our hours.'], ['agent']],
  },
  {
    title: 'Stage ceiling',
    modelId: 'alder-classic',
    hoursAgo: 400,
    agents: ['Survey'],
    lines: [['maren', 'Write the report on the hall.'], ['agent']],
  },
  {
    title: 'Studio day',
    hoursAgo: 3,
    people: ['noor', 'maren', 'aiko', 'lucia', 'elena'],
    lines: [
      ['noor', 'Who is in the studio on Thursday?'],
      ['aiko', 'Me, from ten. I have listening tests until three.'],
      ['lucia', 'I’ll come after lunch.'],
      ['maren', 'Then let’s go through the models at three.'],
    ],
  },
  {
    title: 'Microphone calibration',
    hoursAgo: 30,
    people: ['maren', 'yusuf'],
    lines: [
      ['yusuf', 'Both measurement microphones are back from calibration.'],
      ['maren', 'Thanks. Tomasz takes them to Ostrava.'],
    ],
  },
  {
    title: 'Next year’s rates',
    hoursAgo: 52,
    people: ['maren', 'daniel'],
    lines: [
      ['maren', 'Do we raise the day rate in January?'],
      ['daniel', 'By four per cent, and only for new contracts.'],
    ],
  },
  {
    title: 'Tender review',
    hoursAgo: 120,
    agents: ['Tender', 'Survey'],
    lines: [
      ['maren', 'Which open tenders need a site visit first?'],
      ['agent', 'Only the one in Galway. The others come with measured data.'],
    ],
  },
  {
    title: 'Opening concert',
    hoursAgo: 26,
    people: ['maren', 'priya'],
    client: 'Harbour Hall',
    lines: [
      ['priya', 'They have offered us six seats for the opening.'],
      ['maren', 'Lovely. Ask who wants to come.'],
    ],
  },
  {
    title: 'Practice rooms',
    hoursAgo: 49,
    people: ['maren', 'tomasz', 'samuel'],
    agents: ['Survey'],
    client: 'Ostrava Conservatory',
    lines: [
      ['tomasz', 'Room 4 still leaks through the ventilation duct.'],
      ['maren', 'What would a silencer gain us?'],
      ['agent', 'About **12 dB** at 250 Hz, which meets the target.'],
    ],
  },
  {
    title: 'Dining hall noise',
    hoursAgo: 98,
    people: ['maren', 'lucia'],
    client: 'Alameda School',
    lines: [
      ['lucia', 'The model says 78 dB at lunch. With baffles it drops to 70.'],
      ['maren', 'Send Carmen both sound samples.'],
    ],
  },
  {
    title: 'Classroom ceilings',
    hoursAgo: 170,
    people: ['elena', 'maren'],
    client: 'Alameda School',
    lines: [['elena', 'The architect accepts wood wool if it is painted white.']],
  },
  {
    title: 'Reading room',
    hoursAgo: 260,
    people: ['maren', 'aiko'],
    client: 'Kiyose Library',
    lines: [
      ['aiko', 'Haruto prefers the second masking sound.'],
      ['maren', 'Good, that was my favourite too.'],
    ],
  },
  {
    title: 'Ward alarms',
    hoursAgo: 600,
    people: ['maren', 'samuel', 'idris'],
    client: 'Larkfield Hospital',
    lines: [['samuel', 'Night levels are 9 dB over the guideline, mostly from alarms.']],
  },
  {
    title: 'Spring newsletter',
    hoursAgo: 9000,
    people: ['maren', 'priya'],
    lines: [['priya', 'The draft is ready: https://news.example.com/spring-newsletter']],
  },
  {
    title: 'School visits',
    hoursAgo: 20,
    people: ['lucia', 'maren', 'aiko'],
    workspace: 'quietSchools',
    lines: [
      ['lucia', 'Three schools have asked for a visit in March.'],
      ['maren', 'I can do the two in Valencia.'],
    ],
  },
  {
    title: 'Grant application',
    hoursAgo: 70,
    workspace: 'quietSchools',
    lines: [
      ['maren', 'When is the grant application due?'],
      ['agent', 'On the last day of next month.'],
    ],
  },
]
