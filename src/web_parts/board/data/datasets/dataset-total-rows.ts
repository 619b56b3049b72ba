import { isSumOf } from '../../../kit/rounding'
import { numberOrNull } from '../../contract/payload-readers'
import { spreadsheetColumnFacts } from '../measures/column-facts'
import { boundTabularDataset, keepAsChecked } from './bound-tabular-dataset'
import type { Dataset, DatasetRow, TabularDataset } from './tabular-dataset'

/** People write "Total" under their figures, and "Subtotal" under a part of them. */
const TOTAL_NAME = /^(?:(?:grand|overall|sub)[ -]?)?totals?\b/i

/** A chart or a figure over a file reads this, also of the earlier period. Its table shows the file as it is. */
export function datasetWithoutTotalRows(payload: unknown): TabularDataset | null {
  const bound = boundTabularDataset(payload)
  // A task's name says nothing of the other tasks.
  if (!bound || bound.listTasks) return bound
  const { dataset, window } = bound
  const rows = rowsWithoutTotals(dataset)
  const previous = window?.kind === 'applied' ? window.previous : undefined
  const earlierRows = previous && rowsWithoutTotals({ ...dataset, rows: previous.rows })
  if (rows === dataset.rows && earlierRows === previous?.rows) return bound
  return keepAsChecked({
    ...bound,
    dataset: { ...dataset, rows },
    ...(previous && earlierRows && { window: { ...window, previous: { ...previous, rows: earlierRows } } }),
  } as TabularDataset)
}

const knownRows = new WeakMap<object, readonly DatasetRow[]>()

/** In a file with more of them, "total" is a part of its names. Each is compared with all rows. */
const MOST_TOTALS = 40

/**
 * Leaves out the rows that a file adds up by itself. They are called a total, and hold the sum of the rows before them,
 * or of all others.
 */
export function rowsWithoutTotals({ columns, rows }: Dataset): readonly DatasetRow[] {
  const known = knownRows.get(rows)
  if (known) return known
  const names = columns.filter(({ type }) => type !== 'number').map(({ key }) => key)
  const summed = columns.filter((column) => column.type === 'number' && spreadsheetColumnFacts(column).adds === 'yes')
  const isTotalOf = (row: DatasetRow, parts: readonly DatasetRow[]) => {
    // The totals of several months can be alike, and aren't parts of each other.
    if (parts.every((part) => nameOf(part, names) === nameOf(row, names))) return false
    const figures = summed.flatMap(({ key }) => {
      const figure = numberOrNull(row[key])
      return figure === null ? [] : { figure, parts: parts.flatMap((part) => numberOrNull(part[key]) ?? []) }
    })
    return figures.length > 0 && figures.every((each) => each.parts.length > 0 && isSumOf(each.figure, each.parts))
  }
  const named = new Set(rows.filter((row) => TOTAL_NAME.test(nameOf(row, names))))
  const kept = named.size === 0 || named.size > MOST_TOTALS ? rows : withoutSums(rows, named, isTotalOf)
  knownRows.set(rows, kept)
  return kept
}

function nameOf(row: DatasetRow, names: readonly string[]): string {
  const name = names.map((key) => row[key]).find((cell) => typeof cell === 'string' && cell.trim())
  return typeof name === 'string' ? name.trim() : ''
}

function withoutSums(
  rows: readonly DatasetRow[],
  named: ReadonlySet<DatasetRow>,
  isTotalOf: (row: DatasetRow, parts: readonly DatasetRow[]) => boolean,
): readonly DatasetRow[] {
  const details: DatasetRow[] = []
  let blockStart = 0
  for (const row of rows) {
    if (named.has(row) && (isTotalOf(row, details.slice(blockStart)) || isTotalOf(row, details))) {
      blockStart = details.length
    } else details.push(row)
  }
  // A total can also stand above its parts.
  const others = (row: DatasetRow) => details.filter((other) => other !== row)
  const rest = details.filter((row) => !(named.has(row) && isTotalOf(row, others(row))))
  return rest.length === rows.length ? rows : rest
}
