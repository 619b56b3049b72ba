import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { OWNERLESS_TASK } from '../sample-cards'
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
  await proposal.chooseAssignee('ann', 'Ann')
  expect(proposal.holdsInput()).toBe(true)
})
