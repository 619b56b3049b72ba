/*
 * Assembles the complete input of the agency model for one month. Clients and fees come from
 * `agencyMonths`, the tables here add terms, roles and pay, and the worked hours are summed again
 * for every client and person. How far back the month lies on the sheet drives the rest: it lowers
 * fees and pay, and leaves out clients who came later. Months are `YYYY-MM` and days `YYYY-MM-DD`
 * throughout, so that comparing them as text is comparing them in time. The result passes through
 * the model's schema before anybody gets it.
 */
import { daysInMonth } from '../../../src/renderer/shared/dates/day-text'
import { monthsFromTo, previousMonthOf } from '../../../src/web_parts/board/contract/board-months'
import {
  type AgencyModelInput,
  agencyModelInputSchema,
  type ServiceMix,
} from '../../../src/web_parts/board/leadership/model/agency-input'
import { PEOPLE, type Person } from '../company/people'
import type { PlatformState } from '../state'
import { agencyMonths } from './agency-months'
import type { Days } from './shop/shop-ledger'

/**
 * Tidewell's planning sheet: its clients, people and costs of a month, with the hours of `agency-months.ts`. The
 * leadership board and the cockpits are worked out from here. The further back a month lies, the lower are fees and pay.
 */

const SHEET_MONTHS = 15

/**
 * Keyed by client name in `CLIENTS`, so a renamed client loses its terms and drops out of the
 * month. Roles that are left out become null in the input.
 */
type ClientTerms = {
  readonly mix: ServiceMix
  readonly complexity: 1 | 2 | 3
  readonly lead: Person | null
  readonly cro?: Person
  readonly co?: Person
  readonly retention?: Person
  readonly includedHours: number
  readonly services: string
  readonly verdict?: string
}

const { noor, priya, elena, idris, lucia, aiko, tomasz, samuel, maren, daniel } = PEOPLE

const CLIENTS: Readonly<Record<string, ClientTerms>> = {
  'Harbour Hall': {
    ...{ mix: 'both', complexity: 3, lead: noor, cro: idris, co: lucia, retention: aiko },
    ...{ includedHours: 180, services: 'Email, SMS, Ads', verdict: 'Keep' },
  },
  'Ostrava Conservatory': {
    ...{ mix: 'cro', complexity: 2, lead: noor, cro: idris, includedHours: 140, services: 'Ads, SEO' },
  },
  'Alameda School': {
    ...{ mix: 'both', complexity: 2, lead: priya, cro: lucia, retention: aiko, includedHours: 160 },
    services: 'Email, SEO',
  },
  'Kiyose Library': {
    ...{ mix: 'retention', complexity: 1, lead: priya, retention: aiko, includedHours: 120, services: 'Email' },
    verdict: 'Reprice',
  },
  'Larkfield Hospital': {
    ...{ mix: 'cro', complexity: 2, lead: noor, cro: lucia, includedHours: 100, services: 'Ads' },
  },
  'Sundial Hotels': {
    ...{ mix: 'retention', complexity: 3, lead: priya, retention: aiko, includedHours: 150, services: 'Email, SMS' },
    verdict: 'Reprice',
  },
  'Grain Street Offices': {
    ...{ mix: 'cro', complexity: 1, lead: noor, cro: idris, includedHours: 110, services: 'SEO' },
  },
  'Museum of Tides': {
    ...{ mix: 'retention', complexity: 1, lead: null, retention: aiko, includedHours: 60, services: 'Email' },
  },
}

/**
 * Pay is for a month, in the same unit as the fees. `role` is inferred as plain text here, and the
 * schema at the end of `agencyMonthInput` is what holds it to the known roles.
 */
const ROSTER = [
  { who: noor, role: 'account_manager', accountsPlanned: 5, pay: 4200 },
  { who: priya, role: 'account_manager', accountsPlanned: 4, pay: 3600 },
  { who: idris, role: 'cro_strategist', accountsPlanned: 3, pay: 4000 },
  { who: lucia, role: 'cro_strategist', accountsPlanned: 4, pay: 3900 },
  { who: aiko, role: 'retention_strategist', accountsPlanned: 5, pay: 2400 },
  { who: elena, role: 'build_am', accountsPlanned: 2, pay: 3700 },
  { who: tomasz, role: 'build_pm', accountsPlanned: 2, pay: 3500 },
  { who: samuel, role: 'build_pm', accountsPlanned: 1, pay: 3400 },
]

/** The months of the sheet, newest first. The one that is running isn't on it yet. */
export function sheetMonths(state: PlatformState): readonly string[] {
  // Goes back 14 months from the newest, which makes 15 with both ends. Newest first matters:
  // `agencyMonthInput` reads a month's index as its distance from the newest.
  const newest = previousMonthOf(runningMonth(state))
  return monthsFromTo(monthsBefore(newest, SHEET_MONTHS - 1), newest).toReversed()
}

/**
 * The first seven characters of the ISO time, so the month changes at midnight UTC.
 */
export function runningMonth(state: PlatformState): string {
  return new Date(state.now()).toISOString().slice(0, 7)
}

