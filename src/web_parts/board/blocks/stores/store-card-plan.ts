/*
 * Works out what the store cards say, without drawing anything. The shared Shopify plan comes
 * first, and cards of stores with no revenue are then corrected from the split by store. The
 * finished cards decide how e-mail clients are divided: one whose `clientId` is on a card gives a
 * figure to that card, and the others get cards of their own. Change sentences are shortened
 * separately, when a card is drawn.
 */
import { A2UI_COMPACT_COMPARISON_VS } from '../../charts/changes/comparison'
import { A2UI_BENCHMARKS } from '../../contract/control-values'
import { A2UI_VIEW_KLAVIYO_SOURCE } from '../../controls/view-choices'
import {
  extractKlaviyoRevenueClients,
  klaviyoRevenueRowAccess,
  klaviyoRevenueTableCell,
} from '../../data/klaviyo/klaviyo-revenue'
import { type ShopifyStoreCard, type ShopifyStoreCards, shopifyStoreCards } from '../../data/shopify/store-cards'
import type { SourceAccessNote } from '../../data/sources/source-access-note'
import { COMPARISON_COPY } from '../../series/comparison/comparison-copy'
import {
  readShopifyOrdersByStore,
  type ShopifyOrdersStoreSplit,
  type ShopifyStoreLine,
} from '../../series/stores/store-split'
import { compactKlaviyoRevenue, type KlaviyoClientCard, klaviyoClientCards } from '../clients/client-card-plan'

/** What the cards of an agency's stores say. */

const STORE_CARD_KLAVIYO_LABEL = 'Klaviyo revenue'
/** The client has several stores here, and all of them show its one figure. */
const STORE_CARD_KLAVIYO_CLIENT_TOTAL_LABEL = 'Klaviyo, all stores'
const NO_CHANGE = '—'

export type StoreKlaviyoFigure = {
  /** Nothing when the revenue is unknown. */
  readonly text: string | null
  readonly label: string
  readonly change: string | null
  /** The share of the store's revenue. */
  readonly owned: string | null
  readonly note: string | null
  readonly access: SourceAccessNote | null
}

/** The cards, told apart by whether a store sold nothing in these days or nothing ever. */
export function webShopifyStoreCards(source: string, data: unknown): ShopifyStoreCards {
  const plan = shopifyStoreCards(source, data)
  const split = plan.kind === 'cards' ? readShopifyOrdersByStore(data) : null
  // A plan without cards, or data that holds no split by store, goes back as it came.
  if (plan.kind !== 'cards' || !split) return plan
  const stores = new Map(split.stores?.map((store) => [store.id, store]))
  return {
    ...plan,
    cards: plan.cards.map((card) => {
      const store = stores.get(card.id)
      return store ? withQuietStore(card, store, split.window) : card
    }),
  }
}

function withQuietStore(
  given: ShopifyStoreCard,
  store: ShopifyStoreLine,
  { startDate, endDate }: ShopifyOrdersStoreSplit['window'],
): ShopifyStoreCard {
  const { totals, currency, lastCurrency } = store
  const card = totals.orders === 0 ? { ...given, change: NO_CHANGE } : given
  // The test for null is strict: a store whose line lacks `lastCurrency` isn't taken for one that
  // never sold.
  if (totals.orders === 0 && !currency && lastCurrency === null) {
    const nothing = { sales: null, compactSales: null, emptyCaption: null, trend: null }
    return { ...card, ...nothing, salesMissing: 'not_synced' }
  }
  // Orders worth nothing also pass this line, so a store with two free orders gets the zero
  // treatment below but keeps its change.
  if (totals.revenue !== 0) return card
  const money = currency ?? lastCurrency ?? null
  // A one-day window may leave the card without a trend. A single point at zero is made from its
  // date, provided that there is a currency to label it with and a sales text.
  const isSingleDay = startDate === endDate && card.trend === null && money !== null && card.sales !== null
  const point = { label: startDate, value: 0 }
  const trend = isSingleDay
    ? ({ points: [point], isMoney: true, currency: money, unit: null, grain: 'day' } as const)
    : card.trend
  // The compact text takes the full one, so a zero reads "€0.00".
  return { ...card, compactSales: card.sales, trend }
}

/** The e-mail revenue of each store's client, by the id of the store's card. */
export function storeCardKlaviyoFigures(
  cards: readonly ShopifyStoreCard[],
  source: string,
  data: unknown,
): ReadonlyMap<string, StoreKlaviyoFigure> {
  const listed = source === A2UI_VIEW_KLAVIYO_SOURCE ? extractKlaviyoRevenueClients(data) : null
  const clients = new Map(listed?.map((client) => [client.clientId, client]))
  const storeCounts = new Map<string | null, number>()
  // Counts the stores of each client among these cards. Two stores of client c1 give 2, and both
  // cards then carry the "all stores" label, because the figure belongs to the client and isn't
  // divided.
  for (const { clientId } of cards) storeCounts.set(clientId, (storeCounts.get(clientId) ?? 0) + 1)
  const figures = cards.flatMap((card) => {
    const client = clients.get(card.clientId ?? '')
    if (!client) return []
    const revenue = klaviyoRevenueTableCell(client, 'klaviyoRevenue')
    const isShared = (storeCounts.get(card.clientId) ?? 0) > 1
    // The compact text is used only where the table has a text at all; where it has none, its
    // tooltip becomes the note that says why.
    const figure: StoreKlaviyoFigure = {
      text: revenue.text && (compactKlaviyoRevenue(client) ?? revenue.text),
      label: isShared ? STORE_CARD_KLAVIYO_CLIENT_TOTAL_LABEL : STORE_CARD_KLAVIYO_LABEL,
      change: revenue.change,
      owned: klaviyoRevenueTableCell(client, 'ownedPct').text,
      note: revenue.text ? null : revenue.tooltip,
      access: klaviyoRevenueRowAccess(client),
    }
    return [[card.id, figure] as const]
  })
  return new Map(figures)
}

/** The clients that no store belongs to. */
export function storeCardKlaviyoOnlyClients(
  cards: readonly ShopifyStoreCard[],
  source: string,
  data: unknown,
): readonly KlaviyoClientCard[] {
  const plan = klaviyoClientCards(source, data)
  const withStore = new Set(cards.map(({ clientId }) => clientId))
  return plan.kind === 'cards' ? plan.cards.filter(({ id }) => !withStore.has(id)) : []
}

/** "▲ +12.5% vs prior" for "▲ 12.5% vs the previous period". */
export function conciseChange(change: string): string {
  for (const benchmark of A2UI_BENCHMARKS) {
    const short = A2UI_COMPACT_COMPARISON_VS[benchmark]
    const tail = COMPARISON_COPY.vsBenchmark(benchmark)
    if (change === COMPARISON_COPY.benchmarkNoData(benchmark)) return `— ${short}`
    // "▲ 12.5% vs the previous period" loses its tail, leaving "▲ 12.5% ", and gains "vs prior".
    // The sign is then put before the digit: "▲ +12.5% vs prior".
    if (change.endsWith(tail)) {
      const shortened = change.slice(0, -tail.length) + short
      // The lookahead needs a digit right after the arrow, so text that already has a sign doesn't
      // get a second one.
      return shortened.replace(/^▲ (?=\d)/, '▲ +').replace(/^▼ (?=\d)/, '▼ −')
    }
  }
  return change
}
