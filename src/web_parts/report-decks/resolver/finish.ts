/*
 * Makes the final answer from a stage's interim result. Suggestions whose unit contradicts the
 * cell's printed figure are dropped first, and the rest are decided on again if that changed the
 * list. Then they are ranked and shaped as resolved, ambiguous or no-fit, the last with a demand
 * that records the label and its context.
 */
import { cellPrintShape, expectedMarkerFromHeader, type PrintShape, rulesOutUnit } from './cell-numbers'
import { decide } from './decide'
import {
  type CellValueFacts,
  capAt,
  type InterimResolution,
  type LabelResolution,
  type LabelResolutionInput,
  type MetricSuggestion,
  type ResolutionContext,
  rankSuggestions,
} from './label-records'
import type { NormalisedLabel } from './label-words'
import { cellUnitMismatchReason, cellUnitNoFitReason } from './reasons'
import type { RegistryIndex } from './registry-index'

/** One label on its way through the stages. */
export interface LabelRun {
  readonly input: LabelResolutionInput
  readonly reading: NormalisedLabel
  readonly index: RegistryIndex
  /** The caller's context, with what the cell prints. */
  readonly context: ResolutionContext
}

/** Stages that read a shorter label are given the resolver. */
export type Resolve = (input: LabelResolutionInput) => LabelResolution

/** Drops what the cell's figure rules out, and makes the answer. */
export function finish(interim: InterimResolution, run: LabelRun): LabelResolution {
  const { input, reading, context } = run
  const { verdict, reason, refusal, suggestions } = applyCellValueFacts(interim, input.facts, run.index, input.label)
  const normalised = reading
  // Without a resolved verdict no suggestion may stay "exact", since that would claim a certainty
  // that the answer lacks.
  const ranked = rankSuggestions(verdict === 'resolved' ? suggestions : capAt(suggestions, 'likely'))
  const [best] = ranked
  if (verdict === 'resolved' && best) return { verdict, best, suggestions: ranked, normalised, reason }
  const unresolved = { best: null, suggestions: ranked, normalised, reason, ...(refusal && { refusal }) }
  // Ambiguity needs at least two suggestions. With one or none the answer falls back to no-fit, as
  // does a resolved verdict without suggestions.
  return verdict === 'ambiguous' && ranked.length > 1
    ? { verdict, ...unresolved }
    : { verdict: 'no-fit', ...unresolved, demand: { label: input.label, context } }
}

function applyCellValueFacts(
  interim: InterimResolution,
  facts: CellValueFacts | undefined,
  index: RegistryIndex,
  rawLabel: string,
): InterimResolution {
  const shape = facts && cellFactsShape(facts)
  if (!shape) return interim
  const isContradicted = ({ token }: MetricSuggestion) => {
    const unit = index.identityByKey.get(token)?.unit
    // A metric that the index doesn't know has no unit to contradict, so it is kept.
    return unit !== undefined && rulesOutUnit(shape, unit)
  }
  const kept = rankSuggestions(interim.suggestions.filter((suggestion) => !isContradicted(suggestion)))
  // Nothing was dropped, so the stage's own verdict and reason stand. This also covers an empty
  // list.
  if (kept.length === interim.suggestions.length) return interim
  if (kept.length === 0) {
    // When the figure rules out every suggestion, they stay visible as weak, each with the unit
    // conflict as its reason.
    const suggestions = capAt(interim.suggestions, 'weak').map((suggestion) => {
      const metric = index.identityByKey.get(suggestion.token)
      return metric ? { ...suggestion, reason: cellUnitMismatchReason(metric, shape) } : suggestion
    })
    return { ...interim, verdict: 'no-fit', reason: cellUnitNoFitReason(rawLabel, shape), suggestions }
  }
  // What was refused isn't resolved by dropping another metric.
  const decided = interim.verdict === 'no-fit' ? undefined : decide(kept, rawLabel, index)
  // What decide returns overrides the no-fit. If two likely metrics were tied and the figure rules
  // out one, the other is now resolved. Without a decision the old reason and refusal remain.
  return { ...interim, verdict: 'no-fit', suggestions: kept, ...decided }
}

/** A whole number under "Open rate (%)" is a percentage. */
function cellFactsShape({ value, columnHeader }: CellValueFacts): PrintShape | undefined {
  const shape = cellPrintShape(value, columnHeader)
  // Only a plain count takes its meaning from the header. A figure that shows its own shape keeps
  // it.
  if (shape !== 'count') return shape
  const expected = expectedMarkerFromHeader(columnHeader)
  return expected === 'percent' ? 'percentage' : (expected ?? shape)
}
