import { decimalsOf } from '../../kit/rounding'
import { numericStringValue } from './numeric-string-value'

/** Figures read the same for everybody who looks at a board, whatever the system's language. */
export const FIGURE_LOCALE = 'en-US'
export const DEFAULT_CURRENCY = 'USD'
const DATASET_NUMBER_MAX_FRACTION_DIGITS = 10
/** Older number formatters throw above this, and a number holds fewer. */
const MAX_FRACTION_DIGITS = 20

/** Percentages travel in percent units: 12.5 is 12.5%. Durations are in seconds. */
export type FigureFormat = 'number' | 'amount' | 'currency' | 'percent' | 'duration' | 'days' | 'months'

export interface FigureQuantity {
  readonly value: number
  readonly format?: FigureFormat
  readonly currency?: string
  /** Pins the digits after the point. Without it, each format has its own range. */
  readonly fractionDigits?: number
}

/** `text` is shown as it is: a dash, a word, a number that couldn't be read. */
export type Figure = FigureQuantity | { readonly text: string }

/** Stands where a figure would be, and there is none. */
export const NO_FIGURE: Figure = { text: '—' }

export interface FigureFormatSpec {
  readonly format: Intl.NumberFormatOptions
  readonly suffix: string
}

const MOST_FRACTION_DIGITS: Readonly<Record<string, number>> = { amount: 2, percent: 2 }
const SUFFIX: Readonly<Record<string, string>> = { percent: '%', duration: 's', days: ' days', months: ' months' }

/** `format` is text, since boards bring it: an unknown one is a plain number. */
export function formatMetricValue(
  value: number | string,
  format?: string,
  currency: string | null = DEFAULT_CURRENCY,
  fractionDigits?: number,
): string {
  if (typeof value === 'string') return value
  const spec = figureFormatSpec(format, currency, fractionDigits)
  return formatterFor(spec.format).format(value) + spec.suffix
}

export function formatFigure(figure: Figure): string {
  if (!isFigureQuantity(figure)) return figure.text
  return formatMetricValue(figure.value, figure.format, figure.currency, figure.fractionDigits)
}

export function isFigureQuantity(figure: Figure): figure is FigureQuantity {
  return 'value' in figure && typeof figure.value === 'number'
}

/** What `formatMetricValue` writes, as options and a suffix, for the animated figure. */
export function figureFormatSpec(
  format?: string,
  currency: string | null = DEFAULT_CURRENCY,
  fractionDigits?: number,
): FigureFormatSpec {
  const digits = fractionDigits === undefined ? {} : pinnedTo(fractionDigits)
  // What rounds to zero has no minus sign: 0.3 - 0.1 - 0.2 is a little below zero.
  const signDisplay = 'negative'
  if (format === 'currency')
    return { format: { style: 'currency', currency: acceptedCurrency(currency), signDisplay, ...digits }, suffix: '' }
  const name = format ?? 'number'
  const maximumFractionDigits = Object.hasOwn(MOST_FRACTION_DIGITS, name) ? MOST_FRACTION_DIGITS[name] : 3
  return {
    format: { maximumFractionDigits, signDisplay, ...digits },
    suffix: (Object.hasOwn(SUFFIX, name) && SUFFIX[name]) || '',
  }
}

function pinnedTo(fractionDigits: number): Intl.NumberFormatOptions {
  const digits = Math.max(0, Math.min(MAX_FRACTION_DIGITS, Math.trunc(fractionDigits) || 0))
  return { minimumFractionDigits: digits, maximumFractionDigits: digits }
}

/** The formatter takes any three letters, and throws at everything else. */
function acceptedCurrency(currency: string | null | undefined): string {
  return currency && /^[a-z]{3}$/i.test(currency) ? currency : DEFAULT_CURRENCY
}

const formatters = new Map<string, Intl.NumberFormat>()

/** A formatter takes far longer to make than to use, and a board shows thousands of figures. */
function formatterFor(options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = `${options.currency} ${options.minimumFractionDigits} ${options.maximumFractionDigits}`
  const formatter = formatters.get(key) ?? new Intl.NumberFormat(FIGURE_LOCALE, options)
  formatters.set(key, formatter)
  return formatter
}

/** Nobody writes more digits after the point. */
const MOST_WRITTEN_DIGITS = 10

/**
 * The digits after the point of a number that was computed: 0.1 + 0.2 has one, a quotient without an end two, and a
 * small one its first three. Nothing for a number that somebody can have written so.
 */
export function digitsOfComputed(value: number): number | null {
  if (decimalsOf(value) <= MOST_WRITTEN_DIGITS) return null
  const exact = decimalsOf(Number(value.toPrecision(12)))
  if (exact <= 6) return exact
  return Math.abs(value) >= 0.1 ? 2 : decimalsOf(Number(value.toPrecision(3)))
}

/** A number of a dataset keeps its digits, up to ten. */
export function formatDatasetNumber(
  value: number,
  format?: string,
  currency: string | null = DEFAULT_CURRENCY,
): string {
  if ((format ?? 'number') !== 'number' || !Number.isFinite(value)) return formatMetricValue(value, format, currency)
  let digits = 3
  while (digits < DATASET_NUMBER_MAX_FRACTION_DIGITS && Number(value.toFixed(digits)) !== value) digits += 1
  return formatterFor({ maximumFractionDigits: digits, signDisplay: 'negative' }).format(value)
}

/** "45s", "2m 5s", "1h 2m". */
export function formatDurationSeconds(seconds: number): string {
  const total = Math.round(Math.abs(seconds))
  const sign = seconds < 0 && total > 0 ? '-' : ''
  if (total < 60) return `${sign}${total}s`
  const hours = Math.floor(total / 3600)
  const minutes = Math.floor(total / 60) % 60
  return hours > 0 ? `${sign}${hours}h ${minutes}m` : `${sign}${minutes}m ${total % 60}s`
}

export interface ScalarCell {
  readonly figure: Figure
  readonly numeric: boolean
}

/** A table's cell as a figure with the digits that it was written with: "3.140" keeps its last zero. */
export function presentScalarCell(text: string): ScalarCell {
  const trimmed = text.trim()
  const value = numericStringValue(trimmed)
  if (value === null) return { figure: { text }, numeric: false }
  const fractionDigits = trimmed.split('.')[1]?.length ?? 0
  return { figure: { value, format: 'number', fractionDigits }, numeric: true }
}

/** `null` is money whose source names no currency. `undefined` is money in the default one. */
export function moneyFigure(value: number, currency: string | null | undefined, format?: string): FigureQuantity {
  if (format === 'number') return { value, format }
  if (currency === null) return { value, format: 'number', fractionDigits: 2 }
  return { value, format: 'currency', currency }
}

export function formatMoneyMetric(value: number, currency: string | null | undefined, format?: string): string {
  return formatFigure(moneyFigure(value, currency, format))
}
