import { useMemo } from 'react'
import { numericColumns } from '../../data/tables/sheets-table'
import type { TableOptions } from '../source-view-props'
import { EMPTY_TEXT, isIdentifierColumn, mostFractionDigits, scalarCellText } from './generic-cells'
import { type RowsColumn, RowsTableCard } from './rows-table-card'

/** Rows of texts. "—" is no value, and a blank is an empty cell. Rows can be shorter or longer than the headers. */
export type TextTable = {
  readonly headers: readonly string[]
  /** How a board names the columns, if not by their headers. */
  readonly keys?: readonly string[]
  readonly rows: readonly TextRow[]
}
type TextRow = readonly string[]

type SimpleTableCardProps = Partial<TableOptions> & {
  readonly title: string
  readonly table: TextTable
  readonly emptyLabel?: string
  /** Stands above the table. */
  readonly note?: string | undefined
  readonly tone?: 'neutral' | 'amber'
}

export function SimpleTableCard(props: SimpleTableCardProps) {
  const { title, table, emptyLabel = 'No data.', note, tone, colorScale, changeColumns, shape } = props
  const columns = useMemo(() => textColumns(table), [table])
  return (
    <RowsTableCard
      {...{ title, tone, colorScale, changeColumns, shape, columns }}
      rows={table.rows}
      readerSorts
      emptyText={emptyLabel}
      above={note && <p className="mb-2 text-muted">{note}</p>}
    />
  )
}

function textColumns({ headers, keys, rows }: TextTable): RowsColumn<TextRow>[] {
  const count = rows.reduce((most, row) => Math.max(most, row.length), headers.length)
  return numericColumns(rows, count).map((numeric, place) => {
    const label = headers[place]
    const isFigure = numeric && !isIdentifierColumn(label ?? '')
    const digits = isFigure ? mostFractionDigits(rows.map((row) => row[place] ?? '')) : null
    return {
      key: keys?.[place] ?? label ?? '',
      label: label ?? '',
      numeric,
      value: (row) => (row[place] === EMPTY_TEXT ? null : (row[place] ?? null)),
      text: (row) => simpleTableCellText(row[place] ?? '', digits) || null,
      shadedAs: label ?? '',
      ...(label === undefined && { hasNoHeader: true, boardCan: 'nothing' }),
    }
  })
}

/**
 * `digits` is for a column of figures. Years and order numbers stay as they are written. Only cents are filled up: in a
 * German sheet, 12.500 stands above 987.
 */
function simpleTableCellText(cell: string, digits: number | null): string {
  return digits === null ? cell : scalarCellText(cell, digits > 2 ? mostFractionDigits([cell]) : digits)
}
