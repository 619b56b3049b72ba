/*
 * Works out what each person and each client's brand costs in a month, from logged hours and
 * salaries. The people are computed first, because a brand's concepts and talent cost are sums
 * over the people's lists, read at the brand's place. Totals, snapshots and revenue at risk then
 * build on the brands. `linkedSheet` takes the finished view and empties the sections that its
 * sheet lacks. The command replaces the stored assumptions, which the next view picks up.
 */
import type {
  PodEconomicsAssumptions,
  PodEconomicsView,
} from '../../../src/web_parts/board/cockpits/pod-economics/pod-economics-view'
import type { AgencyModelInput } from '../../../src/web_parts/board/leadership/model/agency-input'
import { computeAgencyModel } from '../../../src/web_parts/board/leadership/model/compute-agency-model'
import { BOARD_ROSTER_ROLE_LABEL } from '../../../src/web_parts/board/leadership/view/role-labels'
import type { Command } from '../domain'
import { defineStore, type PlatformState } from '../state'
import { agencyMonthInput, daysOf } from './agency-month-input'
import { agencyMonths, capacityHours } from './agency-months'
import { grouped } from './shop/shop-figures'

/** The sheet that Tidewell linked to its pod economics board, worked out of the leadership board's own month. */

const HOURS_PER_CONCEPT = 8
const WEEKS_PER_MONTH = 52 / 12
/**
 * The brands' agent costs and `sheetAgentRate` use this constant. The command changes the stored
 * `agentRate` alone, so those figures stay as they are.
 */
const AGENT_RATE = 12
/** Of the concepts, by agents. */
const AGENT_SHARE = 0.4
const BIG_RETAINER = 5_000

const sheetAssumptions = defineStore(() => ({
  current: { agentRate: AGENT_RATE, softwarePerMonth: 1_450, targetMarginPct: 30 } as PodEconomicsAssumptions,
}))

/**
 * Also used for concepts per week, where it just means two decimals.
 */
const cents = (amount: number) => Math.round(amount * 100) / 100

type Work = { readonly person: string; readonly client: string; readonly hours: number }

/**
 * Hours without a client are dropped from the work but not from the capacity. They therefore lower
 * a person's utilisation and raise the idle cost. Both results are looked up by the person's name,
 * which must be written as it is in the roster.
 */
function workOf(state: PlatformState, { month }: AgencyModelInput) {
  const days = daysOf(month)
  const { hours, teammates } = agencyMonths(state)
  const work = hours(days).flatMap(({ teammate, client, hours: worked }): Work[] =>
    client === null ? [] : [{ person: teammate.person.name, client, hours: worked }],
  )
  const capacity = new Map(teammates.map((teammate) => [teammate.person.name, capacityHours(teammate, days)]))
  return { capacity, hoursOf: sumsOf(work) }
}

/**
 * Several entries for the same person and client become one number: 3 and 2.5 hours give 5.5. A
 * pair without entries reads as 0. The lookup must build its key exactly as the grouping does.
 */
function sumsOf(work: readonly Work[]) {
  const sums = new Map(
    Array.from(
      grouped(work, ({ person, client }) => `${person} ${client}`),
      ([key, of]) => [key, of.reduce((sum, { hours }) => sum + hours, 0)],
    ),
  )
  return (person: string, client: string) => sums.get(`${person} ${client}`) ?? 0
}

/**
 * 104 hours in a month are 13 concepts, which is 3 a week.
 */
const conceptsPerWeek = (hours: number) => cents(hours / HOURS_PER_CONCEPT / WEEKS_PER_MONTH)

