import { isSumOf } from '../../../kit/rounding'
import { numberOrNull } from '../../contract/payload-readers'
import { spreadsheetColumnFacts } from '../measures/column-facts'
import { boundTabularDataset, keepAsChecked } from './bound-tabular-dataset'
import type { Dataset, DatasetRow, TabularDataset } from './tabular-dataset'

/** People write "Total" under their figures, and "Subtotal" under a part of them. */
const TOTAL_NAME = /^(?:(?:grand|overall|sub)[ -]?)?totals?\b/i
/** "Total income" can stand above the expenses and the profit: it is a sum only under its parts. */
const TOTAL_OF_SOMETHING = /totals?\b.*[\p{L}\p{N}]/iu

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

/** In a file with more of them that are no sums, "total" is a part of its names. Each is compared with all rows. */
const MOST_TOTALS = 40

/**
 * Leaves out the rows that a file adds up by itself. They are called a total, and hold the sum of the rows before them,
 * or of all others. A sum under the last row can also have no name.
 */
export function rowsWithoutTotals({ columns, rows }: Dataset): readonly DatasetRow[] {
  const known = knownRows.get(rows)
  if (known) return known
  const names = columns.filter(({ type }) => type !== 'number').map(({ key }) => key)
  const summed = columns.filter((column) => column.type === 'number' && spreadsheetColumnFacts(column).adds === 'yes')
  const nameOf = (row: DatasetRow) => {
    const name = names.map((key) => row[key]).find((cell) => typeof cell === 'string' && cell.trim())
    return typeof name === 'string' ? name.trim() : ''
  }
  const isTotalOf = (row: DatasetRow, parts: readonly DatasetRow[]) => {
    const name = nameOf(row)
    // The totals of several months can be alike, and aren't parts of each other.
    if (parts.every((part) => nameOf(part) === name)) return false
    const figures = summed.flatMap(({ key }) => {
      const figure = numberOrNull(row[key])
      return figure === null ? [] : { figure, parts: parts.flatMap((part) => numberOrNull(part[key]) ?? []) }
    })
    const sums = figures.filter((each) => each.parts.length > 0 && isSumOf(each.figure, each.parts))
    if (sums.length === figures.length) return figures.length > 0
    if (!name) return false
    // A 0 under a column of zeros says nothing of the others.
    return sums.some(({ figure }) => figure !== 0) && figures.every((each) => sums.includes(each) || isBetween(each))
  }
  const kept = withoutSums(rows, nameOf, isTotalOf)
  knownRows.set(rows, kept)
  return kept
}

type Figure = { readonly figure: number; readonly parts: readonly number[] }

/** A total of ratings often holds their average. One of people counts everybody once, and can be above every row. */
function isBetween({ figure, parts }: Figure): boolean {
  const sum = parts.reduce((all, part) => all + part, 0)
  return parts.some((part) => part <= figure) && [...parts, sum].some((part) => part >= figure)
}

function withoutSums(
  rows: readonly DatasetRow[],
  nameOf: (row: DatasetRow) => string,
  isTotalOf: (row: DatasetRow, parts: readonly DatasetRow[]) => boolean,
): readonly DatasetRow[] {
  const details: DatasetRow[] = []
  let blockStart = 0
  let noSums = 0
  for (const row of rows) {
    const name = nameOf(row)
    const isCalledTotal = TOTAL_NAME.test(name)
    const isUnnamedEnd = !name && row === rows.at(-1) && details.length > 1 && details.every(nameOf)
    const isBlockTotal = isCalledTotal && isTotalOf(row, details.slice(blockStart))
    if (isBlockTotal || ((isCalledTotal || isUnnamedEnd) && isTotalOf(row, details))) {
      blockStart = details.length
      continue
    }
    details.push(row)
    if (isCalledTotal) noSums += 1
    if (noSums > MOST_TOTALS) return rows
  }
  // A total can also stand above its parts.
  const others = (row: DatasetRow) => details.filter((other) => other !== row)
  const isPlainTotal = (name: string) => TOTAL_NAME.test(name) && !TOTAL_OF_SOMETHING.test(name)
  const rest = details.filter((row) => !(isPlainTotal(nameOf(row)) && isTotalOf(row, others(row))))
  return rest.length === rows.length ? rows : rest
}
