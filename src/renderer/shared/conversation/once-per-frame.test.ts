/*
 * Uses fake timers to decide when a frame passes, and counts how often `notify` runs.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { oncePerFrame } from './once-per-frame'

test('gathers calls until the next frame, unless one of them is urgent', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const notify = vi.fn()
  const { soon, now } = oncePerFrame(notify)
  soon()
  soon()
  expect(notify).not.toHaveBeenCalled()
  vi.advanceTimersToNextFrame()
  expect(notify).toHaveBeenCalledTimes(1)

  // `now` cancels the frame that `soon` had booked, so the count goes from 1 to 2, not 3.
  soon()
  now()
  vi.advanceTimersToNextFrame()
  expect(notify).toHaveBeenCalledTimes(2)
})
