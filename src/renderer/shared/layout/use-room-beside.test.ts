/*
 * Joins the two hooks through the root element's style, where one writes a width and the other
 * reads it back as a number.
 */
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useRoomBeside, useRoomTakenBy } from './use-room-beside'

test('the room that one neighbour takes is known to the other, until it goes', () => {
  const { result } = renderHook(() => useRoomTakenBy('chats'))
  const chats = renderHook((width: number) => useRoomBeside('chats', width), { initialProps: 312 })
  expect(result.current).toBe(312)
  chats.rerender(624)
  expect(result.current).toBe(624)
  chats.unmount()
  // With the variable removed, `parseFloat` gives NaN, and `|| 0` turns that into no room.
  expect(result.current).toBe(0)
})
