import { addDays } from '../../../../renderer/shared/dates/day-text'
import { ownEntry } from '../../contract/surface-spec'
import {
  KLAVIYO_WEEKLY_MEASURE_UNITS,
  TRIPLE_WHALE_SUMMARY_METRIC_UNITS,
  type WeeklyMeasureUnit,
} from '../measures/weekly-measure-units'

/** What a weekly grid can read, and how. */

export const A2UI_WEEKLY_GRID_SOURCES = [
  'shopify.orders',
  'ga4.report',
  'shopify.analytics',
  'triple_whale.summary',
  'klaviyo.revenue',
] as const
export type A2uiWeeklyGridSource = (typeof A2UI_WEEKLY_GRID_SOURCES)[number]

type HigherIsBetter = 'higher-is-better'

type WeeklyGridSource = {
  readonly name: string
  /** "day": the grid adds a week up from its days. "week": the source reports whole weeks. */
  readonly grain: 'day' | 'week'
  readonly measures: Readonly<Record<string, WeeklyMeasureUnit>>
  /** The read params that the grid sets by itself. */
  readonly ownedParams: readonly string[]
  /** The measures whose rise is good news. The others are neutral. */
  readonly polarity: Readonly<Record<string, HigherIsBetter>>
  readonly refusalsNameSource?: true
  /** The source's refusals that a row words in its own way. */
  readonly gridRefusals?: Readonly<Record<string, string>>
  /** The last day with complete figures. Without it, that is today. */
  readonly completeWeeksDay?: (today: string) => string
}

/** @public */
export const TRIPLE_WHALE_ONE_STORE_AT_A_TIME =
  'Triple Whale reports one store at a time. Choose a store to see its figures.'
const TRIPLE_WHALE_GRID_ONE_STORE =
  'Triple Whale reports one store at a time, so this row fills once a store is chosen.'

const GA4_MEASURES = ['sessions', 'engagedSessions', 'addToCarts', 'checkouts', 'ecommercePurchases', 'transactions']
const SHOPIFY_ANALYTICS_WEEKLY_MEASURES = {
  sessions: 'count',
  added_to_cart_rate: 'rate',
  reached_checkout_rate: 'rate',
  conversion_rate: 'rate',
  new_customers: 'count',
  returning_customers: 'count',
} as const

export const A2UI_WEEKLY_GRID_SOURCE_TABLE: Readonly<Record<A2uiWeeklyGridSource, WeeklyGridSource>> = {
  'shopify.orders': {
    name: 'Shopify orders',
    grain: 'day',
    measures: { orderCount: 'count', grossRevenue: 'money' },
    ownedParams: ['date_range', 'limit'],
    polarity: higherIsBetter(['orderCount', 'grossRevenue']),
  },
  'ga4.report': {
    name: 'Google Analytics',
    grain: 'day',
    // Only counts of events, since a week is the sum of its days: a person comes on several, and money has no currency.
    measures: Object.fromEntries(GA4_MEASURES.map((measure) => [measure, 'count'])),
    ownedParams: ['date_range', 'limit', 'dimensions', 'metrics'],
    polarity: higherIsBetter(GA4_MEASURES),
  },
  'shopify.analytics': {
    name: 'Shopify analytics',
    grain: 'week',
    measures: SHOPIFY_ANALYTICS_WEEKLY_MEASURES,
    ownedParams: ['date_range', 'last_weeks', 'grain', 'measures'],
    polarity: higherIsBetter(Object.keys(SHOPIFY_ANALYTICS_WEEKLY_MEASURES)),
  },
  'triple_whale.summary': {
    name: 'Triple Whale',
    grain: 'week',
    measures: TRIPLE_WHALE_SUMMARY_METRIC_UNITS,
    ownedParams: ['date_range', 'grain', 'measures'],
    polarity: higherIsBetter(['total_sales', 'blended_roas', 'new_customer_roas']),
    refusalsNameSource: true,
    gridRefusals: { [TRIPLE_WHALE_ONE_STORE_AT_A_TIME]: TRIPLE_WHALE_GRID_ONE_STORE },
    completeWeeksDay: tripleWhaleCompleteWeeksDay,
  },
  'klaviyo.revenue': {
    name: 'Klaviyo',
    grain: 'week',
    measures: KLAVIYO_WEEKLY_MEASURE_UNITS,
    ownedParams: ['date_range', 'last_weeks', 'grain', 'measures'],
    polarity: higherIsBetter(Object.keys(KLAVIYO_WEEKLY_MEASURE_UNITS)),
    refusalsNameSource: true,
    completeWeeksDay: tripleWhaleCompleteWeeksDay,
  },
}

export function isA2uiWeeklyGridSource(source: string): source is A2uiWeeklyGridSource {
  return A2UI_WEEKLY_GRID_SOURCES.some((id) => id === source)
}

/** The day up to which a source's weeks count as complete. */
export function weeklyGridSourceToday(source: A2uiWeeklyGridSource, today: string): string {
  return A2UI_WEEKLY_GRID_SOURCE_TABLE[source].completeWeeksDay?.(today) ?? today
}

/** Yesterday. Klaviyo's weeks end on it too. */
function tripleWhaleCompleteWeeksDay(today: string): string {
  return addDays(today, -1)
}

export function weeklyGridMeasureUnit(source: A2uiWeeklyGridSource, measure: string): WeeklyMeasureUnit | null {
  return ownEntry(A2UI_WEEKLY_GRID_SOURCE_TABLE[source].measures, measure) ?? null
}

export function weeklyGridSourceGrain(source: A2uiWeeklyGridSource): WeeklyGridSource['grain'] {
  return A2UI_WEEKLY_GRID_SOURCE_TABLE[source].grain
}

export function weeklyGridSourceHasMoney(source: A2uiWeeklyGridSource): boolean {
  return Object.values(A2UI_WEEKLY_GRID_SOURCE_TABLE[source].measures).includes('money')
}

export function a2uiWeeklyGridMeasurePolarity(source: A2uiWeeklyGridSource, measure: string): HigherIsBetter | null {
  return ownEntry(A2UI_WEEKLY_GRID_SOURCE_TABLE[source].polarity, measure) ?? null
}

/** The measures stand in the order of a shopper's way, so a later one for each earlier one is good news. */
export function a2uiWeeklyGridRatePolarity(
  source: A2uiWeeklyGridSource,
  measure: string,
  per: string,
): HigherIsBetter | null {
  const steps = Object.keys(A2UI_WEEKLY_GRID_SOURCE_TABLE[source].measures)
  const isLater = steps.includes(per) && steps.indexOf(measure) > steps.indexOf(per)
  return isLater ? a2uiWeeklyGridMeasurePolarity(source, measure) : null
}

/** Whether a source reports the measure as a rate of each week, so that a rate row needs no `per`. */
export function isA2uiWeeklyGridReportedRate(measure: string): boolean {
  return A2UI_WEEKLY_GRID_SOURCES.some((source) => weeklyGridMeasureUnit(source, measure) === 'rate')
}

function higherIsBetter(measures: readonly string[]): Readonly<Record<string, HigherIsBetter>> {
  return Object.fromEntries(measures.map((measure) => [measure, 'higher-is-better']))
}
