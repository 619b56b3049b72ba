import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { webBoard as Board } from './web-board'

const leaf = { source: 'ga4.report' }
const badge = (id: string) => ({ id, component: 'Text', text: `card ${id}` })
const figure = (id: string) => ({
  id,
  component: 'MetricCard',
  title: `Figure ${id}`,
  data: { path: `/sources/${id}` },
})

type Sources = Readonly<Record<string, object>>

function draw(components: readonly { readonly id: string }[], sources: Sources, more: object = {}) {
  const root = { id: 'root', component: 'Column', children: components.map(({ id }) => id) }
  const entries = Object.fromEntries(['failed', 'withheld', 'missing', 'calculated'].map((key) => [key, leaf]))
  const terms = { op: 'add', of: [leaf, leaf] }
  const spec = {
    components: [root, ...components],
    dataModel: { sources: { ...entries, calculated: { derive: terms } } },
  }
  const page = { format: 'a2ui', spec, bound: { sources } }
  return { weekStart: '2026-03-09', page, controlValues: null, theme: null, brand: null, ...more }
}

function show(drawn: unknown) {
  const board = (content: unknown) => (
    <Board
      content={{ kind: 'layout', draw: content, dashboardId: 'd1' }}
      workspaceId="w1"
      fallback="the area’s own rows"
    />
  )
  const { rerender, container } = render(board(drawn))
  return { container, again: (next: unknown) => rerender(board(next)) }
}

test('a card says why it has no figures, and one that is withheld leaves no trace', async () => {
  const cards = ['failed', 'withheld', 'missing', 'calculated'].map(figure)
  const { container } = show(
    draw(cards, {
      failed: { ok: false, error: 'The shop didn’t answer.' },
      withheld: { ok: false, error: 'access_denied' },
      calculated: { ok: true, data: { value: 'many' } },
    }),
  )
  await screen.findByText('The shop didn’t answer.')
  screen.getByText('No data.')
  screen.getByText('This calculation could not be read.')
  expect(screen.queryByText('Figure withheld')).toBeNull()
  expect(container.querySelectorAll('[data-tile-cell]')).toHaveLength(3)
})

test.each([
  { name: 'no envelope', drawn: { page: {} } },
  { name: 'an unknown component', drawn: draw([{ ...badge('a'), component: 'Hologram' } as never], {}) },
  { name: 'no data', drawn: draw([badge('a')], [] as never) },
  { name: 'a broken older page', drawn: { ...draw([], {}), page: { format: 'blocks', spec: {}, bound: [] } } },
])('$name: the area shows its own rows', ({ drawn }) => {
  show(drawn)
  screen.getByText('the area’s own rows')
})

test('an older page needs no format, and no board needs a theme or control values', () => {
  const page = { spec: { blocks: [{ kind: 'text', text: 'Older words' }] }, bound: [{ ok: true }] }
  show({ weekStart: '2026-03-09', page })
  screen.getByText('Older words')
})

test('a card that crashes costs itself alone, and is tried again with the next data', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const broken = {
    get derived() {
      throw new Error('broken')
    },
  }
  const cards = [badge('a'), figure('failed')]
  const { again } = show(draw(cards, { failed: { ok: true, data: broken } }))
  await screen.findByText('This card couldn’t be shown.')
  await screen.findByText('card a')
  again(draw(cards, { failed: { ok: false, error: 'The shop didn’t answer.' } }))
  await screen.findByText('The shop didn’t answer.')
})