/** Every section filled, as the sample figures are that show until a sheet is linked. */
export function podEconomicsView(state: PlatformState, hasAllSalaries = true): PodEconomicsView {
  const input = agencyMonthInput(state)
  const { capacity, hoursOf } = workOf(state, input)
  // The order of these names fixes what `place` means in `conceptsByBrand` and `costByBrand`. The
  // brands below are mapped from the same clients, so the places agree.
  const names = input.clients.map(({ name }) => name)
  // Without all salaries, the first person of the roster is the one who loses theirs.
  const people = input.roster.map((member, place) =>
    personOf(
      hasAllSalaries || place > 0 ? member : { ...member, salaryPerMonth: null },
      capacity.get(member.person) ?? null,
      names.map((client) => hoursOf(member.person, client)),
    ),
  )
  const { accounts } = agencyMonths(state)
  const risks = new Map(accounts.map(({ client, status }) => [client.name, CHURN_RISK[status]]))
  const brands = input.clients.map((client, place): PodEconomicsView['brands'][number] => {
    // This is a weekly number, so the monthly ones multiply it again: 3 a week are 13 concepts,
    // and with 40% by agents at 12 each they cost 62.40. A person who did nothing for the brand
    // has null there, which counts as 0.
    const concepts = people.reduce((sum, { conceptsByBrand }) => sum + (conceptsByBrand[place] ?? 0), 0)
    return {
      ...{ name: client.name, revenue: client.retainerPerMonth, variable: null, netTerms: 'Net 30' },
      strategist: client.croStrategist ?? client.retentionStrategist,
      deliverables: [`${Math.round(concepts * WEEKS_PER_MONTH)} concepts`],
      talentCost: cents(people.reduce((sum, { costByBrand }) => sum + (costByBrand[place] ?? 0), 0)),
      agentCost: cents(concepts * WEEKS_PER_MONTH * AGENT_SHARE * AGENT_RATE),
      churnRisk: risks.get(client.name) ?? null,
    }
  })
  const { pnl, book } = computeAgencyModel(input)
  // Sums of the rounded amounts in the rows, so the totals match what a reader adds up from the
  // table.
  const totals = {
    revenue: pnl.revenue ?? 0,
    talentCost: sumOf(brands.map(({ talentCost }) => talentCost)),
    agentCost: sumOf(brands.map(({ agentCost }) => agentCost)),
    idleCost: sumOf(people.map(({ idlePerMonth }) => idlePerMonth)),
    activeCustomers: brands.length,
    bigRetainers: brands.filter(({ revenue }) => (revenue ?? 0) >= BIG_RETAINER).length,
  }
  const { revenue } = totals
  return {
    ...{ workspaceName: 'Tidewell', dataSource: 'fixture', sheetAgentRate: AGENT_RATE, totals, people, brands },
    assumptions: sheetAssumptions(state).current,
    sheetTotals: { podEconomics: revenue, clientReport: book.retainerPerMonth ?? 0, plAugust: revenue },
    snapshots: snapshotsOf(totals),
    goneBrands: [
      { name: 'Old Mill', status: 'Left', revenue: 2_400, variable: null, netTerms: 'Net 30', churnRisk: null },
    ],
    revenueAtRisk: brands.flatMap(({ name, revenue: at, churnRisk }) => {
      // A red account has 5 and is "At risk", a yellow one has 3 and is "Watch". Green accounts,
      // and clients without a known status, are left out.
      if (churnRisk === null || churnRisk < 3) return []
      const status = churnRisk > 3 ? 'At risk' : 'Watch'
      return { brand: name, status, detail: null, revenue: at, source: null, churnRisk, outsideActive: false }
    }),
    pricingFloors: ['Room survey from $1,200', 'Retainer from $1,500'],
    unitEconomics: DELIVERABLES.map(unitEconomicsOf),
    notFromSheet: [],
  }
}

/**
 * Like the deliverables below, this is declared after the function that reads it. That works as
 * long as no view is built while the module is still loading.
 */
const CHURN_RISK = { red: 5, yellow: 3, green: 1 }

function sumOf(amounts: readonly (number | null)[]): number {
  return cents(amounts.reduce<number>((sum, amount) => sum + (amount ?? 0), 0))
}

function personOf(
  { person: name, role, salaryPerMonth: salary }: AgencyModelInput['roster'][number],
  available: number | null,
  hours: readonly number[],
): PodEconomicsView['people'][number] {
  const worked = hours.reduce((sum, some) => sum + some, 0)
  // Null without a salary, and also when the available hours are null or 0, so nothing is divided
  // by zero. What depends on the rate is then null too, and `missing` says so.
  const hourly = salary !== null && available ? salary / available : null
  // A salary of 4,000 over 160 hours is 25 an hour, so 120 hours absorb 3,000 and leave 1,000
  // idle. At 180 hours the product is 4,500, which is capped at the salary, so idle cost can't
  // fall below 0. `costByBrand` prices the hours without that cap.
  const absorbed = salary === null || hourly === null ? null : cents(Math.min(salary, hourly * worked))
  return {
    ...{ name, role: role && BOARD_ROSTER_ROLE_LABEL[role], payBasis: 'Salary', monthlyCost: salary, note: null },
    brands: hours.filter(Boolean).length,
    conceptsPerWeek: conceptsPerWeek(worked),
    capacityPerWeek: available === null ? null : conceptsPerWeek(available),
    utilisationPct: available ? Math.round((worked / available) * 100) : null,
    absorbed,
    idlePerMonth: salary === null || absorbed === null ? null : cents(salary - absorbed),
    missing: hourly === null ? 'some' : null,
    conceptsByBrand: hours.map((some) => conceptsPerWeek(some) || null),
    costByBrand: hours.map((some) => (hourly === null || some === 0 ? null : cents(hourly * some))),
  }
}

