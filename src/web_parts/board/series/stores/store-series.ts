/*
 * Turns a payload split by store into one line per store for a single figure, with a total line
 * where one can be drawn. The request is checked first: one name, the day axis, a known measure.
 * Rates then go to `storeRateSeries`, and the other measures are planned by `planStoreLines` and
 * filled bucket by bucket. Null means that this isn't such a payload or its window has no days,
 * while a refusal carries a reason to show.
 */
import {
  isShopifyOrdersMeasureId,
  SHOPIFY_ORDERS_MEASURE_IDS,
  shopifyOrdersMeasureIsCurrency,
} from '../../data/measures/shopify-orders-measures'
import { MULTI_MEASURE_REFUSAL } from '../categories/align-measures'
import { joinNamesWithOr } from '../categories/category-labels'
import type { MeasureAxisSeries, MeasureSeries, MeasureSlice, SeriesRefusal } from '../categories/category-series'
import { SHOPIFY_ORDERS_STORE_TOTAL_LABEL } from '../chart-texts'
import { calendarDays } from '../weeks/calendar-days'
import { bucketAxis, bucketSlices, shopifyOrdersStoreBuckets } from './store-buckets'
import { isShopifyOrdersStoreRateMeasure, SHOPIFY_ORDERS_SOURCE_ID, SHOPIFY_ORDERS_STORE_AXIS } from './store-measures'
import { planStoreLines } from './store-plan'
import { storeRateSeries } from './store-rates'
import { readShopifyOrdersByStore, SHOPIFY_ORDERS_STORE_RATE_MEASURES } from './store-split'

/** Whether a payload has one line for each store. */
export function isShopifyOrdersStoreSplit(source: string, data: unknown): boolean {
  return source === SHOPIFY_ORDERS_SOURCE_ID && readShopifyOrdersByStore(data) !== null
}

/** One figure as a line for each store, and one for all of them. */
export function shopifyOrdersStoreSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string | null,
): MeasureAxisSeries | SeriesRefusal | null {
  const split = source === SHOPIFY_ORDERS_SOURCE_ID ? readShopifyOrdersByStore(data) : null
  if (!split) return null
  const [name, ...others] = measures.map((measure) => measure.trim()).filter(Boolean)
  if (!name) return MULTI_MEASURE_REFUSAL.noneNamed
  const axis = groupBy?.trim().toLowerCase()
  // No axis is fine, and " Day " passes as "day". The refusal quotes the text as it was given.
  if (axis && axis !== SHOPIFY_ORDERS_STORE_AXIS) {
    return MULTI_MEASURE_REFUSAL.unknownAxis(groupBy ?? '', [SHOPIFY_ORDERS_STORE_AXIS])
  }
  if (others.length > 0) {
    const known = joinNamesWithOr([...SHOPIFY_ORDERS_MEASURE_IDS, ...SHOPIFY_ORDERS_STORE_RATE_MEASURES])
    const reason = `One line per store draws ONE figure, and this chart names ${others.length + 1}. Pick one of ${known}.`
    return { kind: 'refusal', code: 'unknown-measure', reason }
  }
  // Rates leave here because they are read from visits, not from sales, and need their own checks
  // for unread traffic.
  if (isShopifyOrdersStoreRateMeasure(name)) return storeRateSeries(split, name)
  if (!isShopifyOrdersMeasureId(name)) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)

  const days = calendarDays(split.window.startDate, split.window.endDate)
  if (!days) return null
  // Buckets come from the window, not from the days with sales, so all lines share the same labels
  // and a quiet day is drawn as 0.
  const { buckets } = shopifyOrdersStoreBuckets(days)
  const { refusal, drawn, drawsTotal, fallbackCurrency } = planStoreLines(split, name)
  // The plan's reason has to be heeded before any line is built, as its `drawn` can still hold
  // stores whose currencies don't fit one scale.
  if (refusal) return { kind: 'refusal', code: 'shared-axis', reason: refusal }
  const isMoney = shopifyOrdersMeasureIsCurrency(name)
  const presentation = (currency: string | null): Pick<MeasureSeries, 'format' | 'currency' | 'unit'> => ({
    format: isMoney ? 'currency' : 'number',
    currency: isMoney ? currency : null,
    unit: null,
  })
  // A store without sales has no currency of its own and takes the only one there is. With several
  // currencies and a measure of money, the plan has already left it out.
  const lines = drawn.map(
    ({ label, days: sold, currency }): MeasureSeries => ({
      measure: label,
      slices: bucketSlices(buckets, sold, name),
      ...presentation(currency ?? fallbackCurrency),
    }),
  )
  // Taken from the payload's own total rather than summed from the lines, so it also counts stores
  // beyond the limit. The first currency is enough: with several, a total of money isn't drawn.
  const total: MeasureSeries = {
    role: 'total',
    measure: SHOPIFY_ORDERS_STORE_TOTAL_LABEL,
    slices: bucketSlices(buckets, split.total.days, name),
    ...presentation(split.total.currencies[0] ?? null),
  }
  return {
    kind: 'series',
    ...bucketAxis(buckets),
    series: drawsTotal ? [...lines, total] : lines,
    ...{ omitted: 0, zerosOmitted: 0, axisCut: 'recent' },
  }
}

/** The orders behind a store's revenue. */
export function shopifyOrdersSliceOrders(slice: MeasureSlice | undefined): number | null {
  // `bucketSlices` sets `orders` only for revenue, so slices of other measures give null. A count
  // of 0 is kept.
  return slice?.orders !== undefined && Number.isFinite(slice.orders) ? slice.orders : null
}
