/*
 * Checks when the sheet may go on saying that the public link is off, by giving three different
 * answers to the same kind of change.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { SHARE_COPY } from './connections-copy'
import { TaskShareSheet } from './task-share-sheet'

test('what is said about the public link outlasts a refused change, but not one without an answer', async () => {
  const bridge = fakeBridge()
  render(<TaskShareSheet open taskId="t" people={[]} list={{ id: 'l', name: 'Hall' }} onClose={() => {}} />)
  // The order matters, as all three answers reach one open sheet: the first brings the text up,
  // the second must leave it, and the third must take it away.
  for (const [answer, isKnown] of [
    [{ status: 'ok', publicLink: false }, true],
    [{ status: 'refused' }, true],
    [{ status: 'unavailable', retryAfterMs: null, mayBeDone: true }, false],
  ] as const) {
    await userEvent.click(screen.getByRole('button', { name: SHARE_COPY.addList('Hall') }))
    await bridge.answer('tasks.share', answer)
    expect(screen.queryByText(SHARE_COPY.publicOff) !== null).toBe(isKnown)
  }
})
