/*
 * Tests the store cards both as plain functions over data and as a component rendered inside a
 * board provider and clicked. The fixtures are shared: four stores, two e-mail clients and a store
 * control, which `show` puts together before it returns the text of each list item. The tables
 * further down pin exact strings, for the change sentences, the client deltas and the sparkline
 * path.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { A2uiBoardProvider, type A2uiBoardValue } from '../../contract/board-context'
import type { StoreCardsChoice } from '../../controls/card-choices'
import type { StoreCardsKlaviyo } from '../../controls/view-choices'
import { klaviyoClientCardDelta, klaviyoClientCards } from '../clients/client-card-plan'
import { storeCardSparklinePath } from '../nodes/store-card-trend'
import { conciseChange, webShopifyStoreCards } from './store-card-plan'
import { A2uiStoreCards } from './store-cards'

const sold = { currency: 'EUR', lastCurrency: 'EUR', days: [{ date: '2026-03-01', revenue: 120, orders: 2 }] }
/**
 * Each store stands for one case: Hall sold, Studio sold earlier but not in this window, New never
 * sold, and Abroad has revenue without a single currency. Studio's `days` and `currency` must
 * follow the spread of `sold`, or its values would win.
 */
const STORES = [
  { id: 'hall', label: 'Hall', address: 'hall.example', clientId: 'c1', totals: { revenue: 120, orders: 2 }, ...sold },
  {
    id: 'studio',
    label: 'Studio',
    address: 'studio.example',
    clientId: 'c1',
    totals: { revenue: 0, orders: 0 },
    ...sold,
    days: [],
    currency: null,
  },
  {
    id: 'new',
    label: 'New',
    address: 'new.example',
    totals: { revenue: 0, orders: 0 },
    days: [],
    currency: null,
    lastCurrency: null,
  },
  { id: 'abroad', label: 'Abroad', address: null, totals: { revenue: 90, orders: 1 }, days: sold.days, currency: null },
]
/**
 * The default window covers two days; passing 2026-03-01 makes it a single day.
 */
const orders = (endDate = '2026-03-02') => ({
  byStore: { window: { startDate: '2026-03-01', endDate }, stores: STORES, total: { currencies: ['EUR'], days: [] } },
})
const client = (clientId: string, name: string, klaviyoRevenue: number) => {
  return { clientId, name, klaviyoRevenue, status: 'ok', currency: 'EUR', changes: { klaviyoRevenue: '−3.0%' } }
}
/**
 * Client c1 has two stores above, and c2 has none, so the one is shared and the other gets a card
 * of its own.
 */
const KLAVIYO: StoreCardsKlaviyo = {
  ...{ source: 'klaviyo.revenue', benchmark: 'last_year' },
  data: { clients: [client('c1', 'Hall', 61.4), client('c2', 'Clinic', 40)] },
}

const choices = ['hall.example', 'studio.example']
/**
 * `shown` is null, so the board starts on all stores and pressing Hall asks for Hall.
 */
const CHOICE: StoreCardsChoice = {
  ...{ controlKey: 'store', choices, shown: null },
  drawn: { kind: 'store', store: null, choices },
}

function show(board: Partial<A2uiBoardValue>, klaviyo: StoreCardsKlaviyo | null = null) {
  const value = { dashboardId: 'd', canEdit: false, selectedWeekStart: '2026-03-02', ...board }
  render(
    <A2uiBoardProvider value={value}>
      <A2uiStoreCards title="Stores" source="shopify.orders" data={orders()} choice={CHOICE} klaviyo={klaviyo} />
    </A2uiBoardProvider>,
  )
  return screen.getAllByRole('listitem').map(({ textContent }) => textContent ?? '')
}

test('a store that sold nothing yet, nothing lately, or in several currencies says so', () => {
  const [abroad, hall, studio, unsold] = ['abroad', 'hall', 'studio', 'new'].map((id) => {
    // The one-day window matters: with two days, Studio wouldn't get the single zero point that is
    // checked below.
    const plan = webShopifyStoreCards('shopify.orders', orders('2026-03-01'))
    return plan.kind === 'cards' ? plan.cards.find((card) => card.id === id) : undefined
  })
  expect(hall?.compactSales).toBe('€120')
  expect(abroad).toMatchObject({ sales: null, salesMissing: 'mixed_currency' })
  expect(unsold).toMatchObject({ sales: null, trend: null, emptyCaption: null, salesMissing: 'not_synced' })
  expect(studio).toMatchObject({ compactSales: '€0.00', change: '—', emptyCaption: 'No orders in this period' })
  // Studio has no days in its data, so this point can come only from the window's start date.
  expect(studio?.trend?.points).toEqual([{ label: '2026-03-01', value: 0 }])
  expect(webShopifyStoreCards('ga4.report', orders()).kind).toBe('none')
})

