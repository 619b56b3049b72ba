/*
 * Connects one run follower to React. The follower holds the state and the polling; the hook fills
 * in the settings, mounts the follower, subscribes to its view and returns that view with the
 * actions. The follower lives as long as the component does and reads the settings through a
 * function.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import { useLatest } from '../../renderer/shared/use-latest'
import { createRunFollower, type RunSettings } from './create-run-follower'
import { defaultDispatcher, defaultFetcher } from './run-requests'

const POLL_INTERVAL_ACTIVE_MS = 2_000
const SOFTEN_MS = 30_000
const POLL_CAP_MS = 75_000
const LIVE_RUN_CEILING_MS = 30 * 60_000

export type AgentRunOptions = Pick<RunSettings, 'agentId'> & Partial<RunSettings>
export type AgentRunResult = ReturnType<typeof useAgentRunResult>

/** Starts a run of an agent, and stays with it until it has a result. `ActivityRunResult` shows what this returns. */
export function useAgentRunResult(options: AgentRunOptions) {
  const settings = withDefaults(options)
  const latest = useLatest(settings)
  // Created once. It gets a function and not the settings themselves, so it reads the newest
  // options without being built again.
  const [follower] = useState(() => createRunFollower(() => latest.current))
  const { agentId, intervalMs, followLiveRuns } = settings
  // biome-ignore lint/correctness/useExhaustiveDependencies: the polls take these three when they start.
  useEffect(() => follower.mount(), [follower, agentId, intervalMs, followLiveRuns])

  const view = useSyncExternalStore(follower.subscribe, follower.view)
  const { runNow, cancel, checkAgain } = follower
  // `runInProgress` is passed on only in the `notRun` phase, so a flag left in the view can't show
  // up in another one.
  return {
    ...view,
    isPolling: view.phase === 'running' || view.phase === 'runningLong',
    runInProgress: view.runInProgress && view.phase === 'notRun',
    runNow,
    retry: runNow,
    cancel,
    checkAgain,
  }
}

/**
 * `followLiveRuns` has to stay before `capMs`, whose default depends on it: 30 minutes when live
 * runs are followed, 75 seconds otherwise. Only undefined takes a default, so a null `spaceId`
 * would stay null.
 */
function withDefaults({
  agentId,
  targetSpaceId = null,
  spaceId,
  intervalMs = POLL_INTERVAL_ACTIVE_MS,
  softenMs = SOFTEN_MS,
  followLiveRuns = false,
  capMs = followLiveRuns ? LIVE_RUN_CEILING_MS : POLL_CAP_MS,
  now = Date.now,
  dispatcher = defaultDispatcher,
  fetcher = defaultFetcher,
}: AgentRunOptions): RunSettings {
  return { agentId, targetSpaceId, spaceId, intervalMs, softenMs, followLiveRuns, capMs, now, dispatcher, fetcher }
}
