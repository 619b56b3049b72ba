/*
 * Shows the open pipeline either as one total or as a table of groups. The payload is narrowed to
 * a typed reading first, and one with another source goes to the generic view for unread payloads.
 * The reading's grouping then picks one of two ready-made column sets, which differ only in their
 * first column.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { type FigureFormat, formatMetricValue, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, recordsOf } from '../../contract/payload-readers'
import { FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

/**
 * The total is the payload's own and isn't summed from the rows, so a row dropped while reading
 * leaves the headline figure unchanged.
 */
export type PipelineReading = {
  readonly groupBy: 'stage' | 'source'
  readonly totalValue: number | null
  readonly rows: readonly PipelineRow[]
}
type PipelineRow = {
  readonly group: string
  readonly dealCount: number | null
  readonly totalValue: number | null
}

/** "hubspot.pipeline" */
export function PipelineSource(props: SourceViewProps) {
  const { kind, title, data, format, colorScale, changeColumns, shape } = props
  const pipeline = useMemo(() => extractPipeline(data), [data])
  if (!pipeline) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <PipelineMetricView {...{ title, format }} data={pipeline} />
  return <PipelineView {...{ title, colorScale, changeColumns, shape }} data={pipeline} />
}

function extractPipeline(data: unknown): PipelineReading | null {
  if (!isRecord(data) || data.source !== 'hubspot.pipeline') return null
  // Only the exact text "source" groups by lead source; a missing or unknown value falls back to
  // stage. A row without a text group is dropped, while one with unreadable numbers stays with
  // nulls.
  return {
    groupBy: data.group_by === 'source' ? 'source' : 'stage',
    totalValue: numberOrNull(data.total_value),
    rows: recordsOf(data.rows).flatMap(({ group, deal_count, total_value }) =>
      typeof group === 'string'
        ? [{ group, dealCount: numberOrNull(deal_count), totalValue: numberOrNull(total_value) }]
        : [],
    ),
  }
}

type ViewProps = { readonly title: string; readonly data: PipelineReading }

/** Its money is in the default currency: the source names none. */
function PipelineMetricView({
  title,
  data: { totalValue },
  format,
}: ViewProps & { readonly format?: string | undefined }) {
  // Boards bring the format as text, and the formatter takes any.
  const figure = totalValue === null ? NO_FIGURE : { value: totalValue, format: (format ?? 'currency') as FigureFormat }
  return <FigureCard title={title} figure={figure} subLabel="Open pipeline value" />
}

function PipelineView({ data: { rows, groupBy }, ...table }: ViewProps & TableOptions) {
  return <RowsTableCard {...table} rows={rows} columns={COLUMNS[groupBy]} emptyText="No open pipeline." />
}

/**
 * Has to stand above the column sets, which spread it as the module loads. Both sets share these
 * same column objects, so a change here shows in both groupings.
 */
const FIGURES: readonly RowsColumn<PipelineRow>[] = [
  figureColumn('dealCount', 'Deals', ({ dealCount }) => dealCount),
  figureColumn(
    'totalValue',
    'Value',
    ({ totalValue }) => totalValue,
    (value) => formatMetricValue(value, 'currency'),
  ),
]
/**
 * Built once, outside the component, so the table gets the same array on each render without a
 * memo.
 */
const COLUMNS: Readonly<Record<PipelineReading['groupBy'], readonly RowsColumn<PipelineRow>[]>> = {
  stage: [textColumn('group', 'Stage', ({ group }) => group), ...FIGURES],
  source: [textColumn('group', 'Lead source', ({ group }) => group), ...FIGURES],
}
