/** The limits and reserved names of a dataset, for whatever writes the payload and for all its readers. */

export const MAX_DATASET_ROWS = 5000
export const MAX_DATASET_CSV_BYTES = 1_000_000
/** In UTF-16 units, as `length` counts. */
export const MAX_DATASET_CELL_CHARS = 500
export const MAX_DATASET_FULL_CELL_CHARS = 20_000

/** The cell that names a row, "f:12" for row 12 of the file and "a:<id>" for a row that was added on the board. */
export const DATASET_ROW_KEY = '#'
export const DATASET_ROW_KEY_PATTERN = /^(?:f:\d{1,9}|a:[\w-]{1,64})$/
/** Before a column's key: the word that stands for a figure that isn't in yet. */
export const KEPT_MARKER_WORD_KEY_PREFIX = '#word:'
/** Before a column's key: the whole text of a shortened cell. */
export const FULL_CELL_TEXT_KEY_PREFIX = '#full:'

/** What a tally of rows counts. */
export const DATASET_COUNT_UNIT = 'rows'
