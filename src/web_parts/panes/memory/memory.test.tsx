/*
 * Tests the memory pane and its review hook against a fake bridge, where each answer is given by
 * hand. That lets a test look at the list between a write and its answer, or answer a later
 * request first. The tests of the store's rules run the hook through `reviewOf`, and those about
 * focus and drafts render the pane.
 */
import { act, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { webJson } from '../../../bridge/web-answer'
import { KeptPagesProvider } from '../../../renderer/shared/reads/kept-pages'
import { setWorkWorkspace } from '../../../renderer/shared/unsent/begin-work'
import { CortexMemoryPane } from './cortex-memory-pane'
import { useMemoryReview } from './use-memory-review'

const PANE = 'cortex.paneRequest'
const AT = '2026-03-05T09:00:00.000Z'

/**
 * The id is also the content, so a card can be found by the same short name that `shown` gives.
 */
const learningOf = (id: string, reviewStatus = 'pending') => ({
  id,
  content: id,
  confidence: 'high',
  reviewStatus,
  createdAt: AT,
  updatedAt: AT,
})
/**
 * The counts put each learning under pending, whatever its own status.
 */
const learningList = (...learnings: object[]) =>
  webJson(200, { learnings, counts: { pending: learnings.length, approved: 0, rejected: 0 } })
const pendingList = (...ids: string[]) => learningList(...ids.map((id) => learningOf(id)))

async function reviewOf(...ids: string[]) {
  const bridge = fakeBridge()
  const { result } = renderHook(useMemoryReview)
  await bridge.answer(PANE, pendingList(...ids))
  await waitFor(() => expect(result.current.isLoading).toBe(false))
  // `shown` is a function because `result.current` is replaced at each render.
  return { bridge, result, shown: () => result.current.visible.map(({ id }) => id) }
}

test('a failed read is not an empty store, and a failed first fact keeps its text', async () => {
  const bridge = fakeBridge()
  render(<CortexMemoryPane canManageMemory />)
  await bridge.answer(PANE, { kind: 'unreachable' })
  await userEvent.click(await screen.findByRole('button', { name: 'Try again' }))
  // Answers the read that "Try again" started.
  await bridge.answer(PANE, pendingList())

  await userEvent.click(await screen.findByRole('button', { name: 'Add a fact' }))
  await userEvent.keyboard('We close at five{Tab}{Enter}')
  // The fact counts as verified before any answer has come.
  screen.getByRole('radio', { name: 'Verified 1' })
  await bridge.answer(PANE, webJson(500, {}))
  // The rollback empties the list again, while the form stays open because the write resolved
  // false.
  await screen.findByText('Nothing learned yet')
  screen.getByDisplayValue('We close at five')
})

test.each(['onApprove', 'deleteRow'] as const)('a refused %s puts the learning back in its place', async (write) => {
  const { bridge, result, shown } = await reviewOf('a', 'b', 'c')
  // The promise isn't awaited: it ends only after the answer that is given below.
  act(() => void result.current[write]('b'))
  // An approved learning leaves the pending filter and a deleted one leaves the list, so both look
  // alike here.
  expect(shown()).toEqual(['a', 'c'])
  await bridge.answer(PANE, webJson(403, {}))
  await waitFor(() => expect(shown()).toEqual(['a', 'b', 'c']))
  // After an approval the counts stood at 2 and 1, so the rollback has to move one back.
  expect(result.current.counts).toEqual({ pending: 3, approved: 0, rejected: 0 })
})

test.each([
  { when: 'landed', reviewStatus: 'approved', told: 'Fact verified.' },
  { when: 'may have been lost', reviewStatus: 'pending', told: /may or may not have been saved/ },
])('after a write without an answer the list is read, and tells that it $when', async ({ reviewStatus, told }) => {
  const { bridge, result, shown } = await reviewOf('a', 'b')
  act(() => void result.current.onApprove('a'))
  await bridge.answer(PANE, { kind: 'unreachable' })
  // The rollback comes first, so "a" is back before the list has been read again.
  await waitFor(() => expect(shown()).toEqual(['a', 'b']))
  // Answers that second read. Its status for "a" decides whether the write counts as made.
  await bridge.answer(PANE, learningList(learningOf('a', reviewStatus), learningOf('b')))
  await screen.findByText(told)
  expect(shown()).toEqual(reviewStatus === 'pending' ? ['a', 'b'] : ['b'])
})

test('a lost answer is looked up in the workspace of its write, also after another was chosen', async () => {
  // The chosen workspace is set outside the rendered tree, so it is reset for the tests that
  // follow.
  onTestFinished(() => setWorkWorkspace(null))
  setWorkWorkspace({ id: 'w1', name: 'One' })
  const { bridge, result } = await reviewOf('a')
  act(() => void result.current.deleteRow('a'))
  // The write began in "w1", and its lookup must keep to that.
  setWorkWorkspace({ id: 'w2', name: 'Two' })
  await bridge.answer(PANE, { kind: 'unreachable' })
  expect(bridge.requests(PANE).at(-1)).toMatchObject([{ method: 'GET', workspaceId: 'w1' }])
})

test('the focus goes from a reviewed card to the next one, and stays in the pane after the last', async () => {
  const bridge = fakeBridge()
  render(<CortexMemoryPane canManageMemory />)
  await bridge.answer(PANE, pendingList('a', 'b'))
  await screen.findByText('b')
  await userEvent.keyboard('{Tab}{Tab}{Enter}')
  // `getByRole` throws if there is more than one match, so this also shows that the first card is
  // gone.
  expect(document.activeElement).toBe(screen.getByRole('listitem'))
  await userEvent.keyboard('{Tab}{Enter}')
  expect(screen.getByTestId('cortex-memory-pane').contains(document.activeElement)).toBe(true)
})

test('an unsaved edit is still there after a look at another status', async () => {
  const bridge = fakeBridge()
  render(<CortexMemoryPane canManageMemory />)
  await bridge.answer(PANE, pendingList('a'))
  await userEvent.click(await screen.findByRole('button', { name: 'Edit' }))
  await userEvent.keyboard(' room')
  await userEvent.click(screen.getByRole('radio', { name: /^Verified/ }))
  // Moves within the radio group, from Verified back to Pending.
  await userEvent.keyboard('{ArrowLeft}')
  await screen.findByDisplayValue('a room')
  // The edit form that came back must not take the focus from the radio.
  expect(document.activeElement).toBe(screen.getByRole('radio', { name: /^Pending/ }))
})

test('a half-written fact is there again when the pane is', async () => {
  const bridge = fakeBridge()
  // The provider stays while the pane inside it goes and comes, so what is kept there outlasts the
  // pane.
  const shownIf = (isOpen: boolean) => (
    <KeptPagesProvider userId="maren">{isOpen && <CortexMemoryPane canManageMemory />}</KeptPagesProvider>
  )
  const { rerender } = render(shownIf(true))
  await bridge.answer(PANE, pendingList())
  await userEvent.click(await screen.findByRole('button', { name: 'Add a fact' }))
  await userEvent.keyboard('We close at')
  rerender(shownIf(false))
  rerender(shownIf(true))
  await bridge.answer(PANE, pendingList())
  await screen.findByDisplayValue('We close at')

  await userEvent.click(screen.getByRole('button', { name: 'Add fact' }))
  // The place of the write among the requests. The reads below come after it, so its answer has to
  // be aimed at this index, and -1 aims at the latest request.
  const sent = bridge.requests(PANE).length - 1
  rerender(shownIf(false))
  rerender(shownIf(true))
  await bridge.answer(PANE, pendingList(), -1)
  await screen.findByRole('button', { name: 'Add a fact' }) // Not the same text, to be added a second time.
  // The refusal reaches a form that is gone by now, and its text returns to the drafts.
  await bridge.answer(PANE, webJson(403, {}), sent)
  // Drafts open the form only at a mount, so the pane has to go and come once more.
  rerender(shownIf(false))
  rerender(shownIf(true))
  await bridge.answer(PANE, pendingList(), -1)
  await screen.findByDisplayValue('We close at')
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }))
  await screen.findByRole('button', { name: 'Add a fact' })
})

test('a list that was read before a write ended does not come back', async () => {
  const { bridge, result, shown } = await reviewOf('a', 'b')
  act(() => void result.current.onApprove('a'))
  act(() => void result.current.refetch())
  // Answers the write, which was sent before the read. The body holds no learning, so the
  // optimistic one stays.
  await bridge.answer(PANE, webJson(200, {}))
  await waitFor(() => expect(result.current.busyIds).toEqual([]))
  // This read began before the write was saved, so the store drops its list and reads again.
  await bridge.answer(PANE, pendingList('a', 'b'))
  expect(shown()).toEqual(['b'])
  // Tried until the repeated read has been sent and can be answered.
  await waitFor(() => bridge.answer(PANE, pendingList('b', 'c')))
  await waitFor(() => expect(shown()).toEqual(['b', 'c']))
})
