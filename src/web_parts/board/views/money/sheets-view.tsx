/*
 * Draws a spreadsheet range as a table, or as one figure for a metric card. Both start from the
 * same extracted table, and data that gives none goes to the view for unread payloads.
 */
import { useMemo } from 'react'
import { extractSheetsTable, type SheetsTable } from '../../data/tables/sheets-table'
import { countFigure, FigureCard } from '../figure-card'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { SimpleTableCard } from '../rows/simple-table-card'
import type { SourceViewProps } from '../source-view-props'

/** "sheets.range" */
export function SheetsSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  const table = useMemo(() => extractSheetsTable(data), [data])
  if (!table) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <SheetsMetricView title={title} table={table} />
  return <SimpleTableCard {...{ title, table, colorScale, changeColumns, shape }} />
}

/** The cell of a range with one row, as it is written there. Otherwise the number of rows. */
function SheetsMetricView({ title, table }: { readonly title: string; readonly table: SheetsTable }) {
  const { headers, rows } = table
  // Without headers, a lone row ['42', 'x'] shows "42", and an empty row shows an empty text.
  // `null` stands for "count the rows instead", so the check below must not treat '' as missing.
  const cell = headers.length === 0 && rows.length === 1 ? (rows[0]?.[0] ?? '') : null
  if (cell !== null) return <FigureCard title={title} figure={{ text: cell }} />
  return <FigureCard title={title} figure={countFigure(rows.length)} subLabel="Rows in this range" />
}
