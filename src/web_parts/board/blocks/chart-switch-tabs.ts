import { isKlaviyoClientSplit } from '../series/lines/klaviyo-client-series'
import type { KlaviyoDailyMeasure } from '../series/lines/klaviyo-daily-measures'
import {
  isShopifyOrdersStoreRateMeasure,
  SHOPIFY_ORDERS_SOURCE_ID,
  SHOPIFY_ORDERS_STORE_SWITCH,
} from '../series/stores/store-measures'
import { carriesTraffic } from '../series/stores/store-rates'
import { readShopifyOrdersByStore } from '../series/stores/store-split'

/** The tabs over a chart with a line for each store or client. */

export const A2UI_CHART_SWITCH_COPY = { label: 'Figure of the chart' } as const

/** A payload, with the source that it was read from. */
export type ChartSwitchEntry = { readonly source: string; readonly data: unknown }

export type ChartSwitchTab = {
  readonly measure: string
  readonly label: string
  /** Of a chart by client. One by store is named after the store in focus, too. */
  readonly title: string
  readonly pick: ChartSwitchEntry
}

type ClientTab = Omit<ChartSwitchTab, 'pick'> & { readonly measure: KlaviyoDailyMeasure }

const CLIENT_TABS: readonly ClientTab[] = [
  { measure: 'klaviyo_revenue', label: 'Klaviyo', title: 'Klaviyo revenue by client' },
  { measure: 'owned_pct', label: 'Owned %', title: 'Owned marketing % by client' },
]
const MORE_CLIENT_TABS: readonly ClientTab[] = [
  { measure: 'campaign_revenue', label: 'Campaigns', title: 'Campaign revenue by client' },
  { measure: 'flow_revenue', label: 'Flows', title: 'Flow revenue by client' },
]

export function a2uiChartSwitchPickedTabs(
  own: ChartSwitchEntry,
  extra: ChartSwitchEntry | null,
): readonly ChartSwitchTab[] {
  const beside = extra && isKlaviyoClientSplit(extra.source, extra.data) ? tabsOver(extra, CLIENT_TABS) : []
  if (own.source !== SHOPIFY_ORDERS_SOURCE_ID) {
    return isKlaviyoClientSplit(own.source, own.data) ? tabsOver(own, [...CLIENT_TABS, ...MORE_CLIENT_TABS]) : []
  }
  const split = readShopifyOrdersByStore(own.data)
  const hasVisits = split !== null && carriesTraffic(split)
  const stores = SHOPIFY_ORDERS_STORE_SWITCH.filter(
    ({ measure }) => hasVisits || !isShopifyOrdersStoreRateMeasure(measure),
  ).map(({ measure, label }) => ({ measure, label, title: '', pick: own }))
  return [...stores, ...beside]
}

/** A chart that has no line to draw has nothing to switch. */
export function a2uiChartSwitchIsIdle(source: string, data: unknown): boolean {
  const hasStores = source === SHOPIFY_ORDERS_SOURCE_ID && readShopifyOrdersByStore(data) !== null
  return !hasStores && !isKlaviyoClientSplit(source, data)
}

/** "Revenue by store", or "Revenue of Harbour Hall". */
export function a2uiChartSwitchTitle(measure: string, focusedStore: string | null): string {
  const title = SHOPIFY_ORDERS_STORE_SWITCH.find((tab) => tab.measure === measure)?.title ?? ''
  return focusedStore ? title.replace('by store', `of ${focusedStore}`) : title
}

function tabsOver(pick: ChartSwitchEntry, tabs: readonly ClientTab[]): readonly ChartSwitchTab[] {
  return tabs.map((tab) => ({ ...tab, pick }))
}
