/*
 * Builds stacked charts of several measures per category and supplies the numbers and texts that
 * go with them. The data is first shaped as a grouped bar chart, then checked for measures that
 * can't be summed, and last fitted to the mode, where "percent" refuses negative parts and drops
 * columns without a total. Values are never turned into shares in the series itself; the readout
 * works those out from the column's total. Sums count a missing value as 0, while the readout
 * still shows it as a gap.
 */
import { formatMetricValue } from '../../contract/figure-format'
import { isTabularSourceId } from '../../data/datasets/tabular-sources'
import { joinNamesForReader } from '../categories/category-labels'
import { type MeasureAxisSeries, type MeasureSeries, refusal, type SeriesRefusal } from '../categories/category-series'
import { formatCategoryMeasureValue } from '../categories/category-value-text'
import { normalizeGroupedBarSeries } from '../measures/grouped-bar-series'
import { pickPlaces } from '../measures/pick-places'
import type { A2uiStackMode } from './stack-modes'

type Stack = Pick<MeasureAxisSeries, 'labels' | 'series'>

const BOOKS_NO_SUM =
  'Income, expenses and what is left aren’t parts of one total. A grouped bar chart compares these directly.'

/** Several measures on top of each other, for each category: the largest first, or dates in their order. */
export function normalizeStackedMeasureSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  mode: A2uiStackMode,
  groupBy?: string,
): MeasureAxisSeries | SeriesRefusal | null {
  const result = normalizeGroupedBarSeries(source, data, measures, groupBy, undefined, { datesInOrder: true })
  // A null or a refusal from the grouped bars goes back unchanged.
  if (result?.kind !== 'series') return result
  // The percentages of a file can be parts of a whole. Those of a connector are rates.
  const canBeParts = ({ format }: MeasureSeries) => isTabularSourceId(source) && format === 'percent'
  // A truthy `adds` marks a measure whose values can't be summed, so one such series refuses the
  // whole stack.
  const noSum = result.series.find((series) => series.adds && !canBeParts(series))
  if (noSum) return refusal('not-additive', stackedNoSumReason(noSum))
  return withStackMode(source === 'quickbooks.report' ? withoutCommonTotal(result) : result, mode)
}

function withoutCommonTotal(result: MeasureAxisSeries): MeasureAxisSeries {
  // The flag makes `stackedReadout` leave out its "Total:", and the note is added after those
  // already there. Both work on copies, so the result passed in isn't changed.
  const series = result.series.map((each) => ({ ...each, hasNoCommonTotal: true as const }))
  return { ...result, series, barNotes: [...(result.barNotes ?? []), BOOKS_NO_SUM] }
}

function stackedNoSumReason({ measure, adds }: MeasureSeries): string {
  const what = adds === 'people' ? 'counts people, who can be in several parts at once' : 'is a rate or an average'
  return `"${measure}" ${what}, so it can't be stacked. A grouped bar chart compares these directly.`
}

export function withStackMode(series: MeasureAxisSeries, mode: A2uiStackMode): MeasureAxisSeries | SeriesRefusal {
  return mode === 'percent' ? asShares(series) : series
}

/** For columns that all stand for 100%. The values stay: their shares are worked out where they are drawn and read. */
export function asShares(series: MeasureAxisSeries): MeasureAxisSeries | SeriesRefusal {
  // This has to come before the totals. Parts of 5 and -5 add up to 0, so their column would be
  // dropped as empty instead of being refused.
  const negative = firstNegativePart(series)
  if (negative) {
    const reason = stackedShareNegativePartReason(negative.measure, negative.category)
    return { kind: 'refusal', code: 'share-negative-part', reason }
  }
  // With negative parts ruled out, a total of 0 means that each part is 0 or missing. Totals of
  // 40, 0 and 10 keep places 0 and 2, and one column counts as dropped. A total that isn't finite
  // goes too, as no share can be taken of it.
  const kept = stackedTotals(series).flatMap((total, place) => (total !== 0 && Number.isFinite(total) ? [place] : []))
  const dropped = series.labels.length - kept.length
  return dropped === 0 ? series : { ...pickPlaces(series, kept), zerosOmitted: series.zerosOmitted + dropped }
}

