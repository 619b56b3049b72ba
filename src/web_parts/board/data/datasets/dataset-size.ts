/*
 * Adds up UTF-8 bytes for the column labels and then for the cells, with one byte after a value
 * for its comma or line break. Strings in block title columns are gathered in one set across all
 * rows and added at the end, so a repeated title is paid for once.
 */
import { fullCellTextKey, isFullCellTextKey, isKeptMarkerWordKey } from './dataset-cells'
import { DATASET_ROW_KEY } from './dataset-limits'
import type { Dataset, DatasetRow } from './tabular-dataset'

/** The size of a dataset as CSV, in bytes. A block's title counts once, however many rows repeat it. */
export function csvByteLength({ columns, rows }: Pick<Dataset, 'columns' | 'rows'>): number {
  const titleColumns = new Set(columns.filter((column) => column.blockTitles).map((column) => column.key))
  const fullTextKeys = new Map(columns.map(({ key }) => [key, fullCellTextKey(key)]))
  const titles = new Set<string>()
  let bytes = 0
  for (const { label } of columns) bytes += utf8ByteLength(label) + 1
  for (const row of rows) {
    for (const name of Object.keys(row)) {
      const cell: unknown = row[name]
      if (!titleColumns.has(name)) bytes += cellBytes(row, name, cell, fullTextKeys.get(name))
      else if (typeof cell === 'string') titles.add(cell)
    }
  }
  for (const title of titles) bytes += utf8ByteLength(title) + 1
  return bytes
}

function cellBytes(row: DatasetRow, name: string, cell: unknown, fullTextKey: string | undefined): number {
  if (name === DATASET_ROW_KEY) return 0
  if (isFullCellTextKey(name)) return typeof cell === 'string' ? utf8ByteLength(cell) : 0
  if (isKeptMarkerWordKey(name)) return utf8ByteLength(String(cell))
  // Just the separator: null is an empty cell, and a cell whose full text sits under its own key
  // in the same row is counted there, without a second separator.
  if (cell === null || (fullTextKey && Object.hasOwn(row, fullTextKey))) return 1
  return utf8ByteLength(typeof cell === 'string' ? cell : String(JSON.stringify(cell))) + 1
}

function utf8ByteLength(text: string): number {
  let bytes = 0
  for (let index = 0; index < text.length; index += 1) {
    const unit = text.charCodeAt(index)
    if (unit < 0x80) bytes += 1
    else if (unit < 0x800) bytes += 2
    else if (unit >= 0xd800 && unit <= 0xdbff) {
      // A surrogate pair is two UTF-16 units but four bytes, so its second half is skipped: "😀"
      // gives 4, not 7.
      bytes += 4
      index += 1
    } else bytes += 3
  }
  return bytes
}
