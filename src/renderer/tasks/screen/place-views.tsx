/*
 * Joins everything a view tab needs: the tools row, the view itself, and the overlays and dialogs
 * above them. The hooks here turn the shared task work and the place's controls into models for
 * the parts below, and the tab decides which controls appear. Some hooks feed later ones, so their
 * order matters: the overlays give the view actions their `onMove`, and the list model tells the
 * selection bar which statuses are hidden.
 */
import { useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope, TaskViewName } from '../../../bridge/tasks/task-view'
import { useToday } from '../../shared/dates/local-day'
import { listPath, taskAddedTo } from '../common/task-labels'
import { TaskListControls } from '../controls/task-list-controls'
import { useListViewModel } from '../controls/use-list-view-model'
import type { TaskAdding, TaskWork } from '../data/use-task-work'
import { useViewActions } from '../data/use-view-actions'
import { ListMemberships } from '../lists/list-memberships'
import { useShownLists } from '../lists/use-shown-lists'
import { narrowOptions } from '../narrowing/narrow-options'
import { TaskNarrowControls } from '../narrowing/task-narrow-controls'
import { TaskSearchButton } from '../search/task-search'
import { SELECTION_COPY } from '../selection/selection-copy'
import { useTasksSelectionBar } from '../selection/use-tasks-selection-bar'
import { useStatusEditing } from '../statuses/use-status-editing'
import type { SayNote } from '../tree/use-tree-changes'
import { useBoardLayout } from '../views/board/board-layout'
import { useLabelFields } from '../views/board/card-labels'
import { TaskBoardControls } from '../views/board/task-board-controls'
import { ToolsRowEnd } from '../views/in-tools-row'
import { taskMoves } from '../views/task-moves'
import { useTimelineReschedule } from '../views/timeline/rows/use-timeline-drag'
import { listScope, ownPlace, placeOf, scopeKey } from './placed-scope'
import { type LinkedTask, TaskOverlays, useTaskOverlays } from './task-overlays'
import { TaskViewArea } from './task-view-area'
import { TasksTools } from './tasks-tools'
import type { PlaceControls } from './use-place-read'

type PlaceViewsProps = {
  readonly userId: string
  readonly spaces: SpaceTree
  readonly scope: TaskScope
  readonly tab: TaskViewName
  readonly work: TaskWork
  readonly controls: PlaceControls
  readonly onOpen: (scope: TaskScope) => void
  readonly linkedTask: LinkedTask
  /** Shows a note. */
  readonly say: SayNote
  /** The same for a failure, which stays until it has been seen. */
  readonly sayFailure: SayNote
}

