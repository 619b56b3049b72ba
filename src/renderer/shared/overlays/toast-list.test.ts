/*
 * Runs the module-level toast list without mounting a component: `setToastPlace` plays the part of
 * the frame, and the toasts are read back from the live region.
 */
import { act, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { setToastPlace, toastsFromHere } from './toast-list'

// The list outlives a test. Null has no user, so leaving a signed-in person dismisses the toasts
// that are left.
afterEach(() => act(() => setToastPlace(null)))

const at = (userId: string, workspaceName: string) => ({ userId, workspaceName, scope: userId + workspaceName })
const shown = () => [...screen.getByRole('status').children].map(({ textContent }) => textContent)

test('an outcome names its workspace after a change, and never shows to another person', () => {
  setToastPlace(at('maren', 'Tidewell'))
  const { showToast } = toastsFromHere()
  act(() => void showToast({ message: '“Budget” wasn’t saved.' }))
  // Same person, so nothing is dismissed or rendered, and this call needs no `act`.
  setToastPlace(at('maren', 'Quiet Schools'))
  act(() => void showToast({ message: '“Quote” wasn’t saved.' }))
  expect(shown()).toEqual(['“Budget” wasn’t saved.', 'Tidewell: “Quote” wasn’t saved.'])

  act(() => setToastPlace('signed-out'))
  const leaving = toastsFromHere() // By a screen that unmounts with the frame.
  act(() => setToastPlace(at('priya', 'Quiet Schools')))
  act(() => {
    showToast({ message: '“Salaries” wasn’t saved.' })
    leaving.showToast({ message: '“Salaries” wasn’t saved.' })
  })
  expect(shown()).toEqual([])
})
