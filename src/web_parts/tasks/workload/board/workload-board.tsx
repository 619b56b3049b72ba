/*
 * Draws the planner in one of two layouts, together with the card of the open task. The rows are
 * the source for the tasks on show, the drop cells and the people blocks. A pressed bar reports
 * its task id, which is kept here and opens or closes the card. Both layouts draw their bars
 * through the same `renderBar`, moves and edits go out through `edits`, and a card closes itself
 * once the rows no longer hold its task.
 */
import { useCallback, useId, useLayoutEffect, useMemo, useState } from 'react'
import { restoreFocus } from '../../../../renderer/shared/focus/restore-focus'
import type { PersonOption } from '../../../field-cells/person-picker'
import type { StatusColumn } from '../../../field-cells/status-vocabulary'
import { useRouter } from '../../../runtime/navigation/use-router'
import { taskHref } from '../../list-href'
import { TimelineTaskCard } from '../card/timeline-task-card'
import type { WorkloadTaskEdits } from '../edits/use-workload-task-edits'
import { buildPeopleBlocks, type WorkloadRow } from '../model/workload-rows'
import type { WorkloadTask } from '../model/workload-task'
import { WORKLOAD_REDESIGN_COPY, type WorkloadLayout } from '../workload-copy'
import { dropCellsOf } from './drop-cells'
import type { CapacityChooser } from './load-parts'
import { TaskBar } from './task-bar'
import { WorkloadV3Drag } from './workload-drag'
import { type RenderBar, WorkloadV3Grid } from './workload-grid'
import { WorkloadV3People } from './workload-people'

type WorkloadBoardProps = {
  readonly spaceId: string
  readonly layout: WorkloadLayout
  readonly rows: readonly WorkloadRow[]
  readonly weekStarts: readonly string[]
  readonly currentWeekStart: string
  readonly rangeText: string
  readonly lateDayYmd: string
  readonly edits: WorkloadTaskEdits
  /**
   * Decides two things for a task: whether its bar can be moved, and whether its card gets
   * `editTask` or null.
   */
  readonly editableIds: ReadonlySet<string>
  readonly statusColumnsByListId: ReadonlyMap<string, readonly StatusColumn[]>
  readonly people: readonly PersonOption[]
  readonly agents: readonly PersonOption[]
  readonly capacity: CapacityChooser
}

/** The planner's rows in their layout, and the card of the bar that was pressed. */
export function WorkloadV3Board(props: WorkloadBoardProps) {
  const { layout, rows, weekStarts, rangeText, lateDayYmd, edits, editableIds, capacity } = props
  const { savingIds } = edits
  const [openTaskId, setOpenTaskId] = useState<string | null>(null)
  // Pressing the bar of the open task closes its card. The updater reads the current id itself, so
  // the function needs no dependencies and stays the same on each render, as the memoized
  // `TaskBar` expects.
  const toggle = useCallback((taskId: string) => setOpenTaskId((open) => (open === taskId ? null : taskId)), [])
  // The tasks that have a bar, by id. A task with bars in several cells ends up as one entry.
  const drawn = useMemo(
    () => new Map(rows.flatMap(({ cells }) => cells.flatMap(({ bars }) => bars.map(({ task }) => [task.id, task])))),
    [rows],
  )
  const openTask = openTaskId === null ? undefined : drawn.get(openTaskId)

  const id = useId()
  // Memoized so that the bars get the same object each time. A new one on each render would defeat
  // their memo.
  const help = useMemo(() => ({ canMoveId: `${id}-can`, cantMoveId: `${id}-cannot` }), [id])
  // Gets a new identity when the editable tasks, the saving tasks or the open task change. The
  // layout then calls it again, but a bar whose own flags came out the same is skipped by its
  // memo.
  const renderBar = useCallback<RenderBar>(
    ({ task, late }, cellId) => (
      <TaskBar
        key={task.id}
        {...{ task, late, cellId, help }}
        movable={editableIds.has(task.id)}
        saving={savingIds.has(task.id)}
        open={task.id === openTaskId}
        onOpen={toggle}
      />
    ),
    [editableIds, savingIds, openTaskId, toggle, help],
  )

  // The drag layer and the grid receive this same array, so a row and week index means the same
  // cell in both.
  const cells = useMemo(() => dropCellsOf(rows, weekStarts), [rows, weekStarts])

  return (
    <>
      <p hidden id={help.canMoveId}>
        {WORKLOAD_REDESIGN_COPY.dragInstructions}
      </p>
      <p hidden id={help.cantMoveId}>
        {WORKLOAD_REDESIGN_COPY.cantMove}
      </p>
      <WorkloadV3Drag cells={cells} onMove={edits.move} lateDayYmd={lateDayYmd} layoutKey={rows}>
        {layout === 'people' ? (
          <WorkloadV3People blocks={buildPeopleBlocks(rows)} {...{ rangeText, capacity, renderBar }} />
        ) : (
          <WorkloadV3Grid
            {...{ rows, cells, weekStarts, capacity, renderBar }}
            currentWeekStart={props.currentWeekStart}
          />
        )}
      </WorkloadV3Drag>
      {openTaskId !== null && (
        <WorkloadV3Card
          key={openTaskId}
          {...props}
          taskId={openTaskId}
          drawn={openTask}
          onClose={() => setOpenTaskId(null)}
        />
      )}
    </>
  )
}

