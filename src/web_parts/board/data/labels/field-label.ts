/*
 * Turns a field name into a label for people. fieldLabel tries the curated labels, then the form
 * with an event, then keyLabel, and falls back to the name as it came. keyLabel splits and recases
 * only what looksLikeKey accepts, and the origin decides whether camel case is split and capitals
 * survive.
 */
import { CURATED_LABELS } from './curated-labels'

/** "api": a name that a connector sends. "person": the header of somebody's own table. */
export type LabelOrigin = 'api' | 'person'

/** Google Analytics' metric of one event: "keyEvents:purchase". */
const PER_EVENT_NAME = /^([a-z]\w*):([\w-]+)$/i
const KEY_SHAPE = /^[\w-]+$/
/**
 * "hostName" becomes "host Name". The next pattern parts an acronym from the word after it:
 * "USDAmount" becomes "USD Amount".
 */
const LOWER_OR_DIGIT_TO_UPPER_BOUNDARY_RE = /([a-z\d])([A-Z])/g
const ACRONYM_WORD_BOUNDARY_RE = /([A-Z]+)([A-Z][a-z])/g
const UNDERSCORE_WHITESPACE_RUN_RE = /[_\s]+/
const ACRONYMS: ReadonlySet<string> = new Set(
  'aov api ar arr cac cpa cpc cpm ctr gmv id kpi ltv mer mrr roas roi sku sms url usd utm vat'.split(' '),
)

export function fieldLabel(name: string): string {
  const curated = CURATED_LABELS.get(name)
  if (curated !== undefined) return curated
  const trimmed = name.trim()
  const [, base, event] = PER_EVENT_NAME.exec(trimmed) ?? []
  // The call to itself ends after one step, since the base can't hold a colon.
  if (base && (CURATED_LABELS.has(base) || looksLikeKey(base))) return `${fieldLabel(base)} (${event})`
  return keyLabel(trimmed, 'api') ?? name
}

/** "gross_revenue" becomes "Gross revenue". Nothing for a text that is a label already. */
export function keyLabel(text: string, origin: LabelOrigin): string | null {
  if (!looksLikeKey(text)) return null
  const words = keyWords(text, origin)
  const [first] = words
  // "___" looks like a key but holds no words.
  if (first === undefined) return null
  const header = words.map((word) => headerWord(word, origin)).join(' ')
  const keepsCapitals = origin === 'person' && first !== first.toLowerCase()
  return keepsCapitals ? header : capitalise(header)
}

function keyWords(name: string, origin: LabelOrigin): string[] {
  const spaced =
    origin === 'api'
      ? name.replace(LOWER_OR_DIGIT_TO_UPPER_BOUNDARY_RE, '$1 $2').replace(ACRONYM_WORD_BOUNDARY_RE, '$1 $2')
      : name
  return spaced
    .split(UNDERSCORE_WHITESPACE_RUN_RE)
    .filter(Boolean)
    .flatMap((word) => {
      const pieces = word.split('-')
      // A piece of one letter keeps the word whole: "e-mail" stays, while "add-to-cart" becomes
      // three words.
      return pieces.every((piece) => piece.length > 1) ? pieces : [word]
    })
}

/** One word that is no ordinary capitalised one: "order_count", "itemsViewed", "sessions". */
function looksLikeKey(text: string): boolean {
  return KEY_SHAPE.test(text) && (/^[a-z]/.test(text) || text.includes('_') || /[a-z\d][A-Z]/.test(text))
}

function headerWord(word: string, origin: LabelOrigin): string {
  if (ACRONYMS.has(word.toLowerCase())) return word.toUpperCase()
  // A single capital is no acronym, so in an API name it becomes lower case.
  const isAcronym = word.length > 1 && word === word.toUpperCase()
  return origin === 'person' || isAcronym ? word : word.toLowerCase()
}

export function capitalise(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}
