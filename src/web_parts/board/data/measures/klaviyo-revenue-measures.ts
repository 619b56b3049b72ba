import type { Measure } from './measure'

export const KLAVIYO_REVENUE_MEASURES = [
  { id: 'klaviyo_revenue', label: 'Klaviyo revenue' },
  { id: 'owned_pct', label: 'Owned share of revenue' },
  { id: 'campaign_revenue', label: 'Campaign revenue' },
  { id: 'flow_revenue', label: 'Flow revenue' },
] as const satisfies readonly Measure[]

export type KlaviyoRevenueMeasureId = (typeof KLAVIYO_REVENUE_MEASURES)[number]['id']

/** A card that names no figure of the source shows its whole revenue. */
export function resolveKlaviyoRevenueMeasure(measure?: string | null): KlaviyoRevenueMeasureId {
  return KLAVIYO_REVENUE_MEASURES.find(({ id }) => id === measure)?.id ?? 'klaviyo_revenue'
}
