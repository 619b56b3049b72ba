/*
 * Works out what a chart of grouped bars draws and says, without drawing it. The value texts are
 * formatted first, because their widths set the gutter, and the gutter then limits how much of
 * each text is displayed. Readouts and readings keep the full texts. Missing values stay null
 * throughout: they don't count towards the scale, have an empty display and are put into words in
 * the readouts.
 */
import { rankedCategoryCutNote, zeroOmissionNote } from '../../series/categories/category-cuts'
import type { MeasureAxisSeries } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { CHART_READOUT_SEPARATOR, MEASURE_GAP_SPOKEN } from '../../series/chart-texts'
import { lineTruncationNote } from '../../series/lines/line-series'
import { SHOPIFY_PERIOD_GAP } from '../../series/shopify/shopify-period-comparison'
import { WEEK_IN_PROGRESS } from '../../series/weeks/whole-weeks'
import { ellipsizeChartText } from '../plot/chart-text'
import type { ChartHover } from '../plot/chip-position'
import { type MeasureScale, measureScale } from '../plot/measure-scale'
import { barValueBudget, barValueGutter } from './bar-labels'

/** What a chart of several measures for each category draws, in either of its layouts. */
export interface GroupedBars {
  readonly result: MeasureAxisSeries
  readonly groups: readonly BarGroup[]
  /** Zero is always inside it. */
  readonly domain: readonly [number, number]
  /** The room for the values beside sideways bars. */
  readonly gutter: number
  /** Which categories aren't drawn. */
  readonly cutNotes: readonly string[]
}

export interface BarGroup {
  readonly label: string
  readonly inProgress: boolean
  /** One for each measure. */
  readonly bars: readonly GroupedBar[]
  /** All measures, on a line each. */
  readonly readout: string
  /** The same in one line, for screen readers. */
  readonly reading: string
}

export interface GroupedBar {
  /**
   * Null is a missing value, which is not the same as a bar of zero length.
   */
  readonly value: number | null
  readonly display: string
  readonly readout: string
}

interface GroupedBarsOptions {
  readonly inProgressWeek: string | null
  /** The bars are two periods. */
  readonly isComparison: boolean
}

export function groupedBars(
  result: MeasureAxisSeries,
  { inProgressWeek, isComparison }: GroupedBarsOptions,
): GroupedBars {
  const { labels, series, omitted, zerosOmitted, axisCut } = result
  const gap = isComparison ? `${SHOPIFY_PERIOD_GAP.mark} (${SHOPIFY_PERIOD_GAP.note})` : MEASURE_GAP_SPOKEN
  // Indexed by measure and then by category, the same order in which the groups read it back.
  const texts = series.map((measure) => {
    return measure.slices.map(({ value }) => (value === null ? null : formatCategoryMeasureValue(measure, value)))
  })
  const values = valuesOf(result)
  const gutter = barValueGutter(texts.flat().filter((text) => text !== null))
  const groups = labels.map((label, place): BarGroup => {
    // Compared as text, so the label must be written just as the week is. A null week matches no
    // label.
    const inProgress = label === inProgressWeek
    const suffix = inProgress ? ` · ${WEEK_IN_PROGRESS}` : ''
    // A missing value is named here, so the group's reading still has a line for each measure.
    const lines = series.map(({ measure }, index) => `${measure}: ${texts[index]?.[place] ?? gap}`)
    const bars = series.map(({ slices }, index): GroupedBar => {
      const text = texts[index]?.[place] ?? ''
      return {
        value: slices[place]?.value ?? null,
        display: ellipsizeChartText(text, barValueBudget(gutter)),
        readout: `${label} · ${lines[index]}${suffix}`,
      }
    })
    const parts = [label + suffix, ...lines]
    return { label, inProgress, bars, readout: parts.join(CHART_READOUT_SEPARATOR), reading: parts.join(' · ') }
  })
  // The zeros left out aren't part of this total. They have a note of their own.
  const total = labels.length + omitted
  // A ranked axis may still give no note of its own, and then the general one about truncation
  // steps in.
  const cut = axisCut === 'ranked' ? rankedCategoryCutNote(labels.length, total) : null
  // The 0 in the domain gives every bar its base line and also covers a result without values: 96,
  // -30 and 120 give [-30, 120], and nothing at all gives [0, 0] instead of infinities.
  return {
    result,
    groups,
    domain: [Math.min(0, ...values), Math.max(0, ...values)],
    gutter,
    cutNotes: [
      ...(omitted > 0 ? [cut ?? lineTruncationNote(labels.length, total, axisCut)] : []),
      ...(zerosOmitted > 0 ? [zeroOmissionNote(zerosOmitted)] : []),
    ],
  }
}

/** Whether any bar has a length. */
export function groupedBarsDraw(result: MeasureAxisSeries): boolean {
  // Missing values are gone by now, so only zeros are left to rule out. An empty list gives false.
  return valuesOf(result).some((value) => value !== 0)
}

export function groupedBarScale(result: MeasureAxisSeries): MeasureScale {
  // One scale for the values of all measures, with the first measure passed along on behalf of the
  // rest.
  return measureScale(result.series[0], valuesOf(result))
}

function valuesOf({ series }: MeasureAxisSeries): number[] {
  // A null becomes an empty list, which flatMap drops, while a 0 stays in.
  return series.flatMap(({ slices }) => slices.flatMap(({ value }) => value ?? []))
}

export const GROUPED_BAR_UPRIGHT_TOP_MARGIN = 8
export const GROUPED_BAR_UPRIGHT_RIGHT_MARGIN = 4

/** The chip of one group, or of several that share a target, over their middle. */
export function groupedBarUprightHoverAnchor(
  covered: readonly Pick<BarGroup, 'readout'>[],
  start: number,
  count: number,
  axisWidth: number,
): ChartHover {
  // The middle is a fraction of the plot, so it holds at any width: one group at place 2 of 4
  // gives 2.5 / 4, or 0.625. Without groups, 0.5 avoids a division by zero.
  return {
    readout: covered.map(({ readout }) => readout).join(CHART_READOUT_SEPARATOR),
    x: 0,
    xFraction: count > 0 ? (start + covered.length / 2) / count : 0.5,
    xInset: axisWidth,
    xEndInset: GROUPED_BAR_UPRIGHT_RIGHT_MARGIN,
    y: GROUPED_BAR_UPRIGHT_TOP_MARGIN,
  }
}
