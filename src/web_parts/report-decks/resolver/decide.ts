import type { MetricIdentity } from '../registry/metric-entry'
import { type InterimResolution, isAtLeastLikely, type MetricSuggestion } from './label-records'
import { tieReason } from './reasons'
import type { RegistryIndex } from './registry-index'

/** A suggestion wins over others when its score is higher by at least this. */
const AMBIGUITY_GAP = 0.05

export function metricsOf(suggestions: readonly MetricSuggestion[], index: RegistryIndex): readonly MetricIdentity[] {
  return suggestions.flatMap(({ token }) => index.identityByKey.get(token) ?? [])
}

/** What sorted suggestions amount to, or nothing when none is at least likely. */
export function decide(
  suggestions: readonly MetricSuggestion[],
  label: string,
  index: RegistryIndex,
): InterimResolution | undefined {
  const exact = suggestions.filter(({ confidence }) => confidence === 'exact')
  const likely = suggestions.filter(isAtLeastLikely)
  const [top] = exact.length > 0 ? exact : likely
  if (!top) return undefined
  const tied = exact.length > 0 ? exact : likely.filter(({ score }) => top.score - score < AMBIGUITY_GAP)
  return tied.length > 1
    ? { verdict: 'ambiguous', reason: tieReason(label, metricsOf(tied, index)), suggestions }
    : { verdict: 'resolved', reason: top.reason, suggestions }
}
