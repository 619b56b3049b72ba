/*
 * Checks the figures that the board derives: relative changes, the cockpit's comparisons, the
 * revenue needed for a target margin, baselines and the note on unassigned retainers. The first
 * tests call the small functions with plain numbers. The later ones build whole months from parsed
 * input, so they also depend on the input schema and the model.
 */
import { expect, test } from 'vitest'
import { agencyModelInputSchema } from '../model/agency-input'
import { computeAgencyModel } from '../model/compute-agency-model'
import { buildLeadershipBoardFromSource, requiredRevenue } from '../payload/build-board-from-source'
import { applyBoardBaselines, averageHeadlineFigures } from './board-baselines'
import { boardChange } from './board-comparison'
import { buildCockpitWaterfall, cockpitVs } from './cockpit-view'
import { formatPct } from './figure-texts'

// From -10 to -4 is +6 over a size of 10, so 60% up. From 20 to 20.01 is 0.05%, which isn't more
// than the flat limit: the arrow stays level though the text rounds to 0.1%. From 20 to 15 is 25%
// down.
test.each([
  { current: -4, prior: -10, text: '↑ 60.0%', tone: 'good', title: 'Feb 2026: -10% · loss narrowed' },
  { current: 20.01, prior: 20, text: '→ 0.1%', tone: 'none', title: 'Feb 2026: 20%' },
  { current: 15, prior: 20, text: '↓ 25.0%', tone: 'bad', title: 'Feb 2026: 20%' },
])('a margin from $prior to $current reads $text', ({ current, prior, ...change }) => {
  const request = { current, prior, priorText: formatPct(prior), priorMonthName: 'Feb 2026', noteLossNarrowed: true }
  expect(boardChange({ ...request, direction: 'up' })).toEqual(change)
})

// A prior of 0 would divide by zero, so it is treated like a missing one.
test('there is no change from nothing', () => {
  const request = { direction: 'up', priorText: '', priorMonthName: '' } as const
  expect(boardChange({ ...request, current: 5, prior: 0 })).toBeNull()
  expect(boardChange({ ...request, current: 5, prior: null })).toBeNull()
})

// From -1000 to 800 is 1,800 over a size of 1,000, so 180%. A prior of 0 still gives an amount but
// no percentage, while a missing prior makes the line new.
test.each([
  { current: 1200, prior: 1000, vs: { kind: 'change', text: '+$200 (+20%)' } },
  { current: 800, prior: -1000, vs: { kind: 'change', text: '+$1,800 (+180%)' } },
  { current: 800, prior: 0, vs: { kind: 'change', text: '+$800' } },
  { current: 800, prior: undefined, vs: { kind: 'new', text: 'new' } },
  { current: null, prior: 800, vs: { kind: 'none', text: '-' } },
])('the cockpit writes $prior to $current as $vs.text', ({ current, prior, vs }) => {
  expect(cockpitVs(current, prior)).toEqual(vs)
})

// Costs of 60 at a 25% margin need 60 / 0.75 = 80 a month, or 960 a year. With a revenue of 52 the
// gap is 28, and at 10 per retainer that takes 2.8 clients, rounded up to 3. Without a gap the
// retainer doesn't matter. At 100% no revenue is enough, so all four are null.
test.each([
  { costs: 60, margin: 25, revenue: 52, retainer: 10, expected: [80, 960, 28, 3] },
  { costs: 60, margin: 25, revenue: 90, retainer: null, expected: [80, 960, 0, 0] },
  { costs: 60, margin: 25, revenue: 52, retainer: 0, expected: [80, 960, 28, null] },
  { costs: 60, margin: 100, revenue: 52, retainer: 10, expected: [null, null, null, null] },
])('costs of $costs at $margin% with a revenue of $revenue', ({ costs, margin, revenue, retainer, expected }) => {
  const required = requiredRevenue({
    ...{ monthlyCosts: costs, targetMarginPercent: margin },
    ...{ currentMonthlyRevenue: revenue, averageRetainer: retainer },
  })
  expect(Object.values(required)).toEqual(expected)
})

test('a baseline replaces the changes, and a month without a figure leaves none', () => {
  const monthOf = (month: string, retainerPerMonth: number | null) => {
    const client = { clientId: 'hall', name: 'Harbour Hall', mix: 'cro', retainerPerMonth }
    const rows = { clients: [client], roster: [], production: [], leadership: [], assumptions: {} }
    const input = agencyModelInputSchema.parse({ month, clientSource: 'zelnor_budget', ...rows })
    return { month, input, overrides: [] }
  }
  const boardOf = (month: string, retainer: number | null) =>
    buildLeadershipBoardFromSource({ current: monthOf(month, retainer), previous: null, notices: [] })
  const board = boardOf('2026-03', 6000)
  const mrrAgainst = (...retainers: (number | null)[]) => {
    // `flatMap` with an empty array drops a board that has no headline.
    const months = retainers.flatMap((retainer) => boardOf('2025-12', retainer).headline ?? [])
    const baseline = { figures: averageHeadlineFigures(months), priorName: 'Q4 2025', noun: 'last quarter' }
    return applyBoardBaselines(board, { kpis: baseline, waterfall: baseline }).kpis.find(({ key }) => key === 'mrr')
  }
  // The mean of 4,000 and 6,000 is 5,000, and the board's 6,000 is 20% above it.
  expect(mrrAgainst(4000, 6000)?.figure.change).toEqual({ text: '↑ 20.0%', tone: 'good', title: 'Q4 2025: $5,000' })
  // One null retainer makes the whole mean unknown: the tile keeps its figure but gets a note in
  // place of a change.
  expect(mrrAgainst(4000, null)).toMatchObject({
    figure: { text: '$6,000', change: null },
    changeNote: 'No figure for last quarter',
  })
  // `toBe` asks for the same object, not an equal copy.
  expect(applyBoardBaselines(board, { kpis: null, waterfall: null })).toBe(board)
})

test('the waterfall names the retainers that no service line holds', () => {
  const client = (name: string, services: string | null) => {
    return { clientId: name, name, mix: 'cro', retainerPerMonth: 4000, services }
  }
  const noteOf = (...clients: readonly object[]) => {
    const rows = { roster: [], production: [], leadership: [], assumptions: {} }
    const input = agencyModelInputSchema.parse({ month: '2026-03', clients, ...rows })
    return buildCockpitWaterfall({ month: input.month, input, result: computeAgencyModel(input), defaulted: [] }, null)
      .note
  }
  expect(noteOf(client('Anvil', 'Email'))).toBeUndefined()
  // Only Brook has no service, so the note has its 4,000 and leaves Anvil out.
  expect(noteOf(client('Anvil', 'Email'), client('Brook', null))).toMatch(/\$4,000 \(Brook\)/)
  // Seven retainers of 4,000 make 28,000. The note names five clients and counts the other two.
  const seven = [...'ABCDEFG'].map((name) => client(name, null))
  expect(noteOf(...seven)).toMatch(/\$28,000 \(A, B, C, D, E, and 2 more\)/)
})
