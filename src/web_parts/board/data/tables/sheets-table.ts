import { isRecord } from '../../contract/bound-answer'
import { isWrittenBlank, writtenFigureValue } from '../../contract/numeric-string-value'
import { unwrappedRecords } from '../../contract/payload-readers'

/** Rows can be shorter or longer than the headers. */
export type SheetsTable = { readonly headers: readonly string[]; readonly rows: readonly (readonly string[])[] }

/** The first range of a Google Sheets answer. A single row is no header. */
export function extractSheetsTable(data: unknown): SheetsTable | null {
  const holder = unwrappedRecords(data).find(({ valueRanges }) => Array.isArray(valueRanges))
  const ranges: readonly unknown[] = Array.isArray(holder?.valueRanges) ? holder.valueRanges : []
  const range = ranges.filter(isRecord).find(({ values }) => Array.isArray(values))
  const values: readonly unknown[] = Array.isArray(range?.values) ? range.values : []
  const grid = values.filter((row) => Array.isArray(row)).map((row) => row.map(cellText))
  const [first, ...rest] = grid
  if (!first) return null
  return rest.length === 0 ? { headers: [], rows: [first] } : { headers: first, rows: rest }
}

/** Whether every cell of a column that says anything is a number, an amount or a percentage. */
export function numericColumns(rows: readonly (readonly (string | undefined)[])[], colCount: number): boolean[] {
  return Array.from({ length: colCount }, (_, column) => {
    const filled = rows.flatMap((row) => (isWrittenBlank(row[column] ?? '') ? [] : (row[column] ?? [])))
    return filled.length > 0 && filled.every((cell) => writtenFigureValue(cell) !== null)
  })
}

function cellText(cell: unknown): string {
  return ['string', 'number', 'boolean'].includes(typeof cell) ? String(cell) : ''
}
