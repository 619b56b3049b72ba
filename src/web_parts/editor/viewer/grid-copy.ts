/*
 * Builds the texts around a spreadsheet grid: loading and error states, labels, and notes that say
 * how much of the data shows. The CSV functions take a `capped` flag from the caller, while the
 * sheet note works out for itself, from total and rendered counts, whether anything is cut off.
 */
import { plural } from '../../../bridge/counted'

/** The document reader's texts for CSV files and Google sheets. */

/** A CSS length: what the window has left below the page's head. */
export const CSV_GRID_MAX_HEIGHT = 'max(16rem, 100vh - 20.5rem)'

export const CSV_LOADING = 'Loading the spreadsheet…'
export const CSV_ERROR = "Couldn't load this spreadsheet. Open the document again to retry."
export const CSV_NO_ACCESS = "You don't have access to this spreadsheet's file."
export const CSV_EMPTY = 'This spreadsheet is empty.'
export const CSV_GRID_REGION_LABEL = 'Spreadsheet'
export const CSV_ROW_NUMBER_HEADER = 'Row number'
export const CSV_SEARCH_LABEL = 'Search rows'
export const CSV_SEARCH_PLACEHOLDER = 'Search rows…'
export const CSV_DOWNLOAD_LABEL = 'Download'

export const SHEET_TABS_LABEL = 'Sheets'
export const SHEET_LOADING = 'Loading the sheet…'
export const SHEET_EMPTY_TAB = 'This sheet is empty.'

export const csvCapNote = (rowCap: number) => `Showing the first ${plural(rowCap, 'row')}.`

export const csvColumnCapNote = (columnCap: number) => `Showing the first ${plural(columnCap, 'column')}.`

export const csvCapSearchNote = (rowCap: number) => `Only the first ${plural(rowCap, 'row')} are searched.`

/**
 * In a capped file the rows past the cap aren't searched, so the text speaks only for the first
 * rows.
 */
export const csvNoMatchingRows = (capped: boolean, rowCap: number) =>
  capped ? `Nothing matches in the first ${plural(rowCap, 'row')}.` : 'No rows match.'

export const csvCellToggleLabel = (expanded: boolean) => (expanded ? 'Show less' : 'Show the whole cell')

export const csvShapeLabel = (rows: number, columns: number, capped: boolean) =>
  `${capped ? 'First ' : ''}${plural(rows, 'row')} · ${plural(columns, 'column')}`

/**
 * Passes false on to csvShapeLabel because "the first" is already written here. For 1200 matches
 * in a capped 5000 rows it starts "1,200 of the first", and true would add a second "First".
 */
export const csvFilteredShapeLabel = (matches: number, rows: number, columns: number, capped: boolean) =>
  `${matches.toLocaleString('en-US')} of ${capped ? 'the first ' : ''}${csvShapeLabel(rows, columns, false)}`

type SheetCounts = {
  readonly totalRows: number
  readonly renderedRows: number
  readonly totalColumns: number
  readonly renderedColumns: number
}

/** Null when the whole sheet shows. */
export function sheetCapNote({ totalRows, renderedRows, totalColumns, renderedColumns }: SheetCounts): string | null {
  // A dimension that shows in full gives false, which the filter drops. With 500 of 1200 rows and
  // 26 of 40 columns both pieces stay. When no columns are rendered, the column piece is left out
  // instead of saying "the first 0".
  const pieces = [
    totalRows > renderedRows && `the first ${renderedRows} of ${totalRows} rows`,
    renderedColumns > 0 && totalColumns > renderedColumns && `the first ${renderedColumns} of ${totalColumns} columns`,
  ].filter(Boolean)
  return pieces.length > 0 ? `Showing ${pieces.join(', ')}` : null
}
