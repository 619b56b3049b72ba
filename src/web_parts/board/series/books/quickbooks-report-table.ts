/*
 * Turns a QuickBooks report into headers and rows of text. A profit and loss by month is tried
 * first. Otherwise the table comes from the report's own columns and nested rows, which are
 * flattened in reading order. Null means that neither form was found.
 */
import { isRecord } from '../../contract/bound-answer'
import { unwrappedRecords } from '../../contract/payload-readers'
import { extractQuickbooksMonthlyUnavailable, readQuickbooksMonthlyPnl } from './monthly-pnl'

/** Any report of QuickBooks as a plain table. */
export type PlainTable = { readonly headers: readonly string[]; readonly rows: readonly (readonly string[])[] }

/** Sections can hold sections. */
const MAX_ROW_DEPTH = 6

export function quickbooksReportTable(data: unknown): PlainTable | null {
  const monthly = quickbooksMonthlyPnlTable(data)
  if (monthly) return monthly
  const unavailable = extractQuickbooksMonthlyUnavailable(data)
  // Where the months are unavailable, the report lies inside the answer under `reportData`. Any
  // other payload is searched as it stands.
  return reportRecordTable(unavailable ? unavailable.reportData : data)
}

function quickbooksMonthlyPnlTable(data: unknown): PlainTable | null {
  const books = readQuickbooksMonthlyPnl(data)
  // Books without a month would give a table of labels only, so they fall through to the report
  // itself.
  if (!books || books.months.length === 0) return null
  const { months, lines, series } = books
  const rowOf = (label: string, figures: readonly (number | null)[]) => [label, ...figures.map(plainFigure)]
  const totals = [rowOf('Total Income', series.income), rowOf('Total Expenses', series.expenses)]
  return {
    headers: ['', ...months],
    rows:
      lines.length > 0
        ? lines.map(({ label, figures }) => rowOf(label, figures))
        : [...totals, ...(series.net ? [rowOf('Net Income', series.net)] : [])],
  }
}

/** The cells of a report's rows as they are read: a section's heading, its rows, its total. */
function quickbooksReportRowCells(rows: unknown, depth = 0): (readonly unknown[])[] {
  // The outermost rows have depth 0, so seven levels are read and anything deeper is dropped,
  // which also bounds the recursion.
  if (!Array.isArray(rows) || depth > MAX_ROW_DEPTH) return []
  return rows.filter(isRecord).flatMap((row) => {
    // A section has its cells under `Header`, a plain row has them on itself.
    const heading = isRecord(row.Header) ? row.Header.ColData : row.ColData
    const summary = isRecord(row.Summary) ? row.Summary.ColData : null
    const nested = isRecord(row.Rows) ? quickbooksReportRowCells(row.Rows.Row, depth + 1) : []
    return [...cellList(heading), ...nested, ...cellList(summary)]
  })
}

function reportRecordTable(data: unknown): PlainTable | null {
  const report = unwrappedRecords(data).find(({ Columns, Rows }) => isRecord(Columns) && isRecord(Rows))
  // The checks of `find` are repeated because TypeScript doesn't carry them over to the type of
  // `report`.
  if (!report || !isRecord(report.Columns) || !isRecord(report.Rows)) return null
  const columns: readonly unknown[] = Array.isArray(report.Columns.Column) ? report.Columns.Column : []
  // A column without a title keeps an empty header, so that later titles stay above their own
  // cells.
  const headers = columns.map((column) =>
    isRecord(column) && typeof column.ColTitle === 'string' ? column.ColTitle : '',
  )
  const rows = quickbooksReportRowCells(report.Rows.Row).map((cells) => cells.map(quickbooksCellText))
  return headers.length + rows.length > 0 ? { headers, rows } : null
}

function quickbooksCellText(cell: unknown): string {
  const value = isRecord(cell) ? cell.value : null
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

function cellList(cells: unknown): (readonly unknown[])[] {
  // The cells are wrapped once more so that spreading the result adds one row, or none where a
  // section has no heading or total.
  return Array.isArray(cells) ? [cells] : []
}

function plainFigure(figure: number | null): string {
  // An unknown figure is left blank, while a real 0 reads "0".
  return figure === null ? '' : String(figure)
}
