/*
 * Runs `bindPage` on a started platform and looks at the data that comes back. The first test
 * reads shop orders, shop analytics and site visits for one range of dates and expects equal
 * totals, then reads them again for a shorter range. The second covers entries calculated from
 * other sources, both when that works and when an operand can't be used. Both go through `read`,
 * which flattens an answer to its data or its error sentence.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { A2uiSurfaceSpec } from '../../../src/web_parts/board/contract/surface-spec'
import { PEOPLE } from '../company/people'
import type { Caller } from '../route'
import { type Platform, startPlatform } from '../start-platform'
import { bindPage } from './bind-page'

let platform: Platform
// Both tests share this platform, so neither may change its state in a way that the other would
// notice.
beforeAll(async () => {
  platform = await startPlatform({ plain: true })
})
afterAll(() => platform.stop())

const DATES = { preset: 'last_90_days' }

/**
 * A failed entry shows up as a string and a good one as its data. An entry that was not bound has
 * no key at all.
 */
async function read(sources: A2uiSurfaceSpec['dataModel']['sources'], dates: object = DATES) {
  const { company } = platform
  const caller: Caller = { person: PEOPLE.maren, workspace: company.workspaces.tidewell, role: 'owner' }
  const spec: A2uiSurfaceSpec = {
    components: [{ id: 'root', component: 'Column' }],
    dataModel: { sources },
    controls: { dates: { kind: 'dateRange' } },
  }
  // The choice has to sit under `dates`, the name that the control has in the spec and that
  // `entry` lists in `dependsOnControls`.
  const answer = await bindPage(platform, caller, spec, { dates } as never)
  return Object.fromEntries<unknown>(
    Object.entries(answer.sources).map(([key, entry]) => [key, entry.ok ? entry.data : entry.error]),
  )
}

const entry = (source: string, params = {}) => ({ source, params, dependsOnControls: ['dates'] })
const sum = (values: number[]) => values.reduce((all, value) => all + value, 0)
type Orders = { totals: { grossRevenue: number; orderCount: number }; days: Orders['totals'][] }
type Report = { rows: { metricValues: { value: string }[] }[] }
/**
 * Metric values are text and stand in the order in which the metrics were asked for: 0 is
 * transactions, 1 purchaseRevenue, 2 sessions. A missing value becomes NaN, which fails the
 * comparison.
 */
const column = ({ rows }: Report, index = 0) => sum(rows.map((row) => Number(row.metricValues[index]?.value)))

test('shop, analytics and visits agree for the same dates, and change with them', async () => {
  const metrics = ['transactions', 'purchaseRevenue', 'sessions']
  const sources = {
    orders: entry('shopify.orders'),
    analytics: entry('shopify.analytics'),
    byDay: entry('ga4.report', { dimensions: ['date'], metrics }),
    byChannel: entry('ga4.report', { dimensions: ['sessionDefaultChannelGroup', 'country'], metrics }),
    missing: entry('nobody.knows'),
  }
  const answer = await read(sources)
  const { totals, days } = answer.orders as Orders
  expect(totals.orderCount).toBeGreaterThan(100)
  expect(sum(days.map((day) => day.orderCount))).toBe(totals.orderCount)
  // Revenue is added as floating-point numbers, where the order of adding can change the last
  // digits, so it is compared to six decimals. Counts are compared exactly.
  expect(sum(days.map((day) => day.grossRevenue))).toBeCloseTo(totals.grossRevenue, 6)
  for (const report of [answer.byDay, answer.byChannel] as Report[]) {
    expect(column(report, 0)).toBe(totals.orderCount)
    expect(column(report, 1)).toBeCloseTo(totals.grossRevenue, 6)
  }
  const { rows } = answer.analytics as { rows: { sessions: number; completed_checkout: number }[] }
  expect(sum(rows.map((row) => row.completed_checkout))).toBe(totals.orderCount)
  expect(sum(rows.map((row) => row.sessions))).toBe(column(answer.byDay as Report, 2))
  // A source that nobody provides leaves no entry, not even an error.
  expect(answer).not.toHaveProperty('missing')

  const other = await read(sources, { preset: 'last_7_days' })
  // Seven of ninety days is about a thirteenth, so the limit of a fifth leaves room for uneven
  // sales.
  expect((other.orders as Orders).totals.orderCount).toBeLessThan(totals.orderCount / 5)
})

test('calculates a figure from others, or says why not', async () => {
  const orders = { source: 'shopify.orders' }
  const visits = { source: 'ga4.report', params: { metrics: ['sessions'] } }
  const answer = await read({
    rate: { derive: { op: 'divide', of: [orders, visits] } },
    unreadable: { derive: { op: 'divide', of: [orders, { source: 'shopify.analytics' }] } },
  })
  expect(answer.rate).toMatchObject({ format: 'number', basis: ['shopify', 'google_analytics'] })
  expect(answer.unreadable).toBe('One of the figures of this calculation could not be read.')
})
