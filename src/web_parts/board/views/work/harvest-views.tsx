/*
 * Draws Harvest capacity data as one figure or as a table of hours per person, project or client.
 * The payload is read once into a typed reading, whose metric decides the unit of the figure and
 * whose grouping decides the table's columns. Shares stay ratios in the reading and become
 * percentages only on display.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { type Figure, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, recordsOf, wordOf } from '../../contract/payload-readers'
import { CAPACITY_PROGRESS_COPY, capacityPercent, formatCapacityPercent } from '../../data/totals/capacity-progress'
import { FigureCard } from '../figure-card'
import { figureColumn, textColumn } from '../rows/columns'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps, TableOptions } from '../source-view-props'

const METRICS = ['utilization', 'billable_pct', 'hours_logged'] as const
const GROUPS = ['user', 'project', 'client'] as const

const HARVEST_METRIC_LABEL: Readonly<Record<(typeof METRICS)[number], string>> = {
  utilization: 'Logged hours of weekly capacity',
  billable_pct: 'Billable part of the hours',
  hours_logged: 'Hours logged',
}
const GROUP_HEADERS: Readonly<Record<(typeof GROUPS)[number], string>> = {
  user: 'Person',
  project: 'Project',
  client: 'Client',
}

/** Shares are ratios: 1 is 100%. */
export type HarvestCapacityReading = {
  readonly metric: (typeof METRICS)[number]
  readonly groupBy: (typeof GROUPS)[number]
  /**
   * A ratio for 'utilization' and 'billable_pct', but plain hours for 'hours_logged', so it can't
   * be formatted without looking at metric.
   */
  readonly value: number | null
  readonly rows: readonly HarvestCapacityRow[]
}
type HarvestCapacityRow = {
  readonly group: string
  /**
   * Hours that can't be read count as 0, while the shares and the capacity below stay null, so an
   * unknown share isn't mistaken for 0%.
   */
  readonly hoursLogged: number
  readonly billableHours: number
  readonly billablePct: number | null
  readonly weeklyCapacity: number | null
  readonly utilization: number | null
}

/** "harvest.capacity" */
export function HarvestSource(props: SourceViewProps) {
  const { kind, title, data, colorScale, changeColumns, shape } = props
  const capacity = useMemo(() => extractHarvestCapacity(data), [data])
  if (!capacity) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <HarvestCapacityMetricView title={title} data={capacity} />
  return <HarvestCapacityView {...{ title, colorScale, changeColumns, shape }} data={capacity} />
}

function extractHarvestCapacity(data: unknown): HarvestCapacityReading | null {
  // Without a rows array nothing is read, even if value is there, so a metric card needs the rows
  // too.
  if (!isRecord(data) || !Array.isArray(data.rows)) return null
  return {
    metric: wordOf(data.metric, METRICS),
    groupBy: wordOf(data.groupBy, GROUPS),
    value: numberOrNull(data.value),
    rows: recordsOf(data.rows).flatMap((row) =>
      typeof row.group === 'string'
        ? [
            {
              group: row.group,
              hoursLogged: numberOrNull(row.hoursLogged) ?? 0,
              billableHours: numberOrNull(row.billableHours) ?? 0,
              billablePct: numberOrNull(row.billablePct),
              weeklyCapacity: numberOrNull(row.weeklyCapacity),
              utilization: numberOrNull(row.utilization),
            },
          ]
        : [],
    ),
  }
}

type ViewProps = { readonly title: string; readonly data: HarvestCapacityReading }

function HarvestCapacityMetricView({ title, data: { value, metric } }: ViewProps) {
  return <FigureCard title={title} figure={harvestFigure(value, metric)} subLabel={HARVEST_METRIC_LABEL[metric]} />
}

/**
 * Hours go through as they are, so 37.5 stays 37.5 with the number format. Both other metrics are
 * ratios and pass through capacityPercent first. Null is tested before either, so a value of 0 is
 * still shown as a figure.
 */
function harvestFigure(value: number | null, metric: HarvestCapacityReading['metric']): Figure {
  if (value === null) return NO_FIGURE
  return metric === 'hours_logged' ? { value, format: 'number' } : { value: capacityPercent(value), format: 'percent' }
}

/** The logged hours, with the capacity where they are people's. */
function HarvestCapacityView({ data: { rows, groupBy }, ...table }: ViewProps & TableOptions) {
  // Built anew only when the grouping changes, which keeps the array stable for the table between
  // renders.
  const columns = useMemo(() => harvestColumns(groupBy), [groupBy])
  return (
    <RowsTableCard {...{ ...table, rows, columns }} hiddenColumns={HIDDEN} emptyText={CAPACITY_PROGRESS_COPY.noRows} />
  )
}

/**
 * Handed to the table beside the visible columns; billable hours are otherwise seen only through
 * their share of the hours.
 */
const HIDDEN: readonly RowsColumn<HarvestCapacityRow>[] = [
  figureColumn('billableHours', 'Billable hours', ({ billableHours }) => billableHours),
]

/**
 * Three columns are common to all groupings, and the order here is the order on screen. Grouping
 * by 'client' gives Client, Hours and Billable %; grouping by 'user' adds Capacity and Utilization
 * after them.
 */
function harvestColumns(groupBy: HarvestCapacityReading['groupBy']): RowsColumn<HarvestCapacityRow>[] {
  const columns: RowsColumn<HarvestCapacityRow>[] = [
    textColumn('group', GROUP_HEADERS[groupBy], ({ group }) => group),
    figureColumn('hoursLogged', 'Hours', ({ hoursLogged }) => hoursLogged),
    figureColumn('billablePct', 'Billable %', ({ billablePct }) => billablePct, formatCapacityPercent),
  ]
  // Weekly capacity belongs to a person, so projects and clients stop here even if their rows
  // carry numbers for it.
  if (groupBy !== 'user') return columns
  return [
    ...columns,
    figureColumn('weeklyCapacity', 'Capacity', ({ weeklyCapacity }) => weeklyCapacity),
    figureColumn('utilization', 'Utilization', ({ utilization }) => utilization, formatCapacityPercent),
  ]
}
