/*
 * Holds the wording, order and badges for a TikTok shop's figures, together with the list of its
 * failure states. The keys of the failure sentences give both the state type and its runtime
 * guard, so text and accepted states can't drift apart. The badge map is built from two lists of
 * figure ids, one for reported and one for derived figures. The rest is constant text and date
 * settings.
 */
import type { TikTokShopPerformanceMeasureId } from '../measures/tiktok-measures'

/**
 * Stands in for missing totals or a missing count. Missing GMV inside existing totals gets the
 * text below instead.
 */
export const TIKTOK_SHOP_NOT_READY_TEXT = 'Not ready yet'
export const TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT = 'Not available'

/**
 * A state without a sentence here isn't recognised as a failure, and a payload carrying it is then
 * read as null. "ok" must not become a key, because it marks a success.
 */
export const TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES = {
  not_configured: 'TikTok Shop isn’t set up for this workspace yet.',
  app_refused: 'TikTok refused the app that reads this shop.',
  not_connected: 'TikTok Shop isn’t connected. Connect it in Settings → Integrations.',
  no_shop_for_client: 'This client has no TikTok shop linked. Link one from the client’s page.',
  needs_reconnect: 'The TikTok Shop sign-in has expired or was revoked. Connect it again in Settings → Integrations.',
  no_connection_access: 'You do not have access to this workspace’s TikTok Shop connection.',
  client_not_open: 'You do not have access to the client that this shop belongs to.',
  live_not_available: 'TikTok Shop’s live figures aren’t available for this workspace yet.',
  insights_not_available: 'TikTok offers no shop insights for this shop.',
  scope_not_granted: 'The TikTok Shop connection lacks a permission that these figures need.',
  orders_scope_not_granted: 'The TikTok Shop connection may not read orders, which these figures need.',
  rate_limited: 'TikTok is limiting requests right now. Try again in a few minutes.',
  temporarily_unavailable: 'TikTok Shop could not be reached. Try again in a few minutes.',
  invalid_range: 'These dates are not a valid range.',
  inverted_range: 'These dates are not a valid range. The start must be on or before the end.',
  range_too_large: 'These dates are too far apart for TikTok Shop. Choose a shorter range.',
  too_many_products: 'This shop has more products than can be read at once.',
  unreadable_answer: 'TikTok sent figures that could not be read, so none are shown.',
  shop_required: 'More than one TikTok shop is connected. Name the shop you want on this block.',
  unknown_shop: 'The shop that this block names is not connected.',
  not_allowed: 'You do not have access to these TikTok Shop figures.',
  request_refused: 'TikTok turned this request down, and trying again will not change that.',
  unavailable: 'TikTok Shop’s figures aren’t available right now.',
} as const
/**
 * Grows with the sentences above, so a new state needs its text first.
 */
export type TikTokShopFailureState = keyof typeof TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES

/**
 * Narrows an unknown value for the payload schemas. Inherited names such as "constructor" are
 * refused, because the lookup counts own keys alone.
 */
export function isTikTokShopFailureState(state: unknown): state is TikTokShopFailureState {
  return typeof state === 'string' && Object.hasOwn(TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES, state)
}

/**
 * The element type ties these ids to the known measures, so a misspelt one fails to compile. Their
 * order in the array is the order meant for the tiles.
 */
export const TIKTOK_SHOP_BOARD_TILE_ORDER: readonly TikTokShopPerformanceMeasureId[] = [
  'gmv',
  'orders',
  'customers',
  'items_sold',
]

const TIKTOK_SHOP_CUSTOMERS_HINT = 'unique buyers'
const TIKTOK_SHOP_CUSTOMERS_TOOLTIP = 'unique buyers in window — a buyer with several paid orders counts once'
/**
 * Partial, so a measure without an entry has no hint, and a reader of this record must allow for
 * undefined.
 */
export const TIKTOK_SHOP_PERFORMANCE_TILE_HINTS: Readonly<
  Partial<Record<TikTokShopPerformanceMeasureId, { readonly hint: string; readonly tooltip: string }>>
> = { customers: { hint: TIKTOK_SHOP_CUSTOMERS_HINT, tooltip: TIKTOK_SHOP_CUSTOMERS_TOOLTIP } }

/** Whether TikTok reports a figure, or it is worked out of what TikTok reports. */
export const TIKTOK_SHOP_BADGE_API = 'API'
const TIKTOK_SHOP_BADGE_DERIVED = 'Derived'

/**
 * These ids are plain strings that the compiler doesn't check against the figures, so a renamed
 * figure has to be renamed here by hand.
 */
