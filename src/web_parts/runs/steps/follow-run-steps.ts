/*
 * Shares one watch among all screens that show the same run of a workspace. The first join creates
 * it, later joins reuse it with the reader and cache it already has, and the last leave removes it
 * from the map. The other functions only look a watch up, and do without one: they give null or
 * false, or do nothing.
 */
import { type Follower, RunStepsWatch, type WatchedRun } from './run-steps-watch'

type Options = WatchedRun & Omit<Follower, 'deadline'> & { readonly capMs: number }

const watches = new Map<string, RunStepsWatch>()

const watchKey = (workspaceId: string, runId: string) => JSON.stringify([workspaceId, runId])
const watchOf = (workspaceId: string, runId: string) => watches.get(watchKey(workspaceId, runId))

/** Joins a screen to the run's one watch. Returns the function that leaves it. */
export function followRunSteps({ intervalMs, capMs, isCopyReading, onChange, ...run }: Options): () => void {
  const key = watchKey(run.cache.workspaceId, run.runId)
  if (watches.get(key)?.writesIntoReleasedCache()) {
    watches.get(key)?.halt()
    watches.delete(key)
  }
  const watch = watches.get(key) ?? new RunStepsWatch(run)
  watches.set(key, watch)

  // A new object for each join, so two screens with equal options still count as two followers.
  const follower = { intervalMs, deadline: Date.now() + capMs, isCopyReading, onChange }
  watch.join(follower)
  return () => {
    watch.leave(follower)
    // A watch over a released cache may have been replaced by now. Its late leavers must not
    // delete the new one.
    if (watch.isEmpty() && watches.get(key) === watch) watches.delete(key)
  }
}

export function getRunStepsTailState(workspaceId: string, runId: string) {
  return watchOf(workspaceId, runId)?.state ?? null
}

export function isRunStepsTailRunning(workspaceId: string, runId: string): boolean {
  return watchOf(workspaceId, runId)?.isRunning() ?? false
}

export function noteRunStepsCopyChanged(workspaceId: string, runId: string): void {
  watchOf(workspaceId, runId)?.copyChanged()
}
