import type { DateTarget } from '../../../bridge/markdown/chip-links'
import { MONTH_NAMES } from '../../../renderer/shared/dates/day-text'

export const MAX_DATE_QUERY_LENGTH = 48

const CONNECTORS = new Set(['at', 'on', 'in', 'by'])
/** "3", "3:", "3:3", "3p" */
const TIME_FRAGMENT = /^(?:[01]?\d|2[0-4])(?::\d{0,2})?[ap]?$/i
const LETTERS_ONLY = /^\p{L}+$/u
/** In order of preference. */
const DATE_WORDS = [
  ...['monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday', 'sunday', 'today', 'tomorrow'],
  ...['days', 'week', 'weeks', 'month', 'months', 'year', 'years', 'hours', 'minutes'],
  ...['morning', 'noon', 'afternoon', 'evening', 'night', 'am', 'pm'],
  ...MONTH_NAMES.map((name) => name.toLowerCase()),
]

/** Reads a query that is still being typed, so that its date doesn't come and go between two words. */
export function whenForQuery(query: string, parseWhole: (phrase: string) => DateTarget | null): DateTarget | null {
  const phrase = query.trim()
  if (phrase === '' || phrase.length > MAX_DATE_QUERY_LENGTH) return null
  const whole = parseWhole(phrase)
  if (whole) return whole

  const words = phrase.split(/\s+/)
  const completions = completionsOf(words.pop() ?? '')
  const head = words.join(' ')
  if (head === '' || !completions) return null
  for (const candidate of [head, ...completions.map((word) => `${head} ${word}`)]) {
    const when = parseWhole(candidate)
    if (when) return when
  }
  return null
}

/** Empty: read the phrase without this word. Null: it can't become a date. */
function completionsOf(last: string): readonly string[] | null {
  const typed = last.toLowerCase()
  if (CONNECTORS.has(typed) || TIME_FRAGMENT.test(typed)) return []
  if (!LETTERS_ONLY.test(typed)) return null
  const words = DATE_WORDS.filter((word) => word.length > typed.length && word.startsWith(typed))
  return words.length > 0 ? words : null
}
