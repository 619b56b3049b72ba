import type { A2uiBenchmarkKind } from '../../contract/control-values'
import type { TotalFacts } from '../series-total'

/** What a chart of categories draws, or the sentence that it shows in place of one. */

export type CategoryFormat = 'number' | 'currency' | 'percent' | 'duration'
export type Polarity = 'higher-is-better'

export type CategorySlice = {
  readonly label: string
  readonly value: number
  /** Against the same category in an earlier period, in percent with one decimal. */
  readonly change?: number
}

/** How the values of a series read. */
export type ValueFormat = {
  /** A "percent" value is a percentage: 12.5 means 12.5%. A "duration" is in seconds. */
  readonly format: CategoryFormat
  /** Nothing for values that aren't money, and for money whose payload names no currency. */
  readonly currency: string | null
  /** Pins the digits after the point. */
  readonly decimals?: number | undefined
}

/** One measure by category. A label can repeat where values don't add up, as those of rates. */
export type CategorySeries = ValueFormat &
  TotalFacts & {
    readonly slices: readonly CategorySlice[]
    /** What is measured, "deals". */
    readonly unit: string | null
    /** The source's own order, as of a dropdown's options. */
    readonly categoryOrder?: readonly string[]
    /** What the slices' changes compare with. */
    readonly changeBenchmark?: A2uiBenchmarkKind
    readonly changePolarity?: Polarity
  }

/** Which categories a cut kept: the largest, the head of the source's order, or the latest dates. */
export type AxisCut = 'ranked' | 'first' | 'recent'

/** Several measures over one axis. */
export type MeasureAxisSeries = {
  readonly kind: 'series'
  readonly labels: readonly string[]
  /** All days of each label, where it names only the first: "May 31–Jun 6, 2026". */
  readonly spans?: readonly string[]
  readonly axisCut: AxisCut
  readonly series: readonly MeasureSeries[]
  /** Categories that the cap cut away. */
  readonly omitted: number
  /** Categories left off because every value there is 0. */
  readonly zerosOmitted: number
  /** Of two periods side by side: the sentences under the chart, and those that only its bars need. */
  readonly notes?: readonly string[]
  readonly barNotes?: readonly string[]
  /** One for each series, where its place doesn't choose its colour. */
  readonly colourSlots?: readonly number[]
}

export type MeasureSeries = ValueFormat &
  Pick<TotalFacts, 'adds'> & {
    readonly measure: string
    /** One for each label of the axis, in its order. */
    readonly slices: readonly MeasureSlice[]
    readonly unit: string | null
    /** A line of zeros is a reading, and no lack of one. */
    readonly zeroIsReading?: boolean
    /** The line that combines the others. */
    readonly role?: 'total'
    /** Stacked with others, it makes no total: income and expenses. */
    readonly hasNoCommonTotal?: true
  }

/** Nothing where the measure has no value for the category. */
export type MeasureSlice = {
  readonly label: string
  readonly value: number | null
  /** The orders behind a store's revenue. */
  readonly orders?: number
}

export type SeriesRefusal = {
  readonly kind: 'refusal'
  readonly code: SeriesRefusalCode
  /** One sentence for the reader. */
  readonly reason: string
}

export type SeriesRefusalCode =
  | 'duplicate-category'
  | 'duplicate-measure'
  | 'duplicate-step'
  | 'negative-value'
  | 'no-comparison'
  | 'no-measure'
  | 'non-numeric-measure'
  | 'not-a-measure-pair'
  | 'not-a-step'
  | 'not-additive'
  | 'out-of-order'
  | 'partial-read'
  | 'percent-combined'
  | 'rate-scale-mismatch'
  | 'share-negative-part'
  | 'shared-axis'
  | 'step-count'
  | 'too-few-measures'
  | 'unknown-axis'
  | 'unknown-column'
  | 'unknown-measure'

export function refusal(code: SeriesRefusalCode, reason: string): SeriesRefusal {
  return { kind: 'refusal', code, reason }
}

export type CategoryOutcome =
  | { readonly kind: 'series'; readonly series: CategorySeries | null }
  | { readonly kind: 'refusal'; readonly reason: string }

/** What a chart draws, as its refusals name it. */
export type ChartMark = 'bars' | 'lines' | 'points' | 'slices'
