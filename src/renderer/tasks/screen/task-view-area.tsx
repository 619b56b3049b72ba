/*
 * Turns the state of the view read into what stands on the screen: a skeleton, a message, or the
 * view that fits the data. Once there is data, `TaskViewArea` wraps it with the status text, the
 * selection bar and the failure note, and `CurrentView` hands each view its share of the props.
 * Data can lag behind the place and the tab that are open. Rows of an earlier place stay visible
 * but can't be used, while data of another tab is not drawn.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import type { ListField } from '../../../bridge/tasks/task-fields'
import type { TaskScope, TaskViewData, TaskViewName } from '../../../bridge/tasks/task-view'
import { cx } from '../../shared/cx'
import { PageNotes } from '../../shared/states/page-notes'
import { RefreshFailedNote } from '../../shared/states/refresh-failed-note'
import { openTaskElsewhere } from '../common/task-web-links'
import { TASKS_COPY } from '../common/tasks-copy'
import { TasksFailed, TasksNotAvailable, TasksSignedOut, TasksSkeleton } from '../common/tasks-states'
import type { ListViewModel } from '../controls/use-list-view-model'
import type { TaskPaging } from '../data/use-task-more'
import type { TaskViewRead } from '../data/use-task-view'
import type { TaskAdding, TaskOverlay } from '../data/use-task-work'
import type { TaskViewActions } from '../data/use-view-actions'
import type { TaskSelection } from '../selection/use-task-selection'
import type { StatusEditing } from '../statuses/use-status-edits'
import type { BoardLayout } from '../views/board/board-layout'
import { TaskBoardView } from '../views/board/task-board-view'
import type { CalendarDays } from '../views/calendar/calendar-days'
import { TaskCalendarView } from '../views/calendar/task-calendar-view'
import type { RowMoves } from '../views/list/list-item-view'
import { TaskListView } from '../views/list/task-list-view'
import type { TaskMoves } from '../views/task-moves'
import { TaskTimelineView, type TimelineControls } from '../views/timeline/task-timeline-view'
import { scopeKey } from './placed-scope'
import type { Adding } from './task-overlays'

const FILTERING = 'Filtering tasks…'
const CALENDAR_NOT_AVAILABLE = {
  title: 'The calendar isn’t available here yet',
  text: 'Your Vemra doesn’t send the calendar to the app yet. You can still see it in Vemra on the web.',
}

/** What the area hands on to the view. Each view takes what it needs. */
type ViewProps = {
  readonly today: string
  readonly openTaskId: string | null
  readonly onOpenTask: (taskId: string) => void
  readonly onOpenScope: (scope: TaskScope) => void
  readonly filter: { readonly active: boolean; readonly onClear: () => void }
  readonly actions: TaskViewActions
  readonly quickAdd: TaskAdding
  readonly more: TaskPaging
  readonly overlay: TaskOverlay
  readonly listView: ListViewModel
  readonly calendar: CalendarDays
  readonly timeline: TimelineControls
  readonly board: { readonly layout: BoardLayout; readonly fields: readonly ListField[] }
  readonly statusEditing: StatusEditing
  readonly onAddTask: (preset: Adding) => void
  readonly selection: TaskSelection
  readonly onSubtasks: (shown: readonly Task[]) => void
  readonly moves: TaskMoves
  readonly rowMoves: RowMoves
  readonly onDragging: (count: number) => void
}

type TaskViewAreaProps = ViewProps & {
  /** Its data carries the held pages, the edits and the deletes. */
  readonly read: TaskViewRead
  /**
   * The tab that is open, which the data may not have caught up with.
   */
  readonly tab: TaskViewName
  /** The key of the open place. */
  readonly place: string
  readonly selectionBar: ReactNode
}

