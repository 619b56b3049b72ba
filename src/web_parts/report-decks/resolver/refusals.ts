/*
 * Judges by its words whether a label has to be refused, and says so as a floor, the label and a
 * reason. One entry point tests the label against a given metric, the other without one; both try
 * unsupplied concepts first and unheld windows last, and undefined means no objection. For a count
 * that several sources keep, channelClaimants then finds the metrics to choose from.
 */
import type { MetricIdentity } from '../registry/metric-entry'
import { metricIdentity } from '../registry/metric-registry'
import {
  channelAmbiguousStemOf,
  labelCarriesChannelQualifierFor,
  labelIsChannelAmbiguous,
  labelNamesCountOfRateMetric,
  vocabularyStems,
} from './channel-vocabulary'
import type { LabelRefusal, RefusalFloor } from './label-records'
import { normalizeLabelPhrase, wordsOf } from './label-words'
import { unheldWindowPhraseIn } from './period-phrases'
import { namesUnsuppliedRevenueConcept, unsupportedMetricConceptIn } from './unsupplied-concepts'

// Labels that must not be bound, however well their words match. The first rule that fires decides.

/** Why a label can't mean this metric. Without `withChannel`, it needn't say which source counted. */
export function floorRefusalFor(
  label: string | undefined,
  metricKey: string,
  { withChannel = true }: { readonly withChannel?: boolean } = {},
): LabelRefusal | undefined {
  const judged = label?.trim()
  // A blank label is not refused here; resolveLabel has its own answer for a label without text.
  if (!judged) return undefined
  // The order decides which reason is shown when several rules apply. The rule on rates comes
  // before the one on channels, so "Orders rate" is refused as a count of a rate without its
  // source being asked for.
  return (
    conceptRefusalFor(judged) ??
    (labelNamesCountOfRateMetric(judged, metricKey)
      ? refusal('count_of_rate', judged, 'names a count, but we only hold that as a rate — pick the metric.')
      : undefined) ??
    (withChannel ? channelRefusal(judged, metricKey) : undefined) ??
    unheldWindowRefusalFor(judged)
  )
}

/** Why a label can't be bound, whichever metric it means. */
export function unboundFloorRefusalFor(label: string | undefined): LabelRefusal | undefined {
  const judged = label?.trim()
  if (!judged) return undefined
  // An ambiguous channel hides an unheld window in the same label, so a caller that cares about
  // the window has to look for it itself, as resolveLabel does.
  return (
    conceptRefusalFor(judged) ??
    (labelIsChannelAmbiguous(judged) ? channelAmbiguous(judged) : undefined) ??
    unheldWindowRefusalFor(judged)
  )
}

/** The metrics whose names have the label's count word. */
export function channelClaimants(label: string, bases: readonly MetricIdentity[]): readonly MetricIdentity[] {
  // Goes through the words in label order and stops at the first one that some base shares. A
  // count word without claimants is passed over, not taken as the answer.
  for (const word of wordsOf(normalizeLabelPhrase(label))) {
    const stem = channelAmbiguousStemOf(word)
    const claimants = stem === undefined ? [] : bases.filter((base) => vocabularyStems(base).has(stem))
    if (claimants.length > 0) return claimants
  }
  return []
}

function conceptRefusalFor(label: string): LabelRefusal | undefined {
  if (namesUnsuppliedRevenueConcept(label)) {
    return refusal('unsupplied_revenue', label, "names a revenue line we can't supply — pick the metric.")
  }
  const concept = unsupportedMetricConceptIn(label)
  return concept && refusal('unsupported_metric', label, concept.clause)
}

/** Only the first count word of several sources is judged. */
function channelRefusal(label: string, metricKey: string): LabelRefusal | undefined {
  const identity = metricIdentity(metricKey)
  const words = wordsOf(normalizeLabelPhrase(label))
  // Unlike channelClaimants, this stays with the first count word even if the metric has no such
  // word.
  const stem = words.map(channelAmbiguousStemOf).find((found) => found !== undefined)
  // An unknown key, a label without a count word and a label that names the metric's own source
  // all pass.
  if (!identity || stem === undefined || labelCarriesChannelQualifierFor(words, identity, stem)) return undefined
  // Both refusals have the same floor, but the reason differs: either no channel is named, or one
  // that isn't this metric's.
  if (labelIsChannelAmbiguous(label)) return channelAmbiguous(label)
  return refusal('channel_ambiguous', label, `names another source than that of ${identity.label} — pick the metric.`)
}

function unheldWindowRefusalFor(label: string): LabelRefusal | undefined {
  const phrase = unheldWindowPhraseIn(label)
  if (phrase === undefined) return undefined
  const clause = `asks for a "${phrase}" window, which the registry does not hold — no current-window metric can fill it.`
  return refusal('unheld_window', label, clause)
}

function channelAmbiguous(label: string): LabelRefusal {
  return refusal('channel_ambiguous', label, "doesn't say which channel this is — pick the metric.")
}

/**
 * The clause follows the quoted label, so it must begin with a verb: "MRR" gives "MRR" names a
 * revenue line we can't supply.
 */
function refusal(floor: RefusalFloor, label: string, clause: string): LabelRefusal {
  return { floor, label, reason: `"${label}" ${clause}` }
}
