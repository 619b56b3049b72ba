/*
 * Checks a month's figures from the outside, mostly by running `computeAgencyModel` on small
 * inputs. `modelOf` fills in what a month needs, so that a test names only the values it is about.
 * The profit and target tests call the profit and loss functions directly, with a fixed book and
 * assumptions that are blank except for the ones they set. Many cases pin down that a missing
 * number stays unknown instead of turning into 0.
 */
import { expect, test } from 'vitest'
import { agencyModelInputSchema } from './agency-input'
import { assumptionsSchema } from './assumptions'
import { computeAgencyModel } from './compute-agency-model'
import { pnlResult, revenueTarget, zelnorSheetTotalsPnl } from './profit-and-loss'
import { zelnorMonthDays } from './zelnor-fte'

/**
 * Every amount in it is null, so a test that spreads it has to set the ones its sum needs.
 */
const ASSUMPTIONS = assumptionsSchema.parse({})
/** 22.5 accounts, so that one pays 4,000. */
const BOOK = { ...modelOf({}).book, accounts: 22.5, retainerPerMonth: 90_000, overageBilling: 0 }

type Row = Readonly<Record<string, unknown>>

/**
 * Input goes through the schema, as defaults are filled in there. `more` is spread last and
 * replaces the empty production, leadership and assumptions.
 */
function modelOf({ clients = [], roster = [], ...more }: { clients?: Row[]; roster?: Row[] } & Row) {
  const rows = {
    clients: clients.map((client, index) => ({
      clientId: `c${index}`,
      name: `Client ${index}`,
      mix: 'cro',
      ...client,
    })),
    roster: roster.map((member) => ({ person: 'Noor', ...member })),
  }
  const month = { month: '2026-03', production: [], leadership: [], assumptions: {}, ...rows, ...more }
  return computeAgencyModel(agencyModelInputSchema.parse(month))
}

// 27 - 20 is 7 hours over, and 7 x 150 = 1,050. 12 - 20 is negative and counts as 0 hours, while
// untracked hours leave both figures unknown.
test.each([
  { actualHours: 27, overageHours: 7, overageBilling: 1050 },
  { actualHours: 20, overageHours: 0, overageBilling: 0 },
  { actualHours: 12, overageHours: 0, overageBilling: 0 },
  { actualHours: null, overageHours: null, overageBilling: null },
])('$actualHours of 20 included hours go $overageHours over', ({ actualHours, ...expected }) => {
  const clients = [{ retainerPerMonth: 4000, includedHours: 20, actualHours }]
  // Builds at 0 make their revenue a known 0, so the total depends on the client alone.
  const month = { clients, assumptions: { overageRatePerHour: 150, buildsPerMonth: 0, avgBuildPrice: 0 } }
  expect(modelOf(month).clientOverage[0]).toMatchObject(expected)

  const { overageBilling } = expected
  // The same unknown overage has two outcomes: it makes revenue unknown by default, but in a
  // budget sheet it is a blank that adds nothing, which leaves 4,000.
  expect(modelOf(month).pnl.revenue).toBe(overageBilling === null ? null : 4000 + overageBilling)
  expect(modelOf({ ...month, clientSource: 'zelnor_budget' }).pnl.revenue).toBe(4000 + (overageBilling ?? 0))
})

test('a person carries clients by their complexity, under any spelling of the name', () => {
  const { roster } = modelOf({
    clients: [
      { croStrategist: 'Noor ', complexity: 1, retainerPerMonth: 3000 },
      { croStrategist: 'Elena', coStrategist: 'noor', complexity: 3, retainerPerMonth: 5000 },
      { accountManager: 'Noor', complexity: 2, retainerPerMonth: 9000 },
    ],
    roster: [{ role: 'cro_strategist', accountsPlanned: 3 }],
    assumptions: { strategistCapacity: { 1: 10, 3: 5 } },
  })
  const [noor] = roster.persons
  expect(noor).toMatchObject({ accountsToday: 2, revenueManaged: 8000 })
  expect(noor?.utilisationToday).toBeCloseTo(0.3)
  // Two accounts at a load of 0.3 come to 2 / 0.3 = 6.67 accounts when full, and the 3 planned
  // ones to 3 / 6.67 = 0.45.
  expect(noor?.capacityAccounts).toBeCloseTo(6.67, 2)
  expect(noor?.utilisationPlanned).toBeCloseTo(0.45)
})

test('what nobody carries is unknown, and not 0', () => {
  // The second person has no pay, which makes the salaries unknown, yet still counts in the supply
  // of 2.
  const { roster, fteSupply, pnl, production } = modelOf({
    clients: [{ retainerPerMonth: 4000, includedHours: 1, actualHours: 1 }],
    roster: [{ role: 'build_pm', salaryPerMonth: 5000 }, {}],
    assumptions: { overageRatePerHour: 100 },
  })
  expect(roster).toMatchObject({ accountsToday: null, accountsPlanned: null, revenueManaged: null, salaries: null })
  expect(fteSupply).toBe(2)
  // There are no production rows, so demand and offshore cost are unknown. Overage comes from the
  // clients instead, and there 1 - 1 hours is a known 0.
  expect(production.cro_ux).toMatchObject({ offshoreCost: null, demandHours: null, overageBilling: 0 })
  expect(pnl).toMatchObject({ offshoreCost: null, grossProfit: null, operatingMarginPct: null })
})

