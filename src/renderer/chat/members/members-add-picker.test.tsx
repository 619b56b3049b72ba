/*
 * Drives the add picker as a user would, with one agent that starts out picked and one person who
 * can be added. Each test ticks or un-ticks, submits, and checks which callbacks ran and with
 * what.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { chatAgent } from '../test-records'
import { MembersAddPicker } from './members-add-picker'

const ADA = { userId: 'u', displayName: 'Ada Byron', email: 'countess@example.com' }

function openPicker() {
  const actions = { pick: vi.fn(), onAddPeople: vi.fn(async () => {}), onClose: vi.fn() }
  // The id has to equal the listed agent's id, or its box would not start ticked and the first
  // click would tick it.
  const picked = { agentId: 'Survey', name: 'Survey' }
  render(
    <MembersAddPicker
      open
      addable={{ status: 'ready', people: [ADA] }}
      agents={{ status: 'ready', noneText: '', agents: [chatAgent('Survey')], picked, pick: actions.pick, reload() {} }}
      onAddPeople={actions.onAddPeople}
      onClose={actions.onClose}
      onRetryPeople={() => {}}
      returnFocus={() => {}}
    />,
  )
  return actions
}

test('un-ticking the picked agent and pressing Add clears the pick', async () => {
  const { pick, onClose } = openPicker()
  await userEvent.click(screen.getByRole('checkbox', { name: 'Survey' }))
  await userEvent.click(screen.getByRole('button', { name: 'Add' }))
  expect(pick).toHaveBeenCalledExactlyOnceWith(null)
  expect(onClose).toHaveBeenCalled()
})

test('finds a person by their address, and Enter submits only from a tick box', async () => {
  const { pick, onAddPeople, onClose } = openPicker()
  await userEvent.type(screen.getByRole('searchbox'), 'countess{Enter}')
  expect(onClose).not.toHaveBeenCalled()
  fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'ArrowDown', isComposing: true })
  // The search has hidden the agent, so the first arrow press lands on Ada's box. The second finds
  // no further stop and leaves the focus there, then Space ticks and Enter submits.
  await userEvent.keyboard('{ArrowDown}{ArrowDown} {Enter}')
  expect(onAddPeople).toHaveBeenCalledExactlyOnceWith([ADA])
  expect(pick).not.toHaveBeenCalled()
})
