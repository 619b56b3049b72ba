/*
 * Leads a label through a fixed series of stages to one answer. A comparison is tried first;
 * otherwise the period is split off, refusals are checked, the remaining core is matched, and the
 * match is then moved to its earlier period, narrowed by qualifiers and checked against the
 * printed unit. The LabelRun carries the input, its normalised reading, the index and the context
 * through all of this. Some stages receive resolveMetricLabel itself, so that they can resolve a
 * part of the label in the same way.
 */
import { withBrief } from './brief-stage'
import {
  findInvertConnective,
  readComparisonCaption,
  readNamedComparison,
  readUndirectedComparison,
} from './comparison-captions'
import { resolveComparisonCaptionLabel, resolveUndirectedComparison } from './comparison-stages'
import { nearestSuggestions, noFit, resolveCore } from './core-resolution'
import { finish, type LabelRun } from './finish'
import type { InterimResolution, LabelResolution, LabelResolutionInput, MetricSuggestion } from './label-records'
import { normaliseMetricLabel, splitQualifiers } from './label-words'
import { findNamedPeriod, findPeriodPhrase } from './period-phrases'
import { foldPeriodQualifiers, refuseUnheldWindow, remapBroughtIn, remapToSiblings } from './period-stages'
import { applyQualifiers } from './qualifiers'
import { compoundReason, metricName, NO_LABEL_REASON, periodOnlyReason } from './reasons'
import { channelClaimants, unboundFloorRefusalFor } from './refusals'
import { buildRegistryIndex, defaultRegistryIndex } from './registry-index'
import { applyUnitSigil } from './unit-sigil'

const SHARE_OF = /^\s*%\s*of\s/i
/**
 * The words and "+" count only with blanks around them, so "brand" holds no "and"; the signs in
 * brackets count anywhere.
 */
const COMPOUND_SEPARATOR = /\s(?:and|plus|or|\+)\s|[&/|;]/i

/** Which metric a printed label names, or in one sentence why that can't be told. */
export function resolveMetricLabel(input: LabelResolutionInput): LabelResolution {
  const { label, universe, facts } = input
  // Facts given directly replace those of the context. A given universe gets an index of its own,
  // while the default one is shared between calls.
  const run: LabelRun = {
    input,
    reading: normaliseMetricLabel(label),
    index: universe ? buildRegistryIndex(universe) : defaultRegistryIndex(),
    context: { ...input.context, ...(facts && { facts }) },
  }
  const answer = resolveComparison(run) ?? resolveLabel(run)
  // The second reading is tried only after a failure, so a label that already works with its "of"
  // is left alone.
  if (answer.verdict !== 'no-fit' || !SHARE_OF.test(label)) return answer
  // "% of returning customers" is their share, as "% returning customers" is.
  const shareRun = { ...run, reading: normaliseMetricLabel(label.replace(SHARE_OF, '% ')) }
  return resolveComparison(shareRun) ?? resolveLabel(shareRun)
}

function resolveComparison(run: LabelRun): LabelResolution | undefined {
  const { input, index, reading } = run
  const { label } = input
  // A metric may be called "revenue vs last year".
  if (index.byPhrase.has(reading.normalised) && findInvertConnective(label)) return undefined
  const caption = readComparisonCaption(label, index, run.context.brief?.period)
  if (caption) {
    // A caption as long as the label has taken nothing off, and passing it on could mean resolving
    // the same text over and over.
    const isWhole = caption.metricLabel.trim() === label.trim()
    return isWhole ? undefined : resolveComparisonCaptionLabel(run, caption, resolveMetricLabel)
  }
  const comparison = readUndirectedComparison(label, index) ?? readNamedComparison(label)
  return comparison && resolveUndirectedComparison(run, comparison, resolveMetricLabel)
}

