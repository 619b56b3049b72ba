/*
 * Draws the bounce or conversion rate of each store, with a total where the plan wants one, and
 * answers for the notes which stores have a rate to draw. `storeRateSeries` plans the lines, drops
 * stores whose rate can't be read, and refuses when neither a store nor the total has one and a
 * reason is known. Visits are then grouped into the same buckets for each line, and
 * `combinedStoreRate` gets all the days of a bucket at once. A missing bounce count stays null
 * throughout, apart from a count of 0.
 */
import { roundRatio } from '../../../kit/rounding'
import type { MeasureAxisSeries, MeasureSeries, MeasureSlice, SeriesRefusal } from '../categories/category-series'
import { SHOPIFY_ORDERS_STORE_PARTIAL_TOTAL_LABEL, SHOPIFY_ORDERS_STORE_TOTAL_LABEL } from '../chart-texts'
import { groupBy } from '../group-by'
import { calendarDays } from '../weeks/calendar-days'
import { bucketAxis, type StoreBucket, shopifyOrdersStoreBuckets } from './store-buckets'
import { rateWords } from './store-measures'
import { planStoreLines } from './store-plan'
import {
  combinedStoreRate,
  SHOPIFY_ORDERS_STORE_RATE_DECIMALS,
  type ShopifyOrdersStoreRate,
  type ShopifyOrdersStoreSplit,
  type ShopifyStoreLine,
  type StoreTrafficDay,
} from './store-split'

/** The rates of the stores' visits. A total that misses some of them says so. */

export const SHOPIFY_ORDERS_REPORTS_PERMISSION_NOTE = 'Reports permission needed'

export function storeRateSeries(
  split: ShopifyOrdersStoreSplit,
  measure: ShopifyOrdersStoreRate,
): MeasureAxisSeries | SeriesRefusal | null {
  const days = calendarDays(split.window.startDate, split.window.endDate)
  // Null means that the window gave no list of days, so there is no axis to draw on.
  if (!days) return null
  const refuse = (reason: string): SeriesRefusal => ({ kind: 'refusal', code: 'unknown-measure', reason })
  if (!carriesTraffic(split)) {
    return refuse(`No session figures were read for these stores, so their ${rateWords(measure)} can't be drawn.`)
  }
  // No money, so currencies don't matter.
  const { drawn, drawsTotal } = planStoreLines(split, 'orders')
  // Stores dropped here are explained by `shopifyOrdersStoreNotes`, which applies the same test.
  const readable = drawn.filter((store) => storeDrawsRate(store, measure))
  const traffic = totalTraffic(split)
  // Without a known reason the chart is still drawn, even if its lines have no points. That is the
  // case for stores that simply had no visits.
  if (readable.length === 0 && !(drawsTotal && trafficHasRate(traffic, measure))) {
    const reason = noRateReason(drawn, measure)
    if (reason) return refuse(reason)
  }

  const { buckets } = shopifyOrdersStoreBuckets(days)
  const lineOf = (name: string, visits: readonly StoreTrafficDay[]): MeasureSeries => ({
    measure: name,
    slices: rateSlices(buckets, visits, measure),
    ...{ format: 'percent', currency: null, unit: null },
    decimals: SHOPIFY_ORDERS_STORE_RATE_DECIMALS,
    zeroIsReading: true,
  })
  // Any one of three things makes the total partial: the payload says so, a drawn store can't be
  // read, or some visits lack a bounce figure. With 3 of 4 drawn stores readable, the total gets
  // the partial label.
  const isPartial =
    split.total.trafficPartial || readable.length < drawn.length || trafficRateIsPartial(traffic, measure)
  const totalLabel = isPartial ? SHOPIFY_ORDERS_STORE_PARTIAL_TOTAL_LABEL : SHOPIFY_ORDERS_STORE_TOTAL_LABEL
  return {
    kind: 'series',
    ...bucketAxis(buckets),
    series: [
      ...readable.map((store) => lineOf(store.label, store.traffic ?? [])),
      ...(drawsTotal ? [{ ...lineOf(totalLabel, traffic), role: 'total' as const }] : []),
    ],
    ...{ omitted: 0, zerosOmitted: 0, axisCut: 'recent' },
  }
}

