/*
 * Holds, for each listed source, how a figure card gets the small line of its figure over time, or
 * why it gets none. An entry in `FEEDS` pairs the text that offers the line with a `plan`, which
 * turns the card into a read or into a refusal with its reason. The two are independent: an
 * offered line can still be refused for a particular card, as 'ga4.report' does for breakdowns.
 */
import { datasetPlan, type TileLinePlan } from '../../contract/tile-line-plan'
import { ga4MissingDayIsZero } from '../../series/trends/ga4-missing-days'
import { resolveShopifyOrdersMeasure } from '../measures/shopify-orders-measures'
import { notPlottableReason } from '../registry/source-registry'
import { shopifyAnalyticsRequestedMeasure } from '../shopify/shopify-analytics-reading'

/** A figure card that may have a small line of its figure over time. */
export type FeedTile = {
  readonly source: string
  readonly measure?: string
  readonly params?: Readonly<Record<string, unknown>>
  readonly column?: string
  readonly aggregate?: string
}

export type TileFeed = {
  /** Offers the line to the workspace's agents. Nothing where it isn't offered. */
  readonly offered: string | null
  /**
   * Returns a refusal as a value with `ok: false`, and the reason is a sentence to show.
   */
  readonly plan: (tile: FeedTile) => TileLinePlan
}

/**
 * The noun only changes the wording of the offer; the plan is `datasetPlan` for each of them.
 */
const byDate = (noun: string): TileFeed => ({
  offered: `one point per date in the ${noun}'s one date column, under the card's own "aggregate"`,
  plan: datasetPlan,
})

/**
 * Offers nothing, and gives the same reason whatever the card holds.
 */
const refused = (reason: string): TileFeed => ({ offered: null, plan: () => ({ ok: false, reason }) })

/** A source that is missing here has no line under its figures. */
export const FEEDS: Readonly<Record<string, TileFeed>> = {
  'shopify.orders': {
    offered: 'one point per day of its "measure" (revenue, orders or average order value)',
    plan({ measure }) {
      const metric = resolveShopifyOrdersMeasure(measure)
      // A day without orders sold nothing, and has no average.
      return { ok: true, read: { metric, groupBy: 'day', missingIsZero: metric !== 'average_order_value' } }
    },
  },
  'ga4.report': {
    offered: 'one point per day; the entry must not set "dimensions" (a breakdown has no single figure over time)',
    // Missing params become an empty object, so such a card is refused for naming no measure
    // instead of failing on the lookup.
    plan({ params = {} }) {
      if (listIn(params, 'dimensions').length > 0) {
        return {
          ok: false,
          reason:
            'a card that reads a breakdown shows its first row, not one figure over time, so there is no line to draw under it.',
        }
      }
      // A card has one figure, so the first name that isn't blank is drawn: of '', 'sessions' and
      // 'totalUsers' that is 'sessions'.
      const metric = listIn(params, 'metrics').find((name) => typeof name === 'string' && name.trim() !== '')
      if (typeof metric !== 'string') {
        return { ok: false, reason: 'the card names no Google Analytics measure to draw.' }
      }
      return { ok: true, read: { metric, groupBy: 'day', missingIsZero: ga4MissingDayIsZero(metric) } }
    },
  },
  'shopify.analytics': {
    offered: 'one point per period of the entry\'s own "grain" (day, week or month)',
    plan({ measure, params }) {
      const metric = shopifyAnalyticsRequestedMeasure(measure, params)
      const grain = params?.grain
      // A missing or unknown grain falls back to days.
      const groupBy = grain === 'week' || grain === 'month' ? grain : 'day'
      // Periods without a point aren't taken as zero here, whichever measure is drawn.
      return { ok: true, read: { metric, groupBy, missingIsZero: false } }
    },
  },
  'dataset.user': byDate('file'),
  'dataset.sample': byDate('dataset'),
  'dataset.table': byDate('dataset'),
  'dataset.trend': { offered: 'one point per publish of the dataset, the figure the card names', plan: datasetPlan },
  'list.tasks': refused('a Vemra List card has no line over time to draw under its figure.'),
  'quickbooks.report': refused(
    'the accounting books report by month, not by day, so there is no daily line to draw under this figure.',
  ),
  'hubspot.sales_forecast': refused(
    'a forecast is spread over future close dates, not recorded day by day, so there is no line to draw under it.',
  ),
  'triple_whale.summary': refused('a Triple Whale figure card has no line over time to draw under it; use a chart.'),
  'klaviyo.revenue': refused('a Klaviyo figure card has no line over time to draw under it; use a chart.'),
  'meta.ads_insights': { offered: null, plan: ({ source }) => ({ ok: false, reason: notPlottableReason(source) }) },
}

/**
 * Params are untyped, so a value that isn't an array, even a single string, counts as an empty
 * list.
 */
function listIn(params: Readonly<Record<string, unknown>>, key: string): readonly unknown[] {
  const list = params[key]
  return Array.isArray(list) ? list : []
}
