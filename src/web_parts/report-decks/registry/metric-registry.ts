import { connectorDisplayName } from '../../board/charts/presentation'
import { BASE_METRIC_ENTRIES } from './base-metric-entries'
import { SMS_SUBSCRIBERS_ENTRY, SUBSCRIPTION_METRIC_ENTRIES } from './entries/sourceless-entries'
import type { ConsumerPlacement, ConsumerRow, MetricEntry, MetricIdentity, MetricOutputUnit } from './metric-entry'
import { PRIOR_PERIOD_SIBLINGS } from './prior-period-siblings'

/** Every metric that a report deck can print. */
export const METRIC_REGISTRY: readonly MetricEntry[] = [
  ...BASE_METRIC_ENTRIES,
  ...SUBSCRIPTION_METRIC_ENTRIES,
  SMS_SUBSCRIBERS_ENTRY,
  ...PRIOR_PERIOD_SIBLINGS,
]

/** What the deck's own tokens say, besides metrics. */
export const BRAND_TOKEN_LABELS: ReadonlyMap<string, string> = new Map([
  ['client_name', 'Client'],
  ['client_logo', 'Client’s logo'],
  ['agency_name', 'Agency'],
  ['report_title', 'Report title'],
  ['report_period', 'Report period'],
  ['report_date', 'Date of the report'],
])

let identities: ReadonlyMap<string, MetricIdentity> | undefined

function identityIndex(): ReadonlyMap<string, MetricIdentity> {
  identities ??= new Map(METRIC_REGISTRY.map((entry) => [entry.key, identityOf(entry)]))
  return identities
}

export function metricIdentity(key: string): MetricIdentity | undefined {
  return identityIndex().get(key)
}

/** In registry order, with the siblings. */
export function allMetricIdentities(): readonly MetricIdentity[] {
  return [...identityIndex().values()]
}

export function metricOutputUnit(key: string): MetricOutputUnit | undefined {
  return metricIdentity(key)?.unit
}

/** The rows of a metric picker, under their sources. Each metric is followed by its earlier periods. */
export function metricOptionsFor(): readonly ConsumerRow[] {
  const orders = new Map(METRIC_REGISTRY.map(({ key }, order) => [key, order]))
  return projectConsumer(({ key, source, priorPeriodOf, playbookOnly }) =>
    playbookOnly
      ? undefined
      : { order: orders.get(priorPeriodOf?.baseKey ?? key) ?? 0, heading: connectorDisplayName(source.connector) },
  )
}

/** The rows of one consumer: the metrics that `view` places, in its order. */
export function projectConsumer(view: (entry: MetricEntry) => ConsumerPlacement | undefined): readonly ConsumerRow[] {
  return METRIC_REGISTRY.flatMap((entry) => {
    const placement = view(entry)
    return placement ? [{ ...placement, metricKey: entry.key }] : []
  })
    .sort((one, other) => one.order - other.order)
    .map(({ heading, metricKey }) => ({ heading, metricKey }))
}

/** A deck token's name for people. A token of a metric is called like the metric's key. */
export function humanizeToken(token: string): string {
  const label = metricIdentity(token)?.label ?? BRAND_TOKEN_LABELS.get(token)
  if (label) return label
  const words = token.replace(/[\s_.-]+/g, ' ').trim()
  return words ? words.charAt(0).toUpperCase() + words.slice(1) : token
}

function identityOf({ key, label, description, synonyms, source, unit, neverNegative }: MetricEntry): MetricIdentity {
  const identity = { key, label, description, synonyms, connector: source.connector, unit }
  return neverNegative === undefined ? identity : { ...identity, neverNegative }
}
