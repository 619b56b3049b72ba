import { isSumOf } from '../../../kit/rounding'
import { numberOrNull } from '../../contract/payload-readers'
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
 * Leaves out the rows that a file adds up by itself: those whose name begins or ends with "total", and that hold the sum
 * of all rows above them, or of those since the last total that was left out.
 * - Other totals can be among these rows. But a single one, or several of one name, can be alike, and are no parts.
 * - A row that is just called "Total" can also hold the sum of all rows that aren't, and stand above them.
 * - One figure that is a sum is enough, unless it is 0, if each other one lies between its smallest part and their sum.
 * - A last row without a name is a total, too, if it alone lacks one, its figures are sums, and one has several parts.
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
  const firstUnnamed = rows.find((row) => !nameOf(row))
  const canBeTotal = (row: DatasetRow) => TOTAL_NAME.test(nameOf(row)) || (row === firstUnnamed && row === rows.at(-1))
  if (!rows.some(canBeTotal)) return rows
  const figuresOf = (row: DatasetRow) => summed.map(({ key }) => numberOrNull(row[key]))
  const noParts = (): Parts => ({ names: new Set(), figures: summed.map(() => []) })
  const [above, notJustTotal] = [noParts(), noParts()]
  let sinceTotal = noParts()
  for (const row of rows) if (!JUST_TOTAL.test(nameOf(row))) addPart(notJustTotal, nameOf(row), figuresOf(row))
  const kept = rows.filter((row) => {
    const [name, figures] = [nameOf(row), figuresOf(row)]
    const wholes = [sinceTotal, above, ...(JUST_TOTAL.test(name) ? [notJustTotal] : [])]
    const isTotal = canBeTotal(row) && wholes.some((parts) => isTotalOf(parts, name, figures))
    if (isTotal) sinceTotal = noParts()
    else for (const parts of [sinceTotal, above]) addPart(parts, name, figures)
    return !isTotal
  })
  const result = kept.length === rows.length ? rows : kept
  knownRows.set(rows, result)
  return result
}

/** The names of some rows, and their figures by column. They are collected once, since a file can have many totals. */
type Parts = { readonly names: Set<string>; readonly figures: readonly number[][] }

function addPart(parts: Parts, name: string, figures: readonly (number | null)[]): void {
  parts.names.add(name)
  for (const [column, figure] of figures.entries()) if (figure !== null) parts.figures[column]?.push(figure)
}

function isTotalOf({ names, figures: columns }: Parts, name: string, row: readonly (number | null)[]): boolean {
  if (names.size === 1 && TOTAL_NAME.test([...names].join())) return false
  const figures = row.flatMap((figure, column) => (figure === null ? [] : { figure, parts: columns[column] ?? [] }))
  const sums = figures.filter(({ figure, parts }) => isSumOf(figure, parts))
  if (sums.length === figures.length) return sums.some(({ parts }) => parts.length > (name ? 0 : 1))
  const isEnough = name !== '' && sums.some(({ figure }) => figure !== 0)
  return isEnough && figures.every((each) => sums.includes(each) || isBetween(each))
}

type Figure = { readonly figure: number; readonly parts: readonly number[] }

/** A total of ratings often holds their average. One of people counts everybody once, and can be above every row. */
function isBetween({ figure, parts }: Figure): boolean {
  const sum = parts.reduce((all, part) => all + part, 0)
  return parts.some((part) => part <= figure) && [...parts, sum].some((part) => part >= figure)
}
