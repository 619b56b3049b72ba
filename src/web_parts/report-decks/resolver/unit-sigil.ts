/*
 * Lowers certain suggestions whose metric has another unit than the sign in the label. An exact or
 * strong suggestion that crosses the sign drops to likely and the others pass unchanged. When
 * every certain suggestion crosses a percentage sign, a percent-spelled sibling of the label’s
 * core can take over as the one exact answer.
 */
import type { MetricOutputUnit } from '../registry/metric-entry'
import { capAt, type InterimResolution, type MetricSuggestion } from './label-records'
import { percentSpelledSibling } from './label-scoring'
import { unitSigilMismatchReason, unitSigilSiblingReason } from './reasons'
import type { RegistryIndex } from './registry-index'

export interface SigilLabel {
  readonly quoted: string
  readonly core: string
  readonly unitSigil: MetricOutputUnit | undefined
  readonly isWindowShifted: boolean
}

/** A unit sign in the label takes the certainty from metrics of another unit, and may name a better one. */
export function applyUnitSigil(
  interim: InterimResolution,
  { quoted, core, unitSigil, isWindowShifted }: SigilLabel,
  index: RegistryIndex,
): InterimResolution {
  const isCertain = ({ confidence }: MetricSuggestion) => confidence === 'exact' || confidence === 'strong'
  // A token that the index doesn’t know has no unit, so it counts as crossing as soon as there is
  // a sign.
  const unitOf = ({ token }: MetricSuggestion) => index.identityByKey.get(token)?.unit
  const isCrossing = (suggestion: MetricSuggestion) => isCertain(suggestion) && unitOf(suggestion) !== unitSigil
  const crossing = interim.suggestions.filter(isCrossing)
  if (!unitSigil || crossing.length === 0) return interim
  const suggestions = interim.suggestions.map((suggestion): MetricSuggestion => {
    if (!isCrossing(suggestion)) return suggestion
    const metric = index.identityByKey.get(suggestion.token)
    const reason = metric ? unitSigilMismatchReason(quoted, metric) : suggestion.reason
    return { ...suggestion, confidence: 'likely', reason }
  })
  // One certain metric that fits the sign keeps the sibling out: with two certain and one
  // crossing, 2 isn’t 1.
  const isEveryOneCrossing = interim.suggestions.filter(isCertain).length === crossing.length
  const sibling =
    isEveryOneCrossing && !isWindowShifted && unitSigil === 'percentage'
      ? percentSpelledSibling(core, index.bases)
      : undefined
  if (!sibling) {
    const reason = suggestions.find(({ token }) => token === crossing[0]?.token)?.reason ?? interim.reason
    return { ...interim, reason, suggestions }
  }
  const reason = unitSigilSiblingReason(quoted, sibling)
  const best: MetricSuggestion = { token: sibling.key, confidence: 'exact', score: 1, reason, via: 'synonym' }
  // The sibling may already be among the suggestions, so it is taken out here and stands in the
  // list once, at the top.
  const others = capAt(suggestions, 'likely').filter(({ token }) => token !== sibling.key)
  return { verdict: 'resolved', reason, suggestions: [best, ...others] }
}
