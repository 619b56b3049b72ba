/*
 * Turns a comparison that was read from a label into a resolution, by resolving the metric's name
 * through the given resolver and then deciding which period's metric is meant. A caption whose
 * period is clear keeps the resolver's answer or is moved to the siblings for that period. An
 * undirected one becomes an ambiguous pair, or nothing when there is no pair to offer. Answers end
 * in finish, with the run of the whole label.
 */
import type { ComparisonCaption, UndirectedComparison } from './comparison-captions'
import { finish, type LabelRun, type Resolve } from './finish'
import type { InterimResolution, LabelResolution, MetricSuggestion } from './label-records'
import { normaliseMetricLabel } from './label-words'
import { remapToSiblings } from './period-stages'
import { undirectedComparisonPeriodReason, undirectedComparisonReason } from './reasons'
import { siblingOf } from './registry-index'
import { applyUnitSigil } from './unit-sigil'

/** Resolves the metric's name alone, and moves it to the period that all of the caption's figures show. */
export function resolveComparisonCaptionLabel(
  run: LabelRun,
  { metricLabel, figures, shiftPhrase }: ComparisonCaption,
  resolve: Resolve,
): LabelResolution {
  const { input, index, reading } = run
  const [period, ...others] = new Set(figures.map((figure) => figure.period))
  // Shifts only when the figures share one earlier period. "(from $10k)" does; "(1,200 → 1,400)"
  // shows two periods, so the metric stays as it was resolved.
  const shifted = period === 'current' || others.length > 0 ? undefined : period
  const core = normaliseMetricLabel(metricLabel).normalised
  const sigil = { quoted: input.label, core, unitSigil: reading.unitSigil, isWindowShifted: shifted !== undefined }
  // The unit sign is applied before any move to a sibling, and is told whether that move will
  // come.
  const interim = applyUnitSigil(draftFromResolution(resolve({ ...input, label: metricLabel })), sigil, index)
  if (!shifted) return finish(interim, run)
  const label = { rawLabel: input.label, wholePhrase: input.label, period: { kind: shifted, phrase: shiftPhrase } }
  return finish(remapToSiblings(interim, label, index), run)
}

/** Offers both ends of a comparison that doesn't say which one its figure is. */
export function resolveUndirectedComparison(
  run: LabelRun,
  { metricLabel, unreadable, kind, period = 'prior-period' }: UndirectedComparison,
  resolve: Resolve,
): LabelResolution | undefined {
  const { input, index } = run
  const { best } = resolve({ ...input, label: metricLabel })
  // Only a base metric has both ends to offer. If the name resolves to something else, or to
  // nothing, the caller gets undefined.
  const base = best && index.baseByKey.get(best.token)
  const sibling = base && siblingOf(index, base.key, period)
  if (!sibling) return undefined
  // Both offers carry the same score and confidence, so neither end is preferred.
  const offer = (token: string, reason: string): MetricSuggestion => ({
    token,
    confidence: 'likely',
    score: best.score,
    reason,
    via: 'qualifier',
  })
  const interim: InterimResolution = {
    verdict: 'ambiguous',
    reason: undirectedComparisonReason(input.label, unreadable, base, sibling, kind),
    suggestions: [
      offer(base.key, undirectedComparisonPeriodReason(base, unreadable, 'current')),
      offer(sibling.key, undirectedComparisonPeriodReason(sibling, unreadable, period)),
    ],
  }
  return finish(interim, run)
}

function draftFromResolution(answer: LabelResolution): InterimResolution {
  const { verdict, reason, suggestions } = answer
  // Drops the fields that finish makes again for the whole label. A refusal exists only on a
  // no-fit answer.
  return { verdict, reason, suggestions, ...(answer.verdict === 'no-fit' && { refusal: answer.refusal }) }
}
