/*
 * Finds the numbers printed in a table cell, and decides which one is its value and how that is
 * printed. cellNumericTokens turns the text into tokens, each with a marker and a note whether it
 * looks like a change. chooseNumericPrimary narrows them down by the header's unit, then by
 * change, then by rank, and cellPrintShape reads the shape off the winner. With that shape,
 * rulesOutUnit tells which units a metric for the cell can't have.
 */
import type { MetricOutputUnit } from '../registry/metric-entry'
import { type FigureSpan, findFigureSpans, normalizeLineEndings, overlapsAny, type TextRange } from './figure-spans'

export type PrintShape = 'currency' | 'percentage' | 'count'
type Marker = 'percent' | 'currency' | 'plain'

/** One number of a cell. */
export interface CellNumericToken {
  /** As printed, with its currency sign, its sign or its accounting brackets. */
  readonly text: string
  /**
   * Counted in the text after its line endings are normalised, with the end exclusive; slicing
   * that text with both gives the token's text.
   */
  readonly start: number
  readonly end: number
  readonly marker: Marker
  /** It is printed as a change: signed, in parentheses or beside an arrow. */
  readonly deltaMarked: boolean
  readonly accountingNegative: boolean
}

export interface NumericPrimaryChoice {
  /** Which number is the cell's value. */
  readonly primaryIndex: number | null
  /**
   * The step that settled the choice. Only "none" goes with a null index.
   */
  readonly rule: 'none' | 'sole' | 'expected-format' | 'non-delta' | 'unit-rank' | 'reading-order'
  /**
   * Set when reading order had to decide, or when the header's unit is on none of several numbers.
   * A sole number is never ambiguous, whatever the header says.
   */
  readonly ambiguous: boolean
}

/** Which units a printed figure rules out. A count may lack its sign, but a percentage is never printed without one. */
const CONTRADICTED: Readonly<Record<PrintShape, readonly MetricOutputUnit[]>> = {
  currency: ['count', 'percentage', 'duration'],
  percentage: ['count', 'currency', 'duration'],
  count: ['percentage'],
}

/**
 * The highest wins, so "$1,200 12%" has the amount as its value.
 */
const MARKER_RANK: Readonly<Record<Marker, number>> = { currency: 2, percent: 1, plain: 0 }
/**
 * These patterns have no g flag, with which test() would carry its position over from one call to
 * the next.
 */
const CURRENCY_SYMBOLS = /\p{Sc}/u
/**
 * Besides the hyphen, these are the minus sign and the en dash.
 */
const SIGN_CHARS = /[+\-−–]/
const ARROW_CHARS = /[→←↑↓↗↘▲▼△▽⇒➔]/
/** Beside it, digits are part of a larger word, as in "Q3". */
const NUMERIC_FRAGMENT_NEIGHBOUR_RE = /[\p{L}\p{N}_/:]/u
/**
 * 1200 and 1,200 pass, 12,00 doesn't.
 */
const WHOLE_CELL_COUNT = /^(?:\d+|\d{1,3}(?:,\d{3})+)$/

/** What the value of a cell is printed as, or nothing when that can't be told. */
export function cellPrintShape(value: string, columnHeader?: string): PrintShape | undefined {
  const tokens = cellNumericTokens(value)
  const { primaryIndex } = chooseNumericPrimary(tokens, expectedMarkerFromHeader(columnHeader))
  const primary = primaryIndex === null ? undefined : tokens[primaryIndex]
  // Without a token, a whole number counts only if it fills the cell: "1200" does, "1200 orders"
  // doesn't.
  if (!primary) return WHOLE_CELL_COUNT.test(value.trim()) ? 'count' : undefined
  if (primary.marker !== 'plain') return primary.marker === 'currency' ? 'currency' : 'percentage'
  const digits = primary.text.replace(/[^\d.]/g, '')
  // A decimal point leaves the shape open: 12.5 may be a rate or an amount without its sign.
  return digits === '' || digits.includes('.') ? undefined : 'count'
}

export function rulesOutUnit(shape: PrintShape, unit: MetricOutputUnit): boolean {
  return CONTRADICTED[shape].includes(unit)
}

export function expectedMarkerFromHeader(header: string | undefined): Exclude<Marker, 'plain'> | undefined {
  const isPercent = header?.includes('%') ?? false
  const isCurrency = CURRENCY_SYMBOLS.test(header ?? '')
  // Both signs at once say as little as none.
  if (isPercent === isCurrency) return undefined
  return isPercent ? 'percent' : 'currency'
}

