/*
 * Compares a normalised label with the names of the index's base metrics and returns the metrics
 * it may mean. A metric takes the score of its best-fitting phrase: 1 for the same text, 0.85 for
 * containment, otherwise the bigram similarity. A containment that cuts through a word is then
 * rescored, and low scores and opposites drop out. A separate lookup finds the percentage metric
 * whose name differs from a text by its percent word.
 */
import type { MetricIdentity } from '../registry/metric-entry'
import { bigramSimilarity } from './bigram-similarity'
import { rateWordIn } from './channel-vocabulary'
import { SCORE_EPSILON } from './label-records'
import { holdsWordRun, wordsOf } from './label-words'
import { cohortOf, negatesConceptOf } from './opposites'
import { type RegistryIndex, spellingsOf } from './registry-index'

interface PhraseScore {
  readonly score: number
  /** "label-superset": the phrase stands in the label. "label-subset": the label stands in the phrase. */
  readonly kind: 'exact' | 'label-superset' | 'label-subset' | 'fuzzy'
  readonly phrase: string
}

export interface MetricHit extends PhraseScore {
  readonly identity: MetricIdentity
}

const CONTAINMENT_SCORE = 0.85
/** A shorter phrase stands in a label by chance, unless it is a word of it. */
const CONTAINED_CHARS = 6
const MIN_SCORE = 0.75
const PERCENT_WORDS: ReadonlySet<string> = new Set(['percent', 'percentage', 'pct', 'rate', 'share'])

/** Both are normalised. */
function scoreLabelAgainstPhrase(label: string, phrase: string): PhraseScore {
  if (phrase === '') return { score: 0, kind: 'fuzzy', phrase }
  if (label === phrase) return { score: 1, kind: 'exact', phrase }
  const isSuperset = label.includes(phrase)
  // "rate" has 4 characters. It counts as contained in "open rate", where it is a word, but not in
  // "generated sales", which goes on to the bigram score.
  const isContained = phrase.length >= CONTAINED_CHARS || wordsOf(label).includes(phrase)
  if (isContained && (isSuperset || phrase.includes(label))) {
    return { score: CONTAINMENT_SCORE, kind: isSuperset ? 'label-superset' : 'label-subset', phrase }
  }
  return { score: bigramSimilarity(label, phrase, MIN_SCORE), kind: 'fuzzy', phrase }
}

function scoreLabelAgainstMetric(label: string, identity: MetricIdentity): MetricHit {
  const spellings = spellingsOf(identity)
  let best: PhraseScore = { score: 0, kind: 'fuzzy', phrase: '' }
  for (const phrase of [spellings.label, ...spellings.synonyms]) {
    const score = scoreLabelAgainstPhrase(label, phrase)
    // A tie keeps the earlier phrase, so the metric's own label wins over a synonym that scores
    // the same.
    if (score.score > best.score + SCORE_EPSILON) best = score
  }
  return { ...best, identity }
}

/** The metrics that a label may mean, best first. */
export function scoreLabelAgainstUniverse(label: string, { bases }: RegistryIndex): readonly MetricHit[] {
  // The rescoring has to come before the filter: a containment by chance carries 0.85 and would
  // pass the limit of 0.75. The sort works on a new array, so the index keeps its order.
  return bases
    .map((identity) => withWholeWords(label, scoreLabelAgainstMetric(label, identity)))
    .filter((hit) => hit.score >= MIN_SCORE && !meansTheOpposite(label, hit.phrase))
    .sort((one, other) => other.score - one.score)
}

/** The one percentage that is called like the text with "rate" or "percent": "Returning customers", printed in percent. */
export function percentSpelledSibling(core: string, bases: readonly MetricIdentity[]): MetricIdentity | undefined {
  // withoutPercentWord returns an empty text for a phrase without a rate word, so an empty core
  // would match such phrases.
  if (core === '') return undefined
  const [metric, ...others] = bases.filter((identity) => {
    const { label, synonyms, key } = spellingsOf(identity)
    return (
      identity.unit === 'percentage' && [label, ...synonyms, key].some((phrase) => withoutPercentWord(phrase) === core)
    )
  })
  // Two matches give nothing, because the text doesn't tell them apart.
  return others.length === 0 ? metric : undefined
}

/** "a" stands in "average order value", but doesn't abbreviate it. */
function withWholeWords(label: string, hit: MetricHit): MetricHit {
  const isByChance =
    (hit.kind === 'label-subset' && !holdsWordRun(hit.phrase, label)) ||
    (hit.kind === 'label-superset' && !holdsWordRun(label, hit.phrase))
  return isByChance ? { ...hit, kind: 'fuzzy', score: bigramSimilarity(label, hit.phrase, MIN_SCORE) } : hit
}

function meansTheOpposite(label: string, phrase: string): boolean {
  // A phrase without a cohort, such as "customers", passes this test beside "new customers" and
  // "returning customers" alike.
  const cohort = cohortOf(label)
  const other = cohortOf(phrase)
  if (cohort && other && cohort !== other) return true
  return negatesConceptOf(label, phrase) || negatesConceptOf(phrase, label)
}

function withoutPercentWord(phrase: string): string {
  if (!rateWordIn(phrase)) return ''
  return wordsOf(phrase)
    .filter((word) => !PERCENT_WORDS.has(word))
    .join(' ')
}
