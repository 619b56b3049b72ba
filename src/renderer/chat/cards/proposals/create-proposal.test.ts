/*
 * Tests a proposal without any card, through its own methods and a fake bridge. Since nobody
 * subscribes, no card counts as on screen, and `holdsInput` depends on the form, the running
 * operation and the unconfirmed revision alone.
 */
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { allHandedOver } from '../../../shared/unsent/unsent-work'
import { useWebDecided } from '../../../shared/web/web-signals'
import { OWNERLESS_TASK, proposalAction, RECAP_BODY, slackAction } from '../sample-cards'
import { createProposal } from './create-proposal'

test('a proposal whose assignee was not confirmed is never forgotten, or it could be approved', async () => {
  fakeBridge({
    chat: {
      readAction: async () => ({ status: 'ok', action: OWNERLESS_TASK }),
      editAction: async () => ({ status: 'unavailable', retryAfterMs: null }),
    },
  })
  const proposal = createProposal(vemra.chat, 't', 'a')
  await proposal.refresh()
  expect(proposal.holdsInput()).toBe(false)
  // The read after the lost edit succeeds and the operation ends, so only the remembered revision
  // still holds the proposal.
  await proposal.chooseAssignee('ann', 'Ann')
  expect(proposal.holdsInput()).toBe(true)
})

test('words in an open form count as unsaved until the proposal is decided', async () => {
  // The fake read looks at this variable on every call, so a reassignment shows up at the next
  // refresh.
  let action = slackAction('Lot 1')
  fakeBridge({ chat: { readAction: async () => ({ status: 'ok', action }) } })
  const proposal = createProposal(vemra.chat, 't', 'a')
  await proposal.refresh()
  proposal.openSlackDraft()
  expect(proposal.holdsText()).toBe(false)
  const { form } = proposal.get()
  if (form.kind === 'draft') proposal.setForm({ ...form, text: 'Lot 1 only' })
  expect(proposal.holdsText()).toBe(true)
  // The form stays open with 'Lot 1 only' in it. The decided status alone makes those words count
  // as not needed.
  action = { ...action, status: 'applied' }
  await proposal.refresh()
  expect(proposal.holdsText()).toBe(false)
})

test('a quit waits for an approval from the press on, although the proposal is read first', async () => {
  const bridge = fakeBridge()
  const answer = { status: 'ok', action: proposalAction({ actionType: 'send_recap', body: RECAP_BODY }) } as const
  const proposal = createProposal(vemra.chat, 't', 'a')
  void proposal.refresh()
  await bridge.answer('chat.readAction', answer)
  void proposal.approve()
  let hasQuit = false
  void allHandedOver().then(() => {
    hasQuit = true
  })
  // This answers the check read, not the approval, which is now sent but still open. The quit has
  // to wait for that as well.
  await bridge.answer('chat.readAction', answer)
  expect(bridge.requests('chat.approveAction')).toHaveLength(1)
  expect(hasQuit).toBe(false)
})

test.each([
  ['also when its answer was lost', { mayBeDone: true }, 1],
  ['but not of one that never left', {}, 0],
] as const)('other screens are told of a decision, %s', async (_when, answer, times) => {
  const decided = vi.fn()
  renderHook(() => useWebDecided(decided))
  fakeBridge({
    chat: {
      readAction: async () => ({ status: 'ok', action: OWNERLESS_TASK }),
      rejectAction: async () => ({ status: 'unavailable', retryAfterMs: null, ...answer }),
    },
  })
  // A rejection needs no earlier read. Both rows read again afterwards, but only `mayBeDone` makes
  // it a decision that other screens hear of.
  await createProposal(vemra.chat, 't', 'a').reject(null)
  expect(decided).toHaveBeenCalledTimes(times)
})
