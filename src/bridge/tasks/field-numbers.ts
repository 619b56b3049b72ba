// How numbers are typed, and what a number field refuses.
import { counted } from '../counted'

export const DEFAULT_PRECISION = 6

export const NUMBER_REFUSALS = {
  notANumber: 'Enter a number.',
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

/** Null for a text that is no finite number. */
export function parseDecimal(typed: string): number | null {
  const text = typed.trim()
  const value = Number(text)
  return DECIMAL.test(text) && Number.isFinite(value) ? value : null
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
