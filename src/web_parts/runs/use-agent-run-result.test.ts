/*
 * Runs the hook on a fake clock against a server made of plain functions. The first tests change
 * `server.answer` between waits and check the phase that follows. The last one plays random
 * histories of presses, answers, waits and page switches, and checks three rules after them or at
 * each step. Time moves only through the timer calls, so every wait stands for an exact stretch of
 * polling.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FIRST_SEED } from '../../../tests/first-seed'
import { seededRandom } from '../../../tests/seeded-random'
import { setPageHidden } from '../../../tests/set-page-hidden'
import type { AgentRun } from './agent-run'
import { type LatestRuns, RunLatestFetchError, type RunQuery, type StartAcknowledgement } from './run-requests'
import { type AgentRunOptions, useAgentRunResult } from './use-agent-run-result'

const ACCEPTED = { ok: true, status: 202 }
const run = (id: string, more: Partial<AgentRun> = {}) => ({ id, source: 'manual', status: 'succeeded', ...more })
/**
 * Advances the clock inside `act`, so the answers that arrive on the way are rendered before the
 * next check.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

beforeEach(() => {
  // The clock starts at 0, which makes the times in the checks below plain numbers.
  vi.useFakeTimers({ now: 0 })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  setPageHidden(false)
  vi.useRealTimers()
})

/** The hook, on a server whose answer the test changes as it goes. */
function follow(options: Partial<AgentRunOptions> = {}) {
  // One object that the fetcher reads at each call, so a test can change the answer in the middle
  // of a follow. An `Error` as the answer is thrown.
  const server = { answer: null as LatestRuns | AgentRun | Error | null, queries: [] as RunQuery[] }
  async function fetcher(_agentId: string, query: RunQuery) {
    server.queries.push(query)
    if (server.answer instanceof Error) throw server.answer
    return server.answer
  }
  const dispatcher = async () => ACCEPTED
  // `options` comes last, so a test can replace the dispatcher given here.
  const { result } = renderHook(() => useAgentRunResult({ agentId: 'a', fetcher, dispatcher, ...options }))
  return { server, result, start: () => act(() => result.current.runNow()) }
}

test.each<[StartAcknowledgement, object]>([
  [
    { ok: false, status: 501 },
    { phase: 'idle', nonRunnable: true, result: null },
  ],
  [
    { ok: false, status: 409, error: 'run_in_progress' },
    { phase: 'notRun', runInProgress: true },
  ],
  [
    { ok: false, status: 409, error: 'other' },
    { phase: 'error', result: { errorCategory: 'our_side' } },
  ],
])('a start answered %o', async (answer, expected) => {
  const { result, start } = follow({ dispatcher: async () => answer })
  await start()
  expect(result.current).toMatchObject(expected)
})

test('without a baseline it asks by time, takes only a run by hand, and hands off at the ceiling', async () => {
  const { server, result, start } = follow({ spaceId: 's' })
  server.answer = new Error('offline')
  await start()
  // The reads before this one failed, so there is no earlier run to compare with. The query falls
  // back on the time of the start, which is 0 on this clock.
  const since = new Date(0).toISOString()
  expect(server.queries[2]).toEqual({ source: 'manual', since, spaceId: 's', includeInFlight: true })

  // A run by the schedule is newer than the start but isn't the one asked for, so the follow goes
  // on.
  server.answer = run('nightly', { source: 'schedule' })
  // 74 s is past the 30 s after which the wait counts as long, and just short of the 75 s ceiling.
  // The next 2 s cross it.
  await wait(74_000)
  expect(result.current.phase).toBe('runningLong')
  await wait(2_000)
  await act(() => result.current.checkAgain())
  // Checking again by hand finds only the scheduled run, so the phase stays, and no timer has been
  // set for another poll.
  expect([result.current.phase, vi.getTimerCount()]).toEqual(['handoff', 0])

  server.answer = run('ours', { status: 'failed' })
  await act(() => result.current.checkAgain())
  expect(result.current).toMatchObject({ phase: 'error', result: { id: 'ours' }, isCheckingAgain: false })
})

test('an agent that is gone ends the follow', async () => {
  const { server, result, start } = follow()
  await start()
  // This error ends the follow, where the plain `Error` in the test above let it go on.
  server.answer = new RunLatestFetchError(404)
  await wait(2_000)
  expect(result.current).toMatchObject({ phase: 'notRun', result: { notStartedReason: 'agent_missing' } })
})

