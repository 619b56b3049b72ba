/*
 * Drives a chat store through a fake bridge and checks what becomes of turns, drafts and staged
 * files when answers arrive in an awkward order. A store call sends a request that stays pending
 * until the test answers or fails it by name, so the order of those steps is the scenario. An
 * emitted `ended` piece frees the chat and reloads the list, and the list's answer can lead to a
 * new read of the thread.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { slackRequest } from '../../../bridge/chat/slack-request'
import { threadRow } from '../test-records'
import { entryOf } from './chat-desk'
import { type ChatStore, createChatStore } from './create-chat-store'
import { questionKey } from './create-kept-cards'
import { EMPTY_CHAT } from './open-chat'
import { stageFiles } from './staged-files'

let bridge: FakeBridge
let store: ChatStore
beforeEach(() => {
  bridge = fakeBridge()
  store = createChatStore(vemra.chat)
  // `follow` connects the emitted pieces to the store, so without it no turn would end. The stop
  // function it returns runs after the test, which keeps the list interval and the document
  // listener out of the next one.
  onTestFinished(store.follow())
  store.screenShows(true)
})

const chatOf = (key: string) => entryOf(store.getState().desk, key)?.chat ?? EMPTY_CHAT

/**
 * Answering with no rows means that the turns a test sees later are those it sent itself.
 */
async function openThread() {
  const key = store.pick(threadRow('t'), 'screen')
  await bridge.answer('chat.getThread', { status: 'ok', threadId: 't', webLink: null, title: null, rows: [] })
  return key
}

// The refused file is `plan`, and the `photo` after it is answered and saved. Once the thread is
// read again, the first case keeps just the `plan` turn and the second keeps none.
test.each([
  ['stays', { status: 'unavailable', retryAfterMs: null, created: null }, [{ files: [{ id: 'plan' }] }]],
  ['that is back in the box goes', { status: 'not-attached', fileName: null, reason: 'failed', created: null }, []],
] as const)('a refused file %s when another one is sent without words', async (_where, refusal, turns) => {
  const key = await openThread()
  async function sendFile(content: string) {
    const sent = bridge.requests('chat.start').length
    // Replaces what is staged, so a file that a refusal put back isn't sent along with the next
    // one.
    store.setFiles(
      key,
      () => stageFiles([], [new File([content], 'image.png', { type: 'image/png' })], () => content).files,
    )
    store.send(key, '')
    // The files are read before `chat.start` goes out, so the request isn't there yet when `send`
    // returns.
    await vi.waitFor(() => expect(bridge.requests('chat.start')).toHaveLength(sent + 1))
  }
  await sendFile('plan')
  await bridge.answer('chat.start', refusal)
  await sendFile('photo')
  await bridge.answer('chat.start', { status: 'streaming', threadId: 't', webLink: null })
  const requestId = chatOf(key).turns.at(-1)?.requestId ?? ''
  await bridge.emit('chat.onPiece', { requestId, seq: 0, piece: { kind: 'ended', reason: 'finished' } })

  const threads = [threadRow('t', { lastMessageAt: '2026-03-07T10:00:00Z' })]
  await bridge.answer('chat.listThreads', { status: 'ok', threads }, -1)
  const rows = [{ kind: 'question', id: 'q', text: '', createdAt: '', unanswered: false }] as const
  await bridge.answer('chat.getThread', { status: 'ok', threadId: 't', webLink: null, title: null, rows })
  expect(chatOf(key).turns).toMatchObject(turns)
})

