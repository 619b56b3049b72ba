/*
 * Tests the chat page through what a person sees and does, with a fake bridge in place of the
 * desktop side. openChats mounts the page in its providers and reports a ready workspace; the
 * tests then click, answer requests by hand and look at the rows or at the recorded requests.
 * Several tests change what listThreads returns and then fire visibilitychange, which makes the
 * list be read again. Those about order also depend on a pointer movement and on fake time.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import type { ReactNode } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import type { AuthUser } from '../../bridge/account/auth-state'
import type { DesktopApi } from '../../bridge/contract'
import { AgentFacesProvider } from '../shared/faces/agent-faces-provider'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { ChatBar } from './bar/chat-bar'
import { ChatPage } from './chat-page'
import { ChatProvider } from './chat-provider'
import { chatAgent, threadRow } from './test-records'

const MAREN = { id: 'maren', name: 'Maren', email: 'maren@example.com' } as AuthUser // What the page shows of her.
/**
 * Id and name are the same word, so a button can be found by the name alone.
 */
const OPTIONS = ['Hall', 'School'].map((name) => ({ id: name, name }))

/** Jsdom has none. */
class NoObserver {
  /**
   * Never calls back, so the code under test gets no sizes from it.
   */
  observe() {}
  disconnect() {}
}

type Chats = Pick<DesktopApi['chat'], 'listThreads' | 'listAgents'>

async function openChats(chat: Chats, bar: ReactNode = null) {
  vi.stubGlobal('ResizeObserver', NoObserver)
  const bridge = fakeBridge({ chat })
  // The page and the bar are siblings inside the providers. Rendering this frame with null in
  // place of the page takes the page away and keeps the providers mounted, which is what leave()
  // does.
  const frame = (page: ReactNode) => (
    <KeptPagesProvider userId={MAREN.id}>
      <AgentFacesProvider listAgents={chat.listAgents} epoch="">
        <ChatProvider userId={MAREN.id}>
          {page}
          {bar}
        </ChatProvider>
      </AgentFacesProvider>
    </KeptPagesProvider>
  )
  const { rerender } = render(frame(<ChatPage user={MAREN} />))
  // Lets promises that are already settled reach the components before the workspace state
  // arrives.
  await act(async () => {})
  await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: null, options: OPTIONS })
  return { bridge, leave: () => rerender(frame(null)) }
}

test('somebody who has to choose a workspace is asked to, and isn’t told that reads failed', async () => {
  // Keeps the warnings about the refused reads out of the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const refused = async () => ({ status: 'needs-workspace', workspaces: OPTIONS }) as const
  await openChats({ listThreads: refused, listAgents: refused })
  // getByRole throws when nothing matches, so this line is itself the check that the choice is
  // offered.
  screen.getByRole('button', { name: 'School' })
  expect(screen.queryByRole('button', { name: 'Try again' })).toBeNull()
})

/** With an agent, Nova, who has a chat. */
function openChatsWithNova() {
  const agents = [chatAgent('lead', true), chatAgent('Nova')]
  const old = threadRow('old', { agentId: 'Nova', agentName: 'Nova', lastMessageAt: '2026-03-01T10:00:00Z' })
  return openChats({
    listThreads: async () => ({ status: 'ok', threads: [old] }),
    listAgents: async () => ({ status: 'ok', agents, severalAgents: false }),
  })
}

test('an agent whose chat was just deleted starts a new one', async () => {
  const { bridge } = await openChatsWithNova()
  fireEvent.contextMenu(screen.getByRole('button', { name: /^Nova/ }))
  fireEvent.click(screen.getByRole('menuitem', { name: /^Delete/ }))
  // The same row is clicked after the deletion. One createThread request shows that it began a new
  // chat and didn't try to open the deleted one.
  await act(async () => fireEvent.click(screen.getByRole('button', { name: /^Nova/ })))
  expect(bridge.requests('chat.createThread')).toHaveLength(1)
})

test('a chat whose messages couldn’t be read is read again once the network is back, also behind another area', async () => {
  const { bridge, leave } = await openChatsWithNova()
  fireEvent.click(screen.getByRole('button', { name: /^Nova/ }))
  // Answers the first read with a failure. The two requests expected at the end are this one and
  // the repeat.
  await bridge.answer('chat.getThread', { status: 'unavailable', retryAfterMs: null })
  screen.getByRole('button', { name: 'Try again' })
  // The page is gone before the network returns, so the second read has to come from something
  // that outlives it.
  leave()
  fireEvent(window, new Event('online'))
  expect(bridge.requests('chat.getThread')).toHaveLength(2)
})

