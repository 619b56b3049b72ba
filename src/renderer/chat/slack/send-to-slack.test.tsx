/*
 * Checks the dialog's ways of sending, how the channel store keeps workspaces apart, and how names
 * are made plain. The first test renders the dialog over a fake bridge. The second drives the
 * store directly and releases the answers one by one, so that one can arrive after the workspace
 * has changed.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { SendToSlackDialog } from './send-to-slack-dialog'
import { personDestination } from './slack-destinations'
import { createSlackChannels } from './slack-reads'

/**
 * Everybody has the id U1, which is also the label expected when nothing is left of a name.
 */
const person = (name: string) => ({ id: 'U1', name, displayName: null, hasPhoto: false })
const channels = (name: string) =>
  ({ status: 'ok', state: 'ok', channels: [{ id: name, name, isPrivate: true }], publicOnly: false }) as const

test('a pick outlasts typing, "@" hides the channels, and a refusal shows until the next key', async () => {
  const people = { status: 'ok', state: 'ok', people: [person('Noor Haddad')] } as const
  fakeBridge({ chat: { slackPeople: async () => people, slackChannels: async () => channels('tenders') } })
  // Refuses every request, so the dialog stays open with its error and a second send can be tried.
  const onSend = vi.fn(() => false)
  // The async `act` lets the reads settle before the first query.
  await act(async () => render(<SendToSlackDialog text="Hello" onClose={() => {}} onSend={onSend} />))
  const type = (value: string) => fireEvent.change(screen.getByRole('searchbox'), { target: { value } })
  // `getByRole` throws when nothing fits, so this line is itself a check that the channel is
  // listed.
  screen.getByRole('button', { name: /tenders/ })

  fireEvent.click(screen.getByRole('radio', { name: 'Noor Haddad' }))
  type('@ten')
  expect(screen.queryByRole('group')).toBeNull()
  fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Enter' })
  fireEvent.click(screen.getByRole('button', { name: 'Send to Noor Haddad' }))
  // Enter sent the typed name, and the button then sent the person picked before the typing.
  expect(onSend.mock.calls).toMatchObject([[{ label: '@ten' }], [{ where: expect.stringContaining('member id U1') }]])

  screen.getByRole('alert')
  type('#')
  expect(screen.queryByRole('alert')).toBeNull()
})

test('another workspace never sees the channels of the last, not even from a late answer', async () => {
  const bridge = fakeBridge()
  const store = createSlackChannels()
  store.keepOnly('first')
  store.readIfStale()
  await bridge.answer('chat.slackChannels', channels('private'))
  void store.readSlackChannels()
  void store.readSlackChannels()
  // One request from `readIfStale` and one more for the two calls after it: the second call
  // doesn't add its own while the first is running.
  expect(bridge.requests('chat.slackChannels')).toHaveLength(2)

  store.keepOnly('second')
  store.readIfStale()
  // Answers the request still open from the first workspace. The store must drop it and go on
  // waiting for its own.
  await bridge.answer('chat.slackChannels', channels('private'))
  expect(store.get().read).toEqual({ status: 'loading' })
  await bridge.answer('chat.slackChannels', channels('other'))
  expect(store.get().read).toEqual(channels('other'))
})

// Line breaks, brackets, "#" and the zero-width space go, and the gaps become single spaces. A
// name of nothing but signs gives the id. The last name has 82 characters and is cut to its first
// 79, with no space left at the end.
test.each([
  ['Noor\n\t(to #general)\u200b Haddad', 'Noor to general Haddad'],
  ['[ @ ]', 'U1'],
  [`${'x'.repeat(79)} yz`, 'x'.repeat(79)],
])('the name %j is written into a request as plain text', (name, label) => {
  expect(personDestination(person(name)).label).toBe(label)
})
