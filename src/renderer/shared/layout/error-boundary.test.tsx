/*
 * Renders a part that throws beside a healthy sibling, then repairs it and retries through the
 * fallback's button.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ErrorBoundary } from './error-boundary'

let isBroken = true
function Part() {
  if (isBroken) throw new Error('No such call')
  return <p>The call</p>
}

test('an error leaves siblings mounted, and can be retried', () => {
  // Without `onError` the boundary logs the caught error to the console, which would clutter the
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  render(
    <>
      <p>The strip</p>
      <ErrorBoundary
        fallback={(retry) => (
          <button type="button" onClick={retry}>
            Try again
          </button>
        )}
      >
        <Part />
      </ErrorBoundary>
    </>,
  )
  expect(screen.getByText('The strip')).toBeDefined()
  // Must come before the click, or the retry would throw again.
  isBroken = false
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  expect(screen.getByText('The call')).toBeDefined()
})
