/*
 * Pairs two measures of each category into points, and words the notes and readouts about them.
 * Normalizing reads all categories through the shared multi-measure code, drops those that lack a
 * value, caps the rest and sorts them by x. What was dropped or capped is counted in the result,
 * from which the chart picks its captions or, if nothing is worth drawing, its message.
 */
import { joinNamesForReader } from '../../series/categories/category-labels'
import type { SeriesRefusal, ValueFormat } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { normalizeMultiMeasureCategorySeries } from '../../series/measures/multi-measure-series'
import { scatterIncompletePointsNote, scatterMeasurePairReason } from '../../series/measures/scatter-texts'

/** Two measures of each category, as places of points. */

const SCATTER_MAX_POINTS = 60
const SCATTER_MIN_POINTS = 2
/**
 * Keeps the shared code from cutting categories, because the cap here must count complete points
 * alone.
 */
const UNCAPPED = Number.MAX_SAFE_INTEGER

export interface ScatterPoint {
  readonly label: string
  readonly x: number
  readonly y: number
}

export interface ScatterAxis extends ValueFormat {
  readonly measure: string
}

export interface ScatterSeries {
  readonly kind: 'series'
  /** From left to right. */
  readonly points: readonly ScatterPoint[]
  readonly x: ScatterAxis
  readonly y: ScatterAxis
  /** Categories that lack a value. */
  readonly incomplete: number
  /** The measures that lack values. */
  readonly missing: readonly string[]
  /**
   * Complete points beyond the cap. Categories that lack a value count as `incomplete` instead.
   */
  readonly omitted: number
}

export function normalizeScatterSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string,
  max = SCATTER_MAX_POINTS,
): ScatterSeries | SeriesRefusal | null {
  // Blank names don't count, so two names and a blank still make a pair.
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length !== 2) {
    return { kind: 'refusal', code: 'not-a-measure-pair', reason: scatterMeasurePairReason(names.length) }
  }
  const result = normalizeMultiMeasureCategorySeries(source, data, names, groupBy, UNCAPPED, {
    allowMixedMeasureKinds: true,
    keepEmptyCategories: true,
    preserveSourceOrder: true,
    mark: 'points',
  })
  if (result?.kind !== 'series') return result
  // The order of `measures` decides the axes: the first runs across, the second upwards.
  const [x, y] = result.series
  if (!x || !y) return null

  const placed: ScatterPoint[] = []
  const missing = new Set<string>()
  for (const [index, label] of result.labels.entries()) {
    // Null means no value, while 0 is a value and makes a point.
    const [across, up] = [x.slices[index]?.value ?? null, y.slices[index]?.value ?? null]
    if (across === null) missing.add(x.measure)
    if (up === null) missing.add(y.measure)
    if (across !== null && up !== null) placed.push({ label, x: across, y: up })
  }
  // Cut before sorting, so the source's order decides which points stay, not their size. A
  // negative `max` keeps none. The slice is a copy, so `placed` retains its length for the counts
  // below.
  const kept = placed.slice(0, Math.max(0, max))
  return {
    kind: 'series',
    points: kept.sort((a, b) => a.x - b.x || a.label.localeCompare(b.label)),
    x,
    y,
    incomplete: result.labels.length - placed.length,
    missing: [x.measure, y.measure].filter((measure) => missing.has(measure)),
    omitted: placed.length - kept.length,
  }
}

export function scatterSeriesIsDrawable({ points }: ScatterSeries): boolean {
  // One measure may be zero throughout; what isn't drawn is a cloud that lies wholly at the
  // origin.
  return points.length >= SCATTER_MIN_POINTS && points.some(({ x, y }) => x !== 0 || y !== 0)
}

/** Stands in for points that relate nothing. */
export function scatterChartEmptyStateMessage({ points, x, y, incomplete, missing }: ScatterSeries): string {
  const pair = joinNamesForReader([x.measure, y.measure])
  const dropped = scatterIncompletePointsNote(incomplete, missing)
  const ending = dropped === null ? '' : ` ${dropped}.`
  if (points.length < SCATTER_MIN_POINTS) {
    const subject = points.length === 0 ? 'No categories carry' : 'Only one category carries'
    return `${subject} both ${pair} — relating two measures needs at least ${SCATTER_MIN_POINTS} points.${ending}`
  }
  // Once categories were left out, "every value" could be untrue: one of them may carry a single
  // value other than zero.
  const allZero =
    dropped === null ? `Every value of ${pair} is zero` : `Every category that carries both ${pair} is at zero`
  return `${allZero}, so there is no relationship to plot.${ending}`
}

/**
 * Both numbers are formatted by their own axis, so a currency and a percentage can stand side by
 * side.
 */
export function scatterReadout({ label, ...point }: ScatterPoint, { x, y }: Pick<ScatterSeries, 'x' | 'y'>): string {
  const across = `${x.measure}: ${formatCategoryMeasureValue(x, point.x)}`
  return `${label} · ${across} · ${y.measure}: ${formatCategoryMeasureValue(y, point.y)}`
}
