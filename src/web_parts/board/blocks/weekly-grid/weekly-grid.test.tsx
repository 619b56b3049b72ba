/*
 * Checks weekly grids from the surface spec through to the view, and once as a rendered table.
 * Small builders make a grid, a row and a bound answer, and viewOf runs them through the view
 * builder with a fixed day, so the expected weeks don't depend on when the tests run. The cases
 * cover adding up days, rounding of changes, last year, notes for failed rows, damaged payloads,
 * shared reads and refused specs.
 */
import { cleanup, render, screen, within } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { damaged } from '../../../../../tests/damaged'
import type { A2uiBound, A2uiBoundSource } from '../../contract/bound-answer'
import type { A2uiSurface } from '../../spec/catalogue/component-schema'
import { A2uiWeeklyGrid } from './a2ui-weekly-grid'
import { a2uiWeeklyGridIssues } from './grid-issues'
import { buildA2uiWeeklyGridWebView } from './grid-view'
import { planA2uiWeeklyGridReads, referenceReadParams, type WeeklyGrid, type WeeklyGridRow } from './read-plan'

// Unmounts what a test rendered, so that a query of the screen can't find the table of another.
afterEach(cleanup)

/**
 * The defaults fit together: the grid's only child is the id that row gives, and that row points
 * at the entry that surface calls read. A test that changes one of these has to change its
 * partner, too.
 */
const grid = (more: Partial<WeeklyGrid> = {}): WeeklyGrid => ({
  ...{ id: 'grid', component: 'WeeklyGrid', title: 'Weeks', weeks: 3, children: ['row'] },
  ...more,
})
const row = (more: Partial<WeeklyGridRow>): WeeklyGridRow => ({
  ...{ id: 'row', component: 'WeeklyGridRow', label: 'Orders', data: { path: '/sources/read' } },
  ...{ kind: 'count', measure: 'orderCount' },
  ...more,
})
const surface = (source: string, components: A2uiSurface['components'], params?: Record<string, unknown>) => ({
  surfaceId: 'weeks',
  components,
  dataModel: { sources: { read: { source, ...(params && { params }) } } },
})

/**
 * Runs one row over one source. Without an answer nothing is bound at all, which is how a read
 * that never came back looks to the grid. The extra argument goes to the grid, not to the row.
 */
function viewOf(source: string, answer: A2uiBoundSource | undefined, of: Partial<WeeklyGridRow>, more = {}) {
  const spec = surface(source, [grid(more), row(of)])
  const byId = new Map(spec.components.map((node) => [node.id, node]))
  const bound: A2uiBound = { sources: answer ? { read: answer } : {} }
  return buildA2uiWeeklyGridWebView(grid(more), byId, spec, bound, () => '2027-01-13')
}
const read = (data: unknown): A2uiBoundSource => ({ ok: true, data })

// The last whole weeks are W52, W53 and W1, and 2025 had no week 53.
const orders = (days: readonly (readonly [string, number])[], more = {}) =>
  read({
    totals: { grossRevenue: 0, orderCount: 0 },
    today: '2027-01-13',
    days: days.map(([date, orderCount]) => ({ date, orderCount, grossRevenue: orderCount * 10 })),
    ...more,
  })

test('adds days up into weeks, and leaves a week without days empty', () => {
  // The grid runs from Monday, December 21 to Sunday, January 10. The 99s lie just before it, just
  // after it and on a day that doesn't exist, so one that slipped in would show up in a sum.
  const days = [
    ...[
      ['2026-12-20', 99],
      ['2026-12-21', 3],
      ['2026-12-27', 4],
    ],
    ...[
      ['2027-01-04', 14],
      ['2027-01-10', 0],
      ['2027-01-11', 99],
      ['2027-02-30', 99],
    ],
  ] as [string, number][]
  const [weeks] = viewOf('shopify.orders', orders(days), {}, { showChange: true }).rows
  // The first week is 3 + 4 and the last is 14 + 0. The middle week has no days, and so shows a
  // gap and not 0.
  expect(weeks?.cells).toEqual(['7', '—', '14'])
  expect(weeks?.tooltips[1]).toBe('Dec 28–Jan 3: no figure')
  // The newest week has a figure, but the one before is the gap, so there is nothing to compare
  // with.
  expect(weeks?.change).toMatchObject({ kind: 'none', tooltip: 'The week before has no figure to compare with.' })
  // An amount without a currency says nothing.
  expect(viewOf('shopify.orders', orders(days), { kind: 'money', measure: 'grossRevenue' }).rows[0]?.cells).toEqual(
    Array(3).fill('—'),
  )
})

