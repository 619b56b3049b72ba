/*
 * Tells whether two normalised phrases contradict each other, either by a negating prefix on a
 * word or by the customer cohort they name.
 */
import { bigramSimilarity } from './bigram-similarity'
import { wordsOf } from './label-words'

const NEGATION_PREFIXES = ['un', 'non', 'dis', 'in']
/**
 * Keeps "income" from reading as a negated "come", whose 4 letters are too few.
 */
const MIN_NEGATED_ROOT = 5
const NEW_COHORT_WORDS: ReadonlySet<string> = new Set(['new', 'first'])
const RETURNING_COHORT_WORDS: ReadonlySet<string> = new Set(['returning', 'repeat', 'existing', 'loyal'])

/** "Unengaged sessions" isn't "engaged sessions". Both are normalised. */
export function negatesConceptOf(phrase: string, plain: string): boolean {
  const plainWords = wordsOf(plain)
  return wordsOf(phrase).some((word) =>
    NEGATION_PREFIXES.some((prefix) => {
      const root = word.slice(prefix.length)
      if (!word.startsWith(prefix) || root.length < MIN_NEGATED_ROOT) return false
      // When the plain phrase says "unengaged" too, the whole word fits it better than the root
      // "engaged" does, and nothing is negated.
      return plainWords.some((other) => bigramSimilarity(root, other) > bigramSimilarity(word, other))
    }),
  )
}

/** Which customers a phrase speaks of, unless it speaks of both. */
export function cohortOf(phrase: string): 'new' | 'returning' | undefined {
  const words = wordsOf(phrase)
  const isNew = words.some((word) => NEW_COHORT_WORDS.has(word))
  const isReturning = words.some((word) => RETURNING_COHORT_WORDS.has(word))
  // "New and returning customers" has both, "customers" neither.
  if (isNew === isReturning) return undefined
  return isNew ? 'new' : 'returning'
}
