/*
 * Writes the sentences that tell a reader which store lines are missing and when a total is
 * partial. It plans the lines with `planStoreLines`, as the chart's series do, so both speak of
 * the same stores. For a rate, the notes on unread traffic come from `notesOfRate`, which can also
 * silence all notes by returning null.
 */
import { isShopifyOrdersMeasureId } from '../../data/measures/shopify-orders-measures'
import { isShopifyOrdersStoreRateMeasure, rateWords, SHOPIFY_ORDERS_SOURCE_ID } from './store-measures'
import { planStoreLines, type StorePlan } from './store-plan'
import {
  carriesTraffic,
  SHOPIFY_ORDERS_REPORTS_PERMISSION_NOTE,
  storeDrawsRate,
  totalTraffic,
  trafficHasRate,
  trafficRateIsPartial,
} from './store-rates'
import {
  readShopifyOrdersByStore,
  type ShopifyOrdersStoreRate,
  type ShopifyOrdersStoreSplit,
  type ShopifyStoreLine,
} from './store-split'

/** What the lines of the stores leave out. A chart that refuses has no notes. */
export function shopifyOrdersStoreNotes(source: string, data: unknown, measures: readonly string[]): readonly string[] {
  const split = source === SHOPIFY_ORDERS_SOURCE_ID ? readShopifyOrdersByStore(data) : null
  const name = measures.map((measure) => measure.trim()).find(Boolean)
  if (!split || !name) return []
  const rate = isShopifyOrdersStoreRateMeasure(name) ? name : null
  // Rates are planned by orders, as in `storeRateSeries`. Planning them differently here could
  // name stores that the chart does draw.
  const measure = rate ? 'orders' : name
  if (!isShopifyOrdersMeasureId(measure) || (rate && !carriesTraffic(split))) return []
  const plan = planStoreLines(split, measure)
  const rateNotes = rate ? notesOfRate(split, plan, rate) : []
  // An empty list from `notesOfRate` only means that the rate adds nothing, and the other notes
  // still follow. Null means there is no chart to annotate.
  if (plan.refusal || !rateNotes) return []

  const { drawn, omitted, mixedCurrency, quiet, drawsTotal, totalRefused, withheld } = plan
  const ownLines = "Each store's own line isn't shown in a shared view"
  // With 12 drawn and 3 omitted this reads "12 stores with the most orders of 15". Stores left out
  // for their currency aren't in that count.
  const most = `Showing the ${drawn.length} stores with the most orders of ${drawn.length + omitted}`
  return [
    ...(withheld ? [drawsTotal ? `${ownLines} — the dashed line is all of them together.` : `${ownLines}.`] : []),
    ...(totalRefused ? [totalRefused] : []),
    ...rateNotes,
    ...mixedCurrency.map(
      ({ label }) => `${label} took payments in more than one currency in this period, so its line is left out.`,
    ),
    ...quiet.map(
      ({ label }) =>
        `${label} had no sales in this period, and these stores sell in different currencies, so its flat line has no scale to sit on and is left out.`,
    ),
    ...(omitted > 0 ? [drawsTotal ? `${most}; the total line counts all of them.` : `${most}.`] : []),
  ]
}

/** Nothing when no line has the rate: the chart itself says why. */
function notesOfRate(
  split: ShopifyOrdersStoreSplit,
  { drawn, drawsTotal }: StorePlan,
  measure: ShopifyOrdersStoreRate,
): readonly string[] | null {
  const traffic = totalTraffic(split)
  const unread = drawn.filter((store) => !storeDrawsRate(store, measure))
  const hasTotalRate = drawsTotal && trafficHasRate(traffic, measure)
  // The first check matters in a shared view, where no store is drawn: 0 unread of 0 drawn would
  // otherwise pass for "all unread".
  if (unread.length > 0 && unread.length === drawn.length && !hasTotalRate) return null
  const notes = unread.map((store) => unreadNote(store, measure))
  if (!drawsTotal) return notes
  // Unread sessions take precedence over missing bounce figures, so at most one sentence about a
  // partial total is added.
  if (split.total.trafficPartial || unread.some(({ trafficState }) => trafficState)) {
    return [...notes, 'The total is partial: it counts only the stores whose sessions could be read.']
  }
  // No unread store has a `trafficState` at this point, so what is missing can only be bounce
  // figures.
  return unread.length > 0 || trafficRateIsPartial(traffic, measure)
    ? [...notes, 'The total is partial: its bounce rate counts only the stores Shopify sent one for.']
    : notes
}

function unreadNote({ label, trafficState }: ShopifyStoreLine, measure: ShopifyOrdersStoreRate): string {
  if (trafficState === 'reports_permission_needed') {
    return `${label}: ${SHOPIFY_ORDERS_REPORTS_PERMISSION_NOTE}. Reconnect the store and allow its reports to see its ${rateWords(measure)}.`
  }
  // A store without a `trafficState` is unread only through the bounce check of `storeDrawsRate`,
  // which is why the last sentence can name the bounce rate.
  return trafficState === 'unavailable'
    ? `${label}: its sessions couldn't be read just now, so its line is left out.`
    : `${label}: Shopify didn't send its bounce rate, so its line is left out.`
}
