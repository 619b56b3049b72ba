/*
 * Checks that a failed load surfaces as a render error and that retrying loads again.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { test, vi } from 'vitest'
import { ErrorBoundary } from './error-boundary'
import { lazyComponent } from './lazy-component'

const load = vi.fn(async () => () => <p>The call</p>)
const Page = lazyComponent(load)

test('a chunk that fails to load reaches the error boundary, and can be retried', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Only the first call fails. The failure isn't remembered, so the page mounted by the retry
  // calls `load` again and gets the component.
  load.mockRejectedValueOnce(new Error('No such file'))
  render(
    <ErrorBoundary
      fallback={(retry) => (
        <button type="button" onClick={retry}>
          Try again
        </button>
      )}
    >
      <Page />
    </ErrorBoundary>,
  )
  fireEvent.click(await screen.findByRole('button', { name: 'Try again' }))
  await screen.findByText('The call')
})
