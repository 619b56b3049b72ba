import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { SHARE_COPY } from './share-copy'
import { ShareDialog } from './share-dialog'

test.each([
  ['a member of a space who is added again needs no advice', 'space', SHARE_COPY.addPeople, 'addMember', 0],
  [
    'a guest who is in the workspace already is better added as a member',
    'list',
    SHARE_COPY.guestEmailLabel,
    'inviteGuest',
    1,
  ],
] as const)('%s', async (_title, kind, field, operation, advice) => {
  const bridge = fakeBridge({ tasks: { listGuests: async () => ({ status: 'ok', guests: [] }) } })
  render(<ShareDialog scope={{ kind, id: 'place' }} isLead onClose={() => {}} />)
  await userEvent.type(await screen.findByLabelText(field), 'bo@example.com{Enter}')
  await bridge.answer(`tasks.${operation}`, { status: 'already-member' })
  expect(screen.queryAllByText(SHARE_COPY.alreadyInternal)).toHaveLength(advice)
  expect(screen.getByLabelText(field)).toMatchObject({ value: '' })
})

test('a refused address is back in its field, to be corrected', async () => {
  const bridge = fakeBridge()
  render(<ShareDialog scope={{ kind: 'space', id: 'place' }} isLead onClose={() => {}} />)
  await userEvent.type(await screen.findByLabelText(SHARE_COPY.addPeople), 'bo@exmaple.com{Enter}')
  await bridge.answer('tasks.addMember', { status: 'refused' })
  expect(screen.getByLabelText(SHARE_COPY.addPeople)).toMatchObject({ value: 'bo@exmaple.com' })
})

test.each([
  ['ok', 'viewer'],
  ['refused', 'lead'],
] as const)('a chosen role stays while it is saved, and after the answer “%s” it is %s', async (status, role) => {
  const bridge = fakeBridge()
  render(<ShareDialog scope={{ kind: 'space', id: 'place' }} isLead onClose={() => {}} />)
  const members = [{ userId: 'bo', name: 'Bo', email: null, role: 'lead' }]
  await bridge.answer('tasks.members', { status: 'ok', members })
  const field = screen.getByLabelText<HTMLSelectElement>(/^Role: Bo/)
  await userEvent.selectOptions(field, 'viewer')
  expect(field.value).toBe('viewer')
  await bridge.answer('tasks.setMemberRole', { status })
  expect(field.value).toBe(role)
})