/** The current tab's view, or what stands in its place while there is none. */
export function TaskViewArea({ read, tab, place, selectionBar, ...view }: TaskViewAreaProps) {
  const { state } = read
  // Each other status returns from here. Only `ready` leaves the switch, and that is what lets the
  // lines below read `data` and `pending`.
  switch (state.status) {
    case 'hidden':
    case 'needs-workspace':
      return null
    case 'loading':
      return <TasksSkeleton />
    case 'signed-out':
      return <TasksSignedOut />
    case 'failed':
      return <TasksFailed reason={state.reason} retrying={read.reading} onRetry={read.retry} />
    case 'not-available':
      return <TasksNotAvailable words={tab === 'calendar' ? CALENDAR_NOT_AVAILABLE : undefined} />
    case 'ready':
  }

  const { data, pending } = state
  // The data decides which view is drawn, so without this check an open board tab would go on
  // showing the list until its own data came. A change of place within one tab passes, and the old
  // rows stay up as inert.
  if (data.view !== tab) return <TasksSkeleton />
  // The status paragraph is there even when it is empty, because screen readers announce a change
  // inside a live region more reliably than a region that arrives with its text. The key on
  // `CurrentView` mounts it afresh once the data is of another place, so no state inside a view
  // carries over from one place to the next.
  return (
    <>
      <p role="status" className="sr-only">
        {pending && view.filter.active && FILTERING}
      </p>
      {tab !== 'timeline' && selectionBar}
      <div
        data-view-area
        tabIndex={-1}
        aria-busy={pending}
        // Until the open place is read, the rows of the last one stand under its name.
        inert={scopeKey(data.scope) !== place}
        onClickCapture={(event) => openTaskElsewhere(event, data, view.actions.openOnWeb)}
        // The delay spares a quick read the flicker. A failure is never faded.
        className={cx(
          'flex min-h-0 flex-1 flex-col outline-hidden transition-opacity duration-150',
          pending && 'opacity-60 delay-200 has-[[role=alert]:not(:empty)]:opacity-100',
        )}
      >
        <CurrentView key={scopeKey(data.scope)} data={data} {...view} />
      </div>
      <PageNotes>
        {read.refreshFailed && <RefreshFailedNote text={TASKS_COPY.refreshFailed} onRetry={read.retry} />}
      </PageNotes>
    </>
  )
}

/**
 * The props named here are the ones that some view takes under another name or in part. `quickAdd`
 * becomes `added` on the timeline and `adding` in the list, `board` is spread into its layout and
 * fields, and only the clearing half of `filter` is passed on. The rest goes to the views as it
 * is.
 */
function CurrentView({
  data,
  listView,
  board,
  quickAdd,
  filter,
  ...view
}: ViewProps & { readonly data: TaskViewData }) {
  // Only the list uses the model, but a hook has to run on every render, so it stands ahead of the
  // switch.
  const model = useOwnModel(listView)
  switch (data.view) {
    case 'timeline':
      return <TaskTimelineView {...view} {...view.timeline} data={data} added={quickAdd} />
    case 'list':
      return <TaskListView {...view} data={data} model={model} adding={quickAdd} onClearFilters={filter.onClear} />
    case 'board':
      return <TaskBoardView {...view} {...board} data={data} onClearFilters={filter.onClear} />
    case 'calendar':
      return <TaskCalendarView {...view} data={data} days={view.calendar} />
  }
}

/** While the next place loads, the model is already that place's and has no columns. The rows on screen keep theirs. */
function useOwnModel(model: ListViewModel): ListViewModel {
  // Starts with the first model even if that has no columns, so there is always one to return.
  const last = useRef(model)
  // With five columns on screen and a next model of none, the five are kept. As soon as a model
  // has columns again, it is taken at once.
  const own = model.layout.all.length > 0 ? model : last.current
  // Written after the commit and not during the render, so a render that React throws away leaves
  // no trace. It runs after every commit; while the model is empty it writes back the same value.
  useLayoutEffect(() => {
    last.current = own
  })
  return own
}
