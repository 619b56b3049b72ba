/*
 * Joins the server's props, the address and the user's unsaved changes into the workload page. The
 * address gives the layout, the props give the first week, and the measured width gives the number
 * of weeks. Tasks pass through the edits hook and hours through the capacity hook before rows are
 * built, so the board shows changes that the server hasn't confirmed. Rows wait until the width is
 * known.
 */
import { useMemo, useRef } from 'react'
import { useToday } from '../../../../renderer/shared/dates/local-day'
import type { StatusColumn } from '../../../field-cells/status-vocabulary'
import { overdueCutoffDay } from '../../../field-cells/task-due-cell'
import { useInstantSearchParams } from '../../../runtime/navigation/use-instant-search-params'
import { WorkloadV3AddTask } from '../add/workload-add-task'
import { WorkloadV3Board } from '../board/workload-board'
import { useWorkloadTaskEdits } from '../edits/use-workload-task-edits'
import type { EditContext } from '../edits/workload-edits'
import { useWorkloadCapacity, weeklyCapacityHours } from '../model/use-workload-capacity'
import { addTaskDueDay, mondayOf, useWeekCount, visibleRangeLabel, weekStartsFrom } from '../model/weeks'
import { buildWorkloadRows } from '../model/workload-rows'
import { workloadTasksOf } from '../model/workload-task'
import type { WorkloadViewProps } from '../workload-view-props'
import { WorkloadV3NoDate } from './no-date-tray'
import { layoutFromSearch, WorkloadV3TopRow } from './workload-top-row'

/**
 * Shared constants keep the same identity on each render. A literal `[]` as the default would be
 * new each time, and the memos below would never hold.
 */
const NONE: readonly never[] = []
/**
 * Here identity matters even more: `useWorkloadCapacity` sets state whenever it gets another
 * object, so a fresh `{}` on each render would never settle.
 */
const NO_HOURS: Readonly<Record<string, number>> = {}

/** Who does what in which week, and the ways to change that. */
export function WorkloadV3(props: WorkloadViewProps) {
  const { spaceId, initialTasks, undatedTasks = NONE, weekStart, createTargets, currentUserId, spaceMembers } = props
  const { agents, capacityOrigin, storedCapacityHoursByUserId = NO_HOURS, editableTaskIds = NONE } = props
  const { initialWeeklyCapacityHoursByUserId: syncedHours, lateEstimateMsByAssignee } = props
  const { searchParams, updateSearchParams } = useInstantSearchParams()
  const widthRef = useRef<HTMLDivElement>(null)
  // Measures the empty div above the board, which is rendered even while there are no rows. If it
  // were drawn only with the board, the two would wait for each other.
  const weekCount = useWeekCount(widthRef)
  const viewerToday = useToday()
  // The day from the props wins over the viewer's own, and decides the current week. Both days go
  // into the cutoff for lateness.
  const today = props.today ?? viewerToday
  const lateDayYmd = overdueCutoffDay(viewerToday, today)

  const layout = layoutFromSearch(searchParams)
  const firstWeek = weekStart.slice(0, 10)
  // Undefined lets `weekStartsFrom` use its full number of weeks. The people layout takes them all
  // whatever the width, and so does the range text before the first measurement.
  const count = layout === 'people' || weekCount === null ? undefined : weekCount
  const weekStarts = useMemo(() => weekStartsFrom(firstWeek, count), [firstWeek, count])
  const rangeText = visibleRangeLabel(weekStarts)

  const columnsByListId = props.statusColumnsByListId
  const people = useMemo(
    () => spaceMembers.map(({ userId, displayName }) => ({ id: userId, label: displayName })),
    [spaceMembers],
  )
  const context = useMemo((): EditContext => {
    // An unknown id gives null, so the caller can tell a missing name from an empty one.
    const nameIn = (all: typeof people) => (id: string) => all.find((one) => one.id === id)?.label ?? null
    return {
      personName: nameIn(people),
      agentName: nameIn([...agents]),
      // A list without known columns gives an empty list, not undefined.
      statusColumns: (listId): readonly StatusColumn[] => columnsByListId.get(listId) ?? [],
    }
  }, [people, agents, columnsByListId])

  // Dated and undated tasks are read as one list. The edits hook gives them back apart, as `tasks`
  // and `undated`, since an edit can move a task from one to the other.
  const read = useMemo(() => workloadTasksOf([...initialTasks, ...undatedTasks]), [initialTasks, undatedTasks])
  const editableIds = useMemo(() => new Set(editableTaskIds), [editableTaskIds])
  const edits = useWorkloadTaskEdits({
    ...{ read, editableIds, context },
    undatedCount: props.undatedCount,
    todayYmd: today,
    onDated(week) {
      // A week in view needs no navigation. If the weeks from 2026-03-09 to 2026-03-30 show and a
      // task is dated into 2026-04-06, the address moves to that week, as the task would otherwise
      // vanish from sight.
      if (weekStarts.includes(week)) return
      updateSearchParams((params) => params.set('weekStart', week), { waitForServer: true })
    },
  })

  const { storedByUserId, savingUserIds, choose } = useWorkloadCapacity(spaceId, storedCapacityHoursByUserId)
  // A boolean, so that a change from 4 to 5 weeks reaches the rows only through `weekStarts`. In
  // the people layout, which ignores the width, the rows then aren't built again.
  const isMeasured = weekCount !== null
  const rows = useMemo(
    () =>
      isMeasured &&
      buildWorkloadRows({
        tasks: edits.tasks,
        roster: spaceMembers,
        weekStarts,
        todayYmd: today,
        lateDayYmd,
        // Takes the hours with the user's choices laid over them. `storedByUserId` must stay among
        // the dependencies, or a new choice wouldn't change the load marks at once.
        capacityFor: (userId) => weeklyCapacityHours(userId, syncedHours, capacityOrigin, storedByUserId),
        ...(lateEstimateMsByAssignee && { lateMsByAssignee: lateEstimateMsByAssignee }),
      }),
    [
      isMeasured,
      edits.tasks,
      spaceMembers,
      weekStarts,
      today,
      lateDayYmd,
      syncedHours,
      capacityOrigin,
      storedByUserId,
      lateEstimateMsByAssignee,
    ],
  )

  return (
    <div className="flex h-full flex-col">
      <WorkloadV3TopRow
        weekStart={firstWeek}
        rangeText={rangeText}
        addTask={
          <WorkloadV3AddTask
            {...{ createTargets, currentUserId, spaceMembers, agents }}
            dueDayKey={addTaskDueDay(today, weekStarts)}
          />
        }
        noDate={
          <WorkloadV3NoDate
            tasks={edits.undated}
            total={edits.undatedTotal}
            editableIds={editableIds}
            savingIds={edits.savingIds}
            onSchedule={edits.schedule}
          />
        }
      />
      <div tabIndex={-1} className="min-h-0 grow overflow-y-auto px-4 pb-8 outline-hidden sm:px-8">
        <div ref={widthRef} />
        {rows && (
          <WorkloadV3Board
            {...{ spaceId, layout, rows, weekStarts, rangeText, lateDayYmd, edits, editableIds, people, agents }}
            currentWeekStart={mondayOf(today)}
            statusColumnsByListId={columnsByListId}
            capacity={{ savingUserIds, choose: props.canEditCapacity ? choose : null }}
          />
        )}
      </div>
    </div>
  )
}
