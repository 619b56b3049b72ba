/*
 * Checks the cockpit's calculations with small, round inputs, so that the expected numbers can be
 * worked out by hand. One shared month of totals feeds `modelAt`, which builds a model for an
 * agent rate, a target and the rate of the sheet; the waterfall, key figures, revenue target and
 * scenarios are then derived from such a model. Further tests cover rounding at a limit, blanks,
 * and which assumptions survive new figures.
 */
import { expect, test } from 'vitest'
import {
  changeChip,
  marginWaterfall,
  podEconomicsKpis,
  podEconomicsModel,
  productionLoad,
  reseedAssumptions,
  revenueAtRisk,
  revenueTarget,
  scenarioRows,
} from './pod-economics-model'
import { samplePerson, samplePodEconomics } from './sample-pod-economics'

const totals = { revenue: 100, talentCost: 40, agentCost: 10, idleCost: 5, activeCustomers: 10, bigRetainers: 4 }
/**
 * At an agent rate of 2, the same as the sheet's, the agent cost stays 10. Contribution is then
 * 100 - 40 - 10 = 50, and operating margin 50 - 5 - 2 = 43.
 */
const modelAt = (agentRate: number | null, targetMarginPct = 20, sheetAgentRate = 2) =>
  podEconomicsModel(totals, sheetAgentRate, { agentRate, softwarePerMonth: 2, targetMarginPct })

test('agent costs follow the assumed rate, and each cost’s bar ends where the figure stood before', () => {
  expect(modelAt(3)).toMatchObject({ agentCost: 15, contribution: 45, contributionPct: 45, operatingMargin: 38 })
  // A sheet rate of 0 and a blank assumed rate both leave the agent cost as the sheet has it.
  expect([modelAt(9, 20, 0).agentCost, modelAt(null).agentCost]).toEqual([10, 10])
  const steps = marginWaterfall(modelAt(3))
  expect(steps.map(({ offsetPct }) => offsetPct)).toEqual([0, 60, 45, 0, 40, 38, 0])
  expect(steps.map(({ widthPct }) => widthPct)).toEqual([100, 40, 15, 45, 5, 2, 38])
  expect(steps.map(({ amount }) => amount)).toEqual([100, -40, -15, 45, -5, -2, 38])
})

// At a target of 20 the gap is -22.5 %, which `Math.round` takes up to -22. At 50 the costs of 62
// need a revenue of 62 / 0.5 = 124.
test.each([
  { target: 20, expected: { required: 77.5, gap: -22.5, gapPct: -22, extraBrands: 0, contributionNeededPct: 27 } },
  {
    target: 50,
    expected: { required: 124, gap: 24, gapPct: 24, extraBrands: 3, contributionNeededPct: expect.closeTo(57) },
  },
])('a target of $target %', ({ target, expected }) => {
  const figures = revenueTarget(modelAt(3, target), 10)
  expect(figures).toMatchObject({ ...expected, averageRetainer: 10, reachableByVolume: target < 45 })
  expect(revenueTarget(modelAt(3, target), 0)).toMatchObject({ averageRetainer: 0, extraBrands: 0 })
})

test.each([
  { revenue: 29_000, pct: 30 },
  { revenue: 10_000, pct: 29 },
  { revenue: 41_300, pct: 7 },
])('a margin of exactly $pct % of $revenue meets its target', ({ revenue, pct }) => {
  // The talent cost is the only cost here, chosen so that the margin lands on the target: 29,000
  // at 30 % leaves a cost of 20,300. Binary fractions could otherwise report a tiny gap and one
  // brand too many.
  const talentCost = revenue - (revenue * pct) / 100
  const model = podEconomicsModel(
    { ...totals, revenue, talentCost, agentCost: 0, idleCost: 0 },
    ...([1, { agentRate: 1, softwarePerMonth: 0, targetMarginPct: pct }] as const),
  )
  expect(revenueTarget(model, 3)).toMatchObject({ gap: 0, gapPct: 0, extraBrands: 0, todayTone: 'positive' })
})

test.each([
  [null, '—', 'none'],
  [Number.POSITIVE_INFINITY, '—', 'none'],
  [0.4, '±0', 'flat'],
  [-0.5, '±0', 'flat'],
  [0.5, '+0.5', 'up'],
  [-0.6, '-0.6', 'down'],
])('a change of %s reads %s', (delta, text, direction) => {
  expect(changeChip(delta, String)).toEqual({ text, direction })
})

test('a plan blanks what it doesn’t hold, and the live one shows today’s figures', () => {
  const { snapshots, people } = samplePodEconomics()
  const model = modelAt(2)
  const [live, planned] = snapshots
  const shown = (of: (typeof snapshots)[number] | undefined) =>
    podEconomicsKpis(totals, people, model, of).map(({ value, change }) => [value, change?.text ?? null])
  expect(shown(live)).toEqual(shown(undefined))
  // The planned revenue of 130 stands against today's 100. The blank contribution keeps a chip
  // with a dash, while operating margin and idle cost have no chip at all. Index 4, the concepts,
  // is the same as today.
  expect(shown(planned && { ...planned, revenue: 130, contribution: null })).toEqual([
    ...([
      ['10', null],
      ['$130', '+$30'],
      [null, '—'],
      [null, null],
    ] as const),
    ...([shown(undefined)[4], [null, null]] as const),
  ])
  expect(scenarioRows(snapshots, model)[0]).toMatchObject({ contribution: 50, operatingMargin: 43, change: null })
})

test('blank weeks, other roles and brands outside the active ones add nothing', () => {
  const makes = (role: string | null, conceptsPerWeek: number | null) => ({
    ...samplePerson('Ada'),
    ...{ role, conceptsPerWeek, capacityPerWeek: 10 },
  })
  // The creative lead's role matches, but the blank concepts keep that person's capacity of 10 out
  // as well.
  expect(productionLoad([makes('Strategist', 4), makes('Creative lead', null), makes(null, 9)])).toEqual({
    ...{ demand: 4, capacity: 10, usedPct: 40 },
  })
  const row = { status: 'Watch', source: null, churnRisk: 5, outsideActive: false }
  const rows = [
    { ...row, brand: 'a', revenue: 30 },
    { ...row, brand: 'b', revenue: null },
    { ...row, brand: 'c', revenue: 50, outsideActive: true },
    { ...row, brand: 'd', revenue: 20, churnRisk: 3 },
  ]
  // Only brand a adds money: b has no revenue, c is outside the active ones, and the churn risk of
  // d is 3.
  expect(revenueAtRisk(rows, totals)).toEqual({ rows, atRisk: 30, atRiskPct: 30, activeCount: 10 })
})

test('new figures of the sheet replace all assumptions but the edited ones', () => {
  const current = { agentRate: 1, softwarePerMonth: 2, targetMarginPct: 3 }
  const sheet = { agentRate: 10, softwarePerMonth: 20, targetMarginPct: 30 }
  expect(reseedAssumptions(current, sheet, new Set(['targetMarginPct']))).toEqual({ ...sheet, targetMarginPct: 3 })
})
