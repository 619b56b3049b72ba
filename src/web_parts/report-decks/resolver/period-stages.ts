/*
 * Handles labels that ask for another window than the report's own. Period words in parentheses
 * are first folded into the label's text, so that they read like words outside them. Suggestions
 * for base metrics are then exchanged for their siblings of the earlier window, and metrics that
 * qualifiers add later get the same exchange. Where a window has no metric, the verdict becomes
 * "no-fit" and the suggestions remain for reference.
 */
import { findInvertConnective } from './comparison-captions'
import { metricsOf } from './decide'
import {
  capAt,
  capTier,
  type InterimResolution,
  isAtLeastLikely,
  type MetricSuggestion,
  rankSuggestions,
} from './label-records'
import { type NormalisedLabel, normalizeLabelPhrase } from './label-words'
import { findNamedPeriod, findPeriodPhrase, isEarlierPeriod, type PeriodMatch } from './period-phrases'
import { noSiblingReason, siblingReason, tieReason, unheldWindowReason } from './reasons'
import { type EarlierPeriod, phraseViaFor, type RegistryIndex, siblingOf } from './registry-index'

interface ShiftedLabel {
  /**
   * Goes into the reasons as printed; the matching uses wholePhrase.
   */
  readonly rawLabel: string
  /** The label with its period. */
  readonly wholePhrase: string
  readonly period: Pick<PeriodMatch, 'kind' | 'phrase'>
}

/** "Revenue (last month)" reads like "Revenue last month". What a figure is compared with isn't its period. */
export function foldPeriodQualifiers(
  reading: NormalisedLabel,
  reportPeriod: string | undefined,
): { text: string; qualifiers: readonly string[] } {
  const folded: string[] = []
  // "Revenue (email, last quarter)" gives the text "revenue last quarter" and the qualifier
  // "email". A qualifier that is nothing but a period disappears, and one without a period stays
  // as it was.
  const qualifiers = reading.qualifiers.flatMap((qualifier) => {
    const words = normalizeLabelPhrase(qualifier)
    const period = findInvertConnective(qualifier)
      ? undefined
      : (findPeriodPhrase(words) ?? findNamedPeriod(words, reportPeriod))
    if (!period) return [qualifier]
    folded.push(period.phrase)
    return period.remainder ? [period.remainder] : []
  })
  return { text: [reading.normalised, ...folded].filter(Boolean).join(' '), qualifiers }
}

/** Moves an answer to the earlier window that the label asks for. */
export function remapToSiblings(
  interim: InterimResolution,
  label: ShiftedLabel,
  index: RegistryIndex,
): InterimResolution {
  const moved = interim.suggestions.map((suggestion) => moveToSibling(suggestion, label, index))
  const suggestions = rankSuggestions(moved.map(({ suggestion }) => suggestion))
  // The answer is read from the moved list, which still has the order of the interim suggestions.
  // Ranking may put another metric first once the answer has dropped to "weak". Without a sibling
  // for the answer, the others are capped, so that none of them can be bound unseen.
  if (interim.verdict === 'resolved') {
    // The answered metric decides. Another one's figure for last year is no answer.
    const [answer] = moved
    const reason = answer?.suggestion.reason ?? interim.reason
    if (!answer?.hasSibling) return { ...interim, verdict: 'no-fit', reason, suggestions: capAt(suggestions, 'likely') }
    return { ...interim, reason: suggestions[0]?.reason ?? reason, suggestions }
  }
  const likely = suggestions.filter(isAtLeastLikely)
  // The old reason names the metrics before the move, so a tie that still stands needs a new
  // sentence.
  const isTie = interim.verdict === 'ambiguous' && likely.length > 1
  return { ...interim, suggestions, ...(isTie && { reason: tieReason(label.rawLabel, metricsOf(likely, index)) }) }
}

/** Moves the metrics that the qualifiers brought in to the window of the others. */
export function remapBroughtIn(
  before: InterimResolution,
  after: InterimResolution,
  label: ShiftedLabel,
  index: RegistryIndex,
): InterimResolution {
  // Tokens from before the qualifiers stay as they are; the added ones still point to the report's
  // own window.
  const known = new Set(before.suggestions.map(({ token }) => token))
  if (after.suggestions.every(({ token }) => known.has(token))) return after
  const moved = after.suggestions.map((suggestion) =>
    known.has(suggestion.token) ? { suggestion, hasSibling: true } : moveToSibling(suggestion, label, index),
  )
  const suggestions = moved.map(({ suggestion }) => suggestion)
  if (after.verdict !== 'resolved') return { ...after, suggestions }
  // The list isn't ranked again here, so its first entry is still the answer that the qualifiers
  // chose.
  const [answer] = moved
  const reason = answer?.suggestion.reason ?? after.reason
  return { ...after, verdict: answer?.hasSibling ? 'resolved' : 'no-fit', reason, suggestions }
}

export function refuseUnheldWindow(
  rawLabel: string,
  interim: InterimResolution,
  phrase: string,
  index: RegistryIndex,
): InterimResolution {
  // Without a resolved answer there is no metric to name, and the reason speaks of the label and
  // the window alone.
  const answer = interim.verdict === 'resolved' ? index.baseByKey.get(interim.suggestions[0]?.token ?? '') : undefined
  return {
    verdict: 'no-fit',
    reason: answer ? noSiblingReason(rawLabel, answer, phrase) : unheldWindowReason(rawLabel, phrase),
    suggestions: rankSuggestions(capAt(interim.suggestions, 'weak')),
  }
}

function moveToSibling(
  suggestion: MetricSuggestion,
  { rawLabel, wholePhrase, period: { kind, phrase } }: ShiftedLabel,
  index: RegistryIndex,
): { readonly suggestion: MetricSuggestion; readonly hasSibling: boolean } {
  const period: EarlierPeriod = isEarlierPeriod(kind) ? kind : 'prior-period'
  const sibling = siblingOf(index, suggestion.token, period)
  if (sibling) {
    // A sibling keeps the tier only when the label with its period is one of its own names.
    // Otherwise an "exact" for the base becomes "likely", while "weak" stays "weak".
    const isSpelled = phraseViaFor(sibling, normalizeLabelPhrase(wholePhrase)) !== undefined
    const confidence = isSpelled ? suggestion.confidence : capTier(suggestion.confidence, 'likely')
    const reason = siblingReason(suggestion.reason, sibling, phrase, period)
    return { suggestion: { ...suggestion, token: sibling.key, confidence, reason }, hasSibling: true }
  }
  const base = index.baseByKey.get(suggestion.token)
  // A key that isn't a base metric's has nothing to move from. It passes unchanged and doesn't
  // turn a resolved answer into "no-fit".
  if (!base) return { suggestion, hasSibling: true }
  const reason = noSiblingReason(rawLabel, base, phrase)
  return { suggestion: { ...suggestion, confidence: 'weak', reason }, hasSibling: false }
}