/** A month that isn't on the sheet has the newest rows, and hours of its own. */
export function agencyMonthInput(state: PlatformState, month = sheetMonths(state)[0] ?? ''): AgencyModelInput {
  const { accounts, hours } = agencyMonths(state)
  // `indexOf` gives -1 for a month that isn't on the sheet, such as the running one, and `max`
  // turns that into 0: no reduction and no clients left out.
  const monthsAgo = Math.max(0, sheetMonths(state).indexOf(month))
  // Hours reach up to today at most, so the running month has fewer of them while fees and pay are
  // for the full month.
  const days = workedDays(state, month)
  const work = hours(days)
  // Every sum below runs over the same list of work, so the hours by client and by person can't
  // come from different days.
  const hoursOf = (isOf: (hours: (typeof work)[number]) => boolean) =>
    work.reduce((sum, worked) => sum + (isOf(worked) ? worked.hours : 0), 0)
  // Compares the person objects themselves, so both sides have to take them from `PEOPLE`. A copy
  // with the same name would get 0 hours.
  const hoursOfPerson = (person: Person) => hoursOf(({ teammate }) => teammate.person === person)
  // Leaves out work for the company itself, which has no client. Production rows use this sum,
  // while the roster uses all hours.
  const billedHoursOfPerson = (person: Person) =>
    hoursOf(({ teammate, client }) => teammate.person === person && client !== null)
  // Most assumptions are the same for every month. `buildsPerMonth` is the exception: 2 for the
  // newest month, 3 for the one before, and so on in turn.
  const input = {
    month,
    clients: accounts.flatMap(({ client, feeCents }) => {
      const terms = CLIENTS[client.name]
      // A client without terms is skipped. One who started after the month's last day is skipped
      // too, but only for older months; the newest always has everybody.
      if (!terms || (monthsAgo > 0 && client.since > days.end)) return []
      return {
        ...{ clientId: client.id, name: client.name, mix: terms.mix, complexity: terms.complexity },
        retainerPerMonth: lowerBefore(feeCents / 100, monthsAgo),
        accountManager: terms.lead?.name ?? null,
        croStrategist: terms.cro?.name ?? null,
        coStrategist: terms.co?.name ?? null,
        retentionStrategist: terms.retention?.name ?? null,
        includedHours: terms.includedHours,
        actualHours: hoursOf((worked) => worked.client === client.name),
        ...{ services: terms.services, verdict2027: terms.verdict ?? null },
      }
    }),
    roster: ROSTER.map(({ who, role, accountsPlanned, pay }) => {
      // Pay falls half as fast as fees. Ten months back, a pay of 4,200 is lowered by five months
      // to 3,948 and rounds to 3,950, while a fee of 9,800 is lowered by all ten to 8,624 and
      // rounds to 8,600.
      const salaryPerMonth = lowerBefore(pay, monthsAgo / 2)
      return { person: who.name, role, accountsPlanned, salaryPerMonth, actualHours: hoursOfPerson(who) }
    }),
    production: [
      { panel: 'cro_ux', who: samuel, demandHours: 180, capacityHours: 160 },
      { panel: 'retention', who: tomasz, demandHours: 120, capacityHours: 150 },
    ].map(({ who, ...row }) => ({ ...row, person: who.name, inHouseHoursUsed: billedHoursOfPerson(who) })),
    leadership: [
      { person: maren.name, role: maren.job, pctOnDelivery: 30, pctOnRunningBusiness: 70, hourlyRate: 95 },
      { person: daniel.name, role: daniel.job, pctOnDelivery: 0, pctOnRunningBusiness: 100, hourlyRate: 70 },
    ],
    assumptions: {
      ...{ overageRatePerHour: 18, offshoreRatePerHour: 25, buildsPerMonth: 2 + (monthsAgo % 2), avgBuildPrice: 2600 },
      ...{ designHoursPerBuild: 12, designRatePerHour: 40, costPerOffshoreDev: 450, devsPerBuild: 1 },
      ...{ projectedDesignHoursFactor: 0.8, goalBuilds: 5, goalDesignHours: 8, goalDevCostFactor: 0.9 },
      ...{ accountsPerAccountManager: 4, accountsPerCroStrategist: 3, accountsPerRetentionStrategist: 4 },
      ...{ targetOperatingMarginPct: 20, fixedDemandBuildAm: 1, fixedDemandBuildPm: 1.5 },
      ...{ otherFixedCogs: 900, fixedOpex: 8200, defaultAccountManagerCapacity: 5, defaultStrategistCapacity: 4 },
      defaultIncludedHours: 100,
      accountManagerCapacity: { 1: 8, 2: 6, 3: 4 },
      strategistCapacity: { 1: 7, 2: 5, 3: 3 },
    },
    cockpit: {
      assumptions: { targetPerHour: 30, adminHoursPerMonth: 60, adminBillRatePerHour: 45, adminFeePerClient: null },
    },
  }
  // Throws if a row doesn't fit the model, so a mistake in the tables shows up here and not as an
  // odd figure on a board.
  return agencyModelInputSchema.parse(input)
}

export function daysOf(month: string): Days {
  const days = daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5)))
  // The last day needs no padding, since it always has two digits.
  return { start: `${month}-01`, end: `${month}-${days}` }
}

/** Nobody has worked on the days to come. */
export function workedDays(state: PlatformState, month: string): Days {
  // A month that is over keeps its last day, and the running one ends today, in UTC. For a month
  // that hasn't begun, the end lies before the start.
  const { start, end } = daysOf(month)
  const today = new Date(state.now()).toISOString().slice(0, 10)
  const isOver = end < today
  return { start, end: isOver ? end : today }
}

/**
 * Takes one month away for each call and stops at 0, so `count` 0 gives the month itself.
 */
function monthsBefore(month: string, count: number): string {
  return count > 0 ? monthsBefore(previousMonthOf(month), count - 1) : month
}

/** By 1.2% for each month, in steps of $50. */
function lowerBefore(amount: number, monthsAgo: number): number {
  // The newest month keeps its exact amount, without rounding. `monthsAgo` may be a fraction, as
  // it is for pay in odd months. The decrease is linear, not compounded: 12 months take off 14.4%.
  return monthsAgo === 0 ? amount : Math.round((amount * (1 - 0.012 * monthsAgo)) / 50) * 50
}