/** The content of a view tab: the tools row, the view, and what opens over them. */
export function PlaceViews({
  userId,
  spaces,
  scope,
  tab,
  work,
  controls,
  onOpen,
  linkedTask,
  ...notes
}: PlaceViewsProps) {
  // `notes` is kept whole too, so that status editing can take both functions in one spread.
  const { say, sayFailure } = notes
  // The scope as a string. It keys the controls below, so they start afresh in another place, and
  // it is compared with the scope of the loaded data.
  const place = scopeKey(scope)
  const today = useToday()
  const overlays = useTaskOverlays(scope, linkedTask)
  const { openTaskId, setOpenTaskId, onMove } = overlays
  const memberships = useShownLists(work)
  const actions = useViewActions(work, spaces, scope.spaceId, { onMove, say })
  const { offerChange } = work.undo
  const statuses = useStatusEditing(work.data?.lists ?? [], {
    refresh: work.reload,
    ...notes,
    offerChange,
  })

  const { filters, settings, listData, narrowing, narrowingOffered, placeData } = controls
  // Three sources in one shape: the tasks come from the place's controls, `settled` from the
  // paging state, and the refresh from the main read.
  const listRead = { data: listData, settled: work.more.settled, refresh: work.read.refresh }
  const placed = placeOf(spaces, scope)
  // Undefined when the tree doesn't hold the scope, in which case the list's notes go out without
  // a place name.
  const placeName = placed ? ownPlace(placed).name : undefined
  const listView = useListViewModel({
    userId,
    scope,
    settings,
    filters,
    read: listRead,
    say: (text) => say(text, placeName),
  })

  // State and not a ref, because the element exists only once the tools row has mounted. Setting
  // it renders again, and `ToolsRowEnd` can then pass the element to the view; until then it
  // passes null.
  const [toolsEnd, setToolsEnd] = useState<HTMLElement | null>(null)
  // Set by the view while tasks are dragged. Above zero, it makes the selection bar show the drag
  // hint.
  const [draggedCount, setDraggedCount] = useState(0)
  // The bar speaks through `sayFailure`, so its messages stay until they have been seen.
  const { selection, bulk, bar, onSubtasks } = useTasksSelectionBar({
    ...{ held: controls.ticked, tab, work, spaces, today, say: sayFailure },
    hiddenStatuses: listView.hiddenKeys,
    hint: draggedCount > 0 ? SELECTION_COPY.dragHint : null,
  })

  // The layout is looked up by user and place, the label fields by user and the loaded data, with
  // no place given.
  const boardLayout = useBoardLayout(userId, place)
  const labelFields = useLabelFields(userId, work.data)
  const people = work.data?.members ?? []
  // The place's own timeline controls are spread first, so a field named below would win over one
  // of the same name. `addingAnchor` is null while no task is being added.
  const timeline = {
    ...controls.timeline,
    pending: work.read.reading,
    savesKey: work.overlay.stored,
    addingAnchor: overlays.adding?.anchor ?? null,
    onAddTask: overlays.setAdding,
    onReschedule: useTimelineReschedule(work.edits.save, offerChange),
    onRefresh: work.read.refresh,
  }

  // Taken from the request behind the read, not from the controls, which may already have changed.
  // Either kind of limit is enough, and the first one that is set decides.
  const isFiltered = Boolean(work.read.request?.conditions ?? work.read.request?.narrowing)
  const quickAdd: TaskAdding = {
    ...work.adding,
    // Takes the place of the handler spread in above, so it has to call that one itself. The note
    // comes on top when a filter is on or when the new task's status is hidden in the list.
    // Otherwise nothing more is said here.
    onAdded(task, listName) {
      work.adding.onAdded(task, listName)
      // It may not show up here.
      if (isFiltered || listView.hiddenKeys.includes(task.status.key)) say(taskAddedTo(listName))
    },
  }

  // For search results, which can come from other lists of the space. A list in a placed folder
  // gives the folder and list names together, one without gives its own name, and an id that the
  // tree doesn't hold gives null.
  function nameOfList(listId: string): string | null {
    const placed = placeOf(spaces, listScope(scope.spaceId, listId))
    return placed?.list ? (placed.folder ? listPath(placed.folder.name, placed.list.name) : placed.list.name) : null
  }
  function clearFilters() {
    filters.clear()
    // The board can be limited by its narrowing as well as by the filters, so there both have to
    // go.
    if (tab === 'board') narrowing.clear()
  }

  // After a move to another place, the data may still be the former place's. The end of the tools
  // row is inert until the scopes match, so that its controls can't act on the wrong tasks. With
  // no data at all it isn't inert. The board offers grouping by list only when the scope isn't
  // itself a single list.
  return (
    <ListMemberships value={memberships}>
      <TasksTools
        people={people}
        onAddTask={(anchor) => overlays.toggleAdding({ anchor })}
        endRef={setToolsEnd}
        isEndInert={work.data !== null && scopeKey(work.data.scope) !== place}
      >
        <TaskSearchButton spaceId={scope.spaceId} nameOfList={nameOfList} onOpen={({ id }) => setOpenTaskId(id)} />
        {tab === 'list' && <TaskListControls key={place} filters={filters} view={listView} people={people} />}
        {tab === 'board' && (
          <TaskBoardControls
            key={place}
            narrowing={narrowing}
            options={narrowOptions(placeData)}
            offered={narrowingOffered}
            filters={filters}
            layout={boardLayout}
            byListOffered={scope.listId === null}
          />
        )}
        {tab === 'calendar' && (
          <TaskNarrowControls
            key={place}
            control={narrowing}
            options={narrowOptions(placeData)}
            offered={narrowingOffered}
          />
        )}
      </TasksTools>
      <ToolsRowEnd value={toolsEnd}>
        <TaskViewArea
          read={work.read}
          tab={tab}
          place={place}
          selectionBar={bar}
          filter={{ active: isFiltered, onClear: clearFilters }}
          today={today}
          openTaskId={openTaskId}
          onOpenTask={setOpenTaskId}
          onOpenScope={onOpen}
          onAddTask={overlays.toggleAdding}
          actions={actions}
          quickAdd={quickAdd}
          more={work.more}
          overlay={work.overlay}
          listView={listView}
          calendar={controls.calendar}
          timeline={timeline}
          board={{ layout: boardLayout.layout, fields: labelFields }}
          statusEditing={statuses.editing}
          selection={selection}
          onSubtasks={onSubtasks}
          moves={taskMoves(work.edits, bulk, setDraggedCount)}
          rowMoves={{ move: bulk.move, reorder: bulk.reorder, say }}
          onDragging={setDraggedCount}
        />
      </ToolsRowEnd>
      <TaskOverlays {...{ overlays, userId, spaces, scope, today, work, onOpen, say, sayFailure }} />
      {statuses.dialog}
    </ListMemberships>
  )
}