test('a long chat shows its newest messages first, and then all', async () => {
  // Only the timeouts are faked. Promises run as usual, so awaiting act still lets answers
  // through.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { bridge } = await openChatsWithNova()
  fireEvent.click(screen.getByRole('button', { name: /^Nova/ }))
  // A hundred answers, numbered 0 to 99 from oldest to newest. All share one time, so only their
  // place in the array tells them apart.
  const rows = Array.from({ length: 100 }, (_, at) => ({
    kind: 'answer' as const,
    id: `${at}`,
    markdown: `Message ${at}.`,
    tools: [],
    nextSteps: [],
    createdAt: '2026-03-01T10:00:00Z',
  }))
  await bridge.answer('chat.getThread', { status: 'ok', threadId: 'old', webLink: null, title: 'Old', rows })
  screen.getByText('Message 99.')
  expect(screen.queryByText('Message 0.')).toBeNull()
  // Each pass runs just the timers waiting at that moment. Any that they set in turn wait for the
  // next pass, hence several rounds, each in its own act so that React can render in between.
  for (let step = 0; step < 5; step++) await act(async () => void vi.runOnlyPendingTimers())
  screen.getByText('Message 0.')
})

test('the chats keep their order while a hand moves anywhere, and take the new one once it rests', async () => {
  // The performance clock is faked along with the timeouts, so both move together when time is
  // advanced.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  let ids = ['First', 'Second']
  let novas = ['Monday', 'Tuesday']
  let clients = ['Hall', 'Foyer']
  const people = [{ userId: 'ada', name: 'Ada' }]
  // Built anew on every read from the three variables, so assigning to them changes what the next
  // read returns.
  const listed = () => [
    ...ids.map((id) => threadRow(id, { people })),
    ...clients.map((id) => threadRow(`For ${id}`, { people, client: { id, name: id, colour: null } })),
    ...novas.map((id) => threadRow(id, { agentId: 'Nova', agentName: 'Nova' })),
  ]
  const { bridge } = await openChats({
    listThreads: async () => ({ status: 'ok', threads: listed() }),
    listAgents: async () => ({ status: 'ok', agents: [chatAgent('Nova')], severalAgents: false }),
  })
  const chats = screen.getByRole('list', { name: 'Chats' })
  // Reduces each row to its title. A row with none of these titles would give undefined and fail
  // the comparison, so this also checks that no other row is in the list.
  const shown = () => [...chats.children].map((row) => row.textContent?.match(/New|First|Second/)?.[0])
  const forClients = () => screen.getAllByText(/^For \w+$/).map(({ textContent }) => textContent)
  // The movement comes before the new order is read. Without it the hand would count as resting,
  // and the rows could move at once.
  fireEvent.pointerMove(document.body, { clientX: 500 })
  ids = ['New', 'Second', 'First']
  novas = ['Tuesday', 'Monday']
  clients = ['Foyer', 'Hall']
  await act(async () => void document.dispatchEvent(new Event('visibilitychange')))
  // The read returned New, Second, First. The rows already shown hold their places and the unknown
  // one joins at the end, while the client groups keep their order too.
  expect([shown(), forClients()]).toEqual([
    ['First', 'Second', 'New'],
    ['For Hall', 'For Foyer'],
  ])
  fireEvent.click(screen.getByRole('button', { name: /^Nova/ }))
  expect(bridge.requests('chat.getThread')).toEqual([['Tuesday']]) // An agent's newest chat opens all the same.
  // No further movement happens in these two seconds, so the hand comes to rest and the order last
  // read is taken over.
  await act(() => vi.advanceTimersByTimeAsync(2_000))
  expect(shown()).toEqual(ids)
})

