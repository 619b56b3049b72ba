/*
 * Matches a label's core phrase to metrics. A phrase that the index knows is settled by its
 * claimants; any other is scored against the metrics, and each hit is judged for refusals and for
 * rate against count before the ranked suggestions are decided on. When nothing can be decided,
 * the answer is no-fit with a few near metrics for reference. The results are interim, and hold no
 * final choice of a best metric.
 */
import type { MetricIdentity } from '../registry/metric-entry'
import { bigramSimilarity } from './bigram-similarity'
import { printsARate, rateWordIn } from './channel-vocabulary'
import { decide } from './decide'
import {
  capAt,
  type InterimResolution,
  type LabelRefusal,
  type MetricSuggestion,
  rankSuggestions,
  SCORE_EPSILON,
} from './label-records'
import { type MetricHit, scoreLabelAgainstUniverse } from './label-scoring'
import {
  ambiguousClaimReason,
  countOnARateReason,
  exactNameReason,
  fuzzyReason,
  nearestReason,
  nothingMatchesReason,
  rateWordReason,
  saysLessReason,
  saysMoreReason,
  synonymReason,
} from './reasons'
import { floorRefusalFor } from './refusals'
import { type PhraseClaim, phraseViaFor, type RegistryIndex, spellingsOf } from './registry-index'

/** A label without its period and its qualifiers. */
export interface CoreLabel {
  readonly rawLabel: string
  /** What the sentences quote. */
  readonly quoted: string
  /**
   * Looked up in the index as it stands, so it must already be normalised.
   */
  readonly core: string
  readonly index: RegistryIndex
  /** Whether the label must say which source counted. */
  readonly withChannel: boolean
}

interface JudgedHit {
  readonly suggestion: MetricSuggestion
  readonly ruling?: LabelRefusal
  /** The label names a rate and the metric is none, or the other way round. */
  readonly isUnitRuling?: boolean
  /**
   * Kept beside the suggestion because topRulingOf needs the matched phrase, which the suggestion
   * doesn't carry.
   */
  readonly hit: MetricHit
}

const NEAREST_LIMIT = 3
const MIN_NEAREST = 0.25

export function resolveCore(label: CoreLabel): InterimResolution {
  const { rawLabel, core, index } = label
  const claim = index.byPhrase.get(core)
  // A known phrase skips scoring, so a similar spelling elsewhere can't compete with it.
  if (claim) return resolveClaim(label, claim)
  const judged = scoreLabelAgainstUniverse(core, index).map((hit) => judgeHit(label, hit))
  if (judged.length === 0) {
    return { ...noFit(nothingMatchesReason(rawLabel)), suggestions: nearestSuggestions(core, index) }
  }
  const suggestions = rankSuggestions(judged.map(({ suggestion }) => suggestion))
  const topRuling = topRulingOf(judged)
  // Checked before decide. Otherwise a lower hit with the right unit could win although the best
  // matches were all ruled out.
  if (topRuling) {
    const weak = rankSuggestions(capAt(suggestions, 'weak')).slice(0, NEAREST_LIMIT)
    return { ...noFit(topRuling.reason, topRuling), suggestions: weak }
  }
  const decided = decide(suggestions, rawLabel, index)
  if (decided) return decided
  const nearest = suggestions.slice(0, NEAREST_LIMIT)
  const rulings = new Map(judged.map(({ suggestion, ruling }) => [suggestion.token, ruling]))
  // The highest-ranked suggestion that has a ruling explains the refusal. If none has one, the
  // answer only says that nothing matches.
  const refusal = nearest.map(({ token }) => rulings.get(token)).find((ruling) => ruling !== undefined)
  return { ...noFit(refusal?.reason ?? nothingMatchesReason(rawLabel), refusal), suggestions: nearest }
}

/** For reference only: a later stage must not decide for one of them. */
export function nearestSuggestions(text: string, { bases }: RegistryIndex): readonly MetricSuggestion[] {
  const nearest = bases
    .map((metric): MetricSuggestion => {
      const { label, synonyms } = spellingsOf(metric)
      // A metric counts by its closest spelling, whether that is its label or a synonym.
      const score = Math.max(...[label, ...synonyms].map((phrase) => bigramSimilarity(text, phrase, MIN_NEAREST)))
      return { token: metric.key, confidence: 'weak', score, reason: nearestReason(metric), via: 'fuzzy' }
    })
    .filter(({ score }) => score >= MIN_NEAREST)
  return rankSuggestions(nearest).slice(0, NEAREST_LIMIT)
}

export function noFit(reason: string, refusal?: LabelRefusal): InterimResolution {
  return { verdict: 'no-fit', reason, suggestions: [], ...(refusal && { refusal }) }
}

