import { afterAll, beforeAll, expect, test } from 'vitest'
import type { A2uiBound } from '../../../src/web_parts/board/contract/bound-answer'
import {
  type A2uiNode,
  type A2uiSourceLeaf,
  type A2uiSurfaceSpec,
  a2uiPointerKey,
} from '../../../src/web_parts/board/contract/surface-spec'
import { normalizeCategorySeries } from '../../../src/web_parts/board/series/categories/category-outcome'
import { resolveA2uiPeriodComparison } from '../../../src/web_parts/board/series/comparison/period-comparison'
import { normalizeTrendSeries } from '../../../src/web_parts/board/series/trends/normalize-trend-series'
import type { TrendComparisonMode } from '../../../src/web_parts/board/series/trends/trend-series'
import { PEOPLE } from '../company/people'
import { type Platform, startPlatform } from '../start-platform'
import { bindPage } from './bind-page'
import { BOARD } from './boards/earlier-periods'
import { counterpartOf } from './earlier-periods'

// The day after `WEEKS`.
const NOW = Date.parse('2026-04-27T12:00:00Z')

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, now: () => NOW })
})
afterAll(() => platform.stop())

/**
 * A function, because `platform` is assigned only when `beforeAll` has run.
 */
const caller = () => ({ person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell, role: 'owner' }) as const

/** Eight whole weeks. */
const WEEKS = { date_range: { start_date: '2026-03-02', end_date: '2026-04-26' } }

/**
 * Binds one entry as a trend chart and returns its payload, or null when the read failed. The
 * caller's `params` are spread after `WEEKS`, so a test can bring its own `date_range`; `compare`
 * goes on the chart's node, where a board would set it.
 */
async function read({ source, params }: A2uiSourceLeaf, compare?: TrendComparisonMode) {
  const spec = {
    components: [{ id: 'chart', component: 'TrendChart', data: { path: '/sources/entry' }, compare }],
    dataModel: { sources: { entry: { source, params: { ...WEEKS, ...params } } } },
  }
  const { entry } = (await bindPage(platform, caller(), spec)).sources
  return entry?.ok ? entry.data : null
}

/**
 * Null points and a missing series both count as zero. Two empty results would therefore be equal,
 * which is why the tests also ask for a total above zero.
 */
const sum = (points: readonly { value: number | null }[] = []) =>
  points.reduce((all, { value }) => all + (value ?? 0), 0)

async function trendTotal(source: string, metric: string, params = {}) {
  return sum(normalizeTrendSeries(source, await read({ source, params }), metric)?.points)
}

test('a total equals the sum of its days, of its weeks and of its categories', async () => {
  const revenue = await trendTotal('shopify.orders', 'revenue')
  expect(revenue).toBeGreaterThan(0)
  // Revenue is compared to six decimals because adding fractions in another order can shift the
  // last digits. Visits are whole numbers and are compared exactly.
  expect(await trendTotal('triple_whale.summary', 'total_sales')).toBeCloseTo(revenue, 6)

  const metrics = ['sessions']
  const visits = await trendTotal('ga4.report', 'sessions', { metrics, dimensions: ['date'] })
  expect(visits).toBeGreaterThan(0)
  expect(await trendTotal('ga4.report', 'sessions', { metrics, dimensions: ['isoYearIsoWeek'] })).toBe(visits)
  expect(await trendTotal('shopify.analytics', 'sessions', { grain: 'week' })).toBe(visits)
  const byChannel = { source: 'ga4.report', params: { metrics, dimensions: ['sessionDefaultChannelGroup'] } }
  // Categories go through another normalizer and come as slices, but must add up to the same
  // visits.
  expect(sum(normalizeCategorySeries('ga4.report', await read(byChannel), 'sessions')?.slices)).toBe(visits)
})

