/*
 * Completes one shared half-sentence with the noun of each chart and hands it to shownAsTableNote,
 * so the notes differ only in their last words. The shared part has no full stop, so each function
 * adds its own.
 */
import { shownAsTableNote } from '../contract/chart-fallback'

/** Under the table that stands in for a chart of several measures. */

const NOT_FOR_EACH = "it doesn't hold these figures for each"

export function groupedChartFallbackNoteText(): string {
  return shownAsTableNote(`${NOT_FOR_EACH} group.`)
}

export function stackedChartFallbackNoteText(): string {
  return shownAsTableNote(`${NOT_FOR_EACH} category.`)
}

export function splitChartFallbackNoteText(): string {
  return shownAsTableNote(`${NOT_FOR_EACH} part and period.`)
}

export function lineChartFallbackNoteText(): string {
  return shownAsTableNote(`${NOT_FOR_EACH} period.`)
}

export function scatterChartFallbackNoteText(): string {
  return shownAsTableNote(`${NOT_FOR_EACH} point.`)
}
