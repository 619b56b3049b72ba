import { isSumOf, roundSum } from '../../../kit/rounding'
import { numberOrNull, textOrNull } from '../../contract/payload-readers'
import { spreadsheetColumnFacts } from '../measures/column-facts'
import { boundTabularDataset, keepAsChecked } from './bound-tabular-dataset'
import type { Dataset, DatasetRow, TabularDataset } from './tabular-dataset'

/** "Total income", "Subtotal", "Oslo Total". */
const TOTAL_NAME = /^(?:(?:grand|overall|sub)[ -]?)?totals?\b|totals?$/i
/** "Total", "Grand total (EUR)", "Total 2026". */
const JUST_TOTAL = /^(?:(?:grand|overall|sub)[ -]?)?totals?(?:[^\p{L}\p{N}(]|\([^)]*\)|\d{4})*$/iu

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

/**
 * Leaves out a file's own totals: all rows that are called so, if the other rows add up to the highest of them, or to all
 * of them, or beside a discount to the last one. Otherwise they all stay. People see a total that counts again, but nobody
 * sees that a row is missing.
 */
export function rowsWithoutTotals({ columns, rows }: Dataset): readonly DatasetRow[] {
  const known = knownRows.get(rows)
  if (known) return known
  const result = [JUST_TOTAL, TOTAL_NAME, null].reduce((left, name) => {
    // All rows above a last "Total" are its parts, also a client "Total Sound" and the hours of nobody.
    return left.at(-1) === rows.at(-1) ? withoutRowsCalled(name, columns, left) : left
  }, rows)
  knownRows.set(rows, result)
  return result
}

/** Without a name, the last row is meant, if it alone has no text. */
function withoutRowsCalled(name: RegExp | null, columns: Dataset['columns'], rows: Dataset['rows']): Dataset['rows'] {
  const textKeys = columns.filter(({ type }) => type !== 'number').map(({ key }) => key)
  const texts = rows.map((row) => textKeys.flatMap((key) => textOrNull(row[key])?.trim() || []))
  const last = rows.length - 1
  const isTotal = (place: number) => {
    if (!name) return place === last && texts.findIndex((own) => own.length === 0) === last
    const pattern = place === 0 ? JUST_TOTAL : name // "Total budget" can stand above "Spent" and "Left".
    return texts[place]?.some((text) => pattern.test(text))
  }
  const totals = new Set(rows.filter((_row, place) => isTotal(place)))
  // The total of a single client is equal to it, also beside one with 0 hours. Other equal figures are refunds or fees.
  const canBeEqual =
    name === TOTAL_NAME &&
    totals.size === 1 &&
    [0, last].some((place) => isTotal(place) && JUST_TOTAL.test(texts[place]?.[0] ?? ''))
  return areSums(totals, columns, rows, canBeEqual) ? rows.filter((row) => !totals.has(row)) : rows
}

function areSums(
  totals: ReadonlySet<DatasetRow>,
  columns: Dataset['columns'],
  rows: Dataset['rows'],
  canBeEqual: boolean,
): boolean {
  const summed = columns.filter((column) => column.type === 'number' && spreadsheetColumnFacts(column).adds === 'yes')
  const figures = [...totals].flatMap((row) => summed.flatMap(({ key }) => numberOrNull(row[key]) ?? []))
  const highest = figures.reduce((most, figure) => (Math.abs(figure) > Math.abs(most) ? figure : most), 0)
  // The totals of other columns can be averages, or happen to fit.
  const column = summed.find(({ key }) => [...totals].some((row) => row[key] === highest))
  if (!column) return false
  const figuresOf = (some: readonly DatasetRow[]) => some.flatMap((row) => numberOrNull(row[column.key]) ?? [])
  const own = figuresOf([...totals])
  const sum = own.reduce((before, figure) => before + figure, 0)
  const sums = [highest, roundSum(sum, own)]
  // A file that is cut off within a group has no total for the last rows.
  const lastTotal = rows.findLastIndex((row) => totals.has(row))
  return [rows, rows.slice(0, lastTotal)].some((some) => {
    const parts = figuresOf(some.filter((row) => !totals.has(row)))
    const isHigher = parts.every((part) => Math.abs(part) < Math.abs(highest))
    if (parts.length > 0 && (isHigher || canBeEqual) && sums.some((each) => isSumOf(each, parts))) return true
    // A discount can make the total of all lower than a part.
    const total = own.at(-1) ?? 0
    return some === rows && parts.some((part) => part * highest < 0) && !parts.includes(total) && isSumOf(total, parts)
  })
}