/** A cell's numbers, in reading order. */
export function cellNumericTokens(cell: string): readonly CellNumericToken[] {
  const text = normalizeLineEndings(cell)
  const figures = findFigureSpans(text)
  const decimals = [...figures, ...unclaimedSpans(text, figures, /(?<!\d)\d+\.\d+/g)]
  // A lone "1200" is no figure yet: it may be a year.
  const spans = decimals.length > 0 ? [...decimals, ...unclaimedSpans(text, decimals, /\d+/g)] : []
  // Whole numbers were appended after the decimals. Sorting restores the reading order that
  // lastStart and the last tie-break depend on.
  const numbers = spans.map((span) => withSign(text, span)).sort((one, other) => one.start - other.start)
  const lastStart = numbers.at(-1)?.start ?? 0
  return numbers.map(({ start, end, isSigned }) => {
    const find = text.slice(start, end)
    const marker = markerOf(find)
    const isInBrackets = insideParentheses(text, start, end)
    // The brackets have to touch the number. "($1,200)" is a negative amount and takes them into
    // its text, while "(+4%)" is only a change.
    const accountingNegative = !isSigned && marker !== 'percent' && text[start - 1] === '(' && text[end] === ')'
    return {
      ...(accountingNegative ? { start: start - 1, end: end + 1, text: `(${find})` } : { start, end, text: find }),
      marker,
      deltaMarked: isSigned || isInBrackets || hasAdjacentArrow(text, start, end, lastStart),
      accountingNegative,
    }
  })
}

export function chooseNumericPrimary(
  tokens: readonly CellNumericToken[],
  expected: Exclude<Marker, 'plain'> | undefined,
): NumericPrimaryChoice {
  // The index is looked up in the full list, since callers don't see the filtered ones.
  const choose = (token: CellNumericToken | undefined, rule: NumericPrimaryChoice['rule'], ambiguous = false) => ({
    primaryIndex: token ? tokens.indexOf(token) : null,
    rule,
    ambiguous,
  })
  if (tokens.length < 2) return choose(tokens[0], tokens.length === 0 ? 'none' : 'sole')
  // Without an expected marker nothing matches here, and all tokens stay candidates.
  const marked = tokens.filter(({ marker }) => marker === expected)
  if (marked.length === 1) return choose(marked[0], 'expected-format')
  // The choice still goes on among all tokens, but its result is marked ambiguous.
  const isExpectedAbsent = expected !== undefined && marked.length === 0
  const candidates = marked.length > 0 ? marked : tokens
  const values = candidates.filter(({ deltaMarked }) => !deltaMarked)
  // In "$1,200 (+4%)" the second number is a change, which leaves $1,200 as the only value.
  if (values.length === 1 && candidates.length > 1) return choose(values[0], 'non-delta', isExpectedAbsent)
  // If all candidates look like changes, none is dropped for it.
  const remaining = values.length > 0 ? values : candidates
  const highest = Math.max(...remaining.map(({ marker }) => MARKER_RANK[marker]))
  const ranked = remaining.filter(({ marker }) => MARKER_RANK[marker] === highest)
  // "$1,200 $900" has two of rank 2, so the first is taken as a guess.
  return ranked.length === 1
    ? choose(ranked[0], 'unit-rank', isExpectedAbsent)
    : choose(ranked[0], 'reading-order', true)
}

/**
 * Finds numbers that no claimed span overlaps and that aren't part of something larger: "12/31"
 * gives none, as the slash touches both. At the edge of the text the neighbour is empty and
 * excludes nothing. The pattern needs its g flag, or matchAll throws.
 */
function unclaimedSpans(text: string, claimed: readonly TextRange[], pattern: RegExp): readonly FigureSpan[] {
  return [...text.matchAll(pattern)]
    .map(({ 0: find, index: start }) => ({ find, start, end: start + find.length }))
    .filter((span) => {
      const neighbours = [text[span.start - 1] ?? '', text[span.end] ?? '']
      return (
        !overlapsAny(span, claimed) && !neighbours.some((character) => NUMERIC_FRAGMENT_NEIGHBOUR_RE.test(character))
      )
    })
}

function withSign(text: string, span: FigureSpan): TextRange & { readonly isSigned: boolean } {
  // The currency sign is taken in first, so that the sign in "-$12" is found before it.
  const start = CURRENCY_SYMBOLS.test(text[span.start - 1] ?? '') ? span.start - 1 : span.start
  const isSigned = SIGN_CHARS.test(text[start - 1] ?? '')
  return { start: isSigned ? start - 1 : start, end: span.end, isSigned }
}

function markerOf(text: string): Marker {
  // Tested first, so a text with both signs is a percentage.
  if (text.includes('%')) return 'percent'
  return CURRENCY_SYMBOLS.test(text) ? 'currency' : 'plain'
}

function insideParentheses(text: string, start: number, end: number): boolean {
  const before = text.slice(0, start)
  const after = text.slice(end)
  const closing = after.indexOf(')')
  const opening = after.indexOf('(')
  // The nearest bracket before has to open and the nearest one after has to close. With none
  // before, both searches give -1 and the comparison fails.
  return before.lastIndexOf('(') > before.lastIndexOf(')') && closing !== -1 && (opening === -1 || closing < opening)
}

/** In "10 → 12", the arrow makes the second number the change. */
function hasAdjacentArrow(text: string, start: number, end: number, lastStart: number): boolean {
  if (ARROW_CHARS.test(text.slice(0, start).trimEnd().at(-1) ?? '')) return true
  const after = text.slice(end)
  const arrow = end + after.length - after.trimStart().length
  // An arrow behind a number counts only if no number starts after it. "5% ↑" is a change, but in
  // "1,200 → 1,400" the arrow is at 6 and the last number starts at 8, so 1,200 stays a value.
  return ARROW_CHARS.test(text[arrow] ?? '') && lastStart <= arrow
}
