// How numbers are typed and shown in a box, and what a number field refuses.
import { counted } from '../counted'

export const DEFAULT_PRECISION = 6

export const NUMBER_REFUSALS = {
  notANumber: 'Enter a number.',
  /** With the groups of `TWO_AMOUNTS`. */
  twoAmounts: 'Write $<whole>$<rest> or $<whole>,$<rest>0.',
  atLeast: (min: number) => `Must be at least ${min}.`,
  atMost: (max: number) => `Must be at most ${max}.`,
  wholeNumber: 'Must be a whole number.',
  decimals: (count: number) => `Use at most ${counted(count, 'decimal place')}.`,
}

/** Stricter than `Number`, which also reads "0x10". */
const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i

export type NumberRules = {
  readonly min: number | null
  readonly max: number | null
  /** The most decimal places. */
  readonly precision: number
}

/** "1,250,000" or, as in India, "12,50,000". */
const THOUSANDS = /^-?[1-9](\d{0,2}(,\d{3})+|\d?(,\d\d)+,\d{3})(\.\d*)?$/
/** "1.250.000" or "1.250,50". */
const THOUSANDS_BY_POINT = /^[+-]?[1-9]\d{0,2}(\.\d{3})+(,\d*)?$/
/** "1,250". Where people write 1,5, that is 1.25, or 1250 as the app shows it. */
const TWO_AMOUNTS = /^(?<whole>[+-]?[1-9]\d{0,2}),(?<rest>\d{3})\.?$/
/** What parts thousands in a copied amount. A plain blank may stand between two cells, so it doesn't count. */
const THOUSANDS_MARK = /(?<=\d)[\u00a0\u202f'’](?=\d{3}(?!\d))/g

/** On such a system, the number pad types a comma for decimals. On all others, a comma may part thousands. */
const writesComma = () => (1.5).toLocaleString() === '1,5'

/** Null for a text that is no number, and for one that may be two. */
export function typedNumber(text: string): number | null {
  let typed = text.replace(THOUSANDS_MARK, '').trim()
  if (mayBeTwoAmounts(typed)) return null
  if (THOUSANDS.test(typed)) typed = typed.replaceAll(',', '')
  else if (writesComma()) typed = (THOUSANDS_BY_POINT.test(typed) ? typed.replaceAll('.', '') : typed).replace(',', '.')
  const value = Number(typed)
  return DECIMAL.test(typed) && Number.isFinite(value) ? value : null
}

/** A box that refuses such a text lets the focus go on: nobody expects that, and the next amount would land in it. */
export const mayBeTwoAmounts = (text: string) => writesComma() && TWO_AMOUNTS.test(text.trim())

/** Why `typedNumber` gave null. */
export const typedNumberRefusal = (text: string, notANumber = NUMBER_REFUSALS.notANumber) =>
  mayBeTwoAmounts(text) ? text.trim().replace(TWO_AMOUNTS, NUMBER_REFUSALS.twoAmounts) : notANumber

/** A number as a box shows it. `typedNumber` reads it back, and never takes a shortened "1,2345" for thousands. */
export function numberText(value: number | null = null): string {
  const text = String(value ?? '')
  if (!writesComma()) return text
  const written = text.replace('.', ',')
  return TWO_AMOUNTS.test(written) ? `${written}0` : written
}

/** The decimal places of the number as it is written. */
export function decimalCount(value: number): number {
  const [digits = '', exponent = '0'] = String(value).split('e')
  const decimals = digits.split('.')[1]?.length ?? 0
  return Math.max(0, decimals - Number(exponent))
}

/** Null for a number that the field takes. */
export function numberRefusal(value: number, rules: NumberRules, decimals = decimalCount(value)): string | null {
  const { min, max, precision } = rules
  if (min !== null && value < min) return NUMBER_REFUSALS.atLeast(min)
  if (max !== null && value > max) return NUMBER_REFUSALS.atMost(max)
  if (decimals <= precision) return null
  return precision === 0 ? NUMBER_REFUSALS.wholeNumber : NUMBER_REFUSALS.decimals(precision)
}
