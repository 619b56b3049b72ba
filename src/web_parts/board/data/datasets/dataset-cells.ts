import { cutText } from '../../../../bridge/cut-text'
import { daysInMonth } from '../../../../renderer/shared/dates/day-text'
import { ownEntry } from '../../contract/surface-spec'
import {
  DATASET_ROW_KEY,
  DATASET_ROW_KEY_PATTERN,
  FULL_CELL_TEXT_KEY_PREFIX,
  KEPT_MARKER_WORD_KEY_PREFIX,
  MAX_DATASET_CELL_CHARS,
} from './dataset-limits'

type Cells = Readonly<Record<string, unknown>>

const NO_VALUE_YET_WORDS: ReadonlySet<string> = new Set(['pending', 'unverified', 'n/a', 'tbd'])
const DATE_CELL = /^(\d{4})-(\d\d)(?:-(\d\d))?$/

/** A text as names and values are compared: without the blanks around it, and without regard to case. */
export function normalised(text: string): string {
  return text.trim().toLowerCase()
}

/** The first column that a name means, by its header or by its key. */
export function columnNamed<Column extends { readonly key: string; readonly label: string }>(
  columns: readonly Column[],
  name: string,
): Column | null {
  const wanted = normalised(name)
  return columns.find(({ key, label }) => normalised(key) === wanted || normalised(label) === wanted) ?? null
}

/** A cell's text, as rows are picked and grouped by it. */
export function rowCellText(row: Cells, key: string): string | null {
  const cell = ownEntry(row, key)
  if (typeof cell === 'number') return String(cell)
  return typeof cell === 'string' && cell.trim() ? cell.trim() : null
}

/** `"Group", "Team"`. */
export function quotedList(texts: readonly string[], joint = ', '): string {
  return texts.map((text) => `"${text}"`).join(joint)
}

/** A real day "2026-03-07", or a month "2026-03". */
export function isDateCell(value: unknown): value is string {
  const [, year, month, day] = (typeof value === 'string' && DATE_CELL.exec(value)) || []
  if (!year || Number(month) < 1 || Number(month) > 12) return false
  return day === undefined || (Number(day) >= 1 && Number(day) <= daysInMonth(Number(year), Number(month)))
}

export function isDatasetRowKey(value: unknown): value is string {
  return typeof value === 'string' && DATASET_ROW_KEY_PATTERN.test(value)
}

export function isKeptMarkerWordKey(name: string): boolean {
  return name.startsWith(KEPT_MARKER_WORD_KEY_PREFIX)
}

export function isFullCellTextKey(name: string): boolean {
  return name.startsWith(FULL_CELL_TEXT_KEY_PREFIX)
}

export function fullCellTextKey(columnKey: string): string {
  return `${FULL_CELL_TEXT_KEY_PREFIX}${columnKey}`
}

/** Whether a cell is none of a column's own. */
export function isReservedCell(name: string): boolean {
  return name === DATASET_ROW_KEY || isKeptMarkerWordKey(name) || isFullCellTextKey(name)
}

export function isNoValueYetWord(text: string): boolean {
  return NO_VALUE_YET_WORDS.has(normalised(text))
}

export function keptMarkerWord(row: Cells, columnKey: string): string | null {
  return textOf(row[`${KEPT_MARKER_WORD_KEY_PREFIX}${columnKey}`])
}

export function fullCellText(row: Cells, columnKey: string): string | null {
  return textOf(row[fullCellTextKey(columnKey)])
}

/** What a cell holds of a text that is too long for it. A pair of surrogates stays whole. */
export function shortenCell(text: string): string {
  if (text.length <= MAX_DATASET_CELL_CHARS) return text
  return `${cutText(text, MAX_DATASET_CELL_CHARS - 1)}…`
}

function textOf(cell: unknown): string | null {
  return typeof cell === 'string' ? cell : null
}
