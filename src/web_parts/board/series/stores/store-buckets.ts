import { roundCents } from '../../../kit/rounding'
import type { ShopifyOrdersMeasureId } from '../../data/measures/shopify-orders-measures'
import { readShopifyOrdersMeasure } from '../../data/shopify/shopify-orders'
import type { MeasureAxisSeries, MeasureSlice } from '../categories/category-series'
import { groupBy } from '../group-by'
import { datedSpanLabel } from '../weeks/calendar-days'

/** A long time is drawn in weeks, and a longer one in months. Each of its days is in exactly one of them. */
export type StoreBucket = {
  /** A day, the first day of a week, or the first of a month. */
  readonly label: string
  readonly days: readonly string[]
}
export type StoreBucketUnit = 'day' | 'week' | 'month'

const SHOPIFY_ORDERS_STORE_WEEKLY_FROM_DAYS = 90
const SHOPIFY_ORDERS_STORE_MONTHLY_FROM_DAYS = 180

const WEEK_DAYS = 7
const MONTH_DAYS = 30

function shopifyOrdersStoreBucketUnit(dayCount: number): StoreBucketUnit {
  if (dayCount >= SHOPIFY_ORDERS_STORE_MONTHLY_FROM_DAYS) return 'month'
  return dayCount >= SHOPIFY_ORDERS_STORE_WEEKLY_FROM_DAYS ? 'week' : 'day'
}

export function shopifyOrdersStoreBuckets(days: readonly string[]): {
  readonly unit: StoreBucketUnit
  readonly buckets: readonly StoreBucket[]
} {
  const unit = shopifyOrdersStoreBucketUnit(days.length)
  if (unit === 'day') return { unit, buckets: days.map((day) => ({ label: day, days: [day] })) }
  if (unit === 'month') {
    const months = groupBy(days, (day) => day.slice(0, 7))
    const buckets = Array.from(months, ([month, of]) => ({ label: `${month}-01`, days: of }))
    return { unit, buckets: mergeShortEnds(buckets, MONTH_DAYS) }
  }
  // Counted from the last day, so that the newest week is whole.
  const firstLength = days.length % WEEK_DAYS || WEEK_DAYS
  const starts = days.flatMap((_, place) => (place === 0 || (place - firstLength) % WEEK_DAYS === 0 ? [place] : []))
  const weeks = starts.map((start, index) => ({ label: '', days: days.slice(start, starts[index + 1]) }))
  const buckets = mergeShortEnds(weeks, WEEK_DAYS).map((week) => ({ ...week, label: week.days[0] ?? '' }))
  return { unit, buckets }
}

/** What the points of a line are called. Those of a week or a month name all their days. */
export function bucketAxis(buckets: readonly StoreBucket[]): Pick<MeasureAxisSeries, 'labels' | 'spans'> {
  const labels = buckets.map(({ label }) => label)
  if (buckets.every(({ days }) => days.length === 1)) return { labels }
  return { labels, spans: buckets.map(({ label, days }) => datedSpanLabel(days[0] ?? label, days.at(-1) ?? label)) }
}

/** A value for each bucket. Days without an entry are 0. */
export function bucketSlices(
  buckets: readonly StoreBucket[],
  days: readonly { readonly date: string; readonly revenue: number | null; readonly orders: number }[],
  measure: ShopifyOrdersMeasureId,
): MeasureSlice[] {
  const byDate = groupBy(days, ({ date }) => date)
  return buckets.map(({ label, days: covered }) => {
    const entries = covered.flatMap((day) => byDate.get(day) ?? [])
    const grossRevenue = entries.reduce((sum, { revenue }) => sum + (revenue ?? 0), 0)
    const orderCount = entries.reduce((sum, { orders }) => sum + orders, 0)
    const { value } = readShopifyOrdersMeasure(measure, { grossRevenue, orderCount })
    const slice = { label, value: value === null ? null : roundCents(value) }
    return measure === 'revenue' ? { ...slice, orders: orderCount } : slice
  })
}

/** A few days at either end would look like a collapse, so they join their neighbour. */
function mergeShortEnds(buckets: readonly StoreBucket[], fullLength: number): readonly StoreBucket[] {
  const isShort = ({ days }: StoreBucket) => days.length < fullLength / 3
  const [first, second, ...rest] = buckets
  if (first && second && rest.length > 0 && isShort(first)) {
    return mergeShortEnds([{ ...second, days: [...first.days, ...second.days] }, ...rest], fullLength)
  }
  const last = buckets.at(-1)
  const before = buckets.at(-2)
  if (!last || !before || buckets.length < 3 || !isShort(last)) return buckets
  return [...buckets.slice(0, -2), { ...before, days: [...before.days, ...last.days] }]
}
