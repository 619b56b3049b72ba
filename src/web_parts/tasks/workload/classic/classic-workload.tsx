/*
 * Shows one week of tasks as a grid by person and day, with a segment switch and a filter dialog
 * above it. The tasks pass through a fixed order: cut to the week, narrowed by the user's filters,
 * grouped into rows, then reduced to the chosen segment. The over-capacity count, the grid and the
 * empty state all use those final rows, so they agree with each other. Filters come from a URL
 * state hook, while the segment is local and starts at "all" on each mount.
 */
import { useMemo, useState } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { useToday } from '../../../../renderer/shared/dates/local-day'
import { PersonWithLines } from '../../../../renderer/shared/icons/custom-icons'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { EmptyState } from '../../../../renderer/shared/states/empty-state'
import { dateRange } from '../../../../renderer/shared/tasks/date-range'
import { WorkloadV3AddTask } from '../add/workload-add-task'
import { addTaskDueDay } from '../model/weeks'
import { workloadTasksOf } from '../model/workload-task'
import { TOP_ROW_CLASS, WeekLinks } from '../planner/workload-top-row'
import type { WorkloadViewProps } from '../workload-view-props'
import { Grid, groupAssignees, loadOf } from './classic-grid'
import { FiltersDialogButton } from './filters-dialog'
import { applyWorkloadFilters, EMPTY_FILTERS, hasFilter, useSpaceFiltersUrlState } from './workload-filters'

/**
 * Apart from "all", the values are compared directly with the assignee kind of a row, so they must
 * be spelled the same.
 */
const SEGMENT_OPTIONS = [
  { value: 'all', label: 'Everyone' },
  { value: 'human', label: 'People' },
  { value: 'agent', label: 'Agents' },
  { value: 'unassigned', label: 'Unassigned' },
] as const
type Segment = (typeof SEGMENT_OPTIONS)[number]['value']
const PAGE_COPY = {
  newTask: 'New task',
  segments: 'Filter workload rows',
  over: (count: number) => `${count} over capacity`,
  empty: 'Nothing is due this week',
  emptyHint: 'Tasks show here in the week in which they are due.',
  noMatch: 'No tasks match',
  noMatchHint: 'Change the filters to see more.',
}

/** The earlier page: one week's tasks by person and day, which can be filtered but not moved. */
export function ClassicWorkload(props: WorkloadViewProps) {
  const { initialTasks, createTargets, currentUserId, spaceMembers, agents, folderId, listScoped } = props
  const hoursByUserId = props.initialWeeklyCapacityHoursByUserId
  const [filters, setFilters] = useSpaceFiltersUrlState()
  const [segment, setSegment] = useState<Segment>('all')
  const today = useToday()
  // Cut to the day, so that the grid, the date range and the memo below work with plain YYYY-MM-DD
  // text.
  const [firstDay, lastDay] = [props.weekStart.slice(0, 10), props.weekEnd.slice(0, 10)]
  // With the current week may come late work of earlier ones, which has no day here: it would count, and not show.
  const tasks = useMemo(() => {
    // Both ends belong to the week: with 2026-03-09 to 2026-03-15, a task due on the 15th stays
    // and one due on 2026-02-02 goes. Starting from EMPTY_FILTERS keeps this step from narrowing
    // by anything else.
    const due = { kind: 'custom', range: { start: firstDay, end: lastDay } } as const
    return applyWorkloadFilters(workloadTasksOf(initialTasks), { ...EMPTY_FILTERS, due })
  }, [initialTasks, firstDay, lastDay])
  // The user's filters remove single tasks and so lower a row's load; the segment removes whole
  // rows and leaves the loads of the others alone.
  const rows = groupAssignees(applyWorkloadFilters(tasks, filters, today)).filter(
    ({ assignee }) => segment === 'all' || assignee.kind === segment,
  )
  // Counts visible rows only. Under "Agents" or "Unassigned" it is 0, since loadOf gives those no
  // capacity, and the label disappears.
  const overCapacityCount = rows.filter((row) => loadOf(row, hoursByUserId).overCapacity).length
  // Decides which empty text shows: no match when something narrows the view, otherwise nothing
  // due.
  const isNarrowed = hasFilter(filters) || segment !== 'all'
  // Filters call a person "user" where task assignees say "human", so these options can't be
  // compared with a row's kind directly.
  const assignees = [
    ...spaceMembers.map(({ userId, displayName }) => ({ kind: 'user' as const, id: userId, label: displayName })),
    ...agents.map(({ id, label }) => ({ kind: 'agent' as const, id, label })),
  ]
  return (
    <div className="pb-8">
      <div className={TOP_ROW_CLASS}>
        <WorkloadV3AddTask
          {...{ createTargets, currentUserId, spaceMembers, agents }}
          label={PAGE_COPY.newTask}
          dueDayKey={addTaskDueDay(today, [firstDay])}
        />
        <WeekLinks weekStart={firstDay} />
        <span className="whitespace-nowrap px-1 text-secondary tabular-nums">{dateRange(firstDay, lastDay)}</span>
        {overCapacityCount > 0 && (
          <span className="text-destructive type-caption">{PAGE_COPY.over(overCapacityCount)}</span>
        )}
        <span className="ml-auto flex items-center gap-2">
          <SegmentedRadio label={PAGE_COPY.segments} options={SEGMENT_OPTIONS} value={segment} onChange={setSegment} />
          <FiltersDialogButton filters={filters} onChange={setFilters} assignees={assignees} />
        </span>
      </div>
      <div className="px-4 sm:px-8">
        {rows.length > 0 ? (
          <Grid {...{ firstDay, today, rows, hoursByUserId }} isOneClient={listScoped || folderId !== undefined} />
        ) : (
          <EmptyState
            framed
            icon={<StripIcon icon={PersonWithLines} />}
            title={isNarrowed ? PAGE_COPY.noMatch : PAGE_COPY.empty}
            description={isNarrowed ? PAGE_COPY.noMatchHint : PAGE_COPY.emptyHint}
          />
        )}
      </div>
    </div>
  )
}