// 90,000 - 50,000 of salaries leaves 40,000, and 10,000 of fixed costs brings it to 30,000. Builds
// and offshore cost are 0 here.
test.each([
  { salaries: 50_000, grossProfit: 40_000, operatingProfit: 30_000 },
  { salaries: null, grossProfit: null, operatingProfit: null },
])('salaries of $salaries leave a profit of $operatingProfit', ({ salaries, ...expected }) => {
  const assumptions = { ...ASSUMPTIONS, otherFixedCogs: 0, fixedOpex: 10_000 }
  expect(pnlResult(BOOK, { salaries }, { revenue: 0, variableCost: 0 }, 0, assumptions)).toMatchObject(expected)
})

test.each([
  { target: 20, requiredMonthlyRevenue: 100_000, gapPerMonth: 10_000, moreAccountsNeeded: 3 },
  { target: 0, requiredMonthlyRevenue: 80_000, gapPerMonth: -10_000, moreAccountsNeeded: 0 },
  { target: 100, requiredMonthlyRevenue: null, gapPerMonth: null, moreAccountsNeeded: null },
  { target: -1, requiredMonthlyRevenue: null, gapPerMonth: null, moreAccountsNeeded: null },
])('costs of 80,000 at a target margin of $target% need $requiredMonthlyRevenue', ({ target, ...expected }) => {
  const costs = { otherFixedCogs: 60_000, fixedOpex: 20_000, targetOperatingMarginPct: target }
  // Both salary totals are null, so that the costs are exactly the 60,000 and 20,000 set above.
  const pnl = zelnorSheetTotalsPnl(BOOK, { ...ASSUMPTIONS, ...costs }, { board: null, sheet: null })
  expect(revenueTarget(pnl, BOOK, { ...ASSUMPTIONS, ...costs })).toMatchObject(expected)
})

// 5,200 + 4,800 is 1,000 more than the sheet's 9,000, and that difference goes on top of the
// 2,000. When either total is unknown there is no difference to add, and the 2,000 stands.
test.each([
  { salaries: [5200, 4800], sheet: 9000, opex: 3000 },
  { salaries: [null, null], sheet: 9000, opex: 2000 },
  { salaries: [5200, 4800], sheet: null, opex: 2000 },
])('a budget sheet’s costs move with pay of $salaries against $sheet', ({ salaries, sheet, opex }) => {
  const { pnl } = modelOf({
    ...{ clientSource: 'zelnor_budget', rosterSource: 'zelnor_budget', zelnorSheetRosterTotal: sheet },
    roster: salaries.map((salaryPerMonth) => ({ salaryPerMonth })),
    assumptions: { fixedOpex: 2000 },
  })
  expect(pnl.fixedOpex).toBe(opex)
})

/**
 * The edges of March: a start on its last day and an end on its first both count, a start on 1
 * April doesn't. That leaves two people and 1 + 0.5 = 1.5 of supply.
 */
const TEAM = [
  { growAllocationPct: 100, capacityAccounts: 10, startDate: '2026-03-31' },
  { growAllocationPct: 50, capacityAccounts: 6, endDate: '2026-03-01' },
  { growAllocationPct: 100, capacityAccounts: 99, startDate: '2026-04-01' },
]

test.each([
  { name: 'a team', roster: TEAM, expected: { supply: 1.5, people: 2, problem: null } },
  { name: 'nobody', roster: [], expected: { supply: 0, demand: null, problem: 'no_team' } },
  { name: 'no capacity', roster: [{ growAllocationPct: 50 }], expected: { supply: 0.5, problem: 'no_capacity' } },
  {
    name: 'unreadable dates',
    roster: [...TEAM, { growAllocationPct: 10, datesUnreadable: true }],
    expected: { supply: null, unreadable: 1, problem: 'dates_unreadable' },
  },
])('the team of a budget sheet: $name', ({ roster, expected }) => {
  const { zelnorFte, fteDemand } = modelOf({
    ...{ clientSource: 'zelnor_budget', rosterSource: 'zelnor_budget', roster },
    clients: Array.from({ length: 12 }, () => ({ retainerPerMonth: 1000, zelnor: { revenueType: 'Retainer' } })),
  })
  expect(zelnorFte).toMatchObject(expected)
  // Capacity is weighted by allocation: (10 x 1 + 6 x 0.5) / 1.5 is about 8.67 accounts for a
  // full-time person, so 12 accounts need about 1.38.
  if (zelnorFte?.problem === null) expect(fteDemand).toBeCloseTo(12 / (13 / 1.5))
})

// 2024 is a leap year. 2100 isn't, as a century that 400 doesn't divide, and 2000 is.
test('knows the last day of February', () => {
  expect(['2024-02', '2100-02', '2000-02'].map((month) => zelnorMonthDays(month).last)).toEqual([
    '2024-02-29',
    '2100-02-28',
    '2000-02-29',
  ])
})
