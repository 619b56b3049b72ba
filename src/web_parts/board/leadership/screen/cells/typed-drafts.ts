import { NUMBER_ERROR, parseNumberText, type TypedValue } from '../../editing/typed-values'
import { TEXT_MAX } from '../../overrides/override-fields'

const NAME_ERROR = 'Type a name.'
const NAME_TOO_LONG_ERROR = `It can have at most ${TEXT_MAX} characters.`

const LEADING_DOLLAR_RE = /^(-?)\$/
const TRAILING_DOT_ZERO_RE = /\.0+$/
const WHOLE_PART = /^(-?)(\d+)/

/** Reads what was typed into a cell that has no rule of its own. */
export function readDraft(text: string, numeric: boolean): TypedValue {
  const typed = text.trim()
  if (numeric) {
    const value = parseNumberText(typed)
    return value === null ? { error: NUMBER_ERROR } : { value }
  }
  if (!typed) return { error: NAME_ERROR }
  return typed.length > TEXT_MAX ? { error: NAME_TOO_LONG_ERROR } : { value: typed }
}

/** "1250.5" as "1,250.5". A text that is no number comes back as it is. */
export function groupThousands(text: string): string {
  return text.replace(WHOLE_PART, (_, sign: string, digits: string) => sign + digits.replace(/\B(?=(\d{3})+$)/g, ','))
}

/** "$1250.0" as "1,250", like the field that stands there when the board can be changed. */
export function groupShownFigure(text: string): string {
  return groupThousands(text.replace(LEADING_DOLLAR_RE, '$1').replace(TRAILING_DOT_ZERO_RE, ''))
}

/** What was typed into a field that showed its empty text. */
export function withoutEmptyText(typed: string, emptyText: string): string {
  return typed.replace(emptyText, '')
}
