/*
 * Runs the account layout over one small board and checks which components it hides and how it
 * rewrites the section of stores. A helper binds that board to a view, a list of clients and an
 * e-mail payload, then keeps just the parts of the result that the tests compare. The tests cover
 * the merge of both sides, the cases that prevent it, and a board without clients.
 */
import { expect, test } from 'vitest'
import type { A2uiBound } from '../contract/bound-answer'
import type { A2uiComponent } from '../spec/catalogue/component-schema'
import { a2uiAccountLayoutOf, COMBINED_ACCOUNTS_CAPTION } from './account-layout'

type View = 'cro' | 'retention' | 'dual' | 'all'

const data = (key: string) => ({ data: { path: `/sources/${key}` } })
const figures = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, index): A2uiComponent => {
    return { id: `${prefix}${index}`, component: 'MetricCard', title: 'Figure', ...data('orders') }
  })
const ids = (nodes: readonly A2uiComponent[]) => nodes.map(({ id }) => id)
/**
 * The counts must be exactly five and four: the layout merges two rows only when each has its own
 * fixed number of metric cards.
 */
const [STORE, EMAIL] = [figures('s', 5), figures('e', 4)]

/**
 * Two sections have the view 'retention', and the layout pairs the stores with the first one under
 * the same parent, so 'emails' must come before 'clients'. The line chart has to be split by
 * client, or the sections wouldn't merge.
 */
const BOARD: readonly A2uiComponent[] = [
  { id: 'root', component: 'Column', children: ['stores', 'emails', 'cards', 'clients'] },
  { id: 'stores', component: 'Section', title: 'Stores', caption: 'Own', view: 'cro', children: ['store-row', 'more'] },
  { id: 'store-row', component: 'Row', children: ids(STORE) },
  ...STORE,
  { id: 'more', component: 'Text', text: 'More' },
  { id: 'emails', component: 'Section', view: 'retention', children: ['email-row', 'note', 'lines'] },
  { id: 'email-row', component: 'Row', children: ids(EMAIL) },
  ...EMAIL,
  { id: 'note', component: 'Text', text: 'Note' },
  {
    ...{ id: 'lines', component: 'LineChart', title: 'Lines', ...data('emails') },
    ...{ measures: ['klaviyo_revenue'], groupBy: 'day', series: 'client' },
  },
  { id: 'cards', component: 'StoreCards', title: 'Stores', ...data('orders') },
  { id: 'clients', component: 'Section', view: 'retention', children: ['client-cards'] },
  { id: 'client-cards', component: 'KlaviyoClientCards', title: 'Clients', ...data('emails') },
]

const store = { id: 's', label: 'Hall', days: [], totals: { revenue: 0, orders: 0 } }
const byStore = {
  window: { startDate: '2026-03-01', endDate: '2026-03-02' },
  ...{ stores: [store], total: { currencies: [], days: [] } },
}

function layoutOf(view: View, emails: unknown = { clients: [] }, board = BOARD, clients = [{ id: 'c', name: 'Hall' }]) {
  const bound: A2uiBound = {
    sources: { orders: { ok: true, data: { byStore } }, emails: { ok: true, data: emails } },
    controls: { view: { kind: 'view', view, clients } },
  }
  const { components, hidden } = a2uiAccountLayoutOf(board, bound)
  const section = components.find(({ id }) => id === 'stores')
  const row = components.find(({ id }) => id === 'store-row')
  return {
    hidden: [...hidden],
    caption: section?.component === 'Section' && section.caption,
    children: section?.component === 'Section' && section.children,
    figures: row?.component === 'Row' && row.children.length,
  }
}

test.each([
  ['dual', COMBINED_ACCOUNTS_CAPTION],
  ['all', 'Own'],
] as const)('the view "%s" tells stores and e-mails as one', (view, caption) => {
  // Hidden ids come in the order they were added: the cards, their emptied section, then the
  // merged e-mails. The nine figures are 5 + 4, and the note moves over while the line chart
  // doesn't.
  expect(layoutOf(view)).toEqual({
    hidden: ['client-cards', 'clients', 'emails'],
    caption,
    children: ['store-row', 'more', 'note'],
    figures: 9,
  })
})

test('nothing is folded in one side’s own view, beside another chart, or over a reason', () => {
  expect(layoutOf('cro')).toMatchObject({ hidden: ['emails', 'clients'], figures: 5 })
  const withBars = BOARD.map(
    (node): A2uiComponent =>
      node.id === 'note'
        ? { id: 'note', component: 'BarChart', title: 'Bars', metric: 'm', groupBy: 'g', ...data('x') }
        : node,
  )
  // A bar chart among the e-mails stops the merge, yet the client cards still fold because that
  // step runs first.
  expect(layoutOf('dual', { clients: [] }, withBars)).toMatchObject({ hidden: ['client-cards', 'clients'], figures: 5 })
  const setup = { setup: { state: 'off', line: 'Connect it.', href: '/', label: 'Connect' } }
  // A payload with a setup step instead of cards keeps the client cards, while the two sections
  // still merge.
  expect(layoutOf('dual', setup).hidden).toEqual(['emails'])
})

test('without any client the stores stay, and without stores nothing does', () => {
  expect(layoutOf('all', { clients: [] }, BOARD, []).hidden).toEqual(['emails', 'clients'])
  const withoutCards = BOARD.filter(({ id }) => id !== 'cards')
  // The same empty client list hides the stores once no StoreCards block lists any.
  expect(layoutOf('all', { clients: [] }, withoutCards, []).hidden).toEqual(['stores', 'emails', 'clients'])
})
