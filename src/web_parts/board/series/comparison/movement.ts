import { isOver } from '../../../kit/rounding'
import { formatDurationSeconds, formatMetricValue, formatMoneyMetric } from '../../contract/figure-format'
import type { Polarity } from '../categories/category-series'
import { COMPARISON_COPY, RATE_CHANGE_UNIT } from './comparison-copy'
import { type Direction, deltaValence, measurePolarity, type Valence } from './measure-polarity'
import type { MeasureUnit } from './period-pair'

/** The change of one figure between two periods, or the sentence that stands in its place. */
export type PeriodComparison = { readonly kind: 'refused'; readonly reason: string } | Movement

export type Movement = {
  readonly kind: 'movement'
  readonly direction: Direction
  readonly valence: Valence
  /** "Up 12 orders". */
  readonly movementText: string
  /** "3.0%", without a sign. */
  readonly percentText: string | null
  /** Why there is no percentage where a reader would look for one. */
  readonly percentNote: string | null
  readonly windowText: string
}

/** The units whose changes are followed by the name of what is counted. */
export const NAMED_UNITS: ReadonlySet<MeasureUnit> = new Set(['count'])

export function a2uiMovementBetween({
  current,
  prior,
  magnitudeText,
  polarity,
  windowText,
  isMoney = false,
  withholdPercent = false,
  percentDigits,
}: {
  readonly current: number
  readonly prior: number
  /** Takes the size of the change, which is never negative. */
  readonly magnitudeText: (size: number) => string
  readonly polarity: Polarity | null
  readonly windowText: string
  /** Money that changes by less than its smallest coin doesn't change: averages can. */
  readonly isMoney?: boolean
  readonly withholdPercent?: boolean
  readonly percentDigits?: number
}): Movement {
  const change = current - prior
  const isNone = isMoney && magnitudeText(Math.abs(change)) === magnitudeText(0)
  const direction = isNone ? 'flat' : isOver(current, prior) ? 'up' : isOver(prior, current) ? 'down' : 'flat'
  const hasPercent = prior > 0 && direction !== 'flat' && !withholdPercent
  const noPercentNote = prior === 0 ? COMPARISON_COPY.priorZero : prior < 0 ? COMPARISON_COPY.priorNegative : null
  return {
    kind: 'movement',
    direction,
    valence: deltaValence(direction, polarity),
    movementText:
      direction === 'flat' ? COMPARISON_COPY.flat : `${COMPARISON_COPY[direction]} ${magnitudeText(Math.abs(change))}`,
    percentText: hasPercent ? a2uiChangePercentText(change, prior, percentDigits) : null,
    percentNote: withholdPercent ? null : noPercentNote,
    windowText,
  }
}

/** A movement whose size reads in the measure's own unit. */
export function movement(
  current: number,
  prior: number,
  context: {
    readonly source: string
    readonly polarityMeasure?: string | null | undefined
    readonly unit: MeasureUnit
    readonly measureName: string | null
    readonly currency: string | null
    readonly windowText: string
  },
): Movement {
  const { source, polarityMeasure, unit, measureName, currency, windowText } = context
  const suffix = measureName && NAMED_UNITS.has(unit) ? ` ${measureName}` : ''
  return a2uiMovementBetween({
    current,
    prior,
    magnitudeText: (size) => `${sizeText(size, unit, currency)}${suffix}`,
    polarity: measurePolarity(source, polarityMeasure),
    windowText,
    isMoney: unit === 'money',
    // A percentage of a percentage would be taken for points.
    withholdPercent: unit === 'percent',
  })
}

/** `prior` is above 0. */
export function a2uiChangePercentText(change: number, prior: number, digits = 1): string {
  return formatMetricValue((Math.abs(change) / prior) * 100, 'percent', undefined, digits)
}

function sizeText(size: number, unit: MeasureUnit, currency: string | null): string {
  if (unit === 'rate') return `${formatMetricValue(Number(size.toFixed(1)), 'number')} ${RATE_CHANGE_UNIT}`
  if (unit === 'percent') return `${size.toFixed(1)} ${RATE_CHANGE_UNIT}`
  if (unit === 'ratio') return formatMetricValue(Number(size.toFixed(2)), 'number')
  if (unit === 'seconds') return formatDurationSeconds(size)
  if (unit === 'count') return formatMetricValue(size, 'number')
  return formatMoneyMetric(size, currency)
}