function resolveClaim({ rawLabel, quoted, core, withChannel }: CoreLabel, claim: PhraseClaim): InterimResolution {
  const { claimants } = claim
  const [metric, ...others] = claimants
  if (metric && others.length === 0) {
    // Even an exact name can be refused. The metric is still listed, as weak, so that the reader
    // sees what was turned down.
    const refusal = floorRefusalFor(rawLabel, metric.key, { withChannel })
    if (refusal) {
      const weak = { token: metric.key, confidence: 'weak', score: 1, reason: refusal.reason, via: 'fuzzy' } as const
      return { ...noFit(refusal.reason, refusal), suggestions: [weak] }
    }
    const suggestion = claimed(metric, claim.via, quoted, 'exact')
    return { verdict: 'resolved', reason: suggestion.reason, suggestions: [suggestion] }
  }
  // Claimants share the phrase equally, so each gets score 1 and "likely" instead of "exact". Each
  // says whether the phrase is its own name or a synonym.
  const suggestions = claimants.map((claimant) =>
    claimed(claimant, phraseViaFor(claimant, core) ?? claim.via, quoted, 'likely'),
  )
  const areAllSynonyms = suggestions.every(({ via }) => via === 'synonym')
  return { verdict: 'ambiguous', reason: ambiguousClaimReason(quoted, claimants, areAllSynonyms), suggestions }
}

function claimed(
  metric: MetricIdentity,
  via: 'exact' | 'synonym',
  quoted: string,
  confidence: 'exact' | 'likely',
): MetricSuggestion {
  const reason = via === 'exact' ? exactNameReason(quoted, metric) : synonymReason(quoted, metric)
  return { token: metric.key, confidence, score: 1, reason, via }
}

function judgeHit({ rawLabel, quoted, core, withChannel }: CoreLabel, hit: MetricHit): JudgedHit {
  const { identity, score, kind, phrase } = hit
  const scored = { token: identity.key, score, via: 'fuzzy' } as const
  const refusal = floorRefusalFor(rawLabel, identity.key, { withChannel })
  // Comes before the exact case, so a perfect match doesn't get round a refusal. It leaves
  // isUnitRuling unset, which keeps it out of topRulingOf's verdict.
  if (refusal) {
    const reason = refusal.floor === 'count_of_rate' ? countOnARateReason(quoted, identity) : refusal.reason
    return { suggestion: { ...scored, confidence: 'weak', reason }, ruling: refusal, hit }
  }
  if (kind === 'exact') {
    const via = phrase === spellingsOf(identity).label ? 'exact' : 'synonym'
    // The score from matching replaces the 1 that claimed sets, so the hit ranks by how well it
    // matched.
    return { suggestion: { ...claimed(identity, via, quoted, 'exact'), score }, hit }
  }
  const rateWord = rateWordIn(core)
  const isRate = printsARate(identity)
  // A rate word rules out metrics that aren't rates, however they matched. The reverse holds only
  // for fuzzy hits: when one phrase contains the other, a rate metric stays likely even if the
  // label has no rate word.
  if ((rateWord && !isRate) || (kind === 'fuzzy' && !rateWord && isRate)) {
    const reason = rateWord ? rateWordReason(quoted, rateWord, identity) : countOnARateReason(quoted, identity)
    return {
      suggestion: { ...scored, confidence: 'weak', reason },
      ruling: { floor: 'count_of_rate', reason },
      isUnitRuling: true,
      hit,
    }
  }
  // Exact hits have returned by now, so these three kinds are the ones left.
  const reasonFor = { 'label-superset': saysMoreReason, 'label-subset': saysLessReason, fuzzy: fuzzyReason }[kind]
  return { suggestion: { ...scored, confidence: 'likely', reason: reasonFor(quoted, identity) }, hit }
}

/** When every best hit disagrees on the unit, the one that matched the longest phrase says why. */
function topRulingOf(judged: readonly JudgedHit[]): LabelRefusal | undefined {
  // Relies on the hits arriving with the best score first.
  const highest = judged[0]?.hit.score ?? 0
  const top = judged.filter(({ hit }) => highest - hit.score <= SCORE_EPSILON)
  // One top hit without a unit ruling is enough to leave the decision to the normal path.
  if (!top.every(({ isUnitRuling }) => isUnitRuling)) return undefined
  // The key breaks ties in length, so the same label gives the same reason each time.
  const [longest] = top.toSorted(
    ({ hit: one }, { hit: other }) =>
      other.phrase.length - one.phrase.length || one.identity.key.localeCompare(other.identity.key, 'en'),
  )
  return longest?.ruling
}
