/*
 * Tests the timing of tooltips and toasts on fake timers, so that a limit can be checked to the
 * millisecond. `wait` advances the clock inside `act`, which applies the state updates of the
 * timers before the next assertion.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Toast } from './toast'
import { WindowOverlays } from './window-overlays'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms))
const tip = () => screen.queryByRole('tooltip')?.textContent

test('a tooltip is delayed, shows at once on the next button, and hides on a press', () => {
  render(
    <>
      <button type="button" data-tip="Search">
        s
      </button>
      <button type="button" data-tip="Close">
        c
      </button>
      <p data-tip-cut>Short text</p>
      <WindowOverlays />
    </>,
  )
  const moveTo = (text: string) => fireEvent.pointerOver(screen.getByText(text))
  moveTo('s')
  // The delay is 500 ms: nothing after 499, the tooltip after one more.
  wait(499)
  expect(tip()).toBeUndefined()
  wait(1)
  expect(tip()).toBe('Search')
  moveTo('c')
  expect(tip()).toBe('Close')
  fireEvent.pointerDown(screen.getByText('c'))
  wait(1_000)
  expect(tip()).toBeUndefined()
  moveTo('Short text') // Not cut off.
  wait(1_000)
  expect(tip()).toBeUndefined()
})

function Notes({ undo }: { undo?: () => void }) {
  const [shown, setShown] = useState(true)
  // Without `undo` this is undefined, and the toast gets the 5 s of a plain message instead of 8
  // s.
  const action = undo && { label: 'Undo', run: undo }
  return shown && <Toast text="Task deleted" action={action} onClose={() => setShown(false)} />
}
const toast = () => screen.queryByText('Task deleted')

test('a toast times out, later when it has an action, and never while hovered', () => {
  render(<Notes />)
  wait(5_000)
  expect(toast()).toBeNull()

  const undo = vi.fn()
  render(<Notes undo={undo} />)
  wait(7_999)
  // One millisecond before the 8 s are up. React derives `onPointerEnter` from `pointerover`, and
  // the pause clears the timer.
  fireEvent.pointerOver(screen.getByText('Task deleted'))
  wait(20_000)
  fireEvent.click(screen.getByText('Undo'))
  expect(undo).toHaveBeenCalledOnce()
  expect(toast()).toBeNull()
})
