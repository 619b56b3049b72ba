import { DEFAULT_CURRENCY, FIGURE_LOCALE, formatDurationSeconds, formatMetricValue } from '../../contract/figure-format'

const VALUE_AXIS_INTERVALS = 4
/** The numbers of intervals that two scales with common grid lines are tried with, the preferred one first. */
const SHARED_INTERVAL_CHOICES = [4, 5, 3, 6]
/** Keeps a value a hair over a tick from claiming another interval. */
const TICK_TOLERANCE = 1e-9
/** Beyond it, a range is no number any more. */
const LARGEST = 1e300

/** Always includes zero. */
export interface ChartValueScale {
  /** Rising. */
  readonly ticks: readonly number[]
  readonly domain: readonly [number, number]
  readonly step: number
}

export interface ChartValueUnit {
  /** Anything else is a count. */
  readonly kind: 'money' | 'percent' | 'duration' | 'count'
  readonly currency?: string | null | undefined
}

interface Reach {
  readonly low: number
  readonly high: number
}

export function chartValueScale(values: readonly number[]): ChartValueScale {
  const { low, high } = reachOf(values)
  const step = niceStep((high - low || 1) / VALUE_AXIS_INTERVALS)
  const first = Math.floor(low / step)
  const last = high === low ? first + VALUE_AXIS_INTERVALS : Math.ceil(high / step)
  return scaleFrom(first, last - first, step)
}

/** A scale with exactly this many intervals. */
function chartValueScaleIn(values: readonly number[], intervals: number): ChartValueScale {
  const { low, high } = reachOf(values)
  const needed = (step: number) => Math.ceil(high / step - TICK_TOLERANCE) - Math.floor(low / step + TICK_TOLERANCE)
  let step = niceStep((high - low || 1) / intervals)
  while (needed(step) > intervals) step = niceStep(step * (1 + 1e-6))
  return scaleFrom(Math.floor(low / step + TICK_TOLERANCE), intervals, step)
}

/** Round values inside a range that need not reach zero: two at least, and about as many as asked for. */
export function chartTicksWithin(low: number, high: number, wanted: number): number[] {
  if (!(high > low) || high - low > LARGEST) return [low]
  for (let intervals = wanted; ; intervals += 1) {
    const step = niceStep((high - low) / intervals)
    const first = Math.ceil(low / step - TICK_TOLERANCE)
    const count = Math.floor(high / step + TICK_TOLERANCE) - first + 1
    // A range too narrow for its numbers has no round ones.
    if (intervals > wanted + 20) return [low, high]
    if (count >= 2)
      return Array.from({ length: count }, (_, rung) => roundTo((first + rung) * step, stepDecimals(step)))
  }
}

/** Scales for a left and a right axis with the same grid lines. */
export function chartValueScalesSharingRungs(
  left: readonly number[],
  right: readonly number[],
): readonly [ChartValueScale, ChartValueScale] {
  let best: readonly [ChartValueScale, ChartValueScale] | undefined
  let leastWaste = Number.POSITIVE_INFINITY
  for (const intervals of SHARED_INTERVAL_CHOICES) {
    const pair = [chartValueScaleIn(left, intervals), chartValueScaleIn(right, intervals)] as const
    const waste = Math.max(wasteOf(pair[0], left), wasteOf(pair[1], right))
    if (waste < leastWaste - TICK_TOLERANCE) {
      best = pair
      leastWaste = waste
    }
  }
  return best ?? [chartValueScale(left), chartValueScale(right)]
}

/** The part of a scale that its data leave empty. */
function wasteOf({ domain: [bottom, top] }: ChartValueScale, values: readonly number[]): number {
  const { low, high } = reachOf(values)
  return top === bottom ? 0 : (top - bottom - (high - low)) / (top - bottom)
}

function reachOf(values: readonly number[]): Reach {
  let low = 0
  let high = 0
  for (const value of values) {
    if (!Number.isFinite(value)) continue
    low = Math.min(low, Math.max(value, -LARGEST))
    high = Math.max(high, Math.min(value, LARGEST))
  }
  return { low, high }
}

