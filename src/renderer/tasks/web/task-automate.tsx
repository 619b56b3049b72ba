import { useEffect, useEffectEvent, useState } from 'react'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import type { AutomationPlace } from '../../../bridge/tasks/task-web-routes'
import { Button } from '../../shared/controls/button'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useWindowReturn } from '../../shared/reads/use-window-return'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { TaskIcon } from '../common/task-icon'
import { useTasksRead } from '../common/use-tasks-read'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { TaskWebPartFailed } from './task-web-page-states'

const WebAutomations = lazyComponent(
  async () => (await import('../../../web_parts/automations/web-automations')).WebAutomations,
)

type AutomateProps = {
  readonly userId: string
  readonly scope: TaskScope
  readonly placeName: string
  /** What was read of the place last. */
  readonly placeData: unknown
}

/** The header's button that opens the automations of a place, where the server offers them. Key it by its place. */
export function TaskAutomate({ userId, scope, placeName, placeData }: AutomateProps) {
  const workspaceKey = useInboxScope(userId).key
  const [open, setOpen] = useState(false)
  const [loaded, setLoaded] = useState(false)
  const canAutomate = useCanAutomate(workspaceKey, automationPlaceOf(scope), placeData)
  if (canAutomate === false) return null
  return (
    <>
      <Button
        variant="secondary"
        size="bar"
        aria-haspopup="dialog"
        aria-expanded={open}
        className="ml-1"
        // Its room is kept while the answer is awaited, or the buttons beside it would move.
        style={canAutomate === null ? { visibility: 'hidden' } : undefined}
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

/**
 * Null until the first answer. A yes stays for as long as the place is open. A no may only mean that the server couldn't
 * be reached, so it is asked again with each new read of the place, and when the person returns to the window.
 */
function useCanAutomate(workspaceKey: string | null, place: AutomationPlace, placeData: unknown): boolean | null {
  const key = workspaceKey && JSON.stringify([workspaceKey, 'automate', place])
  const { state, refresh } = useTasksRead<boolean>(key, key, async () => ({
    status: 'ok',
    data: await vemra.tasks.canAutomate(place),
  }))
  const canAutomate = state.status === 'loading' ? null : state.status === 'ready' && state.data
  const askAgain = useEffectEvent(() => canAutomate === false && refresh())
  useWindowReturn(askAgain)
  useEffect(() => {
    if (placeData) askAgain()
  }, [placeData])
  return canAutomate
}

function automationPlaceOf({ spaceId, folderId, listId }: TaskScope): AutomationPlace {
  if (listId !== null) return { listId }
  return folderId === null ? { spaceId } : { folderId }
}
