/*
 * Checks the weekly grid against an independent count. A platform with a fixed clock binds a small
 * specification, the grid's view is built from the answers, and its cells are compared with the
 * shop ledger's days as summed by `date` and `awk`. The weeks run across a new year, where week
 * numbers are easiest to get wrong. Where the commands can't do this, that last comparison is left
 * out.
 */
import { execFileSync } from 'node:child_process'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildA2uiWeeklyGridWebView } from '../../../src/web_parts/board/blocks/weekly-grid/grid-view'
import { isWeeklyGrid } from '../../../src/web_parts/board/blocks/weekly-grid/read-plan'
import type { A2uiSurface } from '../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../company/people'
import type { Caller } from '../route'
import { type Platform, startPlatform } from '../start-platform'
import { bindPage } from './bind-page'
import { revenueCents, shopLedger } from './shop/shop-ledger'

// A Monday. The week 53 of 2026 is among the last weeks.
const NOW = Date.parse('2027-01-18T03:00:00Z')
/**
 * With the clock above, these are weeks 47 to 53 of 2026 and week 1 of 2027, which ends on
 * 2027-01-10.
 */
const WEEKS = 8

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, now: () => NOW })
})
afterAll(() => platform.stop())

/** The orders and sales of each week, by `date` and `awk`. Another `date` than GNU's can't tell the weeks. */
function gnuWeeks(days: readonly (readonly [string, number, number])[]): string[] | null {
  // The fields are week, orders and cents. Adding cents keeps the sums whole numbers.
  const sums =
    '{ orders[$1] += $2; cents[$1] += $3 } END { for (week in orders) print week, orders[week], cents[week] }'
  try {
    // `date` answers with one line per input line in the same order, so an index is enough to join
    // each week to its day again.
    const input = days.map(([date]) => `${date} 12:00`).join('\n')
    // `%G-%V` is the ISO year and week. 2027-01-01 gives `2026-53`; with the calendar year instead
    // of `%G`, that week would fall into two groups.
    const weeks = execFileSync('date', ['--utc', '--file=-', '+%G-%V'], { input, encoding: 'utf8', stdio: 'pipe' })
    const lines = weeks
      .trim()
      .split('\n')
      .map((week, index) => `${week} ${days[index]?.slice(1).join(' ')}`)
    // `awk` walks its arrays in no fixed order, so the lines are sorted here. Year first and
    // two-digit weeks make the order of text the order of time.
    return execFileSync('awk', [sums], { input: lines.join('\n'), encoding: 'utf8' })
      .trim()
      .split('\n')
      .sort()
  } catch {
    // Reached when a command is missing, or exits with an error because it doesn't know an option.
    return null
  }
}

test('a grid’s weeks are those of GNU date, and its figures are sums of the ledger', async () => {
  const data = (key: string) => ({ path: `/sources/${key}` })
  const row = (id: string, key: string, kind: 'count' | 'money' | 'rate', measure: string) =>
    ({ id, component: 'WeeklyGridRow', label: id, data: data(key), kind, measure }) as const
  // Orders and sales read the same source with different measures, while the other rows each have
  // their own. All rows thus share one set of columns but not one origin.
  const spec: A2uiSurface = {
    components: [
      {
        ...{ id: 'grid', component: 'WeeklyGrid', title: 'Weeks', weeks: WEEKS, compare: 'last_year' },
        children: ['orders', 'sales', 'transactions', 'ads', 'emails'],
      },
      row('orders', 'orders', 'count', 'orderCount'),
      row('sales', 'orders', 'money', 'grossRevenue'),
      row('transactions', 'visits', 'count', 'transactions'),
      row('ads', 'ads', 'money', 'total_sales'),
      row('emails', 'emails', 'rate', 'open_rate'),
    ],
    dataModel: {
      sources: {
        orders: { source: 'shopify.orders' },
        visits: { source: 'ga4.report' },
        ads: { source: 'triple_whale.summary' },
        emails: { source: 'klaviyo.revenue' },
      },
    },
  }
  const caller: Caller = { person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell, role: 'owner' }
  const bound = await bindPage(platform, caller, spec)
  const [grid] = spec.components.filter(isWeeklyGrid)
  if (!grid) throw new Error('The specification has no grid')
  const byId = new Map(spec.components.map((node) => [node.id, node]))
  const view = buildA2uiWeeklyGridWebView(grid, byId, spec, bound)

  // Triple Whale's Sunday isn't over on a Monday, and the other rows end with it.
  expect(view.columns.at(-1)?.weekEnd).toBe('2027-01-10')
  expect(view.rows.flatMap(({ cells }) => cells)).not.toContain('—')
  const [orders, sales, transactions, ads] = view.rows.map(({ cells }) => cells)
  // Two other sources must show the very same cells as the shop: its orders as transactions and
  // its revenue as total sales.
  expect(transactions).toEqual(orders)
  expect(ads).toEqual(sales)
  expect(view.rows[3]?.lastYear?.cells.filter((cell) => cell === '—')).toHaveLength(1) // 2025 has no week 53.

  // Starts on the first day of the first column, so the ledger's days are exactly those of the
  // grid.
  const days = shopLedger(platform).days({ start: view.columns[0]?.weekStart ?? '', end: '2027-01-10' })
  const expected = gnuWeeks(days.map((day) => [day.date, day.orders.length, revenueCents(day.orders)]))
  // Without a usable `date` the test ends here; the checks above have already run.
  if (!expected) return
  // Strips the currency sign and the commas between thousands. `€1,234.50` becomes `1234.50` and
  // then 123450 cents, rounded because the multiplication may leave a tiny fraction.
  const plain = (text = '') => text.replace(/[€,]/g, '')
  expect(expected.map((line) => line.split(' ').slice(1))).toEqual(
    view.columns.map((_, week) => [plain(orders?.[week]), String(Math.round(Number(plain(sales?.[week])) * 100))]),
  )
  // Cuts the week out of a line such as `2026-47 …`. The expected list shows that week 53 is there
  // and that week 1 follows it.
  expect(expected.map((line) => line.slice(5, 7))).toEqual(['47', '48', '49', '50', '51', '52', '53', '01'])
})
