import type { Polarity } from '../categories/category-series'
import { GA4_HIGHER_IS_BETTER } from './ga4-rises'

/** The sources whose payloads carry a figure's earlier period. */
export const A2UI_COMPARABLE_SOURCES = ['ga4.report', 'klaviyo.revenue', 'shopify.analytics', 'shopify.orders'] as const
export type A2uiComparableSource = (typeof A2UI_COMPARABLE_SOURCES)[number]

export type Direction = 'up' | 'down' | 'flat'
export type Valence = 'good' | 'bad' | 'neutral'

const UP: Polarity = 'higher-is-better'

/** One polarity for all measures of a source, or one for each. A measure that is missing has none. */
const MEASURE_POLARITY: Readonly<Record<A2uiComparableSource, Polarity | null | Readonly<Record<string, Polarity>>>> = {
  'ga4.report': Object.fromEntries([...GA4_HIGHER_IS_BETTER].map((metric) => [metric, UP])),
  'klaviyo.revenue': UP,
  'shopify.analytics': UP,
  'shopify.orders': UP,
}

export function isComparableSource(source: string): source is A2uiComparableSource {
  return Object.hasOwn(MEASURE_POLARITY, source)
}

/** Whether a rise of the measure is good news. */
export function measurePolarity(source: string, measure?: string | null): Polarity | null {
  const polarity = isComparableSource(source) ? MEASURE_POLARITY[source] : null
  if (polarity === null || typeof polarity === 'string') return polarity
  return (measure && Object.hasOwn(polarity, measure) && polarity[measure]) || null
}

export function deltaValence(direction: Direction, polarity: Polarity | null): Valence {
  if (direction === 'flat' || polarity === null) return 'neutral'
  return direction === 'up' ? 'good' : 'bad'
}
