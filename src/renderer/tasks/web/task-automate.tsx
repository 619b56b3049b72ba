import { useState } from 'react'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import type { AutomationPlace } from '../../../bridge/tasks/task-web-routes'
import { Button } from '../../shared/controls/button'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { TaskIcon } from '../common/task-icon'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { TaskWebPartFailed } from './task-web-page-states'
import { useTaskPageRead } from './use-task-page-read'

const WebAutomations = lazyComponent(
  async () => (await import('../../../web_parts/automations/web-automations')).WebAutomations,
)

type AutomateProps = { readonly userId: string; readonly scope: TaskScope; readonly placeName: string }

/** The header's button that opens the automations of a place, where the server offers them. Key it by its place. */
export function TaskAutomate({ userId, scope, placeName }: AutomateProps) {
  const workspaceKey = useInboxScope(userId).key
  const [open, setOpen] = useState(false)
  const [loaded, setLoaded] = useState(false)
  const canAutomate = useCanAutomate(userId, scope)
  // What is open stays when the answer is asked for again and doesn't come: a rule may be half written.
  if (canAutomate === false && !open) return null
  return (
    <>
      <Button
        variant="secondary"
        size="bar"
        aria-haspopup="dialog"
        aria-expanded={open}
        className="ml-1"
        // Its room is kept while the answer is awaited, or the buttons beside it would move.
        style={canAutomate === null && !open ? { visibility: 'hidden' } : undefined}
        onClick={() => {
          setLoaded(true)
          setOpen(true)
        }}
      >
        <TaskIcon name="automate" />
        {TASK_PAGES_COPY.automate}
      </Button>
      {loaded && (
        <TaskWebPartFailed name="automations">
          <WebAutomations
            open={open}
            onClose={() => setOpen(false)}
            place={automationPlaceOf(scope)}
            placeName={placeName}
            workspaceId={workspaceKey ?? scope.spaceId}
          />
        </TaskWebPartFailed>
      )}
    </>
  )
}

/** Null while the answer for a new place is awaited. */
function useCanAutomate(userId: string, scope: TaskScope): boolean | null {
  const place = automationPlaceOf(scope)
  const { state } = useTaskPageRead({
    userId,
    parts: ['automate', JSON.stringify(place)],
    read: async () => ({ status: 'ok', data: await vemra.tasks.canAutomate(place) }),
  })
  if (state.status === 'loading' || (state.status === 'ready' && state.pending)) return null
  return state.status === 'ready' && state.data
}

function automationPlaceOf({ spaceId, folderId, listId }: TaskScope): AutomationPlace {
  if (listId !== null) return { listId }
  return folderId === null ? { spaceId } : { folderId }
}
