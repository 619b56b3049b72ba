import type { LabelResolution, LabelResolutionInput } from './label-records'
import { normaliseMetricLabel } from './label-words'

// Not built yet.
export function resolveMetricLabel({ label, context = {} }: LabelResolutionInput): LabelResolution {
  const normalised = normaliseMetricLabel(label)
  return { verdict: 'no-fit', best: null, suggestions: [], normalised, reason: '', demand: { label, context } }
}
