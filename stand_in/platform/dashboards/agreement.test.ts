/*
 * Binds small pages through `bindPage` and compares sources that report the same things. Each read
 * makes a page with one entry, which follows a date control set to the given preset, and returns
 * that entry's data. All reads share one state with a fixed clock, so a preset means the same days
 * in each of them. The comparisons go from shop sales to the books, then to clients and tasks.
 */
import { expect, test } from 'vitest'
import { PEOPLE } from '../company/people'
import { createPlatformState } from '../state'
import { bindPage } from './bind-page'

type Amounts = readonly { readonly gmv: string }[]
type Shop = { totals: { gmv: string }; daily: Amounts; channels: Amounts; contentTypes: Amounts }
type Sums = { clientCount: number; mrrCents: number; arCents: number }
type Workload = { totals: Tasks; unmatched: Tasks; unassignedOpenTasks: number }
type Tasks = { openTasks: number }

test('cards about the same thing agree', async () => {
  const now = () => Date.parse('2026-03-11T10:00:00Z')
  const state = createPlatformState({ now, backendUrl: '', apiUrl: '', folder: '', options: {} })
  const caller = { person: PEOPLE.maren, workspace: state.company.workspaces.tidewell, role: 'owner' } as const
  // Each amount is rounded to whole cents before it is added, so the sums can be compared exactly:
  // "19.99" and "0.01" give 1999 + 1 = 2000.
  const cents = (amounts: Amounts) => amounts.reduce((sum, { gmv }) => sum + Math.round(Number(gmv) * 100), 0)
  const read = async (source: string, preset: string, params: Readonly<Record<string, unknown>> = {}) => {
    const { sources } = await bindPage(
      state,
      caller,
      {
        components: [{ id: 'root', component: 'Column' }],
        dataModel: { sources: { entry: { source, params, dependsOnControls: ['dates'] } } },
        controls: { dates: { kind: 'dateRange' } },
      },
      { dates: { preset } } as never, // As a stored choice.
    )
    // A failed or absent entry becomes null, and taking fields out of null throws, so the test
    // can't pass on missing data.
    return sources.entry?.ok ? sources.entry.data : null
  }

  for (const preset of ['last_7_days', 'last_90_days']) {
    const { totals, daily, channels, contentTypes } = (await read('tiktok_shop.performance', preset)) as Shop
    const gmv = cents([totals])
    expect(gmv).toBeGreaterThan(0)
    expect([daily, channels, contentTypes].map(cents)).toEqual([gmv, gmv, gmv])
  }
  const { totals } = (await read('shopify.orders', 'last_7_days')) as { totals: { grossRevenue: number } }
  const books = await read('quickbooks.report', 'last_7_days', { report: 'profit_and_loss' })
  // The report carries amounts as text with two decimals, so revenue of 1234.5 is looked for as
  // "1234.50" right after "Sales".
  expect(JSON.stringify(books)).toContain(`"Sales"},{"value":"${totals.grossRevenue.toFixed(2)}"`)
  const figure = async (source: string, params: object) =>
    ((await read(source, 'last_7_days', { ...params })) as { value: number }).value
  const line = (name: string) => figure('quickbooks.report', { report: 'profit_and_loss', line: name })
  // The metric is a percentage, not a fraction: net income of 25 on income of 200 must read as
  // 12.5.
  const margin = (100 * (await line('net_income'))) / (await line('income'))
  expect(await figure('financial.intelligence', { metric: 'margin' })).toBeCloseTo(margin)

  const { clients } = (await read('agency.clients', 'last_7_days')) as { clients: Sums[] }
  const { rows } = (await read('agency.client_rollup', 'last_7_days')) as { rows: Sums[] }
  const total = (list: readonly Sums[], key: keyof Sums) => list.reduce((sum, each) => sum + each[key], 0)
  expect(total(rows, 'clientCount')).toBe(clients.length)
  for (const key of ['mrrCents', 'arCents'] as const) expect(total(rows, key)).toBe(total(clients, key))

  const tasks = (await read('asana.workload', 'last_7_days')) as { value: number; rows: { openTasks: number }[] }
  const workload = (await read('workload.distribution', 'last_7_days')) as Workload
  // `tasks.value` also counts tasks without an assignee, while the rows leave them out. Rows of 5
  // and 3 with 2 unassigned tasks need a value of 10, and the matched and unmatched people must
  // then share the 8.
  const assigned = tasks.rows.reduce((sum, row) => sum + row.openTasks, 0)
  expect(assigned + workload.unassignedOpenTasks).toBe(tasks.value)
  expect(workload.totals.openTasks + workload.unmatched.openTasks).toBe(assigned)
})
