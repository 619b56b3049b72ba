/*
 * Feeds the live rows hook a series of reads of one call and checks the merged text and the gap
 * flag after each.
 */
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallDetail, LiveLine } from '../../../bridge/calls/call-record'
import { useLiveRows } from './use-live-rows'

/**
 * The id comes from the order, so the same number in two reads is the same line.
 */
const lines = (...orders: number[]): LiveLine[] =>
  orders.map((order) => ({ id: `line-${order}`, order, speaker: null, startMs: null, text: String(order) }))

test('merges stored and live lines into one transcript, and keeps reporting a gap', () => {
  const read = (liveLines: readonly LiveLine[], liveLinesEarlierOmitted: boolean) =>
    ({ liveLines, liveLinesEarlierOmitted }) as CallDetail // Nothing else of it is read.
  const heard = lines(3, 4)
  const { result, rerender } = renderHook(({ call, polled }) => useLiveRows(call, polled), {
    initialProps: { call: read(lines(1, 2), false), polled: heard },
  })
  const said = () => result.current.rows.map(({ text }) => text).join(' ')
  expect(said()).toBe('1 2 3 4')

  rerender({ call: read(lines(4, 5), true), polled: heard })
  expect(said()).toBe('1 2 3 4 5')
  expect(result.current.earlierOmitted).toBe(false)

  rerender({ call: read(lines(9), true), polled: heard })
  expect(said()).toBe('1 2 3 4 5 9')
  expect(result.current.earlierOmitted).toBe(true)
  rerender({ call: read(lines(9, 10), false), polled: heard })
  expect(result.current.earlierOmitted).toBe(true)
})