/** Why none of the drawn stores has the rate. */
function noRateReason(drawn: readonly ShopifyStoreLine[], measure: ShopifyOrdersStoreRate): string | null {
  // One drawn store in a state is enough to choose its reason. The missing permission comes first,
  // since it is the one a reader can fix by reconnecting.
  if (drawn.some(({ trafficState }) => trafficState === 'reports_permission_needed')) {
    return `${SHOPIFY_ORDERS_REPORTS_PERMISSION_NOTE}: reconnect the store and allow its reports to see its ${rateWords(measure)}.`
  }
  if (drawn.some(({ trafficState }) => trafficState === 'unavailable')) {
    return `The stores' sessions couldn't be read just now, so their ${rateWords(measure)} can't be drawn. Try again in a few minutes.`
  }
  return measure === 'bounce_rate' && drawn.some(bounceUnsent)
    ? "Shopify didn't send a bounce rate for these stores, so it can't be drawn."
    : null
}

/** That of the whole workspace, or else of all its stores together. */
export function totalTraffic({ total, stores }: ShopifyOrdersStoreSplit): readonly StoreTrafficDay[] {
  // Traffic of the workspace wins even when its list is empty; the stores are summed only when it
  // is absent.
  return total.traffic ?? sumTrafficDays((stores ?? []).map(({ traffic }) => traffic ?? []))
}

/** The stores' visits by day. A day's bounces are those of the stores that sent them. */
function sumTrafficDays(lists: readonly (readonly StoreTrafficDay[])[]): StoreTrafficDay[] {
  const byDate = groupBy(lists.flat(), ({ date }) => date)
  const dates = [...byDate.keys()].sort()
  return dates.map((date) => {
    const days = byDate.get(date) ?? []
    const sum = (of: readonly StoreTrafficDay[], value: (day: StoreTrafficDay) => number) =>
      of.reduce((all, day) => all + value(day), 0)
    const sent = days.filter(({ bouncedSessions }) => bouncedSessions !== null)
    const sessions = sum(days, (day) => day.sessions)
    // The base of the bounce rate is the sessions of stores that sent bounces. If one store has
    // 100 sessions with 40 bounced and another 50 sessions with none sent, the day gets 150
    // sessions, 40 bounced and a base of 100. Dividing by 150 would make the rate too low. The
    // base is stored only when it differs from the sessions, as `bounceBase` falls back to those.
    const bounceSessions = sum(sent, bounceBase)
    return {
      date,
      sessions,
      bouncedSessions: sent.length > 0 ? sum(sent, (day) => day.bouncedSessions ?? 0) : null,
      completedCheckouts: sum(days, (day) => day.completedCheckouts),
      ...(sent.length > 0 && bounceSessions !== sessions && { bounceSessions }),
    }
  })
}

export function trafficHasRate(traffic: readonly StoreTrafficDay[], measure: ShopifyOrdersStoreRate): boolean {
  return traffic.some((day) => combinedStoreRate(measure, [day]) !== null)
}

/** Some visits have no bounce figure. */
export function trafficRateIsPartial(traffic: readonly StoreTrafficDay[], measure: ShopifyOrdersStoreRate): boolean {
  return (
    measure === 'bounce_rate' &&
    traffic.some((day) => (day.bouncedSessions === null ? day.sessions > 0 : bounceBase(day) < day.sessions))
  )
}

function bounceUnsent({ traffic = [] }: ShopifyStoreLine): boolean {
  const visited = traffic.filter(({ sessions }) => sessions > 0)
  // The length check is needed because `every` is true for an empty list. A store without visits
  // has no figure missing, and it keeps its line.
  return visited.length > 0 && visited.every(({ bouncedSessions }) => bouncedSessions === null)
}

export function storeDrawsRate(store: ShopifyStoreLine, measure: ShopifyOrdersStoreRate): boolean {
  // A `trafficState` rules out both rates, while unsent bounces rule out only the bounce rate.
  return !store.trafficState && !(measure === 'bounce_rate' && bounceUnsent(store))
}

export function carriesTraffic({ total, stores }: ShopifyOrdersStoreSplit): boolean {
  // A state without any traffic counts too, so that the chart can go on to give the specific
  // reason.
  return total.traffic !== undefined || (stores ?? []).some(({ traffic, trafficState }) => traffic || trafficState)
}

function rateSlices(
  buckets: readonly StoreBucket[],
  traffic: readonly StoreTrafficDay[],
  measure: ShopifyOrdersStoreRate,
): MeasureSlice[] {
  const byDate = groupBy(traffic, ({ date }) => date)
  return buckets.map(({ label, days }) => {
    // Days without an entry add nothing here, unlike in `bucketSlices`, where they count as 0.
    const rate = combinedStoreRate(
      measure,
      days.flatMap((day) => byDate.get(day) ?? []),
    )
    // A bucket without a rate stays null, so it isn't taken for a rate of 0.
    return { label, value: rate === null ? null : roundRatio(rate) }
  })
}

function bounceBase({ bounceSessions, sessions }: StoreTrafficDay): number {
  return bounceSessions ?? sessions
}
