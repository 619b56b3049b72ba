/*
 * Turns a category series into what the bar chart draws: the rows, the room for their values, the
 * total and the notes. A dominant outlier is taken out first, the remaining categories are cut to
 * the limit, and the outlier is put back in front. Texts, changes and scales are then worked out
 * for the shown rows, matched by their place in the list.
 */
import {
  BAR_MAX_CATEGORIES,
  categoryColorSlot,
  categoryTotal,
  dominantOutlier,
  dominantOutlierNote,
  rankedCategoryCutNote,
  topCategories,
  zeroOmissionNote,
} from '../../series/categories/category-cuts'
import type { CategorySeries, CategorySlice } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { ellipsizeChartText } from '../plot/chart-text'
import { type BarChange, barChangeOf, barValueBudget, barValueGutter, changeWidth } from './bar-labels'

export interface BarRow {
  readonly label: string
  readonly value: number
  /** The value as it is drawn. */
  readonly display: string
  readonly change: BarChange | null
  readonly seriesIndex: number
  readonly readout: string
  /** What the length of the bar is measured against. */
  readonly domain: readonly [number, number]
}

export interface BarListView {
  readonly rows: readonly BarRow[]
  /** The first bar has a scale of its own. */
  readonly isFirstApart: boolean
  readonly gutter: number
  readonly total: number | null
  readonly notes: readonly string[]
}

/**
 * The gutter comes from the full texts, and a text too wide for it is shortened in `display`
 * alone. `readout` keeps the full text.
 */
export function barListView(series: CategorySeries, look: 'track' | undefined): BarListView {
  const { slices, categoryOrder, changePolarity, changeBenchmark } = series
  const dominant = dominantOutlier(series)
  // The outlier takes one of the places, so the others get one fewer.
  const cut = dominant
    ? topCategories(dominant.remainder, BAR_MAX_CATEGORIES - 1, categoryOrder)
    : topCategories(slices, BAR_MAX_CATEGORIES, categoryOrder)
  const shown = dominant ? [dominant.outlier, ...cut.shown] : cut.shown
  const zerosOmitted = dominant?.zerosOmitted ?? cut.zerosOmitted

  const texts = shown.map(({ value }) => formatCategoryMeasureValue(series, value))
  const changes = shown.map(({ change }) => barChangeOf(change, changePolarity, changeBenchmark))
  const valueGutter = barValueGutter(texts)
  // Measured without the outlier, which would shrink the other bars to slivers. With 9000 apart
  // from 40 and 25, the outlier gets [0, 9000] and the others share [0, 40].
  const domain = domainOf(cut.shown)
  const { value: total, note } = categoryTotal(series)
  // Prices and averages have no sum, so each row has its bar.
  const noun = new Set(slices.map(({ label }) => label)).size < slices.length ? 'rows' : 'categories'
  const rows = shown.map(({ label, value }, place): BarRow => {
    const text = texts[place] ?? ''
    const change = changes[place] ?? null
    return {
      label,
      value,
      display: ellipsizeChartText(text, barValueBudget(valueGutter)),
      change,
      seriesIndex: look === 'track' ? 0 : categoryColorSlot(label, place, categoryOrder),
      readout: `${label}: ${text}${change ? ` · ${change.words}` : ''}`,
      domain: dominant && place === 0 ? [0, value] : domain,
    }
  })
  return {
    rows,
    isFirstApart: dominant !== null,
    gutter: valueGutter + Math.max(0, ...changes.map(changeWidth)),
    total,
    notes: [
      ...(note ? [note] : []),
      ...(dominant ? [dominantOutlierNote(dominant)] : []),
      ...(cut.omitted > 0
        ? [
            `${rankedCategoryCutNote(shown.length, shown.length + cut.omitted, noun)}${series.isPartial ? ' that were read' : ''}`,
          ]
        : []),
      ...(zerosOmitted > 0 ? [zeroOmissionNote(zerosOmitted)] : []),
    ],
  }
}

/** Always includes zero. */
function domainOf(slices: readonly CategorySlice[]): readonly [number, number] {
  // Values of 3 and 8 give [0, 8], and -5 and 20 give [-5, 20]. An empty list gives [0, 0].
  const values = slices.map(({ value }) => value)
  return [Math.min(0, ...values), Math.max(0, ...values)]
}
