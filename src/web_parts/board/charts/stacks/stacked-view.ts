/*
 * Turns a stacked series, split or not, into what a chart draws: a column for each label, a scale,
 * colour slots and notes. Totals come first, because both the shares and the texts of a column
 * need its sum. The mode then decides whether sizes stay as measured, on a scale fitted to the
 * stacks, or become shares on a fixed scale from 0 to 1. Notes that don't apply are null until a
 * last filter drops them.
 */
import { formatMetricValue } from '../../contract/figure-format'
import { rankedCategoryCutNote, zeroOmissionNote } from '../../series/categories/category-cuts'
import type { MeasureAxisSeries } from '../../series/categories/category-series'
import { MEASURE_GAP, MEASURE_GAP_SPOKEN } from '../../series/chart-texts'
import { lineTruncationNote } from '../../series/lines/line-series'
import { type SplitSeries, splitFoldNote } from '../../series/splits/split-series'
import type { A2uiStackMode } from '../../series/stacks/stack-modes'
import { stackedReadout, stackedSpan, stackedTotals } from '../../series/stacks/stacked-series'
import { type MeasureScale, measureScale } from '../plot/measure-scale'

/** The room for "100%", in px. */
const STACKED_SHARE_AXIS_WIDTH = 34
const SHARE_TICKS = [0, 0.25, 0.5, 0.75, 1]
/**
 * Ticks are fractions, like the sizes of a column in percent mode. The factor 100 is for the
 * labels alone: 0.25 is formatted as 25.
 */
const SHARE_SCALE: MeasureScale = {
  ticks: SHARE_TICKS,
  domain: [0, 1],
  step: 0.25,
  tickLabels: SHARE_TICKS.map((share) => formatMetricValue(share * 100, 'percent')),
  width: STACKED_SHARE_AXIS_WIDTH,
}

export interface StackedColumn {
  readonly label: string
  /** One for each part. With shares they add up to 1. */
  readonly sizes: readonly number[]
  readonly readout: string
  readonly reading: string
}

export interface StackedView {
  readonly columns: readonly StackedColumn[]
  readonly series: MeasureAxisSeries['series']
  readonly colourSlots: readonly number[]
  readonly scale: MeasureScale
  readonly notes: readonly string[]
}

/** A missing part is no 0%. */
function missingPartsNote({ labels, series }: MeasureAxisSeries): string | null {
  // A real 0 doesn't count as missing. A null value does, and so does a slice that isn't there.
  const missing = labels.filter((_, index) => series.some(({ slices }) => (slices[index]?.value ?? null) === null))
  if (missing.length === 0) return null
  const [where, whose] = missing.length === 1 ? [missing[0], 'its'] : [`${missing.length} of these`, 'their']
  return `A value is missing for ${where}, so ${whose} shares are those of the other parts`
}

export function stackedView(result: MeasureAxisSeries | SplitSeries, mode: A2uiStackMode): StackedView {
  const { labels, series, omitted, zerosOmitted, axisCut } = result
  const split = 'split' in result ? result : null
  const totals = stackedTotals(result)
  const total = labels.length + omitted
  // Worded for every result, but it enters the notes only when labels were omitted.
  const cutNote =
    axisCut === 'ranked'
      ? rankedCategoryCutNote(labels.length, total)
      : lineTruncationNote(labels.length, total, axisCut)
  return {
    columns: labels.map((label, index) => {
      const sum = totals[index] ?? 0
      const sizes = series.map(({ slices }) => slices[index]?.value ?? 0)
      // A sum of 0 is divided as 1, so empty parts give 0 and not NaN. With parts of 30 and 10 the
      // sum is 40, and the shares are 0.75 and 0.25.
      return {
        label,
        sizes: mode === 'percent' ? sizes.map((size) => size / (sum || 1)) : sizes,
        readout: stackedReadout(label, series, index, sum, mode, MEASURE_GAP),
        reading: stackedReadout(label, series, index, sum, mode, MEASURE_GAP_SPOKEN),
      }
    }),
    series,
    colourSlots: split?.split.colourSlots ?? [...series.keys()],
    scale: mode === 'percent' ? SHARE_SCALE : measureScale(series[0], stackedSpan(result)),
    notes: [
      ...('barNotes' in result ? (result.barNotes ?? []) : []),
      mode === 'percent' ? missingPartsNote(result) : null,
      omitted > 0 ? cutNote : null,
      split && splitFoldNote(split),
      zerosOmitted > 0 ? zeroOmissionNote(zerosOmitted) : null,
    ].filter((note) => note !== null),
  }
}