/**
 * Rates are given by position, for the weeks that start on December 21, December 28 and January 4.
 */
const weekly = (rates: readonly (number | null)[], more = {}) =>
  read({
    source: 'shopify.analytics',
    grain: 'week',
    rate_unit: 'percent',
    measures: ['conversion_rate'],
    rows: ['2026-12-21', '2026-12-28', '2027-01-04'].map((period, week) => ({ period, conversion_rate: rates[week] })),
    today: '2027-01-13',
    ...more,
  })
const conversion = { kind: 'rate', measure: 'conversion_rate' } as const

// Only the last two rates count. From 3.12 to 3.47 is 0.35, but the grid shows 3.1% and 3.5%, so
// the change must read 0.4. From 2.04 to 1.96 both show 2.0%, which is no change.
test.each([
  [[2, 2.04, 1.96], '2.0%', 'No change', 'neutral'],
  [[2, 3.12, 3.47], '3.5%', '0.4 pts', 'good'],
  [[2, 2.05, 2.15], '2.2%', '0.1 pts', 'good'],
  [[2, 3, 1], '1.0%', '2.0 pts', 'bad'],
] as const)('the change of %j agrees with the two figures that are shown', (rates, newest, change, valence) => {
  const [shown] = viewOf('shopify.analytics', weekly(rates), conversion, { showChange: true }).rows
  expect(shown?.cells.at(-1)).toBe(newest)
  const cell = shown?.change
  expect(cell).toMatchObject({ kind: 'change', valence })
  // Tooltip and text are joined, since the wording may stand in either of them.
  expect(`${cell?.tooltip} ${cell?.text}`).toContain(change)
})

test('stands beside the same weeks last year, and says why one is missing', () => {
  // Weeks are paired by their ISO number. Week 1 of 2027 starts on January 4 and is paired with
  // December 29, 2025, which is 53 weeks earlier and not 52. Week 53 has no partner.
  const compare = {
    ok: true,
    rate_unit: 'percent',
    rows: [
      { period: '2026-12-21', prior_period: '2025-12-22', values: { conversion_rate: 2 } },
      { period: '2026-12-28', prior_period: null, missing: 'no_such_week', values: null },
      { period: '2027-01-04', prior_period: '2025-12-29', values: { conversion_rate: 4 } },
    ],
  }
  const asked = { compare: 'last_year', showYearChange: true, showWeekChange: true } as const
  const { rows, lastYear } = viewOf('shopify.analytics', weekly([3, 3, 5], { compare }), conversion, asked)
  expect(rows[0]?.lastYear?.cells).toEqual(['2.0%', '—', '4.0%'])
  expect(rows[0]?.lastYear?.tooltips[1]).toBe('W53 last year (no such week): Last year had no such week.')
  // These changes are relative, not in points: 3 against 2 is 50% more, and 5 against 4 is 25%
  // more.
  expect(rows[0]?.yearChange?.map((tag) => tag?.text)).toEqual(['▲50.0%', '—', '▲25.0%'])
  // No week of last year has a figure right before it: the first opens the grid, the second is the
  // gap and the third follows it.
  expect(rows[0]?.lastYearWeekChange).toEqual([null, null, null])
  expect(lastYear?.headers[1]).toEqual({
    ...{ week: 'W53', lastYear: 'Last year: no such week', thisYear: 'This year: Dec 28–Jan 3' },
  })

  // A failed comparison must not take this year's figures with it. Only last year's cells say that
  // they were not read.
  const unread = viewOf('shopify.analytics', weekly([3, 3, 5], { compare: { ok: false } }), conversion, asked)
  expect(unread.rows[0]).toMatchObject({ cells: ['3.0%', '3.0%', '5.0%'], lastYear: { unread: true } })
  expect(unread.rows[0]?.lastYear?.cells).toEqual(Array(3).fill('Not read'))
  expect(unread.lastYear?.notes).toEqual(['Last year’s figures couldn’t be read right now.'])
  // A source that can't give last year at all leads to a different note from a read that failed.
  const unable = viewOf('shopify.orders', orders([]), {}, asked)
  expect(unable.lastYear?.notes).toEqual([
    'Last year can only be read from Shopify analytics, Triple Whale, and Klaviyo.',
  ])
})

