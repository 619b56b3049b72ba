/*
 * Makes a part's first load fail and follows the error from `useLazyPart`, which throws it while
 * drawing, to the boundary's button and on to a second load that succeeds.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { test, vi } from 'vitest'
import { ErrorBoundary } from './error-boundary'
import { lazyPart, useLazyPart } from './lazy-part'

const load = vi.fn(async () => () => <p>The call</p>)
const part = lazyPart(load)
function Page() {
  const Part = useLazyPart(part)
  return Part && <Part />
}

test('a part whose file does not load is told as a fault, and can be asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Rejects one call only. `prefetch` stores nothing on a rejection, so the retry calls `load`
  // again and gets the component.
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
