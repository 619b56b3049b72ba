import type { OverrideTarget } from '../overrides/leadership-override'
import { type ParsedOverrideValue, parseOverrideValue } from '../overrides/override-fields'

/** What somebody types into a cell of the board. */

export const NUMBER_ERROR = 'Type a number, like 1,200 or 36.5.'
const VALUE_REFUSED = 'The board can’t keep this value.'

/** A sign, "$" and "%" around digits. Commas stand only before groups of three: "1,5" is never 15. */
const NUMBER_TEXT = /^([+−-]?)\$?(\d+|\d{1,3}(?:,\d{3})+)(\.\d+)?%?$/

export type TypedValue = { readonly value: string | number } | { readonly error: string }

export function parseNumberText(text: string): number | null {
  const [, sign, digits = '', fraction = ''] = NUMBER_TEXT.exec(text.trim()) ?? []
  if (!digits) return null
  const size = Number(digits.replaceAll(',', '') + fraction)
  if (!Number.isFinite(size)) return null
  return size !== 0 && (sign === '-' || sign === '−') ? -size : size
}

function numberError({ field }: OverrideTarget): string {
  return field === 'complexity' ? 'Type 1, 2 or 3.' : NUMBER_ERROR
}

export function readTypedValue(target: OverrideTarget, text: string, isNumeric: boolean): TypedValue {
  const candidate = isNumeric ? parseNumberText(text) : text
  if (candidate === null) return { error: numberError(target) }
  const checked = checkValue(target, candidate)
  if (!checked.ok) return checked
  const { value } = checked
  return typeof value === 'string' || typeof value === 'number' ? { value } : { error: VALUE_REFUSED }
}

/** As the stored change is checked, but without the names of its cell: the sentence stands under that cell. */
export function checkValue(target: OverrideTarget, value: unknown): ParsedOverrideValue {
  const checked = parseOverrideValue(target, value)
  if (checked.ok) return checked
  const { entity, key, field } = target
  const inField = `${entity} ${field}: `
  const { error } = checked
  if (error.startsWith(inField)) return { ok: false, error: error.slice(inField.length) }
  return { ok: false, error: error.startsWith(`${key} can't`) ? `It${error.slice(key.length)}` : error }
}
