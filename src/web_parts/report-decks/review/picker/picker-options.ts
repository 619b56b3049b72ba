import { connectorDisplayName, isSourcelessSource } from '../../../board/charts/presentation'
import type { ConnectorSlug } from '../../registry/connector-slug'
import { BRAND_TOKEN_LABELS, humanizeToken, metricIdentity, metricOptionsFor } from '../../registry/metric-registry'
import type { MetricSuggestion } from '../../resolver/label-records'

/** One field that a spot can be bound to. */
export interface RebindPickerOption {
  /** The key of a metric, a brand token or a human-input slot. */
  readonly metricKey: string
  readonly label: string
  /** This and the synonyms are only searched. */
  readonly description: string
  readonly synonyms: readonly string[]
  readonly sourceName: string | null
  /** Its source isn't connected in this workspace. */
  readonly locked: boolean
  /** Its figure is handed in when the report is made. */
  readonly sourceless: boolean
  readonly connector: ConnectorSlug | null
}

/** By the metric's key. A metric without an entry is available. */
export type MetricAvailability = ReadonlyMap<string, { readonly status: string; readonly connector?: ConnectorSlug }>

const CONNECTOR_SEARCH_WORDS: Readonly<Record<ConnectorSlug, readonly string[]>> = {
  shopify: ['shopify', 'web shop', 'store'],
  shopify_analytics: ['shopify', 'shopify analytics', 'web shop', 'store'],
  ga4: ['google analytics', 'ga4', 'website'],
  klaviyo: ['klaviyo', 'email'],
  gsc: ['google search console', 'gsc', 'seo', 'organic search'],
  quickbooks: ['quickbooks', 'accounting', 'books'],
  subscription: ['subscription platform', 'subscriptions'],
  sms: ['sms', 'text messages'],
}

export function buildOptions(availability: MetricAvailability): readonly RebindPickerOption[] {
  return metricOptionsFor().map(({ metricKey, heading }) => {
    const known = availability.get(metricKey)
    const identity = metricIdentity(metricKey)
    const connector = known?.connector ?? identity?.connector ?? null
    return {
      metricKey,
      label: identity?.label ?? heading,
      description: identity?.description ?? '',
      synonyms: [...(identity?.synonyms ?? []), ...connectorSearchSynonyms(connector)],
      sourceName: connectorDisplayName(connector),
      locked: known?.status === 'unavailable',
      sourceless: connector !== null && isSourcelessSource(connector),
      connector,
    }
  })
}

export function buildBrandTokenOptions(): readonly RebindPickerOption[] {
  return [...BRAND_TOKEN_LABELS.keys()].map(optionWithoutSource)
}

export function buildHumanSlotOptions(slotTokens: ReadonlySet<string>): readonly RebindPickerOption[] {
  return [...slotTokens].map(optionWithoutSource)
}

/** The fields that were suggested for a spot, in that order. */
export function suggestedOptionsFor(
  suggestions: readonly Pick<MetricSuggestion, 'token'>[] | undefined,
  pools: readonly (readonly RebindPickerOption[])[],
): readonly RebindPickerOption[] {
  if (!suggestions?.length) return []
  const byKey = new Map(pools.toReversed().flatMap((pool) => pool.map((option) => [option.metricKey, option])))
  return [...new Set(suggestions.flatMap(({ token }) => byKey.get(token) ?? []))]
}

function connectorSearchSynonyms(connector: ConnectorSlug | null): readonly string[] {
  return connector ? CONNECTOR_SEARCH_WORDS[connector] : []
}

function optionWithoutSource(metricKey: string): RebindPickerOption {
  return {
    metricKey,
    label: humanizeToken(metricKey),
    description: '',
    synonyms: [],
    sourceName: null,
    locked: false,
    sourceless: false,
    connector: null,
  }
}