/**
 * This refusal comes out reworded and without a prefix, since its wording already begins with the
 * source's name.
 */
const oneStore = 'Triple Whale reports one store at a time. Choose a store to see its figures.'
test.each([
  ['shopify.orders', undefined, 'Shopify orders: no data came back.'],
  ['shopify.orders', { ok: false, error: 'access_denied' }, 'Shopify orders is not available with your access.'],
  ['shopify.orders', { ok: false, error: 'bind failed' }, 'Shopify orders: bind failed'],
  ['triple_whale.summary', { ok: false, error: oneStore }, /^Triple Whale reports one store at a time, so this row/],
  ['klaviyo.revenue', read({ weeks: 'none' }), 'Klaviyo: this data could not be read week by week.'],
  ['shopify.orders', read({ days: [{}, null], totals: 7, today: '0000-01-01' }), /could not be read week by week/],
] as const)('a row over %s without figures says why: %o', (source, answer, note) => {
  const { rows } = viewOf(source, answer, {}, { compare: 'last_year', showChange: true })
  // A string must match as a pattern here, not as the whole note, so the cases with a regular
  // expression pin down the start or only a part.
  expect(rows[0]?.note).toEqual(expect.stringMatching(note))
  expect(rows[0]?.cells).toEqual(Array(3).fill('—'))
})

const week = { period: '2026-12-28', prior_period: '2025-12-22' }
/**
 * One week with figures for both years. The metric's name is used as the key in the rows and in
 * the comparison, so the same shape serves two sources.
 */
const report = (metric: string) => ({
  ...{ source: 'shopify.analytics', grain: 'week', rate_unit: 'percent', currency: 'EUR', today: '2027-01-13' },
  ...{ measures: [metric], rows: [{ ...week, [metric]: 3 }] },
  compare: { ok: true, rate_unit: 'percent', rows: [{ ...week, values: { [metric]: 2 } }] },
})
const sums = { revenue: 10, delivered: 8, opened: 4 }

