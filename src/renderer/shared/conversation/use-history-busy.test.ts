/*
 * Runs `useHistoryBusy` through the states of a read, and compares its answer right after the last
 * state with its answer a moment later.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useHistoryBusy } from './use-history-busy'

const LOADING = { isLoading: true, hasHistory: false }
const READY = { isLoading: false, hasHistory: true }
const NONE = { isLoading: false, hasHistory: false } // A failed read, or a new conversation.

// `busy` holds those two answers. A second read makes the log busy anew, while the first rows of a
// new conversation come after the opening moment has passed, and so are told.
test.each([
  { when: 'a history has come', steps: [LOADING, READY], busy: [true, false] },
  { when: 'it is shown again', steps: [READY], busy: [true, false] },
  { when: 'its read has failed', steps: [LOADING, NONE], busy: [false, false] },
  { when: 'a second try brings it', steps: [LOADING, NONE, LOADING, READY], busy: [true, false] },
  { when: 'a new conversation gets its first saved rows', steps: [NONE, READY], busy: [false, false] },
])('when $when, the log is busy at once and later: $busy', ({ steps, busy }) => {
  vi.useFakeTimers()
  // Longer than the 500 ms for which the hook stays busy, so one wait ends that moment.
  const wait = () => act(() => vi.advanceTimersByTime(600))
  const { result, rerender } = renderHook((step) => useHistoryBusy(step.isLoading, step.hasHistory), {
    initialProps: steps[0],
  })
  for (const step of steps.slice(1)) {
    wait()
    rerender(step)
  }
  // Read before the clock moves on, while the timer of the hook may still be running.
  const atOnce = result.current
  wait()
  expect([atOnce, result.current]).toEqual(busy)
})
