/*
 * Reads the steps of a run into the app's query cache and gives the screen one view of them. The
 * query does the first read, `useWatch` joins the tail that follows the run, and `useLoadMore`
 * fetches further pages on request. They meet in the kept copy under `runStepsKey`, so what the
 * screen shows comes from that copy, whoever wrote it last. The check for a second read on mount
 * has to come before the watch is joined.
 */
import { useCallback, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import type { AppQueryCache } from '../../runtime/query/create-app-query-cache'
import { useAppQuery, useAppQueryCache } from '../../runtime/query/use-app-query'
import {
  followRunSteps,
  getRunStepsTailState,
  isRunStepsTailRunning,
  noteRunStepsCopyChanged,
} from './follow-run-steps'
import { deriveTerminalStatus, isRunStepsSettled } from './run-endings'
import type { RunEvent } from './run-event'
import { fetchEventsPage, keptSteps, readRunSteps, runStepsKey, writeRead } from './run-steps-copy'
import { LIVE_TAIL_INTERVAL_MS } from './run-steps-watch'

const LIVE_TAIL_POLL_CAP_MS = 30 * 60_000
/**
 * One shared array, so `events` keeps its identity between renders while there is no copy, and
 * memos that depend on it don't run again.
 */
const NO_STEPS: readonly RunEvent[] = []

type Options = { readonly intervalMs?: number; readonly capMs?: number }

/** The steps of one run, kept fresh while it goes on. */
export function useRunEvents(agentId: string, runId: string, options: Options = {}) {
  const cache = useAppQueryCache()
  const query = useAppQuery({
    queryKey: runStepsKey(cache, runId),
    queryFn: readRunSteps(cache, agentId, runId),
    networkMode: 'always',
    // A kept copy isn't read for being stale, only as `readAgainOnMount` says.
    enabled: ({ state }) => state.data === undefined,
  })
  const { data: copy, error, isFetching } = query

  // Before the screen joins the watch, which would count as a watch that is following.
  const readAgain = useEffectEvent(() => void query.refetch({ cancelRefetch: false }))
  useEffect(() => {
    if (readAgainOnMount(cache, runId)) readAgain()
  }, [cache, runId])
  const tailState = useWatch(cache, agentId, runId, options)

  // The copy may be written by the query or by `loadMore`, so the watch is told here, after either
  // of them.
  useEffect(() => {
    if (copy) noteRunStepsCopyChanged(cache.workspaceId, runId)
  }, [copy, cache, runId])

  // Set only when a read fails while older steps are still kept. The steps stay on screen and the
  // failure goes to the console, because `error` below is null as long as there is a copy.
  const rereadError = copy && error
  useEffect(() => {
    if (!rereadError) return
    const context = { agentId, runId, error: rereadError.message }
    console.warn('[use-run-events] reading the kept run steps again failed', context)
  }, [rereadError, agentId, runId])

  const { clearError, ...more } = useLoadMore(cache, agentId, runId)
  const events = copy?.events ?? NO_STEPS
  // Without a copy, either `isLoading` is true or `error` is set, never both: a new try after a
  // failure shows as loading again.
  return {
    ...more,
    events,
    isLoading: !copy && (isFetching || !error),
    error: copy || isFetching ? null : error,
    hasMore: copy !== undefined && copy.nextCursor !== null,
    isLive: tailState === 'following',
    isLiveStopped: tailState === 'stopped',
    runStatus: deriveTerminalStatus(events),
    refetch(): void {
      clearError()
      void query.refetch()
    },
  }
}

/**
 * With no copy, the query's own first read does the work. A copy with a next cursor or a settled
 * ending isn't read again either. Otherwise it is read if no tail runs for it and it is at least
 * one live interval old; an unknown read time counts as 0, so as old.
 */
function readAgainOnMount(cache: AppQueryCache, runId: string): boolean {
  const copy = keptSteps(cache, runId)
  if (!copy || copy.nextCursor !== null || isRunStepsSettled(copy.events, Date.now())) return false
  const readAt = cache.getQueryState(runStepsKey(cache, runId))?.dataUpdatedAt ?? 0
  return !isRunStepsTailRunning(cache.workspaceId, runId) && Date.now() - readAt >= LIVE_TAIL_INTERVAL_MS
}

function useWatch(cache: AppQueryCache, agentId: string, runId: string, options: Options) {
  const { intervalMs = LIVE_TAIL_INTERVAL_MS, capMs = LIVE_TAIL_POLL_CAP_MS } = options
  // React subscribes again whenever this function changes. Without the memo, every render would
  // leave the watch and join it anew.
  const join = useCallback(
    (onChange: () => void) => {
      // A function and not a value, so that the watch sees the fetch state of the moment it asks.
      const isCopyReading = () => cache.getFetchState(runStepsKey(cache, runId))?.fetchStatus === 'fetching'
      const read = fetchEventsPage
      return followRunSteps({ cache, agentId, runId, intervalMs, capMs, read, isCopyReading, onChange })
    },
    [cache, agentId, runId, intervalMs, capMs],
  )
  return useSyncExternalStore(join, () => getRunStepsTailState(cache.workspaceId, runId))
}

function useLoadMore(cache: AppQueryCache, agentId: string, runId: string) {
  const idle = { runId, isLoadingMore: false, loadMoreError: null }
  const [load, setLoad] = useState<{ runId: string; isLoadingMore: boolean; loadMoreError: Error | null }>(idle)
  // Resets during render when the hook is given another run, so the old run's error or loading
  // flag isn't shown for the new one. `idle` carries the new id, which makes the condition false
  // on the next pass.
  if (load.runId !== runId) setLoad(idle)

  async function loadMore(): Promise<void> {
    // Taken from the cache at the time of the call, since the tail may have moved the cursor after
    // the last render. Null means there is no copy or no further page.
    const afterId = keptSteps(cache, runId)?.nextCursor ?? null
    if (afterId === null || load.isLoadingMore) return
    setLoad({ ...idle, isLoadingMore: true })
    let loadMoreError: Error | null = null
    try {
      const page = await fetchEventsPage(agentId, runId, afterId)
      // The cache may have been released while the page was on its way, and then the page is
      // dropped.
      if (!cache.isReleased()) writeRead(cache, runId, afterId, page)
    } catch (error) {
      loadMoreError = error instanceof Error ? error : new Error(String(error))
    }
    // If the screen has gone on to another run meanwhile, that run's state is left as it is.
    setLoad((shown) => (shown.runId === runId ? { ...idle, loadMoreError } : shown))
  }

  const clearError = () => setLoad((shown) => ({ ...shown, loadMoreError: null }))
  return { isLoadingMore: load.isLoadingMore, loadMoreError: load.loadMoreError, loadMore, clearError }
}
