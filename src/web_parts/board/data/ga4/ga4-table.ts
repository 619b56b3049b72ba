import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { type Figure, formatFigure, NO_FIGURE } from '../../contract/figure-format'
import { ga4CellFigure, ga4MetricPresentation } from '../../series/categories/ga4-metric'
import { formatGa4PeriodLabel } from '../../series/trends/ga4-periods'
import { GA4_DISTINCT_ROWS_MEASURE } from '../measures/metric-measures'
import { type Ga4Table, type Ga4TableRow, ga4DistinctRowCount, ga4NumericString } from './ga4-report'

/** What the card and the table over a Google Analytics report show. */

export type Ga4TileHeadline = { readonly figure: Figure; readonly subLabel: string | null }

/**
 * The figure of a card. It names its metric by `measure`, or else by its title, as "Bounce rate" over a report with
 * several. A report by dimension gives its first row, and the words under the figure say which that is.
 */
export function ga4TileHeadline(
  title: string,
  report: Ga4Table,
  payload: unknown,
  measure?: string | null,
): Ga4TileHeadline {
  if (measure === GA4_DISTINCT_ROWS_MEASURE) {
    const count = ga4DistinctRowCount(payload)
    return { figure: count === null ? NO_FIGURE : { value: count, format: 'number' }, subLabel: null }
  }
  const named = measure?.trim()
  const metric = ga4ShownMetric(title, report, named)
  if (metric === undefined) {
    return { figure: NO_FIGURE, subLabel: named ? `This report has no ${ga4MetricPresentation(named).label}.` : null }
  }
  const [row] = report.rows
  const cell = row?.metrics[report.metricHeaders.indexOf(metric)]
  if (!row || !cell) return { figure: NO_FIGURE, subLabel: 'No data for these dates.' }
  const { label } = ga4MetricPresentation(metric)
  const isTitled = sameWords(label, title)
  const dims = row.dims.map((cell, place) => dimensionText(cell, report.dimensionHeaders[place]))
  const parts = [isTitled ? null : label, dims.filter(Boolean).join(', ')].filter(Boolean)
  return { figure: ga4CellFigure(metric, cell, report.currencyCode), subLabel: parts.join(' · ') || null }
}

export function ga4ShownMetric(
  title: string,
  { metricHeaders }: Ga4Table,
  measure?: string | null,
): string | undefined {
  const named = measure?.trim()
  if (named) return metricHeaders.find((metric) => metric === named)
  return metricHeaders.find((metric) => sameWords(ga4MetricPresentation(metric).label, title)) ?? metricHeaders[0]
}

/** A row that lacks a figure would put its neighbour's under the wrong header. */
export function ga4RowsWithEveryFigure({ rows, metricHeaders }: Ga4Table): readonly Ga4TableRow[] {
  return rows.filter((row) =>
    metricHeaders.every((_header, index) => ga4NumericString(row.metrics[index] ?? '') !== null),
  )
}

/** `column` counts the dimensions first, then the metrics. */
export function ga4CellText(cell: string, column: number, report: Ga4Table): string {
  const metric = report.metricHeaders[column - report.dimensionHeaders.length]
  if (metric === undefined) return dimensionText(cell, report.dimensionHeaders[column])
  return formatFigure(ga4CellFigure(metric, cell, report.currencyCode))
}

/** Google writes a day as "20260105". */
function dimensionText(cell: string, dimension: string | undefined): string {
  const label = dimension ? formatGa4PeriodLabel(cell, dimension) : cell
  return (dimension === 'date' && mediumUtcDay(label)) || label
}

function sameWords(one: string, other: string): boolean {
  return one.trim().toLowerCase() === other.trim().toLowerCase()
}
