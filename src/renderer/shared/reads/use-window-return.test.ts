/*
 * Checks the age limit of `useReadOnReturn` with a clock set by hand. The answer is noted at 0,
 * and the limit is exclusive: at 60,000 ms nothing is read, at 60,001 ms it is.
 */
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { INBOX_STALE_AFTER_MS, useReadOnReturn } from './use-window-return'

test.each([
  ['a return to the window', 'focus'],
  ['the network’s return', 'online'],
])('an answer is read again on %s, once it is a minute old', (_, event) => {
  // The hook subscribes to the bridge when it mounts, so this comes first.
  fakeBridge()
  const now = vi.spyOn(Date, 'now').mockReturnValue(0)
  const readAgain = vi.fn()
  renderHook(() => useReadOnReturn('answer', readAgain))
  now.mockReturnValue(INBOX_STALE_AFTER_MS)
  window.dispatchEvent(new Event(event))
  expect(readAgain).not.toHaveBeenCalled()
  now.mockReturnValue(INBOX_STALE_AFTER_MS + 1)
  window.dispatchEvent(new Event(event))
  expect(readAgain).toHaveBeenCalledOnce()
})
