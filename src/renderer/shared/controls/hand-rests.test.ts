/*
 * Walks a fake clock past a series of hand movements and checks when the promise resolves. The
 * module keeps the last movement between calls, so the case without any movement has to come
 * first.
 */
import { fireEvent } from '@testing-library/react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { handRests } from './hand-rests'

beforeEach(() => {
  // `performance` is faked too, because the wait is worked out from `performance.now()`, which
  // must advance together with the timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
})

test('the hand rests 2 s after it last moved, pressed elsewhere or turned the wheel, and at once without one', async () => {
  const onRest = vi.fn()
  const restsAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    return onRest.mock.calls.length > 0
  }
  void handRests().then(onRest)
  expect(await restsAfter(0)).toBe(true)

  onRest.mockClear()
  // Counted from this move, rest is due at 2000 ms. The press at 1900 puts it off to 3900, and the
  // wheel at 3800 to 5800. The 3 px tremble at 5700 changes nothing, so 100 ms more are enough.
  fireEvent.pointerMove(document.body, { clientX: 100, clientY: 100 })
  void handRests().then(onRest)
  expect(await restsAfter(1_900)).toBe(false)
  fireEvent.pointerDown(document.body, { clientX: 100, clientY: 140, pointerType: 'touch' })
  expect(await restsAfter(1_900)).toBe(false)
  fireEvent.wheel(document.body)
  expect(await restsAfter(1_900)).toBe(false)
  fireEvent.pointerMove(document.body, { clientX: 103, clientY: 140 }) // It only trembles.
  expect(await restsAfter(100)).toBe(true)
})
