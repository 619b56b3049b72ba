/*
 * Shows how work spreads over teams or people, as one load figure or as a table, with the same
 * captions under either. The payload is read once, and the reading steers everything after it: its
 * grouping and the tools it is based on choose the visible columns, and the figures left over
 * become hidden ones. A payload that can't be read goes to the unread payload view.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { NO_FIGURE } from '../../contract/figure-format'
import { capacityPercent, formatCapacityPercent } from '../../data/totals/capacity-progress'
import { FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'
import {
  extractWorkloadDistribution,
  type WorkloadDistributionReading,
  type WorkloadFigureKey,
  type WorkloadRow,
  workloadCaptions,
} from './read-workload'

/** "workload.distribution" */
export function WorkloadSource(props: SourceViewProps) {
  const { kind, title, data, totals, colorScale, changeColumns, shape } = props
  const workload = useMemo(() => extractWorkloadDistribution(data), [data])
  if (!workload) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <WorkloadDistributionMetricView title={title} data={workload} />
  return <WorkloadDistributionView {...{ title, totals, colorScale, changeColumns, shape }} data={workload} />
}

type ViewProps = { readonly title: string; readonly data: WorkloadDistributionReading }

function WorkloadDistributionMetricView({ title, data }: ViewProps) {
  const { value, groupBy } = data
  // Tests for null and not for falsiness, so a load of 0 is shown as a percentage and not as a
  // missing figure.
  const figure = value === null ? NO_FIGURE : ({ value: capacityPercent(value), format: 'percent' } as const)
  const subLabel = `Logged hours of capacity, by ${groupBy}`
  return (
    <FigureCard title={title} figure={figure} subLabel={subLabel}>
      <WorkloadCaptions data={data} />
    </FigureCard>
  )
}

type WorkloadDistributionViewProps = ViewProps & TableOptions & { readonly totals: SourceViewProps['totals'] }

function WorkloadDistributionView({ data, ...table }: WorkloadDistributionViewProps) {
  const columns = useMemo(() => workloadColumns(data), [data])
  // Whatever figure has no visible column is offered as a hidden one. For teams based on 'harvest'
  // alone, the table shows People and Load, and projects, hoursLogged, capacityHours and openTasks
  // are hidden.
  const hiddenColumns = useMemo(() => {
    // Matching goes by key, so a visible figure column must carry its WorkloadFigureKey as key, or
    // the same figure would be handed over twice.
    const shown = new Set(columns.map(({ key }) => key))
    return WORKLOAD_FIGURE_KEYS.filter((key) => !shown.has(key)).map((key) => {
      return { key, numeric: true, value: (row: WorkloadRow) => row[key] }
    })
  }, [columns])
  return (
    <RowsTableCard
      {...{ ...table, columns, hiddenColumns }}
      rows={data.rows}
      emptyText="No teammates matched in this window."
      below={<WorkloadCaptions data={data} />}
    />
  )
}

function WorkloadCaptions({ data }: Pick<ViewProps, 'data'>) {
  // The text doubles as the React key, so captions of one reading have to differ from each other.
  return workloadCaptions(data).map((caption) => <ChartCaption key={caption}>{caption}</ChartCaption>)
}

/** A table can be sorted and divided by them, also where it doesn't show them. */
const WORKLOAD_FIGURE_KEYS: readonly WorkloadFigureKey[] = [
  'loadRatio',
  'people',
  'projects',
  'hoursLogged',
  'capacityHours',
  'openTasks',
]

/** Only the columns of the tools that were read. */
function workloadColumns({ groupBy, basis }: WorkloadDistributionReading): RowsColumn<WorkloadRow>[] {
  // Gives the columns back if the tool is in basis and an empty list if not, so spreading the
  // result adds nothing for a tool that wasn't read.
  const of = (tool: string, ...columns: RowsColumn<WorkloadRow>[]) => (basis.includes(tool) ? columns : [])
  const load = figure('loadRatio', 'Load', formatCapacityPercent)
  const projects = figure('projects', 'Projects')
  if (groupBy === 'team') {
    const team = textColumn<WorkloadRow>('team', 'Team', ({ label }) => label)
    // Projects come with Asana and load with Harvest. The people count depends on neither, so it
    // is shown even with an empty basis.
    return [team, figure('people', 'People'), ...of('asana', projects), ...of('harvest', load)]
  }
  return [
    textColumn('person', 'Person', ({ label }) => label),
    {
      ...{ key: 'teams', label: 'Divisions', value: ({ teams }) => teams?.join(', ') || null },
      // The cell says 'No division' while the value above is null. Using || and not ?? matters
      // here: an empty teams list joins to '', which has to count as none as well.
      text: ({ teams }) => teams?.join(', ') || 'No division',
    },
    ...of('harvest', figure('hoursLogged', 'Hours'), figure('capacityHours', 'Capacity'), load),
    ...of('asana', figure('openTasks', 'Open tasks'), projects),
  ]
}

/**
 * The key serves twice, as the column's key and as the field read from the row, so the two can't
 * drift apart.
 */
function figure(key: WorkloadFigureKey, label: string, format?: (value: number) => string): RowsColumn<WorkloadRow> {
  return figureColumn(key, label, (row) => row[key], format)
}
