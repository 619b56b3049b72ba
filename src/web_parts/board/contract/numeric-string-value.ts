const NUMBER = /^[+\-\u2212]?(?:0|[1-9]\d*|[1-9]\d{0,2}(?:,\d{3})+)(?:\.\d+)?$/

/**
 * The number that a text spells, or null. Strict, since the rest are names and ids: "007", "1e5", "12 %", and digits
 * beyond what a number holds exactly.
 */
export function numericStringValue(text: string): number | null {
  if (!NUMBER.test(text)) return null
  const value = Number(text.replaceAll(',', '').replace('\u2212', '-'))
  return Math.abs(value) <= Number.MAX_SAFE_INTEGER ? value : null
}

const IN_PARENTHESES = /^\((.*)\)$/
const SPACES_AND_CURRENCIES = /[\s\p{Sc}]/gu

/** The same of an amount or a percentage as people write them: "$1,200.50", "35%", and "(12)" for -12. */
export function writtenFigureValue(text: string): number | null {
  const trimmed = text.trim()
  const inside = IN_PARENTHESES.exec(trimmed)?.[1]
  const value = numericStringValue((inside ?? trimmed).replace(SPACES_AND_CURRENCIES, '').replace(/%$/, ''))
  return value === null || inside === undefined ? value : -value
}

/** How people write that there is no figure: "-", "n/a", and "$ -" in accounts. */
export function isWrittenBlank(text: string): boolean {
  return /^(?:[-\u2013\u2014]|n\/a)?$/i.test(text.replace(SPACES_AND_CURRENCIES, ''))
}