function scaleFrom(firstRung: number, intervals: number, step: number): ChartValueScale {
  const decimals = stepDecimals(step)
  const ticks = Array.from({ length: intervals + 1 }, (_, rung) => roundTo((firstRung + rung) * step, decimals))
  return { ticks, domain: [ticks[0] ?? 0, ticks.at(-1) ?? 1], step }
}

/**
 * The next round step, of 1, 2, 5, 10 and so on. No 2.5: an axis in thousands would call 250 "$0.3k".
 */
function niceStep(atLeast: number): number {
  if (atLeast < 1e-12) return 1 // As small as a rounding error.
  const power = Math.floor(Math.log10(atLeast))
  const rung = [1, 2, 5, 10].find((factor) => rungOf(factor, power) >= atLeast * (1 - TICK_TOLERANCE)) ?? 20
  return rungOf(rung, power)
}

/** Written as text, since 0.1 to the third power isn't 0.001. */
function rungOf(factor: number, power: number): number {
  return Number(`${factor}e${power}`)
}

/** The digits after the point that write a step exactly. */
function stepDecimals(step: number): number {
  let decimals = 0
  while (decimals < 15 && Math.abs(roundTo(step, decimals) - step) > step * TICK_TOLERANCE) decimals += 1
  return decimals
}

function roundTo(value: number, decimals: number): number {
  return Number(value.toFixed(decimals)) + 0 // Never -0.
}

const UNIT_SIZES = [
  { size: 1e12, suffix: 'T' },
  { size: 1e9, suffix: 'B' },
  { size: 1e6, suffix: 'M' },
  { size: 1e3, suffix: 'k' },
]
/** Below it, every digit fits. */
const SHORTENED_FROM = 10_000
const WHOLE = { size: 1, suffix: '' }

function unitOf({ domain }: ChartValueScale): (typeof UNIT_SIZES)[number] {
  const top = magnitudeOf(domain)
  return (top >= SHORTENED_FROM && UNIT_SIZES.find(({ size }) => top >= size)) || WHOLE
}

function magnitudeOf([bottom, top]: ChartValueScale['domain']): number {
  return Math.max(Math.abs(bottom), Math.abs(top))
}

export function chartValueTickLabel(value: number, scale: ChartValueScale, unit: ChartValueUnit): string {
  if (unit.kind === 'percent') return formatMetricValue(value, 'percent', undefined, stepDecimals(scale.step))
  if (unit.kind === 'duration' && scale.step >= 1) return formatDurationSeconds(value)
  const { size, suffix } = unitOf(scale)
  const decimals = stepDecimals(scale.step / size)
  if (unit.kind === 'money') {
    if (size > 1) return shortMoney(value / size, decimals, suffix, unit.currency)
    return formatMetricValue(value, 'currency', unit.currency ?? DEFAULT_CURRENCY, decimals && Math.max(2, decimals))
  }
  if (value === 0) return '0'
  if (size > 1) return `${roundTo(value / size, decimals)}${suffix}`
  return value.toLocaleString(FIGURE_LOCALE, { maximumFractionDigits: decimals })
}

/** The same, with money in thousands whatever its size, for axes that have little room. */
export function chartValueTickLabelCompact(value: number, scale: ChartValueScale, unit: ChartValueUnit): string {
  if (unit.kind !== 'money' || magnitudeOf(scale.domain) < 1000) return chartValueTickLabel(value, scale, unit)
  return shortMoney(value / 1000, Math.min(1, stepDecimals(scale.step / 1000)), 'k', unit.currency)
}

function shortMoney(value: number, decimals: number, suffix: string, currency: string | null | undefined): string {
  const code = currency ?? DEFAULT_CURRENCY
  const rounded = roundTo(value, decimals)
  if (rounded === 0) return formatMetricValue(0, 'currency', code, 0)
  return formatMetricValue(rounded, 'currency', code, stepDecimals(Math.abs(rounded))) + suffix
}