test('a chat that was begun here keeps its own row until the hand rests, or until it is closed', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  // The one name serves as thread id, person's id and person's name, so the row can be recognised
  // by it.
  const withPerson = (id: string) => threadRow(id, { people: [{ userId: id, name: id }] })
  let threads = [threadRow('Earlier'), withPerson('Ada')]
  const { bridge } = await openChats(
    {
      listThreads: async () => ({ status: 'ok', threads }),
      listAgents: async () => ({ status: 'ok', agents: [chatAgent('Lead', true)], severalAgents: false }),
    },
    <ChatBar viewerId={MAREN.id} />,
  )
  const column = screen.getByRole('region', { name: 'Chats' })
  const chats = () =>
    [...within(column).getByRole('list', { name: 'Chats' }).children].map(
      (row) => row.textContent?.match(/Ada|Bo/)?.[0],
    )
  await act(async () => fireEvent.click(within(column).getByRole('button', { name: 'New chat' })))
  // The thread gets its id only with this answer. From here on Bo is a chat begun in this window,
  // before any list has named it.
  await bridge.answer('chat.createThread', { status: 'created', threadId: 'Bo', webLink: null })

  fireEvent.pointerMove(document.body, { clientX: 900 })
  threads = [withPerson('Bo'), ...threads]
  await act(async () => void document.dispatchEvent(new Event('visibilitychange')))
  // Bo stands first although the hand has just moved. A row merely discovered by the read would
  // have joined behind Ada, as in the test before.
  expect(chats()).toEqual(['Bo', 'Ada'])
  await act(async () => fireEvent.click(screen.getByRole('button', { name: /^Close / })))
  // No time has passed, so the hand still counts as moving. With the chat closed, Bo loses its own
  // row and takes the place of a newcomer, after Ada.
  expect(chats()).toEqual(['Ada', 'Bo'])
})

test('on the return to a workspace, an agent’s row opens its newest chat, also while the list is being read', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const withNova = (id: string) => threadRow(id, { agentId: 'Nova', agentName: 'Nova' })
  const client = { id: 'opera', name: 'Opera', colour: null }
  const seats = threadRow('Seats', { client, people: [{ userId: 'ada', name: 'Ada' }] })
  // Newest first: the first of Nova's threads is the one her row is expected to open.
  let threads = [withNova('Older'), withNova('Oldest'), seats]
  let isSlow = false
  const { bridge } = await openChats({
    async listThreads() {
      // Waits on a faked timeout, so a slow read stays unfinished until the test advances the
      // clock by a second.
      if (isSlow) await new Promise((resolve) => setTimeout(resolve, 1_000))
      return { status: 'ok', threads }
    },
    listAgents: async () => ({ status: 'ok', agents: [chatAgent('Nova')], severalAgents: false }),
  })
  const [hall = null, school = null] = OPTIONS
  const choose = (chosen: typeof hall) =>
    bridge.emit('workspace.onStateChanged', { status: 'ready', chosen, options: OPTIONS })
  /** Begins a message there, or the next chat would take its place. */
  async function open(name: RegExp) {
    await act(async () => fireEvent.click(screen.getByRole('button', { name })))
    fireEvent.change(screen.getByRole('textbox', { name: 'Message' }), { target: { value: 'Wait' } })
    // The heading of the conversation names the chat that really opened, which the row's own label
    // wouldn't prove.
    return within(screen.getByRole('region', { name: 'Conversation' })).getByRole('heading').textContent
  }

  await choose(hall)
  expect(await open(/^Nova/)).toBe('Older')
  const inHall = [withNova('Newest'), ...threads]
  threads = inHall
  await act(async () => void document.dispatchEvent(new Event('visibilitychange')))
  expect(await open(/^Nova/)).toBe('Newest')
  // Leaves Nova's chat for another one, so that her row isn't the open one when the workspace
  // changes.
  await open(/^Seats/)

  // The other workspace has no chats, so its read empties the list before the return.
  threads = []
  await choose(school)
  fireEvent.pointerMove(document.body, { clientX: 700 })
  threads = inHall
  isSlow = true
  await choose(hall)
  // The slow read is still waiting here, so the right chat has to be found without its result.
  expect(await open(/^Nova/)).toBe('Newest')
  await act(() => vi.advanceTimersByTimeAsync(1_000))
  // Now the read has finished. Its arrival while the hand was moving must not bring back an older
  // chat, and Seats must still stand under its client.
  expect(await open(/^Nova/)).toBe('Newest')
  within(screen.getByRole('list', { name: 'Opera' })).getByRole('button', { name: /^Seats/ })
})