test('the stores of a client share its e-mail figure, and a client without a store has a card of its own', () => {
  const cards = show({}, KLAVIYO)
  // Hall and Studio both show the client's 61.4 as €61, each marked as a total for all stores.
  expect(cards.filter((text) => text.includes('€61') && text.includes('all stores'))).toHaveLength(2)
  // Client cards are drawn after the store cards, so Clinic comes last.
  expect(cards.at(-1)).toMatch(/Clinic.*€40.*▼ −3\.0% vs last year/)
})

test('a pressed card switches the board to its store, and waits for it', async () => {
  const setControl = vi.fn()
  show({ setControl })
  const card = screen.getByRole('button', { name: /Hall/ })
  await userEvent.click(card)
  expect(setControl).toHaveBeenCalledWith('store', { store: 'hall.example' })
  // The mock never hands the board a new choice, so the card goes on waiting. `getByText` throws
  // when the text is absent, which makes this line a check.
  within(card).getByText('Loading this store')
})

test('on a board that is only read, a pressed card says where to choose', async () => {
  const setControl = vi.fn()
  show({ readOnly: true, setControl })
  const card = screen.getByRole('button', { name: /Hall/ })
  await userEvent.click(card)
  expect(card.getAttribute('aria-description')).toMatch(/on the web/)
  expect(setControl).not.toHaveBeenCalled()
  // A card on a read-only board must not start waiting, since no answer would come to end it.
  expect(card.getAttribute('aria-busy')).toBeNull()
})

// The last row names no known benchmark, and so has to come back untouched.
test.each([
  ['▲ 12.5% vs the previous period', '▲ +12.5% vs prior'],
  ['▼ 3.0% vs last year', '▼ −3.0% vs last year'],
  ['→ 0.0% vs last year', '→ 0.0% vs last year'],
  ['No data for last year.', '— vs last year'],
  ['vs benchmark', 'vs benchmark'],
])('"%s" reads "%s" on a card', (change, text) => {
  expect(conciseChange(change)).toBe(text)
})

// Brackets and arrows are both read as a fall and end in the same "−3%". Text without a percentage
// gives no delta, hence the two undefined values.
test.each([
  ['+12.5%', 'up', '+12.5%'],
  ['(-3%)', 'down', '−3%'],
  ['▼ 3% vs last year', 'down', '−3%'],
  ['0.0%', 'flat', '0.0%'],
  ['new this month', undefined, undefined],
])('"%s" goes %s', (change, direction, percent) => {
  const delta = klaviyoClientCardDelta(change)
  expect([delta?.direction, delta?.percent]).toEqual([direction, percent])
})

// Vertical positions grow downwards in a path, so the high value sits at 2 and the low one at 30.
// Equal values stay on the bottom line, and a single one is stretched from edge to edge.
test.each([
  [[], ''],
  [[5], 'M1.0,30.0 L99.0,30.0'],
  [[1, 1, 1], 'M1.0,30.0 L50.0,30.0 L99.0,30.0'],
  [[0, 10], 'M1.0,30.0 L99.0,2.0'],
])('the line through %j', (values, path) => {
  expect(storeCardSparklinePath(values)).toBe(path)
})

test('client cards name their stores’ addresses, and say why there are none', () => {
  const plan = klaviyoClientCards('klaviyo.revenue', KLAVIYO.data, orders())
  // If the plan had no cards, the expression would be false and the comparison would fail, so the
  // kind is checked here too.
  expect(plan.kind === 'cards' && plan.cards.map(({ domain }) => domain)).toEqual([
    'hall.example, studio.example',
    null,
  ])
  // A null list means withheld, while one of the wrong type means that there is nothing to show.
  expect(klaviyoClientCards('klaviyo.revenue', { clients: null }).kind).toBe('withheld')
  expect(klaviyoClientCards('klaviyo.revenue', { clients: 'many' }).kind).toBe('none')
})
