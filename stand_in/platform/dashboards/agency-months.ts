/*
 * Derives what each client owes and what each person worked on any day, without a stored
 * timesheet. Accounts are made once from the company's clients and `TERMS`. Hours are generated
 * day by day: `hours` walks through the dates, `workOf` looks in the store's map, and `workDay`
 * makes up the day from `chance` with seeds of name and date. Callers filter and sum the resulting
 * list themselves, and can tell unpaid work by its null client.
 */
import { parseYmd, weekdayOf } from '../../../src/renderer/shared/dates/day-text'
import { calendarDays } from '../../../src/web_parts/board/series/weeks/calendar-days'
import type { Company } from '../company/create-company'
import { PEOPLE, type Person } from '../company/people'
import { defineStore } from '../state'
import { chance } from './chance'
import type { Days } from './shop/shop-ledger'

/**
 * What Tidewell's clients pay every month, and the hours that its people work for them. Every board about fees,
 * receivables, hours and capacity is worked out from here, so that boards agree with each other. Fees are in dollars.
 */

export type ClientAccount = {
  /**
   * The company's own client object, so callers can read its id, name and start from here.
   */
  readonly client: Company['clients'][number]
  readonly feeCents: number
  readonly receivableCents: number
  readonly daysOverdue: number | null
  /** Nobody has spoken with them for three weeks. */
  readonly isQuiet: boolean
  readonly status: 'red' | 'yellow' | 'green'
}

export type Teammate = {
  readonly person: Person
  /** Somebody can be in two. */
  readonly teams: readonly string[]
  readonly weeklyHours: number
}

export type WorkedHours = {
  readonly date: string
  readonly teammate: Teammate
  /** Nothing for the company's own work, which nobody pays. */
  readonly client: string | null
  readonly hours: number
}

/**
 * Without `overdue` nothing is owed, and `daysOverdue` becomes null instead of 0.
 */
type Terms = { readonly fee: number; readonly overdue?: number; readonly isQuiet?: true }

/** In whole dollars a month, by client. */
const TERMS: Readonly<Record<string, Terms>> = {
  'Harbour Hall': { fee: 9_800 },
  'Ostrava Conservatory': { fee: 7_200 },
  'Alameda School': { fee: 5_400 },
  'Kiyose Library': { fee: 3_600, isQuiet: true },
  'Larkfield Hospital': { fee: 6_400 },
  'Sundial Hotels': { fee: 4_900, overdue: 42 },
  'Grain Street Offices': { fee: 2_700, overdue: 12 },
  'Museum of Tides': { fee: 1_600 },
}

const ACOUSTICS = 'Acoustics'
const PROJECTS = 'Projects'
const NOISE = 'Noise control'

const TEAMMATES: readonly Teammate[] = [
  { person: PEOPLE.maren, teams: [PROJECTS], weeklyHours: 40 },
  { person: PEOPLE.noor, teams: [PROJECTS], weeklyHours: 40 },
  { person: PEOPLE.priya, teams: [PROJECTS], weeklyHours: 32 },
  { person: PEOPLE.elena, teams: [PROJECTS], weeklyHours: 40 },
  { person: PEOPLE.idris, teams: [ACOUSTICS], weeklyHours: 40 },
  { person: PEOPLE.lucia, teams: [ACOUSTICS], weeklyHours: 40 },
  { person: PEOPLE.aiko, teams: [ACOUSTICS], weeklyHours: 24 },
  { person: PEOPLE.tomasz, teams: [ACOUSTICS, NOISE], weeklyHours: 40 },
  { person: PEOPLE.samuel, teams: [NOISE], weeklyHours: 40 },
]

export const agencyMonths = defineStore(({ company }) => {
  // Days that were already worked out, by person id and date. The same arrays go to every caller,
  // so nobody may change them.
  const known = new Map<string, readonly WorkedHours[]>()

  const accounts = company.clients.map((client): ClientAccount => {
    // A client without terms pays nothing and counts as green. Each 30 days begun add a monthly
    // fee to what is owed: 42 days at 4,900 make two fees, 980,000 cents, and status red. 12 days
    // at 2,700 make one, 270,000 cents, and yellow, as does a quiet client who owes nothing.
    const { fee = 0, overdue = null, isQuiet = false } = TERMS[client.name] ?? {}
    return {
      ...{ client, isQuiet, feeCents: fee * 100, daysOverdue: overdue },
      receivableCents: overdue === null ? 0 : fee * 100 * Math.ceil(overdue / 30),
      status: overdue !== null && overdue > 30 ? 'red' : overdue !== null || isQuiet ? 'yellow' : 'green',
    }
  })

  function workOf(teammate: Teammate, date: string): readonly WorkedHours[] {
    const key = `${teammate.person.id} ${date}`
    const work = known.get(key) ?? workDay(teammate, date, company)
    known.set(key, work)
    return work
  }

  return {
    accounts,
    teammates: TEAMMATES,
    hours({ start, end }: Days): WorkedHours[] {
      // A range that `calendarDays` can't list gives no hours instead of an error. The list runs
      // by date first, then in the order of `TEAMMATES`.
      return (calendarDays(start, end) ?? []).flatMap((date) => TEAMMATES.flatMap((teammate) => workOf(teammate, date)))
    },
  }
})

/** What a teammate could work in some days. */
export function capacityHours({ weeklyHours }: Teammate, { start, end }: Days): number {
  // Five workdays make a week, so 20 workdays at 32 hours a week are 128 hours. Holidays aren't
  // taken off.
  return ((calendarDays(start, end) ?? []).filter(isWorkday).length / 5) * weeklyHours
}

function isWorkday(date: string): boolean {
  // Days 0 and 6 are the weekend. A date without a weekday falls back to 0 and so counts as free.
  return ![0, 6].includes(weekdayOf(date) ?? 0)
}

/** In quarters of an hour, for two clients and the company itself. */
function workDay(teammate: Teammate, date: string, { clients }: Company): WorkedHours[] {
  if (!isWorkday(date)) return []
  const seed = `${teammate.person.name} ${date}`
  // Lifts this person's day from 80–100% of the contracted hours to 100–120%, so that one of the
  // team is over capacity.
  const isBusy = teammate.person === PEOPLE.samuel ? 0.2 : 0
  // Counts in whole quarters and rounds the total first; the parts are then taken from it. At 40
  // hours a week and a chance of 0.5 throughout, 28.8 rounds to 29 quarters, 6 of them own work
  // and 14 for the first client. The second client gets the remaining 9, so the three parts add up
  // to 7.25 hours exactly.
  const quarters = Math.round((teammate.weeklyHours / 5) * 4 * (0.8 + isBusy + 0.2 * chance(seed)))
  const ownWork = Math.round(quarters * (0.1 + 0.2 * chance(`${seed} own`)))
  const first = Math.round((quarters - ownWork) * (0.4 + 0.4 * chance(`${seed} first`)))
  const clientAt = (offset: number) => {
    const { month = 1 } = parseYmd(date) ?? {}
    // The seed holds the month but not the day, so a person keeps the same two clients all month.
    // With eight clients and a chance of 0.9 the first is at 7, and the offset of 3 wraps around
    // to 2.
    return clients[(Math.floor(chance(`${teammate.person.name} ${month}`) * clients.length) + offset) % clients.length]
  }
  return [
    { date, teammate, client: clientAt(0)?.name ?? null, hours: first / 4 },
    { date, teammate, client: clientAt(3)?.name ?? null, hours: (quarters - ownWork - first) / 4 },
    { date, teammate, client: null, hours: ownWork / 4 },
  ]
}
