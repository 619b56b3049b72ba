/*
 * Runs `followTips` on fake timers to check how scrolling delays a tooltip that the focus asked
 * for, and hides one already shown.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { followTips } from './follow-tips'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a tooltip waits until the page has scrolled to the focus, and the next scroll hides it', () => {
  document.body.innerHTML = '<button data-tip="Only owners can change this.">Add</button>'
  const show = vi.fn()
  const stop = followTips(show)
  document.querySelector('button')?.focus()
  // These 50 frames last 800 ms, more than the 500 ms delay, yet nothing shows because each scroll
  // starts the wait again.
  for (let frame = 0; frame < 50; frame += 1) {
    document.dispatchEvent(new Event('scroll'))
    vi.advanceTimersByTime(16)
  }
  expect(show).not.toHaveBeenCalled()
  vi.advanceTimersByTime(500)
  expect(show).toHaveBeenLastCalledWith(expect.objectContaining({ text: 'Only owners can change this.' }))
  document.dispatchEvent(new Event('scroll'))
  vi.advanceTimersByTime(1000)
  expect(show).toHaveBeenLastCalledWith(null)
  stop()
})