function firstNegativePart({ labels, series }: Stack): { measure: string; category: string } | null {
  // Categories are the outer loop, so the refusal names the first category with a negative part,
  // and the first such measure within it.
  for (const [place, category] of labels.entries()) {
    const part = series.find(({ slices }) => valueAt(slices, place) < 0)
    if (part) return { measure: part.measure, category }
  }
  return null
}

function stackedShareNegativePartReason(measure: string, category: string): string {
  return `"${measure}" is below zero for "${category}", and a part below zero has no share of a total. A stack of the values shows it accurately.`
}

/** The sum of each column. */
export function stackedTotals({ labels, series }: Stack): number[] {
  return labels.map((_, place) => series.reduce((sum, { slices }) => sum + valueAt(slices, place), 0))
}

/** What the columns span, from their parts below zero to those above it. */
export function stackedSpan({ labels, series }: Stack): readonly [number, number] {
  const columns = labels.map((_, place) => series.map(({ slices }) => valueAt(slices, place)))
  const sumOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0)
  // Parts below and above zero are summed apart, because they pile up in opposite directions. A
  // column of 5, -3 and 4 spans -3 to 9, though its total is 6. The 0 keeps the baseline in the
  // span and gives 0 to 0 when there are no columns.
  return [
    Math.min(0, ...columns.map((values) => sumOf(values.filter((value) => value < 0)))),
    Math.max(0, ...columns.map((values) => sumOf(values.filter((value) => value > 0)))),
  ]
}

export function stackedSeriesIsDrawable(result: MeasureAxisSeries | SeriesRefusal | null): result is MeasureAxisSeries {
  // One value other than 0 is enough; a stack of only zeros and gaps isn't drawable.
  return result?.kind === 'series' && result.series.some(({ slices }) => slices.some(({ value }) => value))
}

/** A part's share of its column, "12.5%". */
function stackedPartShare(value: number | null, total: number): string | null {
  // Rounded to one decimal: 1 of 3 becomes 333 / 10, so 33.3. Each part is rounded alone, so three
  // equal parts read 99.9 together. Written as `!(total > 0)`, the test also turns away NaN.
  return value === null || !(total > 0) ? null : formatMetricValue(Math.round((value / total) * 1000) / 10, 'percent')
}

/** What one column says. `gap` stands for a missing value. */
export function stackedReadout(
  label: string,
  series: readonly MeasureSeries[],
  index: number,
  total: number,
  mode: A2uiStackMode,
  gap: string,
): string {
  const parts = series.map((part) => {
    const value = part.slices[index]?.value ?? null
    const share = mode === 'percent' ? stackedPartShare(value, total) : null
    const text = value === null ? gap : formatCategoryMeasureValue(part, value)
    return `${part.measure}: ${text}${share === null ? '' : ` (${share})`}`
  })
  const [first] = series
  // Without one of its parts, a sum isn't the column's.
  const isWhole = series.every((part) => !part.hasNoCommonTotal && (part.slices[index]?.value ?? null) !== null)
  // The total borrows the format of the first part. In "percent" mode it is left out.
  if (mode === 'stacked' && first && isWhole) parts.push(`Total: ${formatCategoryMeasureValue(first, total)}`)
  return [label, ...parts].join(' · ')
}

/** Stands in for a stack without anything to draw. */
export function stackedChartEmptyStateMessage(
  measures: readonly string[],
  { labels, omitted, zerosOmitted }: Pick<MeasureAxisSeries, 'labels' | 'omitted' | 'zerosOmitted'>,
): string {
  const names = joinNamesForReader(measures.map((name) => name.trim()).filter(Boolean))
  const forNames = names && ` for ${names}`
  // Categories left out earlier count as well. If each column was dropped for a total of 0, the
  // message still speaks of missing values, not of missing categories.
  const hadCategories = labels.length + omitted + zerosOmitted > 0
  return hadCategories
    ? `No values recorded${forNames} in any category yet.`
    : `No categories to break down${forNames} yet.`
}

function valueAt(slices: MeasureSeries['slices'], place: number): number {
  return slices[place]?.value ?? 0
}
