import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope, TaskViewName } from '../../../bridge/tasks/task-view'
import { useToday } from '../../shared/dates/local-day'
import { TaskListControls } from '../controls/task-list-controls'
import { useListViewModel } from '../controls/use-list-view-model'
import type { TaskWork } from '../data/use-task-work'
import { useViewActions } from '../data/use-view-actions'
import { ListMemberships } from '../lists/list-memberships'
import { useShownLists } from '../lists/use-shown-lists'
import { TaskSearchButton } from '../search/task-search'
import { useStatusEdits } from '../statuses/use-status-edits'
import { scopeKey } from './placed-scope'
import { TaskOverlays, useTaskOverlays } from './task-overlays'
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
  /** Shows a note. */
  readonly say: (text: string) => void
}

/** The content of a view tab: the tools row, the view, and what opens over them. */
export function PlaceViews({ userId, spaces, scope, tab, work, controls, onOpen, say }: PlaceViewsProps) {
  const today = useToday()
  const overlays = useTaskOverlays(scope)
  const { openTaskId, setOpenTaskId, onMove } = overlays
  const memberships = useShownLists(work)
  const actions = useViewActions(work, scope.spaceId, { onMove, say })
  const statusEditing = useStatusEdits({ refresh: work.reload, say, offerChange: work.undo.offerChange })

  const { filters, settings, listData } = controls
  const listRead = { data: listData, settled: work.more.settled, refresh: work.read.refresh }
  const listView = useListViewModel({ userId, scope, settings, filters, read: listRead, say })
  const people = work.data?.members ?? []

  return (
    <ListMemberships value={memberships}>
      <TasksTools people={people} onAddTask={overlays.toggleAdding}>
        <TaskSearchButton spaceId={scope.spaceId} onOpen={({ id }) => setOpenTaskId(id)} />
        {tab === 'list' && <TaskListControls key={scopeKey(scope)} filters={filters} view={listView} people={people} />}
      </TasksTools>
      <TaskViewArea
        read={work.read}
        tab={tab}
        filter={{ active: filters.sent.length > 0, onClear: filters.clear }}
        today={today}
        openTaskId={openTaskId}
        onOpenTask={setOpenTaskId}
        onOpenScope={onOpen}
        actions={actions}
        quickAdd={work.adding}
        more={work.more}
        overlay={work.overlay}
        listView={listView}
        statusEditing={statusEditing}
      />
      <TaskOverlays {...{ overlays, userId, spaces, scope, today, work, onOpen, say }} />
    </ListMemberships>
  )
}
