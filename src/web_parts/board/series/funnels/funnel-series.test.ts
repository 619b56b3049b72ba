/*
 * Checks how a day-by-day Shopify payload becomes a funnel, through a `read` helper that builds
 * the payload from bare rows of counts. The cases cover sums with gaps, refused steps, the
 * messages of empty funnels and the rounding of percentages.
 */
import { expect, test } from 'vitest'
import { funnelEmptyStateMessage, funnelSeriesIsDrawable, normalizeFunnelSeries, percentText } from './funnel-series'

const COUNTS = ['sessions', 'added_to_cart', 'reached_checkout', 'completed_checkout']

/**
 * A count left out of a row becomes null. `until` is no date on purpose, so that it reads back as
 * null.
 */
function read(rows: readonly (readonly (number | null)[])[], steps?: string[], measures = COUNTS) {
  const periods = rows.map((counts, week) => ({
    period: `2026-03-0${week + 1}`,
    ...Object.fromEntries(COUNTS.map((count, place) => [count, counts[place] ?? null])),
  }))
  const data = {
    source: 'shopify.analytics',
    grain: 'day',
    measures,
    rows: periods,
    since: '2026-03-01',
    until: 'soon',
  }
  return normalizeFunnelSeries('shopify.analytics', data, steps)
}

test('each step is summed over the periods that have it, and has no share of a sum over others', () => {
  const rows = [
    [200, 50, 20, 5],
    [200, null, 20, 15],
  ]
  // The second period has no figure for added_to_cart, so 50 is never divided by 400. The last
  // share is 20 / 400 = 0.05, and the last loss is 1 - 20 / 40 = 0.5.
  expect(read(rows)).toMatchObject({
    steps: [
      { value: 400, shareOfFirst: 1 },
      { value: 50, shareOfFirst: null },
      { value: 40 },
      { value: 20, shareOfFirst: 0.05 },
    ],
    dropOffs: [{ fraction: null }, { fraction: null }, { fraction: 0.5 }],
    ...{ periods: 2, since: '2026-03-01', until: null },
  })
})

// The first case also repeats a name: unknown names are reported before duplicates.
test.each([
  [['sessions', 'refunds', 'refunds'], 'not-a-step'],
  [['sessions', ' sessions '], 'duplicate-step'],
  [['sessions'], 'step-count'],
  [['completed_checkout', 'sessions'], 'out-of-order'],
])('the steps %s are refused', (steps, code) => {
  expect(read([[1, 1, 1, 1]], steps)).toMatchObject({ code })
})

test.each([
  ['without', read([[9, 9, 9, 9]], ['sessions', 'added_to_cart'], ['sessions'])],
  ['reported no figures for these dates', read([])],
  ['no figures for any step', read([[]])],
  ['is zero', read([[0, 0, 0, 0]])],
])('an empty funnel says why: %s', (reason, funnel) => {
  if (funnel?.kind !== 'series') throw new Error('No funnel')
  expect(funnelSeriesIsDrawable(funnel)).toBe(false)
  expect(funnelEmptyStateMessage(funnel)).toContain(reason)
})

test('only nothing is 0.0%, and only all is 100.0%', () => {
  const fractions = [0, 0.0004, 0.25, 0.9996, 1, 1.5, -0.2]
  expect(fractions.map(percentText)).toEqual(['0.0%', '<0.1%', '25.0%', '>99.9%', '100.0%', '150.0%', '-20.0%'])
})