test('the period before is the one that those days show by themselves', async () => {
  const data = await read({ source: 'shopify.orders' }, 'previous_period')
  const { comparison } = normalizeTrendSeries('shopify.orders', data, 'revenue', { compare: 'previous_period' }) ?? {}
  // `WEEKS` has 56 days, and so has this range: 27 in January, 28 in February and one in March.
  const before = { date_range: { start_date: '2026-01-05', end_date: '2026-03-01' } }
  expect(sum(comparison?.points)).toBeCloseTo(await trendTotal('shopify.orders', 'revenue', before), 6)
})

test.each([
  ['ga4.report', 'sessions', { metrics: ['sessions'] }],
  ['ga4.report', 'bounceRate', { metrics: ['sessions', 'bounceRate'] }],
  ['shopify.analytics', 'conversion_rate', {}],
  ['shopify.orders', 'revenue', {}],
])('%s has the change of %s', async (source, measure, params) => {
  const sources = { entry: { source, params: { ...WEEKS, ...params } } }
  const card = {
    id: 'card',
    component: 'MetricCard',
    data: { path: '/sources/entry' },
    comparison: 'period-over-period',
  }
  const { entry } = (await bindPage(platform, caller(), { components: [card], dataModel: { sources } })).sources
  // A failed read passes a value without a payload, which can't match the movement below.
  expect(resolveA2uiPeriodComparison(entry?.ok && entry.data, source, measure)).toMatchObject({
    kind: 'movement',
    windowText: 'Mar 2–Apr 26 vs Jan 5–Mar 1',
  })
})

test.each([
  ['2026-03-02', 'week', '2025-03-03'],
  ['2026-12-28', 'week', null],
  ['2028-02-29', 'day', null],
  ['2026-03', 'month', '2025-03'],
] as const)('last year, %s (%s) was %s', (period, grain, prior) => {
  // The first day lies far back, so no case is null for being outside the ledger. 2026-03-02 opens
  // week 10, as 2025-03-03 does; 2026-12-28 opens week 53, which 2025 lacks; 2027 has no 29
  // February.
  expect(counterpartOf(period, grain, '2020-01-01').prior_period).toBe(prior)
})

type Chart = A2uiNode & { readonly metric?: string; readonly compare?: TrendComparisonMode }
/**
 * Covers just the parts of a page that this test follows: from a chart's path to its source and
 * its bound entry.
 */
type DrawnPage = { readonly spec: A2uiSurfaceSpec<Chart>; readonly bound: A2uiBound }

test('every chart of the board has its figures, and its comparison or a sentence', async () => {
  for (const { name, read } of BOARD.pages) {
    const { draw } = await read(platform, caller())
    // `drawPage` made it. The bridge declares a draw as any record.
    const page = draw?.page as DrawnPage
    for (const { data, metric, compare } of page.spec.components) {
      if (!data) continue
      // The same key finds both what was read for the chart and the source it was read from.
      const key = a2uiPointerKey(data.path)
      const entry = page.bound.sources[key]
      const descriptor = page.spec.dataModel.sources[key]
      const source = descriptor && 'source' in descriptor ? descriptor.source : ''
      const payload = entry?.ok ? entry.data : null
      // One slice would make no comparison between categories, so at least two are needed.
      if (name === 'By category') {
        expect(normalizeCategorySeries(source, payload, metric)?.slices.length, key).toBeGreaterThan(1)
        continue
      }
      const series = normalizeTrendSeries(source, payload, metric, { compare })
      // Only "Over time" has comparisons that can be drawn. On the other trend pages a chart that
      // asks for one must have none, and must say why.
      const isDrawn = name === 'Over time' && compare !== undefined
      expect(series?.points.length, key).toBeGreaterThan(0)
      // The key stands on both sides so that a failure names its chart.
      expect([key, series?.comparison !== undefined]).toEqual([key, isDrawn])
      if (compare && !isDrawn) expect(series?.comparisonUnavailable, key).toBeTruthy()
    }
  }
})
