/*
 * Recognizes labels that ask for a figure no connected source can fill. Both lookups normalize the
 * label first, then compare it with two kinds of phrases: some count anywhere in the label, others
 * only when they are all of it. One lookup answers yes or no for kinds of revenue, the other
 * returns the concept with a clause that explains the gap.
 */
import { holdsWordRun, normalizeLabelPhrase } from './label-words'

// What labels name and no connected source supplies. Phrases are lower-case words with single spaces.

interface UnsuppliedConcept {
  /** They name the concept wherever they stand. */
  readonly phrases: readonly string[]
  /** They name it only when the label says nothing else. */
  readonly wholePhrases?: readonly string[]
  /** Follows the quoted label. */
  readonly clause: string
}

/**
 * Compared with the whole normalized label, so further words around one of these let the label
 * through.
 */
const REFUSED_WHOLE_PHRASES: ReadonlySet<string> = new Set(['mrr', 'arr', 'net revenue', 'attributed revenue'])

/**
 * A longer label is refused too when one of these runs of words stands inside it.
 */
const REFUSED_PHRASES: readonly string[] = [
  'monthly recurring revenue',
  'annual recurring revenue',
  'ad revenue',
  'ads revenue',
  'paid revenue',
  'organic revenue',
  'social revenue',
  'referral revenue',
  'affiliate revenue',
  'influencer revenue',
  'loyalty revenue',
  'push revenue',
  'amazon revenue',
  'marketplace revenue',
  'wholesale revenue',
  'retail revenue',
  'b2b revenue',
  'deferred revenue',
]

/**
 * Brings the full stop, so a clause that ends with it needs none of its own.
 */
const BY_HAND = 'fill the figure by hand, or keep it as fixed text.'

/**
 * Order matters, because the first match wins: a label with both "ltv" and "cac" gets the clause
 * about customer history, not the one about advertising costs.
 */
const UNSUPPORTED_CONCEPTS: readonly UnsuppliedConcept[] = [
  {
    phrases: ['lifetime value', 'ltv', 'clv', 'cltv'],
    clause: `needs each customer’s whole history, which no connected source has — ${BY_HAND}`,
  },
  {
    phrases: ['ad spend', 'advertising spend', 'roas', 'cac', 'acquisition cost', 'cost per acquisition', 'cpc', 'cpm'],
    clause: `needs advertising costs, which no connected source has — ${BY_HAND}`,
  },
  {
    phrases: ['gross profit', 'gross margin', 'ebitda', 'operating expenses'],
    wholePhrases: ['profit', 'net profit', 'net income', 'expenses'],
    clause: `isn’t among the accounting figures that we read — ${BY_HAND}`,
  },
  {
    phrases: ['refunds', 'refund rate', 'return rate'],
    wholePhrases: ['returns'],
    clause: `needs the returns of orders, which no connected source has — ${BY_HAND}`,
  },
  {
    phrases: ['bounce rate', 'session duration', 'time on site', 'time on page', 'pages per session'],
    clause: `isn’t among the website figures that we read — ${BY_HAND}`,
  },
  {
    phrases: ['nps', 'net promoter score', 'csat', 'customer satisfaction'],
    clause: `needs surveys, which no connected source has — ${BY_HAND}`,
  },
]

export function namesUnsuppliedRevenueConcept(label: string | undefined): boolean {
  const words = normalizeLabelPhrase(label ?? '')
  return REFUSED_WHOLE_PHRASES.has(words) || REFUSED_PHRASES.some((phrase) => holdsWordRun(words, phrase))
}

export function unsupportedMetricConceptIn(label: string): UnsuppliedConcept | undefined {
  const words = normalizeLabelPhrase(label)
  // A concept without whole phrases falls back to an empty list and is matched by its runs of
  // words alone.
  return UNSUPPORTED_CONCEPTS.find(
    ({ phrases, wholePhrases = [] }) =>
      wholePhrases.includes(words) || phrases.some((phrase) => holdsWordRun(words, phrase)),
  )
}
