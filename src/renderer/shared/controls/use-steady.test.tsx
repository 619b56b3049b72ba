/*
 * Drives `useSteady` through rerenders on fake timers, so that the test itself decides when the
 * hand has rested.
 */
import { act, fireEvent, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { useSteady } from './use-steady'

test('rows change at once, but keep their places until the hand rests', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  // The letter is a row's id and the digit its value: `c2` is a newer `c1`.
  const { result, rerender } = renderHook((rows: readonly string[]) => useSteady(rows, ([id = '']) => id), {
    initialProps: ['a1', 'b1', 'c1'],
  })
  fireEvent.pointerMove(document.body, { clientX: 100 })
  rerender(['d1', 'c2', 'a1'])
  expect(result.current).toEqual(['a1', 'b1', 'c2', 'd1'])
  // Not rested yet: below, `b1` still stands though it has gone from the rows.
  await act(() => vi.advanceTimersByTimeAsync(1_000))
  rerender(['d1', 'c3', 'a1'])
  expect(result.current).toEqual(['a1', 'b1', 'c3', 'd1'])
  await act(() => vi.advanceTimersByTimeAsync(1_000))
  expect(result.current).toEqual(['d1', 'c3', 'a1'])

  rerender(['a1', 'd1'])
  // No time passes here, only promises settle. Rows still held would read `d1`, `c3`, `a1`.
  await act(async () => {})
  expect(result.current, 'with the keyboard alone').toEqual(['a1', 'd1'])
})
