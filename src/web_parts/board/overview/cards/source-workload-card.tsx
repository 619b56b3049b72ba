/*
 * Draws the open tasks of one Space as a ring split by status, with a legend beside it and the
 * total in the middle. The Space is found in the source tree and its workload in a separate map,
 * so either can be missing. Only a workload with a positive total reaches the chart; the other
 * cases get an empty state. The chart builds a single list of entries that both the ring and the
 * legend read, which keeps their order and colours alike.
 */
import { ChartPie } from 'lucide-react'
import type { IssueStatus } from '../../../../bridge/tasks/task-colors'
import { CANONICAL_STATUS_LABEL } from '../../../field-cells/status-vocabulary'
import { chartSeriesFill } from '../../charts/chart-series-fill'
import type { SourceTree, Workload } from '../fixed-cards-draw'
import { ActionLink, CardLink } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import { donutSegment } from './donut-segment'
import { type ConfigureSource, chooseSourceAction, SpaceBadge } from './source-parts'

const SIZE = 112
const CENTRE = SIZE / 2
/**
 * With the centre at 56, a radius of 50 leaves 6 units free on each side of the box, and the ring
 * is 50 - 34 = 16 units thick.
 */
const OUTER_RADIUS = 50
const INNER_RADIUS = 34

/** The open statuses, in the order of the work. Their own colours are those of the task screens. */
const LEGEND = [
  { key: 'open', color: 'var(--t-slate)' },
  { key: 'in_progress', color: 'var(--t-amber)' },
  { key: 'needs_revision', color: 'var(--t-terra)' },
  { key: 'needs_scheduling', color: 'var(--t-purple)' },
] as const satisfies readonly { readonly key: IssueStatus; readonly color: string }[]

type SourceWorkloadByStatusCardProps = {
  readonly sourceTree: SourceTree
  readonly workloadBySpaceId: ReadonlyMap<string, Workload>
  readonly spaceId: string | null
  /** The colours follow the board's theme. */
  readonly seriesFromBoardTheme?: boolean
  readonly onConfigureSource?: ConfigureSource
}

export function SourceWorkloadByStatusCard(props: SourceWorkloadByStatusCardProps) {
  const { sourceTree, workloadBySpaceId, spaceId, seriesFromBoardTheme = false, onConfigureSource } = props
  const space = sourceTree.find(({ id }) => id === spaceId)
  // Undefined without a Space, and also for a Space that has no entry in the map. The chrome then
  // counts 0.
  const workload = space && workloadBySpaceId.get(space.id)
  // Both places that show this link require a Space, so the address made without one isn't
  // displayed.
  const openTasks = `/spaces/${encodeURIComponent(space?.id ?? '')}/list?status=open`

  // The Space is checked first because the later cases speak about it and link into it.
  function body() {
    if (!space) {
      return (
        <CardEmptyState
          icon={ChartPie}
          message="Pick a Space to see its open-work breakdown."
          action={chooseSourceAction(onConfigureSource)}
        />
      )
    }
    // The total is a divisor in the chart, so zero must not get through: 0 / 0 would put NaN into
    // the paths.
    if (workload && workload.total > 0) {
      return <WorkloadBody workload={workload} seriesFromBoardTheme={seriesFromBoardTheme} />
    }
    return (
      <CardEmptyState
        icon={ChartPie}
        message="No open tasks in this Space."
        action={<ActionLink href={openTasks}>Open tasks</ActionLink>}
      />
    )
  }
  return (
    <DashboardCardChrome
      title="Workload by status"
      count={workload?.total ?? 0}
      icon={ChartPie}
      subBadge={space && <SpaceBadge space={space} />}
      actions={space && <CardLink href={openTasks}>All open</CardLink>}
    >
      {body()}
    </DashboardCardChrome>
  )
}

type WorkloadBodyProps = { readonly workload: Workload; readonly seriesFromBoardTheme: boolean }

/**
 * Turns counts into segments in one pass around the ring. It relies on the caller for a total
 * above zero.
 */
function WorkloadBody({ workload: { total, byStatus }, seriesFromBoardTheme }: WorkloadBodyProps) {
  // Angle 0 points to the right and angles grow clockwise, so a quarter turn back starts the ring
  // at the top. The variable moves on with each entry, which makes the order of the entries the
  // order around the ring.
  let angle = -Math.PI / 2
  // A status missing from byStatus counts as 0. All four stay in the legend even then, so its rows
  // don't come and go with the counts.
  const counted = LEGEND.map(({ key, color }) => {
    return { key, label: CANONICAL_STATUS_LABEL[key], count: byStatus[key] ?? 0, color }
  })
  // Lists can have statuses of their own, whose tasks are in the total too.
  const others = total - counted.reduce((sum, { count }) => sum + count, 0)
  // With a total of 10 and counts of 3, 2, 0 and 1, the remaining 4 go here and the ring still
  // closes. The entry is added only when something remains.
  const rest = { key: 'other', label: 'Other', count: others, color: 'var(--t-blue)' }
  const entries = [...counted, ...(others > 0 ? [rest] : [])].map(({ key, label, count, color }, index) => {
    // With 2 of 8 tasks the sweep is a quarter turn, π / 2. A status that holds all the tasks gets
    // a full turn, which donutSegment shortens by a hair so that the arc can still be drawn.
    const sweep = (count / total) * 2 * Math.PI
    // The start has to be saved before the angle moves on, or each segment would begin where it
    // should end.
    const start = angle
    angle += sweep
    // An entry without tasks has no path, but keeps its legend row.
    const path = count > 0 ? donutSegment(CENTRE, CENTRE, OUTER_RADIUS, INNER_RADIUS, start, sweep) : null
    // Theme colours go by position. Since statuses with a count of zero keep their index, the
    // colours of the others don't shift when one runs empty, and 'Other' comes last with index 4.
    return { key, label, count, path, color: seriesFromBoardTheme ? chartSeriesFill(index).fill : color }
  })
  return (
    <div className="flex flex-wrap items-center gap-x-6 gap-y-3">
      <svg
        role="img"
        aria-label={`${total} open tasks`}
        width={SIZE}
        height={SIZE}
        viewBox={`0 0 ${SIZE} ${SIZE}`}
        className="shrink-0"
      >
        {entries.map(({ key, path, color }) => path && <path key={key} d={path} style={{ fill: color }} />)}
        <text x={CENTRE} y={CENTRE - 4} textAnchor="middle" fontSize={20} fontWeight={600} className="fill-primary">
          {total}
        </text>
        <text x={CENTRE} y={CENTRE + 12} textAnchor="middle" fontSize={8} fontWeight={500} className="fill-secondary">
          OPEN TASKS
        </text>
      </svg>
      <ul className="grid min-w-36 flex-1 gap-1.5">
        {entries.map(({ key, label, count, color }) => (
          <li key={key} className="flex items-center gap-2">
            <span aria-hidden className="size-2.5 shrink-0 rounded-full" style={{ backgroundColor: color }} />
            <span className="flex-1 text-secondary">{label}:</span>
            <span className="tabular-nums">{count}</span>
          </li>
        ))}
      </ul>
    </div>
  )
}
