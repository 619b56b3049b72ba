import { searchKey } from '../../../../renderer/shared/search-text'
import type { ConnectorSlug } from '../../registry/connector-slug'
import { metricIdentity } from '../../registry/metric-registry'
import type { DeckBrief } from '../../resolver/label-records'
import { resolveMetricLabel } from '../../resolver/resolve-metric-label'
import type { RebindPickerOption } from './picker-options'

/** The shop first: most figures of a deck come from there. */
const METRIC_SOURCE_ORDER: readonly ConnectorSlug[] = [
  'shopify',
  'shopify_analytics',
  'ga4',
  'klaviyo',
  'gsc',
  'quickbooks',
  'subscription',
  'sms',
]

const searchTexts = new WeakMap<RebindPickerOption, string>()

/** `query` is trimmed and in lower case. An empty one matches every option. */
export function matchesQuery(option: RebindPickerOption, query: string): boolean {
  // Only a typed key has an underscore, and then it is the key that people look for.
  if (query.includes('_') && option.metricKey.includes(query)) return true
  return searchTextOf(option).includes(searchKey(query))
}

/** The metrics that the query names as a label would, surest first, and then those that hold its text. */
export function rankMetricOptions(
  options: readonly RebindPickerOption[],
  query: string,
  brief?: DeckBrief,
): readonly RebindPickerOption[] {
  if (query === '') return options
  const named = query.includes('_') ? [] : optionsNamed(options, query, brief)
  return [...new Set([...named, ...options.filter((option) => matchesQuery(option, query))])]
}

export interface SourceGroup {
  readonly connector: ConnectorSlug | null
  readonly options: readonly RebindPickerOption[]
}

/** In a fixed order of the sources, so that a search never moves them about. Metrics without a source come last. */
export function groupMetricsBySource(ranked: readonly RebindPickerOption[]): readonly SourceGroup[] {
  const groups = new Map<ConnectorSlug | null, RebindPickerOption[]>(METRIC_SOURCE_ORDER.map((slug) => [slug, []]))
  for (const option of ranked) {
    const group = groups.get(option.connector)
    if (group) group.push(option)
    else groups.set(option.connector, [option])
  }
  return [...groups]
    .map(([connector, options]) => ({ connector, options }))
    .filter(({ options }) => options.length > 0)
    .sort((one, other) => Number(one.connector === null) - Number(other.connector === null))
}

function optionsNamed(options: readonly RebindPickerOption[], label: string, brief: DeckBrief | undefined) {
  const universe = options.flatMap(({ metricKey }) => metricIdentity(metricKey) ?? [])
  if (universe.length === 0) return []
  const byKey = new Map(options.map((option) => [option.metricKey, option]))
  const { suggestions } = resolveMetricLabel({ label, universe, ...(brief && { context: { brief } }) })
  return suggestions.flatMap(({ token, confidence }) => (confidence === 'weak' ? [] : (byKey.get(token) ?? [])))
}

function searchTextOf(option: RebindPickerOption): string {
  const known = searchTexts.get(option)
  if (known !== undefined) return known
  // On lines of their own, so that no search matches across two of them.
  const text = searchKey([option.label, option.description, ...option.synonyms].join('\n'))
  searchTexts.set(option, text)
  return text
}
