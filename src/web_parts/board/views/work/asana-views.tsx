/*
 * Turns an Asana workload payload into either a single figure or a table of task counts per person
 * or project. The payload is checked and narrowed once into a reading, and both views draw from
 * that reading without touching the raw data again. A payload that can't be narrowed goes to the
 * unread payload view with its props unchanged.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { numberOrNull, recordsOf, wordOf } from '../../contract/payload-readers'
import { countFigure, FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

const METRICS = ['open_tasks', 'completed_tasks', 'total_tasks'] as const
const GROUPS = ['assignee', 'project'] as const

/**
 * The Record type makes the compiler demand a label for each word in METRICS, so a new metric
 * can't be added without one.
 */
const ASANA_WORKLOAD_METRIC_LABEL: Readonly<Record<(typeof METRICS)[number], string>> = {
  open_tasks: 'Open tasks',
  completed_tasks: 'Completed tasks',
  total_tasks: 'Tasks in all',
}

export type AsanaWorkloadReading = {
  readonly metric: (typeof METRICS)[number]
  readonly groupBy: (typeof GROUPS)[number]
  /** Over every task. The rows can be cut to the card's limit. */
  readonly value: number | null
  /**
   * Rows may be fewer than the tasks behind value, so don't derive one from the other by summing.
   */
  readonly rows: readonly AsanaWorkloadRow[]
}
type AsanaWorkloadRow = {
  readonly group: string
  readonly openTasks: number
  readonly completedTasks: number
  readonly totalTasks: number
}

/** "asana.workload" */
export function AsanaSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  // Memoized on data, so the reading and its rows keep their identity until a new payload arrives.
  const workload = useMemo(() => extractAsanaWorkload(data), [data])
  if (!workload) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <AsanaWorkloadMetricView title={title} data={workload} />
  return <AsanaWorkloadView {...{ title, colorScale, changeColumns, shape }} data={workload} />
}

function extractAsanaWorkload(data: unknown): AsanaWorkloadReading | null {
  // An empty rows array passes and leads to the table's empty text; a missing one makes the whole
  // payload unreadable.
  if (!isRecord(data) || !Array.isArray(data.rows)) return null
  return {
    metric: wordOf(data.metric, METRICS),
    groupBy: wordOf(data.groupBy, GROUPS),
    value: numberOrNull(data.value),
    rows: recordsOf(data.rows).flatMap(({ group, openTasks, completedTasks, totalTasks }) =>
      typeof group === 'string'
        ? [
            {
              group,
              openTasks: numberOrNull(openTasks) ?? 0,
              completedTasks: numberOrNull(completedTasks) ?? 0,
              totalTasks: numberOrNull(totalTasks) ?? 0,
            },
          ]
        : [],
    ),
  }
}

type ViewProps = { readonly title: string; readonly data: AsanaWorkloadReading }

function AsanaWorkloadMetricView({ title, data: { value, metric } }: ViewProps) {
  return <FigureCard title={title} figure={countFigure(value)} subLabel={ASANA_WORKLOAD_METRIC_LABEL[metric]} />
}

/**
 * The rest props are the title and table options, handed on untouched; groupBy picks only the
 * heading of the first column.
 */
function AsanaWorkloadView({ data: { rows, groupBy }, ...table }: ViewProps & TableOptions) {
  return <RowsTableCard {...table} rows={rows} columns={COLUMNS[groupBy]} emptyText="No Asana tasks found here." />
}

/**
 * Must stand before COLUMNS, which spreads it while the module loads. The views can use both from
 * above because they read them only when rendering.
 */
const COUNTS: readonly RowsColumn<AsanaWorkloadRow>[] = [
  figureColumn('openTasks', 'Open', ({ openTasks }) => openTasks),
  figureColumn('completedTasks', 'Completed', ({ completedTasks }) => completedTasks),
  figureColumn('totalTasks', 'Total', ({ totalTasks }) => totalTasks),
]
const COLUMNS: Readonly<Record<AsanaWorkloadReading['groupBy'], readonly RowsColumn<AsanaWorkloadRow>[]>> = {
  assignee: [textColumn('group', 'Person', ({ group }) => group), ...COUNTS],
  project: [textColumn('group', 'Project', ({ group }) => group), ...COUNTS],
}
