import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import type { A2uiStackMode } from '../stacks/stack-modes'

export type SplitSeriesInput = {
  readonly source: string
  readonly data: unknown
  readonly metric: string
  /** The periods of the axis: days, weeks or months. */
  readonly bucket: string
  /** The dimension whose values are the parts. */
  readonly seriesBy: string
  readonly mode: A2uiStackMode
}

export type SplitSeries = MeasureAxisSeries & {
  readonly split: {
    readonly seriesBy: string
    /** How many parts the last one gathers. */
    readonly folded: number
    readonly colourSlots: readonly number[]
  }
}

/** One measure over time, in parts. */
// Not built yet.
export function normalizeSplitSeries(_input: SplitSeriesInput): SplitSeries | SeriesRefusal | null {
  return null
}

export function splitFoldNote({ split, series }: SplitSeries): string | null {
  const name = series.at(-1)?.measure
  return split.folded > 0 && name ? `${name} gathers the ${split.folded} smallest parts` : null
}

export function splitEmptyStateMessage(measure: string, seriesBy: string): string {
  return `No ${measure || 'values'} to split by ${seriesBy} in this range yet.`
}
