import type { ReactNode } from 'react'
import { formatMetricValue } from '../charts/figure-format'
import { noSuchColumnDecline } from '../data/totals/source-totals'
import type { ColumnTotal, ColumnTotalOutcome } from './column-total'
import { tableSortColumnIndex } from './table-sort'

export type TableTotalEntry = {
  /** A column's key, or a name that no column has. */
  readonly column: string
  readonly outcome: ColumnTotalOutcome
}

export type TableTotalsRequest = {
  /** As the board names them. */
  readonly columns: readonly string[]
  readonly source: string
  readonly data: unknown
  readonly params?: Readonly<Record<string, unknown>> | undefined
}

export type TableTotalsColumn = { readonly key: string; readonly label: string; readonly numeric: boolean }

type ResolveTotals<Row> = (request: TableTotalsRequest, rows: readonly Row[]) => readonly TableTotalEntry[]

/** One entry for each name that a board asks to total, in its order. */
// Not built yet: the overall rates.
export function resolveTableTotalsWithRates<Row>(
  request: TableTotalsRequest | null | undefined,
  rows: readonly Row[],
  _rates: readonly never[],
  columns: readonly { readonly key: string; readonly label?: string | undefined }[],
  resolve: ResolveTotals<Row>,
): { readonly entries: readonly TableTotalEntry[]; readonly rateTotals: readonly never[] } {
  if (!request) return { entries: [], rateTotals: [] }
  const names = new Map<string, string | null>()
  for (const name of request.columns) {
    const index = tableSortColumnIndex(name, columns)
    const key = index === null ? null : (columns[index]?.key ?? null)
    const id = key ?? name.trim().toLowerCase()
    if (!names.has(id)) names.set(id, key === null ? name : null)
  }
  const keys = [...names].flatMap(([id, missing]) => (missing === null ? [id] : []))
  const resolved = new Map(resolve({ ...request, columns: keys }, rows).map((entry) => [entry.column, entry]))
  const entries = [...names].flatMap(([id, missing]) => {
    if (missing !== null) return [{ column: missing, outcome: noSuchColumnDecline() }]
    return resolved.get(id) ?? []
  })
  return { entries, rateTotals: [] }
}

type TotalsProps = {
  readonly columns: readonly TableTotalsColumn[]
  readonly entries: readonly TableTotalEntry[]
  /** Unique on the page. */
  readonly idPrefix: string
}

export function TableTotalsFoot({
  columns,
  entries,
  idPrefix,
  ofAllRows = false,
}: TotalsProps & { readonly ofAllRows?: boolean }) {
  const byColumn = new Map(entries.map((entry) => [entry.column, entry.outcome]))
  if (!columns.some(({ key }) => byColumn.has(key))) return null
  const cellOf = (key: string): ReactNode => {
    const outcome = byColumn.get(key)
    if (!outcome) return null
    if (outcome.ok) return formatColumnTotal(outcome.total)
    return (
      <span aria-describedby={declineId(idPrefix, key)} className="text-muted">
        —
      </span>
    )
  }
  return (
    <tfoot data-testid="genui-table-totals">
      <tr className="border-border border-t font-medium">
        {columns.map(({ key, numeric }, index) => {
          const look = `whitespace-nowrap px-3 py-2 first:ps-0 last:pe-0 ${numeric ? 'text-end tabular-nums' : 'text-start'}`
          if (index > 0) {
            return (
              <td key={key} className={look}>
                {cellOf(key)}
              </td>
            )
          }
          return (
            <th key={key} scope="row" className={look}>
              {tableTotalsLabel(ofAllRows)} {cellOf(key)}
            </th>
          )
        })}
      </tr>
    </tfoot>
  )
}

type TotalNote = { readonly id: string | undefined; readonly name: string; readonly reason: string }

/** Says why a total is missing. */
export function TableTotalsNotes({ columns, entries, idPrefix }: TotalsProps) {
  const notes = entries.flatMap(({ column, outcome }): TotalNote[] => {
    if (outcome.ok) return []
    if (outcome.code === 'no-such-column') return [{ id: undefined, name: `"${column}"`, reason: outcome.reason }]
    const label = columns.find(({ key }) => key === column)?.label
    return label === undefined ? [] : [{ id: declineId(idPrefix, column), name: label, reason: outcome.reason }]
  })
  if (notes.length === 0) return null
  return (
    <div data-testid="genui-table-totals-notes" className="mt-2 text-muted type-caption">
      {notes.map(({ id, name, reason }) => (
        <p key={name} id={id}>
          No total for {name}: {reason}
        </p>
      ))}
    </div>
  )
}

export function formatColumnTotal({ value, format, currency, minorPerMajor, fractionDigits }: ColumnTotal): string {
  return formatMetricValue(value / (minorPerMajor ?? 1), format, currency, fractionDigits)
}

function tableTotalsLabel(ofAllRows: boolean): string {
  return ofAllRows ? 'Total of all rows' : 'Total'
}

/** A column's key can hold blanks, and `aria-describedby` splits at them. */
function declineId(prefix: string, column: string): string {
  return `${prefix}-${encodeURIComponent(column)}`
}
