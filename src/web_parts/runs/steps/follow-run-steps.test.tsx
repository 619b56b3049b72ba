/*
 * Checks when a watch reads a run's steps, when it stops, and what its reads leave in the kept
 * copy. The timing tests join screens to a watch over a reader of their own and then move a fake
 * clock that starts at 0. Every watch here has the same workspace and run ids and lives in a map
 * that outlasts a test, so a test that joins must also leave. The rendered screen runs on real
 * timers instead, and the last test plays seeded random histories, checking the copy after each
 * move.
 */
import { renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import { setPageHidden } from '../../../../tests/set-page-hidden'
import { createAppQueryCache } from '../../runtime/query/create-app-query-cache'
import { createAppQueryClient, WorkspaceQueryScope } from '../../runtime/query/workspace-query-provider'
import { sampleSteps } from '../sample-steps'
import { followRunSteps, getRunStepsTailState } from './follow-run-steps'
import { SAFETY_NET_RECONCILIATION_WINDOW_MS } from './run-endings'
import { keptSteps, runStepsKey, type StepsPage, type StepsReader } from './run-steps-copy'
import { useRunEvents } from './use-run-events'

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  setPageHidden(false)
  vi.useRealTimers()
})

/**
 * Each call makes a new client and cache. `isCopyReading` is fixed to false, so a watch here never
 * holds back for the copy's own read. `state()` gives null while no watch is in the map.
 */
function watchRun(read: StepsReader) {
  const client = createAppQueryClient()
  const cache = createAppQueryCache(client, 'w')
  const screen = { cache, agentId: 'a', runId: 'r', read, isCopyReading: () => false, onChange: () => {} }
  const join = (intervalMs: number, capMs: number) => followRunSteps({ ...screen, intervalMs, capMs })
  return { client, cache, join, state: () => getRunStepsTailState('w', 'r') }
}

test('one watch reads at the shortest interval, backs off, reads on a return, and restarts after its cap', async () => {
  const readAt: number[] = []
  const { join, state } = watchRun(async () => {
    readAt.push(Date.now())
    return { events: [], nextCursor: null }
  })
  // The shorter interval (10) and the later deadline (100) win. Empty pages stretch the wait from
  // one tick to two and then three, which gives reads at 10, 30 and 60.
  const leaves = [join(50, 100), join(10, 40)]
  await vi.advanceTimersByTimeAsync(65)
  setPageHidden(true)
  await vi.advanceTimersByTimeAsync(20)
  // The return at 85 reads at once. Hiding the page again shows that the deadline at 100 still
  // fires without ticks.
  setPageHidden(false)
  setPageHidden(true)
  await vi.advanceTimersByTimeAsync(20)
  expect([readAt, state()]).toEqual([[10, 30, 60, 85], 'stopped'])
  leaves.push(join(10, 40))
  expect(state()).toBe('following')
  for (const leave of leaves) leave()
})

test('an ending by the safety net is watched for its window, whatever the cap, and then never again', async () => {
  const { join, state } = watchRun(async (_agent, _run, afterId) => ({
    events: afterId ? [] : sampleSteps(['run_end', { safetyNet: true }]),
    nextCursor: null,
  }))
  // The first read, at 1,000, finds the ending and opens a window until 121,000. The cap of 5,000
  // no longer counts, so the watch still follows at 120,000.
  const leaves = [join(1_000, 5_000)]
  await vi.advanceTimersByTimeAsync(SAFETY_NET_RECONCILIATION_WINDOW_MS)
  expect(state()).toBe('following')
  await vi.advanceTimersByTimeAsync(1_000)
  leaves.push(join(1_000, 5_000))
  expect(state()).toBe('stopped')
  for (const leave of leaves) leave()
})