test('cards over one file tell the total of the table that folds its rows', async () => {
  const columns = ['Project', 'Level', 'Hours', 'Fee'].map((label) => {
    return { key: label.toLowerCase(), label, type: ['Hours', 'Fee'].includes(label) ? 'number' : 'string' }
  })
  const row = (project: string, level: string, hours: number) => ({ project, level, hours, fee: hours * 9 })
  const rows = [row('Hall', 'Project', 30), row('Hall', 'Task', 10), row('Hall', 'Task', 20), row('Barn', 'Task', 12)]
  const data = { path: '/sources/hours' }
  const cards = [
    { id: 'figure', component: 'MetricCard', title: 'Figure', data, column: 'Hours', aggregate: 'total' },
    { id: 'bars', component: 'BarChart', title: 'Bars', data, metric: 'Hours', groupBy: 'Project' },
    { id: 'heat', component: 'Heatmap', title: 'Heat', data, metric: 'Hours', rowBy: 'Project', columnBy: 'Level' },
    { id: 'dots', component: 'ScatterChart', title: 'Dots', data, measures: ['Hours', 'Fee'], groupBy: 'Level' },
    { id: 'halls', component: 'ScatterChart', title: 'Halls', data, measures: ['Hours', 'Fee'], groupBy: 'Project' },
    {
      ...{ id: 'table', component: 'DataTable', title: 'Table', data, totals: ['Hours'] },
      rowGroups: { by: 'Project', parent: { column: 'Level', in: ['Project'] } },
    },
  ]
  const drawn = draw(cards, { hours: { ok: true, data: { dataset: { columns, rows } } } })
  Object.assign(drawn.page.spec.dataModel.sources, { hours: { source: 'dataset.user' } })
  const { container } = show(drawn)
  await screen.findByText('Total Hours · all 3 rows')
  await waitFor(() => expect(container.querySelector('tfoot')?.textContent).toContain('42'))
  await waitFor(() => expect(screen.getAllByText(/^42/).length).toBeGreaterThanOrEqual(3))
  await screen.findByText(/Project: Hall, Level: Task, Hours: 30/)
  await screen.findByText(/^Hall · Hours: 30/)
  expect(container.textContent).not.toMatch(/blank|left out/)
})

test('a card opens large, with the same content and theme', async () => {
  const chart = { id: 'failed', component: 'PieChart', title: 'Shares', metric: 'm', groupBy: 'g', open: true }
  const sources = { failed: { ok: false, error: 'No answer.' } }
  show(draw([{ ...chart, data: { path: '/sources/failed' } } as never], sources, { theme: 'ocean' }))
  await userEvent.click(await screen.findByRole('button', { name: 'Open Shares' }))
  const card = within(screen.getByRole('dialog', { name: 'Shares' })).getByText('No answer.')
  expect(card.closest('[data-board-palette="ocean"]')).not.toBeNull()
  await waitFor(() => expect(screen.queryByText('Loading the board…')).toBeNull())
})

test('what a reader ticked stays when the board is read again', async () => {
  const tile = (id: string, more: object = {}) => ({ ...figure(id), shows: `${id}-chart`, ...more })
  const chart = (id: string) => {
    return {
      ...figure(id),
      id: `${id}-chart`,
      component: 'TrendChart',
      title: `Chart ${id}`,
      metric: 'm',
      groupBy: 'day',
    }
  }
  const board = draw([tile('failed', { shown: true }), tile('missing'), chart('failed'), chart('missing')], {
    failed: { ok: false, error: 'No answer.' },
    missing: { ok: false, error: 'No answer.' },
  })
  const { again } = show(board)
  await userEvent.click(await screen.findByRole('checkbox', { name: 'Figure missing' }))
  await userEvent.click(screen.getByRole('checkbox', { name: 'Figure failed' }))
  again(structuredClone(board))
  expect(screen.queryByText('Chart failed')).toBeNull()
  await screen.findByText('Chart missing')
})

test('a promotion that lacks a cell keeps the others under their headers', () => {
  const columns = ['promotion', 'starts', 'discount'].map((key) => ({ key, label: key, type: 'text' }))
  const cells = [{ key: 'discount', text: '15%' }, { key: 'promotion', text: 'Panels' }, { key: 'starts' }]
  const board = {
    ...{ header: 'Shop', kpis: [{ id: 'all', label: 'All', value: '1' }, { id: 'broken' }] },
    table: { columns, rows: [{ rowId: 'panels', cells, status: 'Running' }] },
  }
  const draw = { tracker: { state: 'ready', board } }
  render(<Board content={{ kind: 'promo_tracker', draw }} workspaceId="w" fallback="unreadable" />)
  const row = screen.getByRole('row', { name: /Panels/ })
  expect(
    within(row)
      .getAllByRole('cell')
      .map((cell) => cell.textContent),
  ).toEqual(['Panels', '', '15%'])
})
