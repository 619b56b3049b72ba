import { ownEntry } from '../../contract/surface-spec'
import { TIKTOK_SHOP_RANGE_TIMEZONE } from '../tiktok/tiktok-shop-copy'
import { SOURCE_REGISTRY, sourceConnectorType } from './source-registry'

/** What a date range can change: one figure, or the rows of a table or chart. */
export type DateRangeReadKind = 'figure' | 'rows'

/** The controls that change what an entry reads. Client, view and source controls act on the whole board. */
export type FollowedControlKind = 'dateRange' | 'weekRange' | 'compare' | 'filter' | 'store' | 'attributionModel'

type SourceFollows = {
  readonly dates?: readonly DateRangeReadKind[]
  readonly kinds?: readonly Exclude<FollowedControlKind, 'dateRange'>[]
  /** The only report whose dates can change. */
  readonly datedReport?: string
  /** The read param that names one account of the source's connector. */
  readonly accountParam?: string
  /** Without an account it reads all of them together. */
  readonly combinesAccounts?: true
  /** Where its days begin and end. Without it, they are UTC days. */
  readonly dayZone?: string
}

type Params = Readonly<Record<string, unknown>>

/** The report of the books that can be read for any dates. */
export const A2UI_QUICKBOOKS_WEEK_RANGE_REPORT = 'profit_and_loss'

const always = ['figure', 'rows'] as const
const shop = { accountParam: 'store', combinesAccounts: true } as const

/** Which of a board's controls each source can follow. A source that is missing here follows none. */
const SOURCE_FOLLOWS: Readonly<Record<string, SourceFollows>> = {
  'dataset.user': { dates: always, kinds: ['compare'] },
  'shopify.orders': { ...shop, dates: always, kinds: ['weekRange', 'compare', 'store'] },
  'shopify.analytics': { ...shop, dates: always, kinds: ['weekRange', 'compare', 'store'] },
  // New accounts are counted for the dates. The list of customers has everybody.
  'shopify.customers': { ...shop, dates: ['figure'], kinds: ['store'] },
  'shopify.customer_spend': { ...shop, dates: always, kinds: ['weekRange', 'store'] },
  'shopify.products': { ...shop, kinds: ['store'] },
  'shopify.product_sales': { ...shop, dates: always, kinds: ['weekRange', 'store'] },
  'shopify.revenue_breakdown': { ...shop, dates: always, kinds: ['weekRange', 'store'] },
  'ga4.report': { dates: always, kinds: ['weekRange', 'compare', 'filter'], accountParam: 'property_id' },
  'klaviyo.revenue': {
    dates: always,
    kinds: ['weekRange', 'compare'],
    accountParam: 'account_id',
    combinesAccounts: true,
  },
  'klaviyo.performance': { dates: always, kinds: ['weekRange'], accountParam: 'account_id' },
  'klaviyo.marketing': { accountParam: 'account_id' },
  'triple_whale.summary': { dates: always, kinds: ['weekRange', 'store'] },
  'triple_whale.attribution': { kinds: ['store', 'attributionModel'] },
  'tiktok_ads.gmv_max': { dates: always, kinds: ['weekRange'], accountParam: 'advertiser_id' },
  'tiktok_shop.performance': { dates: always, accountParam: 'shop_id', dayZone: TIKTOK_SHOP_RANGE_TIMEZONE },
  'meta.ads_insights': { dates: always, kinds: ['weekRange'], accountParam: 'account_id' },
  'google.ads': { dates: always, kinds: ['weekRange'], accountParam: 'customer_id' },
  'stripe.charges': { dates: always, kinds: ['weekRange'] },
  'quickbooks.report': { dates: always, kinds: ['weekRange'], datedReport: A2UI_QUICKBOOKS_WEEK_RANGE_REPORT },
  // Its bars stand for the running month.
  'harvest.capacity': { dates: ['figure'] },
}

function followsOf(source: string): SourceFollows {
  return ownEntry(SOURCE_FOLLOWS, source) ?? {}
}

function sourcesFollowing(kind: Exclude<FollowedControlKind, 'dateRange'>): readonly string[] {
  return Object.keys(SOURCE_REGISTRY).filter((source) => followsOf(source).kinds?.includes(kind))
}

export const A2UI_WEEK_RANGE_SOURCES = sourcesFollowing('weekRange')
export const A2UI_FILTER_SOURCES = sourcesFollowing('filter')
export const A2UI_STORE_SOURCES = sourcesFollowing('store')
export const A2UI_ATTRIBUTION_MODEL_SOURCES = sourcesFollowing('attributionModel')
export const A2UI_COMPARE_SWITCH_SOURCES = sourcesFollowing('compare')

export function honoursDateRange(source: string, read: DateRangeReadKind, params: Params | undefined): boolean {
  const { dates = [], datedReport } = followsOf(source)
  return dates.includes(read) && (datedReport === undefined || params?.report === datedReport)
}

/** Whether a control of this kind changes what an entry reads. */
export function leafHonoursControlKind(source: string, params: Params | undefined, kind: FollowedControlKind): boolean {
  if (kind === 'dateRange') {
    return honoursDateRange(source, 'figure', params) || honoursDateRange(source, 'rows', params)
  }
  const { kinds = [], datedReport } = followsOf(source)
  const isOtherReport = kind === 'weekRange' && datedReport !== undefined && params?.report !== datedReport
  return kinds.includes(kind) && !isOtherReport
}

/** The param by which a source reads one account of a connector. Nothing when it reads none of that connector. */
export function leafAccountParam(source: string, connectorType: string): string | undefined {
  return sourceConnectorType(source) === connectorType ? followsOf(source).accountParam : undefined
}

export function combinesAccounts(source: string): boolean {
  return followsOf(source).combinesAccounts === true
}

/** Nothing means UTC. */
export function a2uiSourceDayZone(source: string): string | undefined {
  return followsOf(source).dayZone
}

type HonouringSource = { readonly source: string; readonly condition?: string }

/** The sources whose read changes with a board's date range. */
export function reachableHonouringSources(): readonly HonouringSource[] {
  return Object.keys(SOURCE_REGISTRY).flatMap((source) => {
    const { dates, datedReport } = followsOf(source)
    if (!dates) return []
    return [datedReport ? { source, condition: `"report" is "${datedReport}"` } : { source }]
  })
}
