import { MONTH_NAMES } from '../../../renderer/shared/dates/day-text'
import type { MetricOutputUnit } from '../registry/metric-entry'

/** How a printed label reads: lower-case words, without what stands in parentheses. */
export interface NormalisedLabel {
  readonly normalised: string
  readonly core: string
  /** What stands in parentheses: "Revenue (Email)" has "email". */
  readonly qualifiers: readonly string[]
  /** The unit that a sign in the label names. */
  readonly unitSigil?: MetricOutputUnit
}

interface QualifierSplit {
  readonly core: string
  readonly qualifiers: readonly string[]
}

export const PARENTHESISED = /\(([^()]*)\)/g
const CURRENCY_SIGN = /\p{Sc}/u
/** "+12%" is a change of the figure, and says nothing about the figure's own unit. */
const SIGNED_FIGURE = /[+\-−–▲▼△▽↑↓]\s?\p{Sc}?\d[\d.,]*\s?%?/gu

/** "Last month's revenue" names the period "last month", and "May's revenue" the month. */
const PERIOD_POSSESSIVE = new RegExp(
  `\\b(today|yesterday|day|week|month|quarter|year|period|${MONTH_NAMES.join('|').toLowerCase()})['’]s\\b`,
  'g',
)

/** Lower-case words, joined by single spaces. Signs, hyphens and underscores separate words; apostrophes don't. */
export function normalizeLabelPhrase(phrase: string): string {
  return phrase
    .normalize('NFKD')
    .toLowerCase()
    .replace(PERIOD_POSSESSIVE, '$1')
    .replace(/[\p{M}'’]/gu, '')
    .replace(/\be-mail/g, 'email')
    .replace(/&/g, ' and ')
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()
}

export function normaliseMetricLabel(label: string): NormalisedLabel {
  const { core, qualifiers } = splitQualifiers(label)
  const normalised = normalizeLabelPhrase(core)
  const unitSigil = unitSigilOf(label)
  return { normalised, core: normalised, qualifiers, ...(unitSigil && { unitSigil }) }
}

export function splitQualifiers(label: string): QualifierSplit {
  const qualifiers = [...label.matchAll(PARENTHESISED)]
    .map(([, content = '']) => content.trim().toLowerCase())
    .filter((content) => normalizeLabelPhrase(content) !== '')
  return { core: label.replace(PARENTHESISED, ' '), qualifiers }
}

export function wordsOf(normalised: string): readonly string[] {
  return normalised.split(' ').filter(Boolean)
}

/** The text without the first run of the phrase's words, or nothing when they don't stand in it. */
export function stripWordRun(text: string, phrase: string): string | undefined {
  const words = wordsOf(text)
  const run = wordsOf(phrase)
  if (run.length === 0) return undefined
  for (let start = 0; start + run.length <= words.length; start += 1) {
    if (run.every((word, offset) => words[start + offset] === word)) {
      return [...words.slice(0, start), ...words.slice(start + run.length)].join(' ')
    }
  }
  return undefined
}

export function holdsWordRun(text: string, phrase: string): boolean {
  return phrase !== '' && ` ${text} `.includes(` ${phrase} `)
}

function unitSigilOf(label: string): MetricOutputUnit | undefined {
  const unsigned = label.replace(SIGNED_FIGURE, ' ')
  const isPercentage = unsigned.includes('%')
  const isCurrency = CURRENCY_SIGN.test(unsigned)
  if (isPercentage === isCurrency) return undefined
  return isPercentage ? 'percentage' : 'currency'
}
