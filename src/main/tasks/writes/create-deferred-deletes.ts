import type { OnShutdown } from '../../backend/quit-hooks'

const QUIT_WAIT_MS = 3_000

type Deps<Answer> = {
  readonly deleteTask: (taskId: string, workspaceId: string | null) => Promise<Answer>
  readonly onShutdown: OnShutdown
  readonly sleep: (durationMs: number) => Promise<unknown>
}

/**
 * The page holds a delete back while it can be undone, and sends it itself. Main only keeps a note of it, so that a
 * quit in between still deletes the task: what a closing page sends no longer reaches the platform.
 */
export function createDeferredDeletes<Answer>(deps: Deps<Answer>) {
  const workspaceOfDeferred = new Map<string, string | null>()
  const underWay = new Set<Promise<Answer>>()

  function deleteTask(taskId: string, workspaceId: string | null) {
    workspaceOfDeferred.delete(taskId)
    const sending = deps.deleteTask(taskId, workspaceId).finally(() => underWay.delete(sending))
    underWay.add(sending)
    return sending
  }

  deps.onShutdown(async () => {
    const sent = [...workspaceOfDeferred].map((deferred) => deleteTask(...deferred))
    await Promise.race([Promise.allSettled([...underWay, ...sent]), deps.sleep(QUIT_WAIT_MS)])
  })

  return {
    deleteTask,
    deferDelete: (taskId: string, workspaceId: string | null) => void workspaceOfDeferred.set(taskId, workspaceId),
    cancelDelete: (taskId: string) => void workspaceOfDeferred.delete(taskId),
    /** One person's delete must not go out under the next one's sign-in. */
    forget: () => workspaceOfDeferred.clear(),
  }
}
