/*
 * Builds the sentences a heatmap shows: reasons for refusing, notes for an empty grid, and
 * captions on what was cut, combined or skipped. The functions take finished counts and labels and
 * decide nothing about the data, apart from dateAxisNoun, which reads the dates to find their
 * noun. Captions about omitted values share one ending, so singular and plural are settled in one
 * place.
 */
import { shownAsTableNote } from '../../contract/chart-fallback'
import { quotedList } from '../../data/datasets/dataset-cells'
import { epochDay, isCalendarDate } from '../../series/weeks/calendar-days'

/** What a heatmap says under its grid, or in place of it. */

export type HeatmapField = 'metric' | 'rowBy' | 'columnBy'
export type HeatmapAxisKind = 'date' | 'number' | 'category'

export const HEATMAP_NO_DATA = 'no data'

/**
 * Each phrase completes a sentence after "so". The Record type makes a new HeatmapField fail to
 * compile until it has one.
 */
const MISSING_COLUMN_CONSEQUENCE: Readonly<Record<HeatmapField, string>> = {
  metric: 'there is nothing to shade',
  rowBy: 'the grid has no rows',
  columnBy: 'the grid has no columns',
}

export function heatmapUnknownColumnReason(field: HeatmapField, name: string, available: readonly string[]): string {
  // A blank name is not quoted back, as it would show as empty quotes.
  const asked = name.trim() ? `"${name.trim()}" is not a column in this data` : 'No column was named'
  const columns = available.length > 0 ? ` The columns in this data are ${quotedList(available)}.` : ''
  return `${asked}, so ${MISSING_COLUMN_CONSEQUENCE[field]}.${columns}`
}

export function heatmapNonNumericReason(measure: string): string {
  return `"${measure}" does not hold numbers, so its cells can't be shaded by size.`
}

export function heatmapNegativeReason(measure: string, count: number): string {
  const rows = count === 1 ? '1 row' : `${count} rows`
  return `"${measure}" is below zero in ${rows}, which shades can't show. A bar chart shows it accurately.`
}

export function heatmapPercentCombinedReason(
  measure: string,
  rowHeader: string,
  columnHeader: string,
  pairs: number,
  what: 'percentage' | 'rate' = 'percentage',
): string {
  // With one pair this reads "1 City/Week pair has", and the sentence below goes on with "more
  // than one row".
  const counted = `${pairs} ${rowHeader}/${columnHeader} ${pairs === 1 ? 'pair has' : 'pairs have'}`
  return `"${measure}" is a ${what}, and ${counted} more than one row — a heatmap can't add ${what}s together.`
}

export function heatmapEmptyNote(measure: string, rowHeader: string, columnHeader: string): string {
  return `No ${measure} by ${rowHeader} and ${columnHeader} to show yet.`
}

export function heatmapAllZeroNote(measure: string): string {
  return `${measure} is zero everywhere, so there is nothing to shade yet.`
}

/**
 * The labels serve only to choose the noun, so they must be the raw dates, not shortened ticks.
 */
export function heatmapLatestCaption(shown: number, omitted: number, labels: readonly string[]): string {
  return `The latest ${shown} ${dateAxisNoun(labels)} are shown; ${restLeftOut(omitted)}`
}

interface RowsOmitted {
  readonly shown: number
  readonly omitted: number
  readonly rowHeader: string
  readonly measure: string
  readonly ranking: 'total' | 'average'
  /** Over which columns the rows were compared, where that isn't all. */
  readonly over: string | null
}

/**
 * With over set, the ranking is followed by its limit, as in "the largest Visits totals over these
 * 16 columns".
 */
export function heatmapRowsOmittedCaption({ shown, omitted, rowHeader, measure, ranking, over }: RowsOmitted): string {
  const ranked = ranking === 'average' ? `the highest average ${measure}` : `the largest ${measure} totals`
  return `The ${shown} ${rowHeader} values with ${ranked}${over ? ` ${over}` : ''} are shown; ${restLeftOut(omitted)}`
}

export function heatmapColumnsOmittedCaption(shown: number, omitted: number, columnHeader: string): string {
  return `The first ${shown} ${columnHeader} values are shown; ${restLeftOut(omitted)}`
}

/**
 * rows is the number of rows behind all combined cells: cells of 2 and 3 rows give "2 cells add
 * up" and "5 in all".
 */
export function heatmapRowsCombinedCaption(rows: number, cells: number, measure: string): string {
  const where = cells === 1 ? '1 cell adds' : `${cells} cells add`
  return `${where} up the ${measure} of several rows, ${rows} in all.`
}

export function heatmapRowsSkippedCaption(
  skipped: number,
  rowHeader: string,
  columnHeader: string,
  measure: string,
): string {
  // Joined with "or", since a single blank among the three is enough to skip a row.
  const needed = `${rowHeader}, ${columnHeader} or ${measure}`
  return skipped === 1
    ? `1 row was left out because its ${needed} is blank.`
    : `${skipped} rows were left out because their ${needed} is blank.`
}

export function heatmapChartFallbackNoteText(): string {
  return shownAsTableNote("it doesn't hold rows that make a grid.")
}

/** What the dates of an axis are. */
export function dateAxisNoun(labels: readonly string[]): 'months' | 'weeks' | 'days' | 'dates' {
  // An empty list passes this test too, and is called months.
  if (labels.every((label) => /^\d{4}-\d\d$/.test(label))) return 'months'
  if (!labels.every(isCalendarDate)) return 'dates'
  const days = labels.map((label) => epochDay(label) ?? 0)
  // slice(1) shifts the places by one, so days[index] is the day before the one at hand.
  const steps = days.slice(1).map((day, index) => day - (days[index] ?? 0))
  // Weeks may be missing in between: 5 to 19 January is a step of 14, still weeks, while 5 to 13
  // is 8, so days. The dates must rise, and a single date has no step and counts as days.
  return steps.length > 0 && steps.every((step) => step > 0 && step % 7 === 0) ? 'weeks' : 'days'
}

function restLeftOut(omitted: number): string {
  return omitted === 1 ? '1 more is left out.' : `${omitted} more are left out.`
}