test.each([
  ['ended', 'run_end', 0, { isLiveStopped: true, runStatus: 'succeeded' }],
  ['unfinished', 'tool_call', 1, { isLive: true, runStatus: null }],
])('a screen that opens on the old copy of an %s run', async (_, lastStep, failedReads, expected) => {
  // `waitFor` waits on timers, which would stand still under the fake clock.
  vi.useRealTimers()
  const { client, cache } = watchRun(vi.fn())
  const events = sampleSteps(lastStep)
  // An update time of 1 makes the copy decades old by the real clock, so the screen can't take it
  // for fresh.
  cache.setQueryData<StepsPage>(runStepsKey(cache, 'r'), { events, nextCursor: null }, { updatedAt: 1 })
  const wrapper = ({ children }: { children: ReactNode }) => (
    <WorkspaceQueryScope workspaceId="w" client={client}>
      {children}
    </WorkspaceQueryScope>
  )
  const { result } = renderHook(() => useRunEvents('a', 'r'), { wrapper })
  await waitFor(() => expect(client.isFetching()).toBe(0))
  expect(client.getQueryState(runStepsKey(cache, 'r'))?.errorUpdateCount).toBe(failedReads)
  // The unfinished run's read fails, yet the kept steps stay on show and the failure isn't passed
  // on as an error.
  expect(result.current).toMatchObject({ ...expected, events, error: null, isLoading: false })
})

test('in random histories no step is kept twice or skipped, nothing is read while hidden, and no timer is left', async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 30; seed++) await playHistory(seed)
})

async function playHistory(seed: number) {
  const random = seededRandom(seed * 7_919)
  const steps = sampleSteps(...Array.from({ length: 20 }, () => 'tool_call'), 'run_end')
  const pending: (() => void)[] = []
  const leaves: (() => void)[] = []
  let hiddenReads = 0
  const { client, cache, join } = watchRun((_agent, _run, afterId = 0) => {
    if (document.visibilityState === 'hidden') hiddenReads++
    // Pages overlap, as they would if the server counted `afterId` in.
    const events = steps.slice(Math.max(0, afterId - 1), afterId + Math.floor(random() * 5))
    return new Promise((resolve, reject) => {
      pending.push(() => (random() < 0.2 ? reject(new Error('offline')) : resolve({ events, nextCursor: null })))
    })
  })

  // Takes out a random entry and runs it, so answers may arrive in another order than their reads
  // went out. An empty list gives undefined, and the move does nothing.
  const runOne = (list: (() => void)[]) => list.splice(Math.floor(random() * list.length), 1)[0]?.()
  const answer = () => runOne(pending)
  const pass = () => vi.advanceTimersByTimeAsync(random() * 400)
  const moves = [
    ...[answer, answer, answer, pass, pass, pass],
    () => leaves.push(join(50 + random() * 200, random() * 5_000)),
    () => runOne(leaves),
    () => setPageHidden(random() < 0.4),
  ]
  const keptIds = () => keptSteps(cache, 'r')?.events.map(({ id }) => id) ?? []
  for (let step = 0; step < 120; step++) {
    await moves[Math.floor(random() * moves.length)]?.()
    // Lets the promises settle that the move has set off, so that the check sees their writes.
    await vi.advanceTimersByTimeAsync(0)
    // The ids must be 1, 2, 3 and so on: [1, 2, 4] would be a skipped step, [1, 2, 2] one kept
    // twice.
    expect([keptIds(), hiddenReads], `seed ${seed}`).toEqual([keptIds().map((_, index) => index + 1), 0])
  }

  for (const leave of leaves) leave()
  const atLeaving = keptIds()
  // Answers that come after the last screen has left must not change the copy.
  while (pending.length > 0) answer()
  await vi.advanceTimersByTimeAsync(0)
  expect(keptIds(), `seed ${seed}`).toEqual(atLeaving)
  // Drops the queries with any timers of their own, so that a timer still counted was left by a
  // watch.
  client.clear()
  await vi.advanceTimersByTimeAsync(0)
  expect(vi.getTimerCount(), `seed ${seed}`).toBe(0)
  // `afterEach` runs only after all the seeds, so each history has to show the page again for the
  // next.
  setPageHidden(false)
}