test.each([
  ['shopify.orders', 'orderCount', { today: '2027-01-13', totals: { grossRevenue: 1, orderCount: 1 }, days: [] }],
  [
    ...['ga4.report', 'sessions'],
    {
      ...{ dimensionHeaders: [{ name: 'date' }], metricHeaders: [{ name: 'sessions' }] },
      rows: [{ dimensionValues: [{ value: '20261228' }], metricValues: [{ value: '3' }] }],
    },
  ],
  ['shopify.analytics', 'conversion_rate', report('conversion_rate')],
  ['triple_whale.summary', 'blended_roas', report('blended_roas')],
  [
    ...['klaviyo.revenue', 'open_rate'],
    { weeks: [{ ...week, sums }], notes: ['Late.'], compare: { ok: true, weeks: [{ ...week, sums }] } },
  ],
] as [string, string, object][])('no damaged payload of %s breaks a grid', (source, measure, payload) => {
  const asked = { compare: 'last_year', showYearChange: true, showWeekChange: true, showChange: true }
  // The kind must suit the measure for the intact payload to be readable, and here the ending of
  // its name is enough to tell.
  const kind = measure.endsWith('rate') ? 'rate' : measure.endsWith('roas') ? 'ratio' : 'count'
  const show = (data: unknown) => viewOf(source, read(data), { kind, measure }, asked)
  // The intact payload has to give a row without a note first. Otherwise the damaged ones would
  // only show that an unreadable payload stays unreadable.
  expect(show(payload).rows[0]?.note).toBeNull()
  for (const other of damaged(payload)) {
    // Turning the view into JSON makes a bare NaN null and drops undefined fields, so the pattern
    // looks for texts that were put together from them, such as a cell or a tooltip. The second
    // argument names the payload that failed.
    expect(JSON.stringify(show(other)), JSON.stringify(other)).not.toMatch(/NaN|undefined|\[object/)
  }
})

// The two grids ask for 3 and 5 weeks, and the rate also needs sessions, which the first row has
// already named.
test('one read serves all grids over an entry', () => {
  const sessions = row({ id: 'row', measure: 'sessions' })
  const carts = row({ id: 'carts', kind: 'rate', measure: 'checkouts', per: 'sessions' })
  const spec = surface('ga4.report', [grid(), grid({ id: 'more', weeks: 5, children: ['carts'] }), sessions, carts], {
    ...{ store: 'oak', limit: 7, dimensions: ['date'] },
  })
  const planned = planA2uiWeeklyGridReads(spec).get('read')
  // The longer span wins: 5 weeks up to March 8 are 35 days, which replace the entry's own limit
  // of 7. Its store isn't owned by the grid and stays. Sessions is asked for once.
  expect(planned && referenceReadParams(planned)).toEqual({
    store: 'oak',
    metrics: ['sessions', 'checkouts'],
    dimensions: ['date'],
    date_range: { start_date: '2026-02-02', end_date: '2026-03-08' },
    limit: 35,
  })
  expect(a2uiWeeklyGridIssues(spec)).toEqual([])
})

test.each([
  ['ga4.report', { kind: 'money', measure: 'sessions' }, undefined, /^ga4.report reports carry no currency/],
  ['shopify.orders', { measure: 'revenue' }, undefined, /add up day by day — it has: orderCount, grossRevenue$/],
  ['shopify.analytics', { measure: 'conversion_rate' }, undefined, /so its row is "rate"$/],
  ['shopify.orders', {}, { limit: '7' }, /^a weekly grid sets "limit" itself/],
  ['shopify.analytics', { measure: 'sessions' }, { last_weeks: 9 }, /^"last_weeks" asks for another period/],
] as const)('refuses a row over %s with %j and %j', (source, of, params, message) => {
  const issues = a2uiWeeklyGridIssues(surface(source, [grid(), row(of)], params))
  // Comparing the whole list also checks that a bad row or param leads to exactly one message.
  expect(issues.map((issue) => issue.message)).toEqual([expect.stringMatching(message)])
})

test('the table has a group of columns for each week, and the row’s note under it', () => {
  const spec = surface('shopify.orders', [
    grid({ compare: 'last_year', showYearChange: true, children: ['row', 'failed'] }),
    row({}),
    row({ id: 'failed', label: 'Sales', data: { path: '/sources/missing' } }),
  ])
  // The component gets its node apart from the spec, so the node below repeats the grid's settings
  // and children.
  const byId = new Map(spec.components.map((node) => [node.id, node]))
  const node = grid({ compare: 'last_year', showYearChange: true, children: ['row', 'failed'] })
  render(<A2uiWeeklyGrid node={node} byId={byId} spec={spec} bound={{ sources: { read: orders([]) } }} />)
  const table = screen.getByRole('table', { name: 'Weeks' })
  // One column for the row labels, then last year, this year and the change for each of three
  // weeks, which makes 10.
  expect(within(table).getAllByRole('columnheader')).toHaveLength(1 + 3 * 3)
  // The second row points at an entry that doesn't exist, yet the table is still drawn and shows
  // its note.
  expect(within(table).getByText('Sales: no data came back.')).toBeTruthy()
})
