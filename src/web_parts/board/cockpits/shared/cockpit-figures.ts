/** Stands where a figure would be, and there is none. */
export const NO_FIGURE = '-'
const MINUS = '\u2212'

/** "$12.3K". It rounds halves up, also those that a binary number holds a little too low. */
export function formatCompactUsd(value: number | null): string {
  if (value === null || !Number.isFinite(value)) return NO_FIGURE
  const dollars = Math.round(Math.abs(value))
  const sign = value < 0 && dollars > 0 ? MINUS : ''
  return sign + (dollars < 1000 ? `$${dollars}` : `$${(Math.round(dollars / 100) / 10).toFixed(1)}K`)
}

/** "36.8%", from points. */
export function formatMargin(margin: number | null): string {
  if (margin === null || !Number.isFinite(margin)) return NO_FIGURE
  const tenths = Math.round(Math.abs(margin) * 10)
  return `${margin < 0 && tenths > 0 ? MINUS : ''}${(tenths / 10).toFixed(1)}%`
}

const THIN_MARGIN = 20

/** The text colour of a margin. */
export function marginClass(margin: number | null): string | undefined {
  if (margin === null) return undefined
  if (margin < 0) return 'text-destructive'
  return margin < THIN_MARGIN ? 'text-warning' : undefined
}
