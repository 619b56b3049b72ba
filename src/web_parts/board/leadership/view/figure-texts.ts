import type { Amount } from '../model/arithmetic'
import { type BoardFigure, figure } from './board-figures'

/** How the leadership board and the cockpits write their figures. Amounts are in dollars. */

/** Stands for a missing figure. */
export const NOT_AVAILABLE = 'n/a'
export const DASH_TEXT = '-'
/** Where a figure doesn't apply. */
export const DASH: BoardFigure = figure(DASH_TEXT, null, 'muted')

const formatterOf = (options: Intl.NumberFormatOptions) =>
  new Intl.NumberFormat('en-US', { signDisplay: 'negative', ...options })
const WHOLE = formatterOf({ maximumFractionDigits: 0 })
const DOLLARS = formatterOf({ style: 'currency', currency: 'USD', maximumFractionDigits: 0 })
const UP_TO_TWO = formatterOf({ maximumFractionDigits: 2 })
const TWO = formatterOf({ minimumFractionDigits: 2, maximumFractionDigits: 2 })
const SIGNED_TWO = formatterOf({ minimumFractionDigits: 2, maximumFractionDigits: 2, signDisplay: 'exceptZero' })

function textOf(value: Amount, write: (value: number) => string): string {
  return value !== null && Number.isFinite(value) ? write(value) : NOT_AVAILABLE
}

export function formatCount(value: Amount): string {
  return textOf(value, WHOLE.format)
}

export function formatUsd(value: Amount): string {
  return textOf(value, DOLLARS.format)
}

/** Of points: 36.8 is "36.8%". */
export function formatPct(value: Amount): string {
  return textOf(value, (points) => `${UP_TO_TWO.format(points)}%`)
}

/** As a sheet has its figures. */
export function formatPlain(value: Amount): string {
  return textOf(value, UP_TO_TWO.format)
}

export function formatHours(value: Amount): string {
  return formatPlain(value)
}

export function twoDecimals(value: Amount): string {
  return textOf(value, TWO.format)
}

/** Full-time equivalents. */
export function formatFte(value: Amount): string {
  return twoDecimals(value)
}

export function formatSignedFte(value: Amount): string {
  return textOf(value, SIGNED_TWO.format)
}

export function usdPerMonth(value: Amount): string {
  return textOf(value, (amount) => `${formatUsd(amount)}/mo`)
}

/** What clients are billed beyond their retainers: "+$1,050". */
export function overageText(value: Amount): string {
  return textOf(value, (amount) => `${amount > 0 ? '+' : ''}${formatUsd(amount)}`)
}

/** "7 → 9", or `null` when one of the two isn't known. */
export function plainChangeText(prior: Amount, current: Amount): string | null {
  if (prior === null || current === null) return null
  return prior === current ? 'unchanged' : `${formatPlain(prior)} → ${formatPlain(current)}`
}