test('a run in flight is adopted, stays let go until a return to the page, and can be queued behind', async () => {
  const { server, result, start } = follow({ followLiveRuns: true })
  // The start time lies ahead of the fake clock, so the elapsed time has to stop at 0 and not go
  // below it.
  server.answer = { run: null, inFlightRun: run('live', { status: 'running', startedAt: '2030-01-01T00:00:00Z' }) }
  await wait(16_000)
  expect(result.current).toMatchObject({ phase: 'running', inFlightRunId: 'live', elapsedMs: 0 })

  act(() => result.current.cancel())
  // The server still reports the live run for this whole minute, yet it isn't adopted again after
  // the cancel.
  await wait(60_000)
  expect(result.current.phase).toBe('idle')
  // Hiding and showing the page is the return that lets the run be adopted once more.
  setPageHidden(true)
  await act(async () => setPageHidden(false))
  expect(result.current.inFlightRunId).toBe('live')

  await start()
  // The run that was in the way has finished and is now the latest. It must not be taken for the
  // result of the start queued behind it.
  server.answer = { run: run('live'), inFlightRun: null }
  await wait(2_000)
  expect(result.current).toMatchObject({ phase: 'running', isQueued: true })
  server.answer = { run: run('ours'), inFlightRun: null }
  await wait(2_000)
  expect(result.current).toMatchObject({ phase: 'ready', isQueued: false, result: { id: 'ours' } })
})

test('in random histories no poll reads while hidden, no late answer shows, and no timer is left', async () => {
  // The seed is part of each failure message, so a failing history can be played again. Even seeds
  // also follow live runs.
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 30; seed++) await playHistory(seed)
})

async function playHistory(seed: number) {
  const random = seededRandom(seed * 7_919)
  const pending: (() => void)[] = []
  /** Counts the presses that make earlier answers late. Each run that is answered names the count it was asked under. */
  let presses = 0
  let isCheckingAgain = false
  let hiddenReads = 0

  const later = <Answer>(answer: Answer) =>
    new Promise<Answer>((resolve, reject) => {
      // Nothing settles by itself: a move has to pick the answer, which lets later answers
      // overtake earlier ones. Whether it fails is drawn when it settles.
      pending.push(() => (random() < 0.15 ? reject(new Error('offline')) : resolve(answer)))
    })
  function fetcher(_agentId: string, { includeInFlight }: RunQuery) {
    // Counts only reads that ask for runs in flight, made while the page is hidden and outside a
    // press of `checkAgain`, which may read at any time.
    if (includeInFlight && !isCheckingAgain && document.visibilityState === 'hidden') hiddenReads++
    const maybe = (status: string) => (random() < 0.3 ? run(`${presses}:${random() < 0.5}`, { status }) : null)
    return later({ run: maybe('succeeded'), inFlightRun: maybe('running') })
  }
  const dispatcher = () => later(random() < 0.8 ? ACCEPTED : { ok: false, status: 500 })
  // The short ceiling lets a history reach it within a few passes of up to 9 s.
  const options = { agentId: 'a', fetcher, dispatcher, followLiveRuns: seed % 2 === 0, capMs: 20_000 }
  const { result, unmount } = renderHook(() => useAgentRunResult(options))

  // With nothing pending, `splice` returns an empty array and the move does nothing.
  const answerOne = () => pending.splice(Math.floor(random() * pending.length), 1)[0]?.()
  const pass = () => vi.advanceTimersByTimeAsync(random() * 9_000)
  function press(name: 'runNow' | 'cancel') {
    presses++
    void result.current[name]()
  }
  function checkAgain() {
    // The flag covers only the part of `checkAgain` that runs before its first wait, so a read
    // made later still counts as a poll.
    isCheckingAgain = true
    void result.current.checkAgain()
    isCheckingAgain = false
  }
  // Ten moves with equal chances: half of them settle an answer, two let time pass, and the other
  // three are one each.
  const moves = [
    ...[answerOne, answerOne, answerOne, answerOne, answerOne, pass, pass, checkAgain],
    () => setPageHidden(random() < 0.4),
    () => press(random() < 0.7 ? 'runNow' : 'cancel'),
  ]
  for (let step = 0; step < 80; step++) {
    await act(async () => moves[Math.floor(random() * moves.length)]?.())
    const shownIds = [result.current.result?.id, result.current.inFlightRunId]
    // After a third press, an id such as `2:true` was asked for under the second press and must
    // not be shown.
    const lateIds = shownIds.filter((id) => id && !id.startsWith(`${presses}:`))
    expect({ lateIds, hiddenReads }, `seed ${seed}`).toEqual({ lateIds: [], hiddenReads: 0 })
  }
  unmount()
  // The answers still pending settle after the unmount, to show that none of them sets a new
  // timer.
  await act(async () => {
    for (const answer of pending.splice(0)) answer()
  })
  expect(vi.getTimerCount(), `seed ${seed}`).toBe(0)
  // The next seed runs within the same test, before `afterEach` could show the page again.
  setPageHidden(false)
}