test('a message that was stopped before it went out is back before what was typed since, but no card’s answer', async () => {
  const key = await openThread()
  const unsent = { status: 'cancelled', neverSent: true, created: null } as const
  store.send(key, 'Compare these plans')
  store.setDraft(key, 'Sorry')
  await bridge.answer('chat.start', unsent)
  // Sending emptied the box and "Sorry" was typed afterwards, so the returned message goes in
  // front of it.
  expect(chatOf(key)).toMatchObject({ draft: 'Compare these plans Sorry', turns: [] })
  store.answerCard(key, 'Yes', { toolCallId: 'plan', kind: 'yes_no', value: 'yes' })
  await bridge.answer('chat.answerCard', unsent)
  store.send(key, slackRequest('#tenders', 'Hello'), { keepDraft: true })
  await bridge.answer('chat.start', unsent)
  expect(chatOf(key)).toMatchObject({ draft: 'Compare these plans Sorry', turns: [] })
})

test('what was typed into a question goes into the box when another message answers it', async () => {
  const key = await openThread()
  for (const text of ['Lot 2 only', 'Balcony']) {
    const answer = { holdsInput: () => true, holdsText: () => true, typed: () => text }
    store.keptForCards('t').set(questionKey(text, 'text'), answer)
  }
  // The message contains "Balcony" but not "Lot 2 only", so just the latter is added after the
  // draft "And".
  store.send(key, 'Which one? Balcony 1?')
  store.setDraft(key, 'And')
  await bridge.answer('chat.start', { status: 'streaming', threadId: 't', webLink: null })
  expect(chatOf(key).draft).toBe('And Lot 2 only')
})

test('a card can be answered only once the running answer has ended', async () => {
  const key = await openThread()
  const answerCard = () => store.answerCard(key, 'Yes', { toolCallId: 'plan', kind: 'yes_no', value: 'yes' })
  store.send(key, 'Hello')
  await bridge.answer('chat.start', { status: 'streaming', threadId: 't', webLink: null })
  expect(answerCard()).toBe(false)
  const requestId = chatOf(key).turns.at(-1)?.requestId ?? ''
  await bridge.emit('chat.onPiece', { requestId, seq: 0, piece: { kind: 'ended', reason: 'finished' } })
  expect(answerCard()).toBe(true)
  expect(bridge.requests('chat.answerCard')).toHaveLength(1)
})

// The unanswered start leaves the closed chat with a running turn and no thread id. The missing id
// alone would let it be reopened, so the running turn has to rule it out.
test('"New chat" doesn’t open a closed chat that is still sending', () => {
  const key = store.newChat('float')
  store.send(key, 'Hello')
  store.close(key)
  expect(chatOf(store.newChat('float')).turns).toEqual([])
})

test('an answer that is in use stays when the earlier messages are there at last, until it is released', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const key = store.pick(threadRow('t'), 'screen')
  await bridge.fail('chat.getThread')
  store.send(key, 'Hello')
  await bridge.answer('chat.start', { status: 'streaming', threadId: 't', webLink: null })
  const requestId = chatOf(key).turns.at(-1)?.requestId ?? ''
  await bridge.emit('chat.onPiece', { requestId, seq: 0, piece: { kind: 'ended', reason: 'finished' } })
  const threads = [threadRow('t', { lastMessageAt: '2026-03-07T10:00:00Z' })]
  await bridge.answer('chat.listThreads', { status: 'ok', threads }, -1)

  const release = store.holdTurns(key)
  store.retryThread(key)
  const rows = [{ kind: 'question', id: 'q', text: 'Hello', createdAt: '', unanswered: false }] as const
  const history = { status: 'ok', threadId: 't', webLink: null, title: null, rows } as const
  await bridge.answer('chat.getThread', history)
  // The history already has "Hello", but the held turn still shows it, so the row is left out and
  // the message doesn't appear twice.
  expect(chatOf(key)).toMatchObject({ turns: [{ message: 'Hello' }], saved: { rows: [] } })
  // Releasing leads to another read of the thread, and its answer moves "Hello" from the turns to
  // the saved rows.
  release()
  await bridge.answer('chat.getThread', history)
  expect(chatOf(key)).toMatchObject({ turns: [], saved: { rows: [{ text: 'Hello' }] } })
})
