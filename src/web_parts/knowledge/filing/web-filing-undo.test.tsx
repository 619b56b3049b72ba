/*
 * Presses the undo button against a fake bridge that answers 409 `visibility_widens`, and checks
 * which bodies are posted and what the person reads.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { webJson } from '../../../bridge/web-answer'
import { WebFilingUndo } from './web-filing-undo'

const WIDENS = webJson(409, { error: 'visibility_widens' })
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))

// Both presses of Undo post an empty body, and Cancel posts nothing. 'Undo anyway' posts the
// confirmation, which meets the same 409: now a failure message has to appear, not a second
// question.
test('only a confirmed undo may widen access, and the question is asked once', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge({ cortex: { paneRequest: async () => WIDENS } })
  render(<WebFilingUndo actionId="00000000-0000-4000-8000-000000000001" undone={false} />)
  await press('Undo')
  await press('Cancel')
  await press('Undo')
  await press('Undo anyway')
  await screen.findByText(/^Couldn't undo this filing/)
  const bodies = bridge.requests('cortex.paneRequest').map(([{ body }]) => JSON.parse(body ?? 'null'))
  expect(bodies).toEqual([{}, {}, { confirmVisibilityChange: true }])
})

test('a question that nobody is there to answer leaves a note', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const { unmount } = render(<WebFilingUndo actionId="00000000-0000-4000-8000-000000000001" undone={false} />)
  await press('Undo')
  unmount()
  // The answer comes after the unmount, so no dialog can open, and the refusal has to end up in a
  // message instead.
  await bridge.answer('cortex.paneRequest', WIDENS)
  await screen.findByText(/^Couldn't undo this filing/)
})
