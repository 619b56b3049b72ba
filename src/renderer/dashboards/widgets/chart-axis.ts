/** The rough width of a character in the charts' labels. */
const LABEL_CHARACTER_PX = 6.2
const LABEL_GAP_PX = 20
const FORMAT_LOCALE = 'en-US'
const MAX_DIGITS = 20

export type Axis = { readonly min: number; readonly max: number; readonly ticks: readonly number[] }
export type PlotPoint = { readonly x: number; readonly y: number }

/** An axis with rounded ticks that holds zero and all the values. */
export function chartAxis(values: readonly number[], wantedTicks = 4): Axis {
  const finite = values.filter(Number.isFinite)
  const low = finite.reduce((lowest, value) => Math.min(lowest, value), 0)
  const high = finite.reduce((highest, value) => Math.max(highest, value), 0)
  if (low === high) return { min: 0, max: 1, ticks: [0, 1] }
  const step = niceStep(high - low, wantedTicks)
  const min = Math.floor(low / step) * step
  const max = Math.ceil(high / step) * step
  const steps = Math.round((max - min) / step)
  // Twelve digits hide the rounding noise of steps such as 0.1.
  const ticks = Array.from({ length: steps + 1 }, (_, index) => Number((min + index * step).toPrecision(12)))
  return { min, max, ticks }
}

function niceStep(span: number, count: number): number {
  const rough = span / count
  const power = 10 ** Math.floor(Math.log10(rough))
  const fraction = rough / power
  return power * ([1, 2, 2.5, 5].find((factor) => fraction <= factor) ?? 10)
}

export const yOf = (value: number, { min, max }: Axis, top: number, bottom: number) =>
  bottom - ((value - min) / (max - min)) * (bottom - top)

export const xOf = (index: number, count: number, left: number, right: number) =>
  count <= 1 ? (left + right) / 2 : left + (index / (count - 1)) * (right - left)

/** Null leaves a gap. */
export function linePath(points: readonly (PlotPoint | null)[]): string {
  return points
    .map((point, index) => point && `${points[index - 1] ? 'L' : 'M'}${point.x.toFixed(1)} ${point.y.toFixed(1)}`)
    .join('')
}

type Unit = { readonly scale?: string | null; readonly currency?: string | null }

/** With every digit that a tick has, since a rounded one would name another line. */
export function axisLabel(value: number, { scale, currency }: Unit): string {
  if (scale === 'percent') return `${value.toLocaleString(FORMAT_LOCALE, { maximumFractionDigits: MAX_DIGITS })}%`
  const compact = { notation: 'compact', minimumFractionDigits: 0, maximumFractionDigits: MAX_DIGITS } as const
  if (scale !== 'money') return value.toLocaleString(FORMAT_LOCALE, compact)
  const cents = Math.abs(value) < 1000 && !Number.isInteger(value) ? { minimumFractionDigits: 2 } : {}
  try {
    return value.toLocaleString(FORMAT_LOCALE, {
      ...compact,
      ...cents,
      style: 'currency',
      currency: currency ?? 'USD',
    })
  } catch {
    return `${value.toLocaleString(FORMAT_LOCALE, compact)} ${currency}`.trim()
  }
}

/** The room that the longest label takes, with the gap beside it. */
export function xLabelWidth(labels: readonly string[]): number {
  return longestLabelWidth(labels) + LABEL_GAP_PX
}

export function longestLabelWidth(labels: readonly string[]): number {
  return labels.reduce((longest, { length }) => Math.max(longest, length), 0) * LABEL_CHARACTER_PX
}

/** Evenly spread indexes, from the first one on, as many as there is space for. */
export function labelIndexes(count: number, room: number, space: number): readonly number[] {
  const fitting = Math.max(1, Math.floor(room / space))
  const step = fitting === 1 ? count : Math.max(1, Math.ceil((count - 1) / (fitting - 1)))
  return Array.from({ length: Math.ceil(count / step) }, (_, index) => index * step)
}
