/*
 * Shows an analytics report as one headline figure or as a table of dimensions and metrics. The
 * report and the changes since the earlier period are read separately from the same data, and they
 * meet again in the last column, where each row finds its change by its dimensions. Shares of a
 * metric are added as a column of their own if they can be worked out.
 */
import { useMemo } from 'react'
import { type Ga4Table, type Ga4TableRow, ga4NumericString, ga4ReportOf } from '../../data/ga4/ga4-report'
import { ga4CellText, ga4RowsWithEveryFigure, ga4TileHeadline } from '../../data/ga4/ga4-table'
import { ga4TableShare } from '../../data/ga4/ga4-table-share'
import { fieldLabel } from '../../data/labels/field-label'
import { type Ga4RowChanges, ga4RowChanges, ga4RowKey } from '../../series/categories/category-changes'
import { Td } from '../../tables/table-cells'
import { FigureCard } from '../figure-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'
import { UnreadPayloadView } from './generic-data-view'
import { type RowsColumn, RowsTableCard } from './rows-table-card'

const GA4_TABLE_CHANGE_HEADER = 'Change'

/** "ga4.report" */
export function Ga4ReportSource(props: SourceViewProps) {
  const { kind, title, data, measure, colorScale, changeColumns, shape, shareOf } = props
  const report = useMemo(() => ga4ReportOf(data), [data])
  const rowChanges = useMemo(() => ga4RowChanges(data), [data])
  if (!report) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <MetricView title={title} report={report} data={data} measure={measure} />
  return <TableView {...{ title, report, colorScale, changeColumns, shape, rowChanges, shareOf }} />
}

type MetricViewProps = {
  readonly title: string
  readonly report: Ga4Table
  readonly data: unknown
  readonly measure?: string | undefined
}

/** One figure of a report. */
function MetricView({ title, report, data, measure }: MetricViewProps) {
  const { figure, subLabel } = ga4TileHeadline(title, report, data, measure)
  return <FigureCard title={title} figure={figure} subLabel={subLabel} />
}

type TableViewProps = TableOptions & {
  readonly report: Ga4Table
  readonly rowChanges?: Ga4RowChanges | null
  /** The metric whose shares are shown. */
  readonly shareOf?: string | undefined
}

function TableView({ report, rowChanges = null, shareOf, ...table }: TableViewProps) {
  const rows = useMemo(() => ga4RowsWithEveryFigure(report), [report])
  const columns = useMemo(() => reportColumns(report, shareOf), [report, shareOf])
  // Without changes this is `null`, and the table leaves out the header along with the cells.
  const lastColumn = rowChanges && {
    label: GA4_TABLE_CHANGE_HEADER,
    cell: ({ dims }: Ga4TableRow) => <Ga4RowChangeCell rowChanges={rowChanges} dims={dims} />,
  }
  return <RowsTableCard {...table} {...{ rows, columns, lastColumn }} readerSorts emptyText="No data." />
}

type Ga4RowChangeCellProps = { readonly rowChanges: Ga4RowChanges; readonly dims: readonly string[] }

/** How far a row moved since the earlier period. */
function Ga4RowChangeCell({ rowChanges, dims }: Ga4RowChangeCellProps) {
  // The key is built from the dimension values, so sorting and paging can't mix up the changes. A
  // row without an earlier match gives `null`.
  const change = rowChanges.byRow.get(ga4RowKey(dims)) ?? null
  // A change of -12.34 is written "12.3%". The sign is dropped from the text only, as
  // `changeValue` still carries it.
  const size = change === null ? null : `${Math.abs(change).toFixed(1)}%`
  return <Td numeric change changeValue={change} changeDisplay={size} />
}

/** The dimensions, the share, the metrics. */
function reportColumns(report: Ga4Table, shareOf: string | undefined): RowsColumn<Ga4TableRow>[] {
  const { dimensionHeaders, metricHeaders } = report
  const share = ga4TableShare(report, shareOf)
  const dimensions = dimensionHeaders.map((key, place): RowsColumn<Ga4TableRow> => {
    const cellOf = ({ dims }: Ga4TableRow) => dims[place] ?? ''
    return {
      ...{ key, label: fieldLabel(key), value: cellOf },
      // An empty text becomes `null`, so that the cell counts as empty.
      text: (row) => ga4CellText(cellOf(row), place, report) || null,
    }
  })
  const metrics = metricHeaders.map((key, place): RowsColumn<Ga4TableRow> => {
    const cellOf = (row: Ga4TableRow) => row.metrics[place] ?? ''
    // With `shadedAs` set, a colour scale has to name the metric by its key, and the label isn't
    // tried.
    return {
      ...{ key, label: fieldLabel(key), numeric: true, shadedAs: key },
      // Sorting and shading use the number, not the formatted text below.
      value: (row) => ga4NumericString(cellOf(row)),
      // Cells are counted across the whole row, dimensions first: with two dimensions, the first
      // metric is at place 2.
      text: (row) => ga4CellText(cellOf(row), dimensionHeaders.length + place, report) || null,
    }
  })
  if (!share) return [...dimensions, ...metrics]
  // The share is worked out here and isn't a field of the report, so 'nothing' keeps it out of
  // sorting, rates, shading and row tints.
  const shares: RowsColumn<Ga4TableRow> = {
    ...{ key: 'share', label: share.header, numeric: true, boardCan: 'nothing' },
    ...{ value: share.cell, text: share.cell },
  }
  return [...dimensions, shares, ...metrics]
}
