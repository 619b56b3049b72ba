/*
 * Checks the period comparison through the grouped bar entry point, so the routing to it is
 * covered as well. A small payload builder supplies weekly rows, and each case overrides just the
 * fields it is about. The cases cover the order of bars, unfinished weeks, missing bars, last
 * year's figures and the refusals, and end with the advice to a specification's author.
 */
import { expect, test } from 'vitest'
import { normalizeGroupedBarSeries } from '../measures/grouped-bar-series'
import { shopifyPeriodComparisonIssue } from './shopify-period-copy'

/**
 * Carts left out become 1 in the payload, so only sessions can be null here.
 */
type Rows = readonly (readonly [week: string, sessions: number | null, carts?: number])[]

/**
 * Consecutive Mondays with different figures, so that a value shows which week it came from.
 */
const THREE_WEEKS: Rows = [
  ['2026-02-23', 80, 8],
  ['2026-03-02', 100, 10],
  ['2026-03-09', 30, 3],
]

/**
 * The default end, 2026-03-15, is the Sunday of the last week, so all three weeks are over. The
 * extra fields are spread last and win over the defaults.
 */
function payload(rows: Rows, more: object = {}) {
  return {
    ...{ source: 'shopify.analytics', grain: 'week', rate_unit: 'fraction', until: '2026-03-15' },
    measures: ['sessions', 'added_to_cart', 'conversion_rate'],
    rows: rows.map(([period, sessions, carts = 1]) => ({
      period,
      sessions,
      added_to_cart: carts,
      conversion_rate: 0.02,
    })),
    ...more,
  }
}
function compare(
  data: unknown,
  mode: 'last_week' | 'last_year',
  more: object = {},
  measures = ['sessions', 'added_to_cart'],
) {
  return normalizeGroupedBarSeries('shopify.analytics', data, measures, 'measure', mode, more)
}

test('the newest week stands beside the week before', () => {
  expect(compare(payload(THREE_WEEKS), 'last_week')).toMatchObject({
    labels: ['Sessions', 'Sessions with a cart'],
    series: [
      { measure: 'This week', slices: [{ value: 30 }, { value: 3 }] },
      { measure: 'Last week', slices: [{ value: 100 }, { value: 10 }] },
    ],
    notes: ['This week is the week of Mar 9–15, set beside the week of Mar 2–8.'],
    barNotes: [],
  })
  // The slots swap along with the series: this week keeps 0 though it now comes second.
  expect(compare(payload(THREE_WEEKS), 'last_week', { order: 'earlier_first' })).toMatchObject({
    series: [{ measure: 'Last week' }, { measure: 'This week' }],
    colourSlots: [6, 0],
  })
})

test('a week that is not over is never compared', () => {
  // Mar 11 falls inside the week of Mar 9–15, so the pair moves back by one: 100 beside 80.
  const running = payload(THREE_WEEKS, { until: '2026-03-11' })
  expect(compare(running, 'last_week')).toMatchObject({
    series: [{ slices: [{ value: 100 }, {}] }, { slices: [{ value: 80 }, {}] }],
    notes: {
      1: 'The week of Mar 9–15 is not over yet, so this chart compares the last full week.',
    },
  })
  // The end still says that the week is over; here the payload's own word alone rules it out, and
  // the "not over yet" sentence is not added.
  const named = payload(THREE_WEEKS, { wholeWeeks: { notes: [], inProgressWeek: '2026-03-09' } })
  expect(compare(named, 'last_week')).toMatchObject({
    notes: ['This week is the week of Mar 2–8, set beside the week of Feb 23–Mar 1.', 'Only whole weeks are compared.'],
  })
  // Only the unfinished week is left, so there is nothing to fall back on.
  expect(compare(payload(THREE_WEEKS.slice(2), { until: '2026-03-11' }), 'last_week')).toMatchObject({
    kind: 'refusal',
  })
})

test('a missing bar is left out with a note', () => {
  // The week of Mar 2 is absent. Feb 23 must not stand in for it, and the null sessions must not
  // turn into 0.
  const gap = payload([
    ['2026-02-23', 80],
    ['2026-03-09', null],
  ])
  // Both groups stay, even sessions, which has no bar in either period. The earlier period's note
  // comes first.
  expect(compare(gap, 'last_week')).toMatchObject({
    labels: { length: 2 },
    series: [{ slices: [{ value: null }, { value: 1 }] }, { slices: [{ value: null }, { value: null }] }],
    barNotes: [
      'Last week (the week of Mar 2–8) is not in this chart’s date range, so its bars are left out.',
      'Shopify reported no sessions for this week, so its bar is left out.',
    ],
  })
  expect(compare(payload(THREE_WEEKS), 'last_year')).toMatchObject({
    barNotes: ['Last year’s figures were not read for this chart, so its bars are left out.'],
  })
  // Switched off, there is one series and a single note that says so.
  expect(compare(payload(THREE_WEEKS), 'last_week', { off: true })).toMatchObject({
    series: { length: 1 },
    barNotes: { length: 1 },
  })
})

test('last year is the week that the server paired', () => {
  const values = { sessions: 60, added_to_cart: null }
  // The paired week starts 364 days earlier, not on the same date, so both begin on a Monday.
  const rows = [{ period: '2026-03-09', prior_period: '2025-03-10', values }]
  expect(compare(payload(THREE_WEEKS, { compare: { ok: true, rows } }), 'last_year')).toMatchObject({
    series: [{}, { measure: 'Last year', slices: [{ value: 60 }, { value: null }] }],
    notes: [
      'This period is the week of Mar 9–15, 2026, set beside the week of Mar 10–16, 2025.',
      expect.stringContaining('Last year’s sessions with a cart bar is left out: Shopify reported no'),
    ],
  })
})

// The codes tell the refusals apart. The two spellings of the conversion rate resolve to one
// measure, and daily rows fail because the mode is last week.
test.each([
  ['a rate beside a count', payload(THREE_WEEKS), ['sessions', 'conversion rate'], 'shared-axis'],
  ['one measure twice', payload(THREE_WEEKS), ['conversion rate', 'conversion_rate'], 'duplicate-measure'],
  ['days', payload(THREE_WEEKS, { grain: 'day' }), ['sessions'], 'no-comparison'],
  ['no weeks', payload([]), ['sessions'], 'no-comparison'],
  ['a rate of an unknown unit', payload(THREE_WEEKS, { rate_unit: '' }), ['conversion_rate'], 'rate-scale-mismatch'],
])('%s can’t be compared', (_, data, measures, code) => {
  expect(compare(data, 'last_week', {}, measures)).toMatchObject({ code })
})

test('the author of a specification hears what to change', () => {
  expect(shopifyPeriodComparisonIssue('GroupedBarChart', 'last_year', 'ga4.report')?.issue).toContain(
    'got "ga4.report"',
  )
  // Daily figures rule out last week but not last year.
  expect(shopifyPeriodComparisonIssue('GroupedBarChart', 'last_week', 'shopify.analytics', 'day')).not.toBeNull()
  expect(shopifyPeriodComparisonIssue('GroupedBarChart', 'last_year', 'shopify.analytics', 'day')).toBeNull()
})