function resolveLabel(run: LabelRun): LabelResolution {
  const { input, index, reading } = run
  const rawLabel = input.label
  const reportPeriod = run.context.brief?.period
  const { text, qualifiers } = foldPeriodQualifiers(reading, reportPeriod)
  if (text === '') return finish(noFit(NO_LABEL_REASON), run)
  // A text that is a metric's name or synonym as a whole keeps its period words. Otherwise
  // relative phrases go first, then named periods, which are read against the report's: with March
  // 2026, "February" is the month before.
  const period = index.byPhrase.has(text) ? undefined : (findPeriodPhrase(text) ?? findNamedPeriod(text, reportPeriod))
  const unheldWindow = period?.kind === 'unheld-window' && period.remainder !== '' ? period : undefined

  const shifted = period && period.kind !== 'current-period' ? { rawLabel, wholePhrase: text, period } : undefined

  // Refused concepts end here, with the nearest names as suggestions. An unheld window is not
  // acted on yet, because the period found above deals with it.
  const refusal = unboundFloorRefusalFor(rawLabel)
  if (refusal?.floor === 'unsupplied_revenue' || refusal?.floor === 'unsupported_metric') {
    const suggestions = nearestSuggestions(reading.normalised, index)
    return finish({ ...noFit(refusal.reason, refusal), suggestions }, run)
  }
  const claimants = refusal?.floor === 'channel_ambiguous' ? channelClaimants(rawLabel, index.bases) : []
  // Several claimants are put to the reader with equal scores. With one or none there is nothing
  // to choose, so the label goes on and withChannel drops the demand for a source.
  if (refusal && claimants.length > 1) {
    const suggestions = claimants.map((metric): MetricSuggestion => {
      const reason = `${metricName(metric)} emits this count.`
      return { token: metric.key, confidence: 'likely', score: 1, reason, via: 'fuzzy' }
    })
    const interim: InterimResolution = { verdict: 'ambiguous', reason: refusal.reason, suggestions }
    if (unheldWindow) return finish(refuseUnheldWindow(rawLabel, interim, unheldWindow.phrase, index), run)
    const moved = shifted ? remapToSiblings(interim, shifted, index) : interim
    // Moving to siblings may change the reason, so that of the refusal is put back.
    return finish({ ...moved, reason: refusal.reason, refusal }, run)
  }

  const withChannel = refusal?.floor !== 'channel_ambiguous'
  const core = period ? period.remainder : text
  // "Revenue (Email)" as a whole isn't another name for revenue.
  const quoted = period ? core : splitQualifiers(rawLabel).core.replace(/\s+/g, ' ').trim()
  // "% of last year" names no more than "last year" does.
  if (core === '' || (period && core === 'of')) return finish(noFit(periodOnlyReason(rawLabel)), run)
  const resolved = resolveCore({ rawLabel, quoted, core, index, withChannel })
  const qualified = { rawLabel, core, qualifiers, index }
  if (unheldWindow) {
    return finish(refuseUnheldWindow(rawLabel, applyQualifiers(resolved, qualified), unheldWindow.phrase, index), run)
  }

  // The order matters: a qualifier can bring in a metric of the current window after the move. In
  // "Revenue last year (Email)" the email revenue comes in through the qualifier and has to be
  // moved to the prior year as well.
  const moved = shifted ? remapToSiblings(resolved, shifted, index) : resolved
  const narrowed = applyQualifiers(moved, qualified)
  const inWindow = shifted ? remapBroughtIn(moved, narrowed, shifted, index) : narrowed
  const sigil = { quoted, core, unitSigil: reading.unitSigil, isWindowShifted: shifted !== undefined }
  const interim = applyUnitSigil(inWindow, sigil, index)
  // A metric whose own name holds a separator is exempt, and so is a separator in parentheses.
  const isCompound =
    interim.verdict === 'resolved' &&
    !index.byPhrase.has(core) &&
    COMPOUND_SEPARATOR.test(splitQualifiers(rawLabel).core)
  // Keeps the suggestions but takes back the verdict before finish sees it. "Revenue & sessions"
  // can still be settled there by a cell that prints money.
  const answer: InterimResolution = isCompound
    ? {
        ...interim,
        verdict: interim.suggestions.length > 1 ? 'ambiguous' : 'no-fit',
        reason: compoundReason(rawLabel),
      }
    : interim
  // The brief comes last and sees a finished answer; the earlier returns don't pass through it.
  return withBrief(finish(answer, run), run, resolveMetricLabel)
}
