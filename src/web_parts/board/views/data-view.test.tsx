import { cleanup, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeAll, expect, test } from 'vitest'
import { PEOPLE } from '../../../../stand_in/platform/company/people'
import { bindPage } from '../../../../stand_in/platform/dashboards/bind-page'
import { createPlatformState } from '../../../../stand_in/platform/state'
import { FIRST_SEED } from '../../../../tests/first-seed'
import type { DataViewKind } from '../contract/chart-fallback'
import { SOURCE_REGISTRY } from '../data/registry/source-registry'
import { DataView } from './data-view'
import { preloadSourceViews } from './data-view-body'

const SOURCES = Object.keys(SOURCE_REGISTRY)
const KINDS: readonly DataViewKind[] = ['metric', 'table', 'trend', 'sparkline', 'area', 'bar', 'pie', 'donut']
const DAMAGE = [undefined, null, '', 'constructor', '2026-02-30', '1e5', -1, 0.5, 1e300, true, [], [null], {}]
const DAMAGED_PER_KIND = 5

beforeAll(() => preloadSourceViews(SOURCES))
afterEach(cleanup)

/** What the local platform answers for each source, as figure and as table. */
async function soundPayloads() {
  const given = { now: () => Date.parse('2026-03-11T10:00:00Z'), backendUrl: '', apiUrl: '', folder: '', options: {} }
  const state = createPlatformState(given)
  const caller = { person: PEOPLE.maren, workspace: state.company.workspaces.tidewell, role: 'owner' } as const
  const params = {
    ...{ report: 'profit_and_loss', metrics: ['sessions'], dimensions: ['country'] },
    client: 'Sundial Hotels',
  }
  const entries = SOURCES.flatMap((source) =>
    ['MetricCard', 'DataTable'].map((component) => [`${component} ${source}`, { source, params }, component] as const),
  )
  const { sources } = await bindPage(state, caller, {
    components: entries.map(([key, , component]) => ({ id: key, component, data: { path: `/sources/${key}` } })),
    dataModel: { sources: Object.fromEntries(entries.map(([key, entry]) => [key, entry])) },
  })
  return entries.flatMap(([key, { source }]) => {
    const answer = sources[key]
    return answer?.ok ? [{ source, data: answer.data }] : []
  })
}

test('no payload breaks a card', async () => {
  let state = FIRST_SEED
  const next = (below: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    return (state >> 8) % below
  }
  /** With one of its parts replaced. */
  function damaged(value: unknown): unknown {
    const keys = typeof value === 'object' && value !== null ? Object.keys(value) : []
    const key = keys[next(Math.max(1, keys.length))]
    if (key === undefined || next(4) === 0) return DAMAGE[next(DAMAGE.length)]
    if (Array.isArray(value)) return value.slice(0, 20).with(Number(key) % 20, damaged(value[Number(key)]))
    return { ...value, [key]: damaged(Reflect.get(Object(value), key)) }
  }
  const payloads = await soundPayloads()
  expect(new Set(payloads.map(({ source }) => source)).size).toBeGreaterThan(30)
  for (const { source, data } of payloads) {
    for (const kind of KINDS) {
      for (let count = 0; count < DAMAGED_PER_KIND; count += 1) {
        const payload = count === 0 ? data : damaged(data)
        const { container, unmount } = render(<DataView kind={kind} source={source} data={payload} title="Card" />)
        const about = `seed ${FIRST_SEED}: ${kind} of ${source}, ${JSON.stringify(payload)?.slice(0, 500)}`
        expect(container.textContent, about).not.toMatch(/NaN|undefined|\[object/)
        expect(container.textContent?.length, about).toBeGreaterThan('Card'.length)
        unmount()
      }
    }
  }
})

const CLIENTS = {
  clients: [
    { name: 'Hall', status: 'green', mrrCents: 100_000, arCents: 50_000 },
    { name: 'School', status: 'red', mrrCents: 300_000, arCents: 30_000, arDaysOverdue: 40 },
    { name: 'School', status: 'blue' },
  ],
}
const rowTexts = () =>
  within(screen.getByRole('table'))
    .getAllByRole('row')
    .map((row) => row.textContent)

test('a table of cents has rates and totals in whole units, and sorts by its headers', async () => {
  const rates = [{ label: 'AR by fee', numerator: 'AR', denominator: 'MRR' }]
  const card = { kind: 'table', source: 'agency.clients', data: CLIENTS, columns: ['mrrCents'], rates } as const
  const { rerender } = render(<DataView {...card} totals={['MRR', 'AR by fee']} />)
  expect(rowTexts()).toEqual(['ClientMRRAR by fee', 'Hall$1,000.000.50', 'School$3,000.000.10', 'Total $4,000.000.20'])
  await userEvent.click(screen.getByRole('button', { name: 'MRR' }))
  expect(rowTexts()[1]).toBe('School$3,000.000.10')
  rerender(<DataView {...card} sortBy="AR" order="desc" limit={1} />)
  expect(rowTexts().slice(1)).toEqual(['Hall$1,000.000.50'])
})

test.each([
  [
    'a chart over rows',
    'hubspot.crm',
    { rows: [{ id: 1, name: 'Roof' }] },
    'Shown as a table: it has no figures over time.',
  ],
  [
    'a chart over a figure',
    'predictive.churn_risk',
    { confidence: 'full', atRisk: 1, total: 8 },
    /^This data can't be drawn/,
  ],
  ['a payload of another source', 'shopify.orders', { totals: 3 }, 'Shopify orders: these figures couldn’t be read.'],
])('says why there is no chart: %s', (_name, source, data, sentence) => {
  render(<DataView kind="trend" source={source} data={data} title="Card" />)
  expect(screen.getByText(sentence)).toBeTruthy()
})

test('only a safe address is a link', () => {
  const rows = ['javascript:alert(1)', 'https://example.com/1'].map((url, index) => ({ name: `Row ${index}`, url }))
  render(<DataView kind="table" source="linear.issues" data={{ rows }} title="Issues" />)
  expect(screen.getAllByRole('link').map((link) => link.textContent)).toEqual(['Row 1'])
})
