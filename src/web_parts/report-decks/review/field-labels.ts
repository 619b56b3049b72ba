import { connectorDisplayName } from '../../board/charts/presentation'
import { humanizeToken, metricIdentity } from '../registry/metric-registry'

/** "Orders (Shopify)". Details of the report and texts that a person writes have no source. */
export function fieldLabelWithSource(token: string): string {
  const source = metricIdentity(token)?.connector
  return withSource(humanizeToken(token), source ? connectorDisplayName(source) : null)
}

export function withSource(label: string, sourceName: string | null): string {
  return sourceName ? `${label} (${sourceName})` : label
}

/** What a spot's popover calls each token. */
export type HeadingIndex = ReadonlyMap<string, string>

/** Empty when there is no token, or no heading for it. */
export function resolveTokenHeading(token: string | null, headingIndex: HeadingIndex): string {
  return (token !== null && headingIndex.get(token)) || ''
}
