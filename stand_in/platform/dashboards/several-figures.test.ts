/*
 * Checks that figures which reach the boards by different ways agree with each other, on one
 * platform whose clock stands still. `read` binds a single chart to a source and hands back its
 * data, a normalizer turns that into points or slices, and `sum` adds them up. `linesOf` does this
 * for line charts and keeps the total line apart from its parts. The tests share the platform,
 * which is started before them and stopped after.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { A2uiNode } from '../../../src/web_parts/board/contract/surface-spec'
import { normalizeLineMeasureSeries } from '../../../src/web_parts/board/series/lines/line-series'
import { normalizeGeoMapSeries } from '../../../src/web_parts/board/series/maps/geo-map-series'
import { normalizeSplitSeries } from '../../../src/web_parts/board/series/splits/split-series'
import { normalizeTrendSeries } from '../../../src/web_parts/board/series/trends/normalize-trend-series'
import { PEOPLE } from '../company/people'
import { type Platform, startPlatform } from '../start-platform'
import { bindPage } from './bind-page'

// The day after `DATES`.
const NOW = Date.parse('2026-05-01T12:00:00Z')

/**
 * Set in `beforeAll`, so `read` may be called from within a test but not while the file loads.
 */
let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, now: () => NOW })
})
afterAll(() => platform.stop())

/** Two whole months, in days. */
const DATES = { date_range: { start_date: '2026-03-01', end_date: '2026-04-30' } }

/**
 * What the test passes is spread last, so it can replace the component and even the date range. An
 * entry that failed gives null.
 */
async function read(source: string, node: object, params: object = {}) {
  const caller = { person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell, role: 'owner' } as const
  const chart: A2uiNode = { id: 'chart', component: 'LineChart', data: { path: '/sources/entry' }, ...node }
  const sources = { entry: { source, params: { ...DATES, ...params } } }
  const { entry } = (await bindPage(platform, caller, { components: [chart], dataModel: { sources } })).sources
  return entry?.ok ? entry.data : null
}

/**
 * A null value is a gap in the series and counts as 0.
 */
const sum = (values: readonly { readonly value: number | null }[]) =>
  values.reduce((all, { value }) => all + (value ?? 0), 0)

async function linesOf(source: string, measure: string, series: 'store' | 'client') {
  const result = normalizeLineMeasureSeries(source, await read(source, { series }), [measure], 'day', 100)
  // Without this, a source that gave no lines could pass as a sum of 0.
  if (result?.kind !== 'series') throw new Error(`No lines of ${measure}`)
  const total = result.series.find(({ role }) => role === 'total')
  return {
    parts: result.series.filter(({ role }) => role !== 'total').reduce((all, { slices }) => all + sum(slices), 0),
    total: sum(total?.slices ?? []),
  }
}

test('the lines of stores and clients add up to the shop’s own figures', async () => {
  const orders = await read('shopify.orders', { component: 'TrendChart', groupBy: 'day' })
  const revenue = sum(normalizeTrendSeries('shopify.orders', orders, 'revenue')?.points ?? [])
  const stores = await linesOf('shopify.orders', 'revenue', 'store')
  expect(stores.total).toBeCloseTo(revenue, 2)
  // Total and parts are each held against the orders: a total line that is right says nothing
  // about the split. Two digits let rounding differ by less than half a cent.
  expect(stores.parts).toBeCloseTo(revenue, 2)

  const clients = await linesOf('klaviyo.revenue', 'klaviyo_revenue', 'client')
  // Otherwise an answer without revenue would pass the next line, as 0 equals 0.
  expect(clients.total).toBeGreaterThan(0)
  expect(clients.parts).toBeCloseTo(clients.total, 2)

  const books = await read('quickbooks.report', { component: 'TrendChart' }, { report: 'profit_and_loss' })
  const income = sum(normalizeTrendSeries('quickbooks.report', books, 'income')?.points ?? [])
  // The books may lag behind the shop by less than a tenth: for a revenue of 100,000 the income
  // must be above 90,000 and at most 100,000.
  expect(income).toBeGreaterThan(0.9 * revenue)
  expect(income).toBeLessThanOrEqual(revenue)
})

test('visits by channel and by country add up to all visits', async () => {
  const params = { metrics: ['sessions'] }
  const byDay = await read('ga4.report', { component: 'TrendChart' }, { ...params, dimensions: ['date'] })
  const visits = sum(normalizeTrendSeries('ga4.report', byDay, 'sessions')?.points ?? [])
  expect(visits).toBeGreaterThan(0)

  // The same `seriesBy` goes into the query and into the normalizer, so both split by one
  // dimension.
  const chart = { component: 'StackedBarChart', groupBy: 'week', seriesBy: 'sessionDefaultChannelGroup' }
  const data = await read('ga4.report', chart, params)
  const split = normalizeSplitSeries({
    ...{ source: 'ga4.report', data, metric: 'sessions', bucket: 'week', seriesBy: chart.seriesBy, mode: 'stacked' },
  })
  // If no series came back, the left side is false and can't equal the number. Visits are whole,
  // so they must match exactly.
  expect(split?.kind === 'series' && sum(split.series.flatMap(({ slices }) => slices))).toBe(visits)

  const map = normalizeGeoMapSeries('ga4.report', await read('ga4.report', { component: 'GeoMap' }, params))
  expect(map?.kind === 'series' && sum(map.countries)).toBe(visits)
})
