import { isSumOf } from '../../../kit/rounding'
import { numberOrNull } from '../../contract/payload-readers'
import { spreadsheetColumnFacts } from '../measures/column-facts'
import { boundTabularDataset, keepAsChecked } from './bound-tabular-dataset'
import type { Dataset, DatasetRow, TabularDataset } from './tabular-dataset'

/** People write "Total" under their figures, and "Subtotal" under a part of them. */
const TOTAL_NAME = /^(?:(?:grand|overall|sub)[ -]?)?totals?\b/i

/** A chart or a figure over a file reads this, and its table shows the file as it is. */
export function datasetWithoutTotalRows(payload: unknown): TabularDataset | null {
  const bound = boundTabularDataset(payload)
  // A task's name says nothing of the other tasks.
  if (!bound || bound.listTasks) return bound
  const rows = rowsWithoutTotals(bound.dataset)
  return rows === bound.dataset.rows ? bound : keepAsChecked({ ...bound, dataset: { ...bound.dataset, rows } })
}

const knownRows = new WeakMap<object, readonly DatasetRow[]>()

/** Leaves out the rows that a file adds up by itself. They are called a total, and hold the sum of the rows before them. */
export function rowsWithoutTotals({ columns, rows }: Dataset): readonly DatasetRow[] {
  const known = knownRows.get(rows)
  if (known) return known
  const names = columns.filter(({ type }) => type !== 'number').map(({ key }) => key)
  const summed = columns.filter((column) => column.type === 'number' && spreadsheetColumnFacts(column).adds === 'yes')
  const isNamedTotal = (row: DatasetRow) => {
    const name = names.map((key) => row[key]).find((cell) => typeof cell === 'string' && cell.trim())
    return typeof name === 'string' && TOTAL_NAME.test(name.trim())
  }
  const isTotalOf = (row: DatasetRow, parts: readonly DatasetRow[]) => {
    const figures = summed.flatMap(({ key }) => {
      const figure = numberOrNull(row[key])
      return figure === null ? [] : { figure, parts: parts.flatMap((part) => numberOrNull(part[key]) ?? []) }
    })
    return figures.length > 0 && figures.every((each) => each.parts.length > 0 && isSumOf(each.figure, each.parts))
  }
  const details: DatasetRow[] = []
  let blockStart = 0
  for (const row of rows) {
    if (!isNamedTotal(row) || !(isTotalOf(row, details.slice(blockStart)) || isTotalOf(row, details))) details.push(row)
    else blockStart = details.length
  }
  const kept = details.length === rows.length ? rows : details
  knownRows.set(rows, kept)
  return kept
}