/** Today, and two more clients who pay and cost what the others do. */
function snapshotsOf(totals: Record<keyof PodEconomicsView['totals'], number>): PodEconomicsView['snapshots'] {
  const { revenue, talentCost, agentCost, activeCustomers } = totals
  const contribution = revenue - talentCost - agentCost
  const contributionPct = (contribution / revenue) * 100
  // Eight customers grow by 10 / 8 = 1.25, so a revenue of 40,000 becomes 50,000. Contribution
  // grows by the same factor, which is why its percentage is carried over unchanged.
  const growth = (activeCustomers + 2) / activeCustomers
  const plan = { revenue: cents(revenue * growth), contribution: cents(contribution * growth), contributionPct }
  return [
    { id: 'today', name: 'Today', caption: 'As the month stands', live: true, revenue, contribution, contributionPct },
    { id: 'planned', name: 'Two more clients', caption: 'At the average retainer', live: false, ...plan },
    {
      ...{ id: 'prices', name: 'Higher prices', caption: 'All retainers up by 10 %', live: false },
      ...{ revenue: cents(revenue * 1.1), contribution: null, contributionPct: null },
    },
  ]
}

/** In dollars and hours. */
const DELIVERABLES = [
  { deliverable: 'Room survey', note: 'One day on site', price: 1_200, hours: 14, agentCost: null },
  { deliverable: 'Listening report', note: '', price: 900, hours: 12, agentCost: 60 },
  { deliverable: 'Noise forecast', note: 'From drawings', price: 600, hours: 9, agentCost: 45 },
]
const HOUR_COST = 26

function unitEconomicsOf(of: (typeof DELIVERABLES)[number]): PodEconomicsView['unitEconomics'][number] {
  const { deliverable, note, price, hours, agentCost } = of
  // The room survey takes 14 hours at 26, so 364, and leaves 836 of its price.
  const at = (cost: number) => ({ cost, profit: price - cost, profitPct: ((price - cost) / price) * 100 })
  // Assisted work takes half the hours plus the agent: for the noise forecast 4.5 × 26 + 45 = 162.
  // A deliverable without an agent cost has no assisted variant.
  return {
    ...{ deliverable, note, price, talent: at(hours * HOUR_COST) },
    assisted: agentCost === null ? 'none' : at((hours / 2) * HOUR_COST + agentCost),
    agent: deliverable === 'Noise forecast' ? at(agentCost ?? 0) : 'none',
  }
}

/** Tidewell's own sheet has fewer sections, and a salary that nobody filled in. No cost counts that person's work. */
export function linkedSheet(state: PlatformState): PodEconomicsView {
  const view = podEconomicsView(state, false)
  // A section that is emptied here must also be named in `notFromSheet`, and the strategists are
  // named there because each brand's is set to null.
  return {
    ...{ ...view, dataSource: 'sheet' },
    people: view.people.map((person) => {
      // Finds the person whose salary was taken out above.
      return person.monthlyCost === null ? { ...person, note: 'Paid through another company.' } : person
    }),
    brands: view.brands.map((brand) => ({ ...brand, strategist: null })),
    sheetTotals: { ...view.sheetTotals, plAugust: null },
    ...{ snapshots: [], goneBrands: [], pricingFloors: [], unitEconomics: [] },
    notFromSheet: ['snapshots', 'strategist', 'pricingFloors', 'goneBrands', 'unitEconomics'],
  }
}

const ASSUMPTIONS = { rate: 'agentRate', software: 'softwarePerMonth', target: 'targetMarginPct' } as const

export const podEconomicsCommand: Command = {
  usage: 'pod <rate|software|target> <amount>',
  help: 'the pod economics sheet states another assumption',
  run([name = '', text = ''], state) {
    const amount = Number(text)
    // `Number('')` is 0, so empty text needs its own test. The negated comparison refuses NaN as
    // well as negative amounts: "abc" and "-5" both give null. `hasOwn` keeps out inherited names
    // such as "toString".
    if (!Object.hasOwn(ASSUMPTIONS, name) || text === '' || !(amount >= 0)) return null
    const sheet = sheetAssumptions(state)
    const key = ASSUMPTIONS[name as keyof typeof ASSUMPTIONS] // `hasOwn` has just checked it.
    // A new object is stored instead of changing the old one, since views that were already built
    // hold a reference to it.
    sheet.current = { ...sheet.current, [key]: amount }
    return `The sheet's ${name} is ${amount}.`
  },
}
