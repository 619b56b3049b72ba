import type { MetricIdentity } from '../registry/metric-entry'
import type { NormalisedLabel } from './label-words'

/** What the slides of a deck repeat on every page. */
export interface DeckBrief {
  readonly client?: string
  readonly period?: string
}

/** What the cell that holds the figure prints. */
export interface CellValueFacts {
  readonly value: string
  readonly columnHeader?: string
}

export interface ResolutionContext {
  readonly brief?: DeckBrief
  readonly facts?: CellValueFacts
}

export interface LabelResolutionInput {
  /** As printed. */
  readonly label: string
  /** The metrics to choose from. By default, all. */
  readonly universe?: readonly MetricIdentity[]
  readonly context?: ResolutionContext
  readonly facts?: CellValueFacts
}

/**
 * "exact": the label is one metric's name. "strong": its source is named, too. Both may be bound unseen.
 * "likely" needs a look. "weak" is offered for reference only.
 */
export type ConfidenceTier = 'exact' | 'strong' | 'likely' | 'weak'

export interface MetricSuggestion {
  /** The metric's key. */
  readonly token: string
  readonly confidence: ConfidenceTier
  /** From 0 to 1. */
  readonly score: number
  readonly reason: string
  readonly via: 'exact' | 'synonym' | 'fuzzy' | 'qualifier'
}

export type RefusalFloor =
  'unsupplied_revenue' | 'unsupported_metric' | 'count_of_rate' | 'channel_ambiguous' | 'unheld_window'

export interface LabelRefusal {
  readonly floor: RefusalFloor
  /** Absent when only the units of label and metric disagree. */
  readonly label?: string
  readonly reason: string
}

/** What the resolver's stages hand on. */
export interface InterimResolution {
  readonly verdict: 'resolved' | 'ambiguous' | 'no-fit'
  readonly reason: string
  readonly suggestions: readonly MetricSuggestion[]
  readonly refusal?: LabelRefusal
}

/** What no metric answers. */
export interface ResolutionDemand {
  readonly label: string
  readonly context: ResolutionContext
}

interface Answer {
  readonly suggestions: readonly MetricSuggestion[]
  readonly normalised: NormalisedLabel
  /** One sentence for the operator. */
  readonly reason: string
}

export type LabelResolution =
  | (Answer & { readonly verdict: 'resolved'; readonly best: MetricSuggestion })
  | (Answer & { readonly verdict: 'ambiguous'; readonly best: null; readonly refusal?: LabelRefusal })
  | (Answer & {
      readonly verdict: 'no-fit'
      readonly best: null
      readonly refusal?: LabelRefusal
      readonly demand: ResolutionDemand
    })

/** Scores that are closer count as equal. */
export const SCORE_EPSILON = 1e-6

const CONFIDENCE_RANK: Readonly<Record<ConfidenceTier, number>> = { exact: 2, strong: 2, likely: 1, weak: 0 }
const KEY_ORDER = new Intl.Collator('en')

/** Surest first. */
export function rankSuggestions(suggestions: readonly MetricSuggestion[]): readonly MetricSuggestion[] {
  return suggestions.toSorted((one, other) => {
    const tiers = CONFIDENCE_RANK[other.confidence] - CONFIDENCE_RANK[one.confidence]
    if (tiers !== 0) return tiers
    const scores = other.score - one.score
    return Math.abs(scores) > SCORE_EPSILON ? scores : compareKeys(one.token, other.token)
  })
}

export function compareKeys(one: string, other: string): number {
  return KEY_ORDER.compare(one, other)
}

export function isAtLeastLikely({ confidence }: MetricSuggestion): boolean {
  return confidence !== 'weak'
}

export function capTier(confidence: ConfidenceTier, cap: ConfidenceTier): ConfidenceTier {
  return CONFIDENCE_RANK[confidence] > CONFIDENCE_RANK[cap] ? cap : confidence
}

export function capAt(suggestions: readonly MetricSuggestion[], cap: ConfidenceTier): readonly MetricSuggestion[] {
  return suggestions.map((suggestion) => ({ ...suggestion, confidence: capTier(suggestion.confidence, cap) }))
}
