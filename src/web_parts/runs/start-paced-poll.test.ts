/*
 * Runs the paced poll on a fake clock and compares the exact times of its reads and ceilings. Each
 * test scripts what the reads find or when the page is hidden.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setPageHidden } from '../../../tests/set-page-hidden'
import { type PacedPollOptions, type ReadOutcome, startPacedPoll } from './start-paced-poll'

// Starting at 0 makes Date.now() the milliseconds since the test began, which the window's start
// of 0 relies on.
beforeEach(() => void vi.useFakeTimers({ now: 0 }))
afterEach(() => {
  setPageHidden(false)
  vi.useRealTimers()
})

/** A poll that ticks every millisecond, and the times of its reads and ceilings. */
function poll(options: Partial<PacedPollOptions>, outcomes: ReadOutcome[] = []) {
  const times = { reads: [] as number[], ceilings: [] as number[] }
  const stop = startPacedPoll({
    ...{ intervalMs: 1, baseTicksPerRead: 1, maxTicksPerRead: 1, oneReadAtATime: true, readImmediately: true },
    ...{ isCurrent: () => true, holdFullSpeed: () => false, now: Date.now },
    ...{ windowStartedAt: 0, ceilingMs: () => 100, reopenOnReturn: false },
    onCeiling: () => times.ceilings.push(Date.now()),
    async read() {
      times.reads.push(Date.now())
      return outcomes.shift() ?? 'unchanged'
    },
    ...options,
  })
  return { times, stop }
}

test('slows by one tick for each read that finds nothing, speeds up at a change, and stops when done', async () => {
  // The gap grows from 1 to 2 to 3 ticks and stays at that limit, giving reads at 0, 2, 5 and 8.
  // The change at 8 resets it to 1, hence 9.
  const { times } = poll({ maxTicksPerRead: 3 }, ['unchanged', 'failed', 'unchanged', 'changed', 'done'])
  await vi.advanceTimersByTimeAsync(50)
  expect(times.reads).toEqual([0, 2, 5, 8, 9])
  expect(vi.getTimerCount()).toBe(0)
})

test.each([
  [false, { reads: [0, 1, 21, 22], ceilings: [23] }],
  [true, { reads: [0, 1, 21, 22, 23], ceilings: [24] }],
])('hidden time is not spent (reopenOnReturn: %s), and the ceiling is told once', async (reopenOnReturn, expected) => {
  // Hidden from 1 to 21. Without reopening, 20 ms are deducted, so 3 ms are spent at 23; with it,
  // the window restarts at 21 and ends at 24.
  const { times, stop } = poll({ reopenOnReturn, ceilingMs: () => 3 })
  await vi.advanceTimersByTimeAsync(1)
  setPageHidden(true)
  await vi.advanceTimersByTimeAsync(20)
  setPageHidden(false)
  await vi.advanceTimersByTimeAsync(20)
  stop()
  expect(times).toEqual(expected)
})