const REPORTED = [
  'gmv',
  'orders',
  'items_sold',
  'daily_gmv',
  'daily_orders',
  'daily_items_sold',
  'content_type_video',
  'content_type_product_card',
  'content_type_live',
  'channel_creator_video',
  'channel_creator_live',
  'insights_gmv',
  'insights_orders',
  'insights_items_sold',
  'insights_creator_video',
  'insights_seller_video',
]
/**
 * A total and its parts can differ in origin: `channel_creator` is derived, while
 * `channel_creator_video` and `channel_creator_live` are reported. For the seller channel, the
 * total and both parts are derived.
 */
const DERIVED = [
  'customers',
  'channel_creator',
  'channel_seller',
  'channel_shop_tab',
  'channel_seller_video',
  'channel_seller_live',
  'insights_customers',
]
/**
 * An id in neither list has no badge, and `get` gives undefined for it. An id put in both would
 * end up as derived, because a later entry of a Map replaces an earlier one.
 */
export const TIKTOK_SHOP_PERFORMANCE_BADGES: ReadonlyMap<string, string> = new Map([
  ...REPORTED.map((figure) => [figure, TIKTOK_SHOP_BADGE_API] as const),
  ...DERIVED.map((figure) => [figure, TIKTOK_SHOP_BADGE_DERIVED] as const),
])

/**
 * The sources lines repeat in words what the badge lists say. By channel, the three totals are
 * derived; by content type, all three figures are reported. Moving an id between those lists means
 * checking these sentences too.
 */
export const TIKTOK_SHOP_SLIM_COPY = {
  keyMetrics: 'Key metrics',
  breakdown: 'GMV breakdown',
  breakdownSwitch: 'Breakdown',
  byChannel: 'By channel',
  byContentType: 'By content type',
  chart: 'Daily GMV and orders',
  gmvSeries: 'GMV',
  ordersSeries: 'Orders',
  keyMetricsSources: 'TikTok Shop API and Derived from Shop API.',
  channelSources: 'Derived from Shop API.',
  contentTypeSources: 'TikTok Shop API.',
  insightsSources: 'TikTok Shop API and Derived from Shop API.',
  notAvailableYet: 'Not available yet',
} as const

/**
 * The insights cover a window of their own, so their GMV needn't equal the one in the key metrics,
 * and the copy says so.
 */
export const TIKTOK_SHOP_INSIGHTS_COPY = {
  heading: 'Shop insights',
  subtitle: 'Last 7 days, refreshed weekly',
  separateWindow: 'This window is separate from key metrics',
  shopGmv: 'Shop GMV',
  creatorVideo: 'Creator video GMV',
  sellerVideo: 'Seller video GMV',
  notAvailableYet: 'Not available yet',
  provisional: 'Provisional',
  provisionalTooltip: 'Some orders in this window are not settled yet, so TikTok can still revise these figures.',
} as const

export const TIKTOK_SHOP_CONTENT_TYPE_FOOTNOTE = 'last content type before order'

/** The shop's days are counted here. */
export const TIKTOK_SHOP_RANGE_TIMEZONE = 'America/Los_Angeles'
/**
 * The default below takes its type from this list, so removing the id that it uses fails to
 * compile.
 */
const TIKTOK_SHOP_DATE_PRESET_IDS = ['last_7_days', 'last_30_days', 'sep_15_21', 'sep_8_14', 'sep_1_7'] as const
/** @public */
export const TIKTOK_SHOP_DEFAULT_DATE_PRESET: (typeof TIKTOK_SHOP_DATE_PRESET_IDS)[number] = 'sep_15_21'

/** @public */
export const ISO_DATE_PARTS_RE = /^(\d{4})-(\d{2})-(\d{2})$/
/** @public */
export const ISO_DATE_MONTH_DAY_PARTS_RE = /^\d{4}-(\d{2})-(\d{2})$/

/** For the workspace's agents. */
export const TIKTOK_SHOP_PERFORMANCE_BOARD_GUIDANCE =
  'Asked for a TikTok Shop performance board, build it on this source alone: one table block (a DataTable) bound to it draws the whole page (key metrics, the daily GMV and orders chart, the GMV breakdown by channel and by content type, and Shop insights), and a KPI tile (a MetricCard) names one of its four figures in "measure". No block of that board reads an uploaded file or any other source.'
/**
 * Names what the source lacks, so that an agent doesn't fill the gap with figures of its own.
 */
export const TIKTOK_SHOP_PERFORMANCE_PROMPT_GUARD =
  'It has no fees, no refunds, no previous-period comparison and no % change: never state, estimate or compare any of those for this source.'
