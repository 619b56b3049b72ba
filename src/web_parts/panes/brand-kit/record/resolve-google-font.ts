/*
 * Finds a Google font for whatever typeface name a brand uses, and always returns one. The lookup
 * tables are built once, when the module loads, and each request goes through them from strict to
 * loose: the exact name, a metric alias, the name without its weight and style words, and at last
 * the most similar family by score. The order matters, because an earlier hit also settles whether
 * the result counts as the font itself or as a substitute.
 */
import { FONT_FAMILIES, METRIC_ALIASES } from './font-families'

/**
 * Words and letter pairs together reach at most 0.8. The category bonus is below the 0.5 of a full
 * word match, so a fitting category alone can't beat a family with the very same words.
 */
const TOKEN_WEIGHT = 0.5
const BIGRAM_WEIGHT = 0.3
const CATEGORY_BONUS = 0.35

/** Words that follow a family's name without naming another family. */
const NOISE_WORDS = new Set(
  'thin extra ultra semi demi light book regular medium semibold extrabold bold heavy black italic oblique variable pro std mt'.split(
    ' ',
  ),
)
/** The first that matches holds, so "Sans Serif" is sans. */
const CATEGORY_HINTS = Object.entries({
  monospace: /mono|code|typewriter/i,
  sans: /sans|grotes|gothic/i,
  serif: /serif|slab|roman|garamond|baskerville|caslon|bodoni|didot|antiqua/i,
  display: /display|script|poster|brush|hand/i,
})

/**
 * Keeps the order of the font table, which decides between equal scores.
 */
const INDEX = Object.entries(FONT_FAMILIES).flatMap(([category, families]) =>
  families.map((family) => ({
    family,
    category,
    key: normalizedKey(family),
    tokens: new Set(significantWords(family)),
  })),
)
/**
 * Loose keys keep weight words and digits, so "Foo" and "Foo Black" stay two families here, though
 * both have the normalized key "foo".
 */
const BY_LOOSE_KEY = new Map(INDEX.map(({ family }) => [looseKey(family), family]))
// Reversed, so that the earlier of two families with one key stays.
const BY_NORMALIZED_KEY = new Map(INDEX.toReversed().map(({ key, family }) => [key, family]))
const ALIASES = new Map(Object.entries(METRIC_ALIASES).map(([name, family]) => [looseKey(name), family]))

/** The family that a typeface is rendered with. `isGoogleFont` is false for a substitute. */
export function resolveGoogleFont(requested: string) {
  const exact = BY_LOOSE_KEY.get(looseKey(requested))
  if (exact) return { requested, resolved: exact, isGoogleFont: true }
  // The second lookup lets "Calibri Light" find an alias that is listed as "Calibri".
  const alias = ALIASES.get(looseKey(requested)) ?? ALIASES.get(normalizedKey(requested))
  if (alias) return { requested, resolved: alias, isGoogleFont: false }
  // The prefix goes first because it drops as little as possible: "Foo Black Italic" finds a
  // listed "Foo Black", where the normalized key of the whole name would lead to "foo".
  const reduced = longestFamilyPrefix(requested) ?? BY_NORMALIZED_KEY.get(normalizedKey(requested))
  return { requested, resolved: reduced ?? nearestFamily(requested), isGoogleFont: reduced !== undefined }
}

function longestFamilyPrefix(requested: string): string | undefined {
  // A name without spaces skips the loop and is left to the normalized key, as with
  // "Montserrat-SemiBold".
  const parts = requested.trim().split(/\s+/)
  for (let kept = parts.length - 1; kept >= 1; kept--) {
    // Only a tail of noise words or digits may be cut off, otherwise "Roboto Something" would pass
    // for Roboto.
    if (significantWords(parts.slice(kept).join(' ')).length > 0) continue
    const prefix = parts.slice(0, kept).join(' ')
    const family = BY_LOOSE_KEY.get(looseKey(prefix)) ?? BY_NORMALIZED_KEY.get(normalizedKey(prefix))
    if (family) return family
  }
  return undefined
}

function nearestFamily(requested: string): string {
  const hint = CATEGORY_HINTS.find(([, pattern]) => pattern.test(requested))?.[0]
  const words = [...new Set(significantWords(requested))]
  const requestedKey = normalizedKey(requested)
  // Starts below 0, so that the first family is taken even if nothing matches.
  let best = { family: '', score: -1, fitsHint: false }
  for (const { family, category, key, tokens } of INDEX) {
    const fitsHint = category === hint
    // Dividing by the longer word list makes extra words on either side cost score. The 1 prevents
    // 0/0, as NaN would win no comparison.
    const wordScore = words.filter((word) => tokens.has(word)).length / Math.max(words.length, tokens.size, 1)
    // "Adobe Garamond" against "EB Garamond": one word of two gives 0.25, and 7 shared pairs give
    // 14/21 × 0.3 = 0.2. A listing under serif adds 0.35.
    const score =
      TOKEN_WEIGHT * wordScore + BIGRAM_WEIGHT * diceCoefficient(requestedKey, key) + (fitsHint ? CATEGORY_BONUS : 0)
    if (score > best.score || (score === best.score && fitsHint && !best.fitsHint)) best = { family, score, fitsHint }
  }
  return best.family
}

/** How many pairs of adjacent characters two texts share, from 0 to 1. */
function diceCoefficient(first: string, second: string): number {
  // A single character has no pairs, and two of them would divide by 0.
  if (first.length < 2 || second.length < 2) return 0
  const bigramsOf = (text: string) => Array.from({ length: text.length - 1 }, (_, at) => text.slice(at, at + 2))
  const pool = bigramsOf(first)
  let shared = 0
  for (const bigram of bigramsOf(second)) {
    if (!pool.includes(bigram)) continue
    // Each pair is used up once matched, so a repeated pair counts only as often as both texts
    // have it.
    pool.splice(pool.indexOf(bigram), 1)
    shared += 1
  }
  return (2 * shared) / (first.length + second.length - 2)
}

function looseKey(name: string): string {
  return name.toLowerCase().replace(/[^a-z\d]/g, '')
}

function normalizedKey(name: string): string {
  return significantWords(name).join('')
}

/**
 * Camel case is split before lowercasing, which would erase the boundary: "SemiBold" becomes two
 * noise words. Digits and non-Latin letters vanish, so the result can be empty.
 */
function significantWords(name: string): string[] {
  const words =
    name
      .replace(/([a-z])([A-Z])/g, '$1 $2')
      .toLowerCase()
      .match(/[a-z]+/g) ?? []
  return words.filter((word) => !NOISE_WORDS.has(word))
}
