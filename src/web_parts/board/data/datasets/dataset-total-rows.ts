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
 * Leaves out the rows that a file adds up by itself. Their first text begins or ends with "total", or another one is just
 * "Total", and they hold the sum of the rows above them that are no totals, or of those since the last total.
 * - Of the rows left, those that are just called "Total" can together hold the sum of all others, wherever they stand.
 * - A last row that is called otherwise, or that alone has no text, can hold the sum of all that are left above it.
 */
export function rowsWithoutTotals({ columns, rows }: Dataset): readonly DatasetRow[] {
  const known = knownRows.get(rows)
  if (known) return known
  knownRows.set(rows, rows)
  const textKeys = columns.filter(({ type }) => type !== 'number').map(({ key }) => key)
  const summed = columns.filter((column) => column.type === 'number' && spreadsheetColumnFacts(column).adds === 'yes')
  const textsOf = (row: DatasetRow) => textKeys.flatMap((key) => textOrNull(row[key])?.trim() || [])
  const isJustTotal = (row: DatasetRow) => textsOf(row).some((text) => JUST_TOTAL.test(text))
  const isCalledTotal = (row: DatasetRow) => TOTAL_NAME.test(textsOf(row)[0] ?? '') || isJustTotal(row)
  const last = rows.at(-1)
  const isLastUnnamed = last === rows.find((row) => textsOf(row).length === 0)
  if (!last || !(isLastUnnamed || rows.some(isCalledTotal))) return rows

  const figuresOf = (some: readonly DatasetRow[]): Figures =>
    summed.map(({ key }) => some.flatMap((row) => numberOrNull(row[key]) ?? []))
  const above = figuresOf([])
  let sinceTotal = figuresOf([])
  const left = rows.filter((row) => {
    const figures = figuresOf([row])
    const isTotal = isCalledTotal(row) && [sinceTotal, above].some((parts) => isTotalOf(parts, figures))
    // Below its rows a total holds their sum. One that doesn't is a row like them, such as "Total Sound".
    if (isTotal || (isCalledTotal(row) && !sinceTotal.some((parts) => parts.length > 0))) sinceTotal = figuresOf([])
    else for (const parts of [sinceTotal, above]) addTo(parts, figures)
    return !isTotal
  })
  const others = left.filter((row) => !isJustTotal(row))
  const kept = isTotalOf(figuresOf(others), figuresOf(left.filter(isJustTotal))) ? others : left
  const canBeSum = last === kept.at(-1) && (isLastUnnamed || isCalledTotal(last)) && !isJustTotal(last)
  const isSum = canBeSum && isTotalOf(figuresOf(kept.slice(0, -1)), figuresOf([last]), true)
  const result = isSum ? kept.slice(0, -1) : kept.length === rows.length ? rows : kept
  knownRows.set(rows, result)
  return result
}

/** The figures of some rows, by column. Those of parts are collected once, since a file can have many totals. */
type Figures = readonly number[][]

function addTo(parts: Figures, figures: Figures): void {
  for (const [column, own] of figures.entries()) parts[column]?.push(...own)
}

/**
 * One figure that is a sum is enough, unless it is 0, if each other one lies between its smallest part and their sum. Or
 * each must be one, and one of them of several parts.
 */
function isTotalOf(parts: Figures, totals: Figures, eachIsSum = false): boolean {
  const figures = totals.flatMap((own, column) => {
    return own.length === 0 ? [] : { figure: roundSum(sumOf(own), own), parts: parts[column] ?? [] }
  })
  const sums = figures.filter(({ figure, parts }) => isSumOf(figure, parts))
  if (sums.length === figures.length) return sums.some(({ parts }) => parts.length > (eachIsSum ? 1 : 0))
  const isEnough = !eachIsSum && sums.some(({ figure }) => figure !== 0)
  return isEnough && figures.every((each) => sums.includes(each) || isBetween(each))
}

type Figure = { readonly figure: number; readonly parts: readonly number[] }

/** A total of ratings often holds their average. One of people counts everybody once, and can be above every row. */
function isBetween({ figure, parts }: Figure): boolean {
  return parts.some((part) => part <= figure) && [...parts, sumOf(parts)].some((part) => part >= figure)
}

function sumOf(figures: readonly number[]): number {
  return figures.reduce((sum, figure) => sum + figure, 0)
}
