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
