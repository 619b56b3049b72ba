import { A2UI_SOURCES, type A2uiSourceName } from '../contract/control-values'

type SourceRow = {
  readonly label: string
  /** The heading that it is listed under. */
  readonly group: string
  /** A short remark after the name. */
  readonly tag?: string
  readonly connectorType: string
}

/** The connected tools that a board can be switched between. */
export const A2UI_SOURCE_ROWS: Readonly<Record<A2uiSourceName, SourceRow>> = {
  shopify: { label: 'Shopify', group: 'Stores', connectorType: 'shopify' },
  google_analytics: { label: 'Google Analytics', group: 'Website', connectorType: 'google_analytics' },
  klaviyo: { label: 'Klaviyo', group: 'Email', connectorType: 'klaviyo' },
  triple_whale: { label: 'Triple Whale', group: 'Stores', tag: 'One store at a time', connectorType: 'triple_whale' },
}

/** The sources of some groups, with those of one group side by side. */
export function a2uiSourceChoices(groups: readonly string[]): A2uiSourceName[] {
  return groups.flatMap((group) => A2UI_SOURCES.filter((source) => A2UI_SOURCE_ROWS[source].group === group))
}
