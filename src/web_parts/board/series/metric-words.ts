/** How the words of a block's measure are matched with the names in a payload. */

/** They can follow a noun without changing what it names: "task count". */
const TRAILING_COUNT_WORDS: ReadonlySet<string> = new Set(['count', 'counts', 'number', 'total', 'totals', 'volume'])
const FILLER_WORDS: ReadonlySet<string> = new Set(['a', 'by', 'for', 'in', 'of', 'the'])

/** "averageOrderValue", "average_order_value" and "Average order value" give the same words. */
export function tokenize(name: string): string[] {
  return name
    .replace(/([\p{Ll}\d])(\p{Lu})/gu, '$1 $2')
    .replace(/(\p{Lu})(\p{Lu}\p{Ll})/gu, '$1 $2')
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean)
}

/** The words that carry meaning, each in the singular. The return on ad spend is no spend. */
export function measureTokens(name: string): string[] {
  return tokenize(name)
    .join(' ')
    .replace('return on ad spend', 'roas')
    .split(' ')
    .filter((word) => word && !FILLER_WORDS.has(word))
    .map(singular)
}

function singular(word: string): string {
  if (/[^aeiou]ies$/.test(word)) return `${word.slice(0, -3)}y`
  if (/(?:ss|x|ch|sh)es$/.test(word)) return word.slice(0, -2)
  return /[^siu]s$/.test(word) ? word.slice(0, -1) : word
}

/** "Value of deals" is money, and no number of deals. */
const AMOUNT_OF = /\b(?:pipeline|revenue|value) (?:by|from|of)\b/

/** Whether a measure ends in one of the nouns: "open tasks" and "tasks count" name a task, "tasks completed" doesn't. */
export function namesRowNoun(metric: string | null | undefined, nouns: readonly string[]): boolean {
  const named = tokenize(metric ?? '')
  if (AMOUNT_OF.test(named.join(' '))) return false
  const hasCountWord = named.length > 1 && TRAILING_COUNT_WORDS.has(named.at(-1) ?? '')
  const phrasings = hasCountWord ? [named, named.slice(0, -1)] : [named]
  return nouns.some((noun) => {
    const wanted = inSingular(tokenize(noun))
    return wanted !== '' && phrasings.some((phrasing) => ` ${inSingular(phrasing)}`.endsWith(` ${wanted}`))
  })
}

/** Only the last word tells one from many. */
function inSingular(words: readonly string[]): string {
  return words.map((word, index) => (index === words.length - 1 ? singular(word) : word)).join(' ')
}