type WorkloadCardProps = WorkloadBoardProps & {
  readonly taskId: string
  /** Missing when the rows no longer have the task. */
  readonly drawn: WorkloadTask | undefined
  readonly onClose: () => void
}

/** The card of a task, for as long as the task has a bar. */
function WorkloadV3Card({ taskId, drawn, onClose, ...board }: WorkloadCardProps) {
  const { spaceId, rows, edits, editableIds, statusColumnsByListId, people, agents } = board
  const router = useRouter()
  // Looks the bar up at each read, because a move can put a new element in another cell, and a
  // stored element would then be detached. The state initializer keeps one object for the life of
  // the card. Its `taskId` can't go stale, since the board keys the card by task.
  const [anchorRef] = useState(() => ({
    get current() {
      return barOf(taskId)
    },
  }))
  const isGone = !drawn
  // A card without a bar draws nothing, but the board would still hold its id, and the card would
  // reappear if the task came back. Closing changes the board's state, so it happens in an effect
  // and not during the render.
  useLayoutEffect(() => {
    if (isGone) onClose()
  }, [isGone, onClose])
  // The bar may have gone with the change that closed the card.
  useLayoutEffect(
    () => () => restoreFocus(() => barOf(taskId) ?? document.querySelector<HTMLElement>('[data-view-area]')),
    [taskId],
  )

  const task = edits.cardTask(taskId)
  // Stands below the effects because hooks may not be skipped. `drawn` gives the list and client
  // names, `task` the values that the card shows.
  if (!drawn || !task) return null
  const { listId, listName, clientName } = drawn
  return (
    <TimelineTaskCard
      task={task}
      anchorRef={anchorRef}
      statusColumns={statusColumnsByListId.get(listId) ?? []}
      listLabel={[clientName, listName].filter(Boolean).join(' › ')}
      users={people}
      agents={agents}
      editTask={editableIds.has(taskId) ? edits.editTask : null}
      placementNonce={rows}
      onClose={onClose}
      onOpenTask={() => {
        onClose()
        router.push(taskHref({ spaceId, listId }, taskId))
      }}
    />
  )
}

/**
 * The id is quoted and escaped by `JSON.stringify`, so one that contains a quote still makes a
 * valid selector. Gives the first match in the document, or null when the task has no bar.
 */
const barOf = (taskId: string) =>
  document.querySelector<HTMLElement>(`[data-testid="workload-bar"][data-task-id=${JSON.stringify(taskId)}]`)
