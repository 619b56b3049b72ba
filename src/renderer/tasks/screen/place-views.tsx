import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope, TaskViewName } from '../../../bridge/tasks/task-view'
import { useToday } from '../../shared/dates/local-day'
import type { TaskWork } from '../data/use-task-work'
import { useViewActions } from '../data/use-view-actions'
import { ListMemberships } from '../lists/list-memberships'
import { useShownLists } from '../lists/use-shown-lists'
import { TaskSearchButton } from '../search/task-search'
import { TaskOverlays, useTaskOverlays } from './task-overlays'
import { TaskViewArea } from './task-view-area'
import { TasksTools } from './tasks-tools'

type PlaceViewsProps = {
  readonly userId: string
  readonly spaces: SpaceTree
  readonly scope: TaskScope
  readonly tab: TaskViewName
  readonly work: TaskWork
  readonly onOpen: (scope: TaskScope) => void
  /** Shows a note. */
  readonly say: (text: string) => void
}

/** The content of a view tab: the tools row, the view, and what opens over them. */
export function PlaceViews({ userId, spaces, scope, tab, work, onOpen, say }: PlaceViewsProps) {
  const today = useToday()
  const overlays = useTaskOverlays(scope)
  const { openTaskId, setOpenTaskId, onMove } = overlays
  const memberships = useShownLists(work)
  const actions = useViewActions(work, scope.spaceId, { onMove, say })

  return (
    <ListMemberships value={memberships}>
      <TasksTools people={work.data?.members ?? []} onAddTask={overlays.toggleAdding}>
        <TaskSearchButton spaceId={scope.spaceId} onOpen={({ id }) => setOpenTaskId(id)} />
      </TasksTools>
      <TaskViewArea
        read={work.read}
        tab={tab}
        filter={{ active: false, onClear: () => {} }}
        today={today}
        openTaskId={openTaskId}
        onOpenTask={setOpenTaskId}
        onOpenScope={onOpen}
        actions={actions}
        quickAdd={work.adding}
        more={work.more}
        overlay={work.overlay}
      />
      <TaskOverlays {...{ overlays, userId, spaces, scope, today, work, onOpen, say }} />
    </ListMemberships>
  )
}
