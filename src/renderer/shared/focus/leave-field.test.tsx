/*
 * Pins down how `onBlur` and `onBlurCapture` differ when only the window loses the focus.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { leaveField } from './leave-field'

test('a look at another window reaches only onBlurCapture, and leaving the field after it reaches both', () => {
  const [onBlur, onBlurCapture] = [vi.fn(), vi.fn()]
  render(<input onBlur={onBlur} onBlurCapture={onBlurCapture} />)
  const field = screen.getByRole('textbox')
  act(() => field.focus())
  fireEvent.blur(field) // It is still the active element.
  expect([onBlur, onBlurCapture].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  // This time the field stops being the active element, so both counts rise by one: 0 to 1, and 1
  // to 2.
  act(() => leaveField(field))
  expect([onBlur, onBlurCapture].map(({ mock }) => mock.calls.length)).toEqual([1, 2])
})
