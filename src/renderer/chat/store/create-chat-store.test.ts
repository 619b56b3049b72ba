/*
 * Drives a whole chat store as the screen would and plays the other side of the bridge by hand.
 * Each test gets a fresh fake bridge and store. A request stays out until the test answers it, so
 * the test decides which answer comes late, gets lost or is overtaken, and can look at the store
 * in between. The checks read the desk, the tabs and the list from `getState`, or the requests
 * that the bridge recorded. Small helpers bring a chat to a known start: an open thread, an
 * answered message or staged files.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { StreamPiece } from '../../../bridge/answers/stream-piece'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { slackRequest } from '../../../bridge/chat/slack-request'
import { setWorkWorkspace } from '../../shared/unsent/begin-work'
import { cardAnswersSent } from '../cards/card-answers-sent'
import { askCard } from '../cards/sample-cards'
import { threadRow } from '../test-records'
import { entryOf, hasWaitingDraft } from './chat-desk'
import { type ChatStore, createChatStore } from './create-chat-store'
import { EMPTY_CHAT } from './open-chat'
import { stageFiles } from './staged-files'

let bridge: FakeBridge
let store: ChatStore
let stop: () => void
beforeEach(() => {
  // The wait of a replaced delete offer runs on `setTimeout` and `Date.now`, so a test can pass
  // its eight seconds at once.
  vi.useFakeTimers()
  // A refused list read is logged as a warning, which tests here bring about on purpose.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  localStorage.clear()
  bridge = fakeBridge()
  store = createChatStore(vemra.chat)
  stop = store.follow()
  store.screenShows(true)
})
afterEach(() => {
  stop()
  // The chosen workspace is kept outside the store, so a new store alone wouldn't reset it for the
  // next test.
  setWorkWorkspace(null)
  vi.useRealTimers()
})

const TIDEWELL = { id: 'tidewell', name: 'Tidewell' }
const SCHOOLS = { id: 'schools', name: 'Quiet Schools' }
/**
 * The shared setting changes first. What the store reads through `chosenWorkspace` while it
 * handles the second call is then already the new workspace.
 */
function choose(workspace: typeof TIDEWELL) {
  setWorkWorkspace(workspace)
  store.workspaceChosen(workspace.id)
}
/**
 * One entry for each tab, in the order of the tabs: null for a chat of the chosen workspace,
 * otherwise the name of its own.
 */
const elsewhere = () => store.getState().tabs.map((tab) => tab.elsewhere)

/**
 * A key that the desk doesn't find gives the empty chat instead of undefined. Tests that must know
 * whether a chat is still there look at `tabs` or `desk.closed`.
 */
const chatOf = (key: string) => entryOf(store.getState().desk, key)?.chat ?? EMPTY_CHAT
/**
 * The text is also the id, so two questions with the same words in one history would share an id.
 */
const question = (text: string): AskRow => ({ kind: 'question', id: text, text, createdAt: '', unanswered: false })
const reply = (markdown: string): AskRow => ({
  ...{ kind: 'answer', id: markdown, markdown, tools: [], nextSteps: [], createdAt: '' },
})
const history = (...rows: AskRow[]) => ({ status: 'ok', threadId: 't', webLink: null, title: null, rows }) as const

/**
 * The -1 answers the newest list request. An older one can stay out meanwhile, which the test of
 * overtaken reads depends on.
 */
async function list(...threads: ReturnType<typeof threadRow>[]) {
  store.reloadList()
  await bridge.answer('chat.listThreads', { status: 'ok', threads }, -1)
}

/**
 * Gives a chat on thread `t` that has loaded and holds no messages. The row is listed first, so a
 * later `list` call can show the same thread as changed.
 */
async function openThread() {
  await list(threadRow('t'))
  const key = store.pick(threadRow('t'), 'screen')
  await bridge.answer('chat.getThread', history())
  return key
}

/**
 * Plays the answer to the newest message: first the start is accepted, then each piece arrives
 * under the request id of the chat's last turn. It answers `chat.start` only, so a card's answer
 * has to be played by hand.
 */
async function answerWith(key: string, ...pieces: StreamPiece[]) {
  const requestId = chatOf(key).turns.at(-1)?.requestId ?? ''
  await bridge.answer('chat.start', { status: 'streaming', threadId: 't', webLink: null })
  for (const piece of pieces) await bridge.emit('chat.onPiece', { requestId, seq: 0, piece })
}

describe('sending', () => {
  test('only the message that makes the thread names the agent and the model', async () => {
    const key = store.newChat('screen')
    store.setDraftModel(key, 'deep')
    // Blanks alone are no message. Empty text does go out when files are staged, as the tests for
    // files show.
    expect(store.send(key, '  ')).toBe(false)
    store.send(key, ' Hello ')
    await answerWith(key, { kind: 'ended', reason: 'finished' })
    store.send(key, 'More')
    // The first request has null for its thread. Its answer brings `t`, so the second goes there
    // and carries no options. The blanks around "Hello" are gone.
    expect(bridge.requests('chat.start')).toEqual([
      [null, expect.any(String), 'Hello', { modelId: 'deep', workspaceId: '' }],
      ['t', expect.any(String), 'More'],
    ])
  })

  // The draft shows whether sending again is harmless. It comes back where the message surely
  // didn't arrive, and stays empty after `unavailable`, when the message may have arrived and a
  // second try could double it.
  test.each<[ChatStart, { draft: string; threadId: string | null }]>([
    [
      { status: 'not-sent', created: null },
      { draft: 'Hello', threadId: 't' },
    ],
    [
      { status: 'unavailable', retryAfterMs: null, created: null },
      { draft: '', threadId: 't' },
    ],
    [
      { status: 'not-found', created: null },
      { draft: 'Hello', threadId: null },
    ],
    [
      { status: 'model-not-set', created: { threadId: 'NEW', webLink: null } },
      { draft: 'Hello', threadId: 'new' },
    ],
  ])('after %o the chat is %o', async (answer, expected) => {
    // The chat starts out on `t`, so null in the table means that it has let go of a thread that
    // wasn't found, and `t` that it has kept it.
    const key = await openThread()
    store.send(key, 'Hello')
    await bridge.answer('chat.start', answer)
    expect(chatOf(key)).toMatchObject({
      ...expected,
      turns: [{ phase: 'ended', refusal: { text: expect.any(String) } }],
    })
  })

  test('a broken answer keeps its text through a catch-up, and its question shows once', async () => {
    const key = await openThread()
    store.send(key, 'Hello')
    await answerWith(key, { kind: 'text', messageId: 'm', delta: 'Half' }, { kind: 'ended', reason: 'broken' })
    // A later `lastMessageAt` in the list is what makes the store read the open thread again.
    // Without it there would be no `chat.getThread` to answer below.
    await list(threadRow('t', { lastMessageAt: '2026-03-07T10:00:00Z' }))
    await bridge.answer('chat.getThread', history(question('Earlier'), question('Hello')))
    // The read brings both questions, but "Hello" is still held by its turn together with the half
    // answer. Only "Earlier" becomes a saved row, or "Hello" would show twice.
    expect(chatOf(key)).toMatchObject({ saved: { rows: [{ text: 'Earlier' }] }, turns: [{ message: 'Hello' }] })
  })

  // Three turns stand before the catch-up: "Lost", the refused "Hello" and the answered "Hello".
  // The history holds one "Hello", which takes the place of both turns with those words. Nothing
  // in it matches "Lost", so that turn stays as the only trace of the message.
  test('a refused message that is sent again shows once, and one that never arrived stays', async () => {
    const key = await openThread()
    store.send(key, 'Lost')
    await bridge.answer('chat.start', { status: 'unavailable', retryAfterMs: null, created: null })
    store.send(key, 'Hello')
    await bridge.answer('chat.start', { status: 'not-sent', created: null })
    store.send(key, 'Hello')
    await answerWith(key, { kind: 'ended', reason: 'finished' })
    await list(threadRow('t', { lastMessageAt: '2026-03-07T10:00:00Z' }))
    await bridge.answer('chat.getThread', history(question('Hello')))
    expect(chatOf(key)).toMatchObject({ turns: [{ message: 'Lost' }], saved: { rows: [{ text: 'Hello' }] } })
  })

  test('an answer that is in use becomes a saved row only once it is released', async () => {
    const key = await openThread()
    store.send(key, 'Hello')
    await answerWith(key, { kind: 'ended', reason: 'finished' })
    await list(threadRow('t', { lastMessageAt: '2026-03-07T10:00:00Z' }))
    // The hold is taken while the read is out, so it must count when the answer arrives and not
    // when the read began.
    const release = store.holdTurns(key)
    await bridge.answer('chat.getThread', history(question('Hello')))
    expect(chatOf(key).turns).toHaveLength(1)
    release()
    // Releasing the turn leads to another read, since the earlier one was answered while the turn
    // was held. Only this second answer turns it into a saved row.
    await bridge.answer('chat.getThread', history(question('Hello')))
    expect(chatOf(key)).toMatchObject({ turns: [], saved: { rows: [{ text: 'Hello' }] } })
  })

  test('an unsent draft comes back, once, when its closed chat is opened again', async () => {
    const first = await openThread()
    store.setDraft(first, 'Half a thought')
    store.close(first)
    const second = await openThread()
    expect(chatOf(second).draft).toBe('Half a thought')
    // Clearing the draft that came back and closing again shows that it was handed over and not
    // copied: a copy left behind would turn up in the third chat.
    store.setDraft(second, '')
    store.close(second)
    expect(chatOf(await openThread()).draft).toBe('')
  })

  // Each card needs its `tool-start` before its `tool-card`, so three cards make six pieces. The
  // steps that follow try in turn what must not close a card: a refusal, a thrown error, an
  // unconfirmed answer and a request to Slack.
  test('a card’s answer closes that card, and a typed message all that are still open', async () => {
    const key = await openThread()
    const cards = ['a', 'b', 'c'].flatMap((toolCallId): StreamPiece[] => [
      { kind: 'tool-start', toolCallId, name: 'ask_card' },
      { kind: 'tool-card', toolCallId, card: askCard({ toolCallId }) },
    ])
    store.send(key, 'Ask me')
    await answerWith(key, ...cards, { kind: 'ended', reason: 'finished' })
    store.answerCard(key, 'Refused', { toolCallId: 'b', kind: 'yes_no', value: 'yes' })
    await bridge.answer('chat.answerCard', { status: 'card-answer-refused', created: null })
    // The words of a pressed card don't move to the composer when they are refused, unlike those
    // of a typed message.
    expect(chatOf(key).draft).toBe('')
    vi.spyOn(console, 'error').mockImplementation(() => {})
    store.answerCard(key, 'Thrown', { toolCallId: 'c', kind: 'yes_no', value: 'yes' })
    await bridge.fail('chat.answerCard')
    // Card `a` is answered twice. The unconfirmed "no" doesn't count, so the card can still take
    // the "Yes" that is accepted next.
    store.answerCard(key, 'Unconfirmed', { toolCallId: 'a', kind: 'yes_no', value: 'no' })
    await bridge.answer('chat.answerCard', { status: 'unavailable', retryAfterMs: null, created: null })
    store.answerCard(key, 'Yes', { toolCallId: 'a', kind: 'yes_no', value: 'yes' })
    await bridge.answer('chat.answerCard', { status: 'streaming', threadId: 't', webLink: null })
    // The last turn is now that of the card's answer, and its pieces must carry that turn's
    // request id.
    const requestId = chatOf(key).turns.at(-1)?.requestId ?? ''
    await bridge.emit('chat.onPiece', { requestId, seq: 0, piece: { kind: 'ended', reason: 'finished' } })
    store.send(key, slackRequest('#tenders', 'Hello'), { keepDraft: true })
    await answerWith(key, { kind: 'ended', reason: 'finished' })
    store.send(key, 'Typed')
    // `a` keeps its own answer. `b` and `c` were still open when "Typed" was sent, and its text
    // closes both, although the start of that message has had no answer yet.
    expect(Object.fromEntries(cardAnswersSent(chatOf(key)))).toEqual({ a: 'Yes', b: 'Typed', c: 'Typed' })
  })
})

describe('the desk', () => {
  // Of the windows `a` to `e`, the last four stay open. Losing a window doesn't close the chat, so
  // there are still five tabs.
  test('a fifth window closes the oldest, whose tab stays', () => {
    const keys = [...'abcde'].map((id) => store.pick(threadRow(id), 'float'))
    expect(store.getState().desk.floating).toEqual(keys.slice(1))
    expect(store.getState().tabs).toHaveLength(5)
  })

  // `a` gives way to `b`, which then gets a draft. `c` opens beside it and gives way when `b` is
  // picked again. `b` never left the desk, so it isn't read a second time: the requests are `a`,
  // `b`, `c`.
  test('a chat that was only looked at gives way, and one with a draft stays', () => {
    store.pick(threadRow('a'), 'screen')
    store.setDraft(store.pick(threadRow('b'), 'screen'), 'Half a thought')
    store.pick(threadRow('c'), 'screen')
    store.pick(threadRow('b'), 'screen')
    expect(store.getState().tabs.map(({ threadId }) => threadId)).toEqual(['b'])
    expect(bridge.requests('chat.getThread').flat()).toEqual(['a', 'b', 'c'])
  })

  test('after many chats, the first ones hold no messages until they are shown again', async () => {
    const ids = Array.from({ length: 30 }, (_, at) => `t${at}`)
    const keys: string[] = []
    for (const id of ids) {
      keys.push(store.pick(threadRow(id), 'float'))
      // Each history is answered before the next chat opens, so every chat has held its messages
      // once, and a `loading` one further down must have dropped them.
      await bridge.answer('chat.getThread', history(question(id)), -1)
    }
    const [first = '', ...others] = keys
    // Twenty chats keep their messages, so of 30 the first ten have none. Their keys and threads
    // stay, which is enough to load them again.
    expect(keys.filter((key) => chatOf(key).saved?.status === 'loading')).toEqual(keys.slice(0, 10))
    store.show(first, 'float')
    await bridge.answer('chat.getThread', history(question('t0')), -1)
    expect(chatOf(first)).toMatchObject({ threadId: 't0', saved: { rows: [{ text: 't0' }] } })
    // The first chat is loaded again and counts among the twenty, so one of the others has dropped
    // its messages: 19 are left.
    expect(others.filter((key) => chatOf(key).saved?.status === 'ready')).toHaveLength(19)
  })

  test('a blank chat is used again, and the draft of a closed one goes to the next', () => {
    const key = store.newChat('float')
    expect(store.newChat('screen')).toBe(key)
    store.setDraft(key, 'Half a thought')
    store.close(key)
    // It has no agent, just like a blank chat. `withOthers` alone sets it apart, and has to keep
    // the waiting draft out of a conversation that others read.
    const withIdris = { agentName: null, agentId: null, workspace: TIDEWELL, people: [], withOthers: true }
    const shared = store.openStarted({ ...withIdris, conversation: { threadId: 'shared', webLink: null } }, 'float')
    expect(chatOf(shared).draft).toBe('')
    expect(chatOf(store.newChat('float')).draft).toBe('Half a thought')
  })
})

describe('the list', () => {
  test('the newest read wins, a failure keeps the list, and another workspace clears it', async () => {
    store.reloadList()
    await list(threadRow('new'))
    // The older read gets its empty answer after the newer one. Its number is no longer the
    // newest, so the list isn't emptied.
    await bridge.answer('chat.listThreads', { status: 'ok', threads: [] }, 0)
    document.dispatchEvent(new Event('visibilitychange')) // Somebody comes back to the window.
    await bridge.answer('chat.listThreads', { status: 'forbidden' })
    // The failed read leaves the threads in place and only marks them. After a change of workspace
    // they would be the wrong ones, so there the list goes back to `loading` at once.
    expect(store.getState().list).toMatchObject({ threads: [{ threadId: 'new' }], refreshFailed: true })
    choose(SCHOOLS)
    expect(store.getState().list).toEqual({ status: 'loading' })
  })

  test('in another workspace, a chat without a thread keeps its draft but not its agent or model', () => {
    const key = store.newChat('float')
    store.setDraft(key, 'Hello')
    store.setHandoff(key, { agentId: 'survey', name: 'Survey' })
    store.setDraftModel(key, 'deep')
    choose(SCHOOLS)
    // The words are the person's own and fit anywhere. The agent and the model were picked in the
    // workspace that was left.
    expect(chatOf(key)).toMatchObject({ draft: 'Hello', handoff: null, draftModel: null })
  })

  test('a chat stays with the workspace in which it was begun, however late its thread comes', async () => {
    choose(TIDEWELL)
    const key = store.newChat('float')
    store.send(key, 'For Tidewell')
    choose(SCHOOLS)
    expect(elsewhere()).toEqual(['Tidewell'])
    // The refusal leaves the chat without a thread, so the next message would have to make one,
    // and the chosen workspace is no longer the chat's own.
    await bridge.answer('chat.start', { status: 'not-provisioned', created: null }) // It would start anew.
    store.setDraft(key, 'For Tidewell')
    // The store refuses before it asks the bridge, so the count of requests stays at one, and a
    // notice in the chat tells why.
    expect(store.send(key, 'For Tidewell')).toBe(false)
    expect(bridge.requests('chat.start')).toHaveLength(1)
    expect(chatOf(key).notices).toHaveLength(1)
    // Back in the chat's own workspace the reason is gone: the notice goes with it, and the same
    // words can be sent.
    choose(TIDEWELL)
    expect(chatOf(key).notices).toEqual([])
    expect(store.send(key, 'For Tidewell')).toBe(true)
  })

  test('a read that was out during a rename does not undo it', async () => {
    await list(threadRow('t'))
    // This read is out before the rename and is answered after it, with the old title. The patch
    // of the rename raises the number of the newest read, so the late answer is dropped.
    store.reloadList()
    void store.renameChat('t', 'Mine')
    await bridge.answer('chat.renameThread', { status: 'renamed', title: 'Mine' })
    await bridge.answer('chat.listThreads', { status: 'ok', threads: [threadRow('t')] })
    expect(store.getState().list).toMatchObject({ threads: [{ title: 'Mine' }] })
  })

  test('a rename whose answer was lost is looked up, and never called a failure for certain', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    // `mayBeDone` is what leads to a second look at the thread. The plain `unavailable` in the
    // delete test below has no such look and counts as a failure.
    const lost = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const
    await list(threadRow('t'))
    const saved = store.renameChat('t', 'Mine')
    await bridge.answer('chat.renameThread', lost)
    // The thread already has the title that was asked for, so the lost answer is taken as
    // `renamed`, and the list changes as after a normal one.
    await bridge.answer('chat.getThread', { ...history(), title: 'Mine' })
    expect(await saved).toMatchObject({ status: 'renamed' })
    expect(store.getState().list).toMatchObject({ threads: [{ title: 'Mine' }] })

    const unknown = store.renameChat('t', 'Ours')
    await bridge.answer('chat.renameThread', lost)
    // When the second look fails as well, neither outcome is known, and the caller gets
    // `not-known` along with the answer.
    await bridge.fail('chat.getThread')
    expect(await unknown).toMatchObject({ found: 'not-known' })
  })

  test('a delete is sent when its offer ends, and never after an undo or a sign-out', async () => {
    store.deleteChat('replaced', 'A')
    // This offer replaces that of A, which now goes on by a timer of its own. The undo takes back
    // B alone.
    store.deleteChat('undone', 'B')
    store.undoDelete()
    store.confirmDelete() // The toast closes.
    expect(bridge.requests('chat.deleteThread')).toEqual([])
    // The clock hasn't moved since the first offer, so its timer has the full 8,000 ms to go.
    await vi.advanceTimersByTimeAsync(8_000)
    await bridge.answer('chat.deleteThread', { status: 'unavailable', retryAfterMs: null })
    expect(store.getState()).toMatchObject({ hidden: [], deleteNote: { text: expect.stringContaining('A') } })

    store.deleteChat('lost', 'L')
    store.confirmDelete()
    await bridge.answer('chat.deleteThread', { status: 'unavailable', retryAfterMs: null, mayBeDone: true })
    // The thread can't be found, so the lost delete did happen. No note is made for L, and the one
    // about A is left as it was.
    await bridge.answer('chat.getThread', { status: 'not-found' })
    expect(store.getState().deleteNote?.text).not.toContain('L')

    store.deleteChat('first', 'C')
    store.deleteChat('second', 'D')
    // `first` waits for its timer and `second` for its toast. Stopping clears the timer, so a
    // minute later neither was sent.
    stop()
    await vi.advanceTimersByTimeAsync(60_000)
    expect(bridge.requests('chat.deleteThread').flat()).toEqual(['replaced', 'lost'])
  })
})

describe('files', () => {
  const csv = (name: string, content = 'a,b') => new File([content], name)
  const marks = (key: string) => chatOf(key).files.map(({ file, failed }) => [file.name, failed])

  function chatWith(...files: File[]) {
    // Files are read before the message goes out, and that reading doesn't move with the fake
    // clock.
    vi.useRealTimers()
    const key = store.newChat('screen')
    store.setFiles(key, (staged) => stageFiles(staged, files, () => crypto.randomUUID()).files)
    return key
  }
  // The request appears only once the files have been read, so the tests wait for it before they
  // answer.
  const started = (count: number) => vi.waitFor(() => expect(bridge.requests('chat.start')).toHaveLength(count), 10_000)

  test('a refused file brings the message back, marked, and the next try uses the thread that was made', async () => {
    const key = chatWith(csv('a.csv'), csv('b.csv'))
    store.send(key, 'Both')
    await started(1)
    const created = { threadId: 't', webLink: null }
    await bridge.answer('chat.start', { status: 'not-attached', fileName: 'b.csv', reason: 'failed', created })
    expect(chatOf(key).draft).toBe('Both')
    // Only the file that was named is marked. Both stay staged, so the next try can carry them
    // again.
    expect(marks(key)).toEqual([
      ['a.csv', false],
      ['b.csv', true],
    ])

    expect(store.send(key, '')).toBe(true)
    await started(2)
    // The thread came with the refusal in `created`. Sending to it, and not to null, keeps the
    // second try from making another thread.
    expect(bridge.requests('chat.start')[1]).toMatchObject(['t', expect.any(String), '', { files: { length: 2 } }])
  })

  test('nothing is sent when a file can’t be read, when Stop comes while files are read, or with a hand-off', async () => {
    const gone = Object.assign(csv('gone.csv'), { arrayBuffer: () => Promise.reject(new Error('Not found')) })
    const unreadable = chatWith(gone)
    store.send(unreadable, '')
    // The reading fails after `send` has returned, so the mark has to be waited for.
    await expect.poll(() => marks(unreadable)).toEqual([['gone.csv', true]])

    const stopped = chatWith(csv('a.csv'))
    store.send(stopped, 'Hello')
    store.stop(stopped)
    // The message never left, so its turn goes away, and words and file return to the composer.
    // The text has a space after it here, which it lacks after a refusal.
    await expect.poll(() => chatOf(stopped)).toMatchObject({ turns: [], draft: 'Hello ', files: [{}] })

    const handedOff = chatWith(csv('a.csv'))
    store.setHandoff(handedOff, { agentId: 'a', name: 'Survey' })
    // Files can't go along with a hand-off, so this is turned down at once, before any of them is
    // read.
    expect(store.send(handedOff, 'Yours')).toBe(false)
    expect(bridge.requests('chat.start')).toEqual([])
  })
})

describe('a closed chat', () => {
  test.each<[string, ChatStart | null, object]>([
    ['is on its way', null, { draft: '', turns: [{ message: 'Hello', phase: 'sending' }] }],
    ['was refused', { status: 'not-sent', created: null }, { draft: 'Hello' }],
    [
      'may have arrived',
      { status: 'unavailable', retryAfterMs: null, created: null },
      { draft: '', turns: [{ message: 'Hello', phase: 'ended' }] },
    ],
  ])('still has its message when that %s', async (_, answer, expected) => {
    const key = await openThread()
    store.send(key, 'Hello')
    // The chat closes while its message is still out, so the answer finds no tab to show itself
    // in.
    store.close(key)
    if (answer) {
      await bridge.answer('chat.start', answer)
      // With the chat off the screen, the person learns of the trouble from a message on the page
      // that names the chat.
      expect(document.body.textContent).toContain('“New chat”: ')
    }
    // The trouble doesn't reopen the chat by itself. What it held comes back when its thread is
    // picked.
    expect(store.getState().tabs).toEqual([])
    expect(chatOf(store.pick(threadRow('t'), 'screen'))).toMatchObject(expected)
  })

  test('is let go once its message was answered, or once its thread is deleted', async () => {
    const answered = await openThread()
    store.send(answered, 'Hello')
    store.close(answered)
    await bridge.answer('chat.start', { status: 'streaming', threadId: 't', webLink: null })
    // The closed chat has left the tabs but not the desk. The id is read before the last piece,
    // which lets the chat go.
    const requestId = store.getState().desk.closed[0]?.chat.turns[0]?.requestId ?? ''
    await bridge.emit('chat.onPiece', { requestId, seq: 0, piece: { kind: 'ended', reason: 'finished' } })
    expect(store.getState().desk.closed).toEqual([])

    store.setDraft(await openThread(), 'Half a thought')
    // A card can hold unsent input too. This stands in for one, so the check below covers both the
    // draft and the card.
    store.keptForCards('t').set('a', { holdsInput: () => true, holdsText: () => true })
    store.deleteChat('t', 'T')
    store.confirmDelete()
    await bridge.answer('chat.deleteThread', { status: 'deleted' })
    expect(store.holdsText()).toBe(false)
  })

  test('is let go once a message whose answer was lost turns out to have arrived', async () => {
    const key = await openThread()
    store.send(key, 'Hello')
    store.close(key)
    await bridge.answer('chat.start', { status: 'unavailable', retryAfterMs: null, created: null })
    // While nobody knows whether the message arrived, it counts as unsent text, although the
    // composer is empty.
    expect(hasWaitingDraft(store.getState().desk)).toBe(true)
    await list(threadRow('t', { lastMessageAt: '2026-03-05T09:00:00Z' }))
    // The question in the history proves that it arrived, so the closed chat has nothing left to
    // keep.
    await bridge.answer('chat.getThread', history(question('Hello'), reply('Hi')), -1)
    expect(store.getState().desk.closed).toEqual([])
  })

  test.each<[string, ChatStart | null, object]>([
    ['a draft', null, { draft: 'Hello', turns: [] }],
    ['a refused message', { status: 'not-sent', created: null }, { draft: 'Hello' }],
    ['words that are still being dictated', null, { draft: 'Hello', turns: [] }],
    ['a message that was never sent', { status: 'cancelled', neverSent: true, created: null }, { draft: 'Hello ' }],
    ['a message that may arrive yet', { status: 'cancelled', created: null }, { draft: '', turns: [{}] }],
  ])('that the list lacks, because nothing was said in it, comes back with %s', async (what, answer, expected) => {
    choose(TIDEWELL)
    void store.startWith(null, () => false)
    await bridge.answer('chat.createThread', { status: 'created', threadId: 'new', webLink: null })
    const key = store.getState().desk.shown ?? ''
    // The chat as it was when dictation began. The words that come after the close are handed in
    // with this record.
    const fresh = chatOf(key)
    const isDictated = what.endsWith('dictated')
    if (!isDictated) store.setDraft(key, 'Hello')
    if (answer) store.send(key, 'Hello')
    if (answer) await bridge.answer('chat.start', answer)
    store.close(key)
    if (isDictated) store.changeDraft(key, () => 'Hello', fresh)
    // The list comes back without the thread, so the chat can only be found through what the desk
    // has kept.
    await list()
    void store.startWith(null, () => true)
    // The same key is back as a tab, but isn't shown, since the person has gone on by now. One
    // `chat.createThread` in all proves that the old chat was used again.
    expect(store.getState()).toMatchObject({ desk: { shown: null }, tabs: [{ key }] })
    expect(chatOf(key)).toMatchObject({ threadId: 'new', ...expected })
    expect(bridge.requests('chat.createThread')).toHaveLength(1)
  })

  test('without a thread comes back with the next chat with the manager alone, in its own workspace', async () => {
    choose(TIDEWELL)
    const key = store.newChat('float')
    store.send(key, 'For Tidewell')
    store.close(key)
    await bridge.answer('chat.start', { status: 'not-started' })
    choose(SCHOOLS)
    // The waiting words belong to Tidewell, so a blank chat in another workspace must not get
    // them.
    expect(chatOf(store.newChat('float')).draft).toBe('')
    choose(TIDEWELL)
    const who = { agentName: null, agentId: null, workspace: TIDEWELL }
    const conversation = { threadId: 'shared', webLink: null }
    const shared = store.openStarted({ ...who, conversation, people: [], withOthers: true }, 'float')
    expect(chatOf(shared).draft).toBe('')
    // No `chat.createThread` is answered here, and the call still finishes, because the closed
    // chat itself is opened again.
    await store.startWith(null, () => false)
    expect(store.getState().focus).toMatchObject({ key })
    expect(chatOf(key).draft).toBe('For Tidewell')
  })
})

test('a request to Slack leaves the composer as it is', async () => {
  const key = await openThread()
  store.setDraft(key, 'Half a thought')
  store.setFiles(key, () => stageFiles([], [new File(['x'], 'plan.csv')], () => 'id').files)
  store.send(key, 'Post this', { keepDraft: true })
  // The staged file isn't sent along: the request has no options, and its turn lists no files.
  expect(bridge.requests('chat.start')).toEqual([['t', expect.any(String), 'Post this']])
  expect(chatOf(key)).toMatchObject({ draft: 'Half a thought', files: [{}], turns: [{ files: [] }] })
})

test('"New chat" uses an unused chat again, but never one to which a colleague was added', async () => {
  const startNew = () => void store.startWith(null, () => false)
  startNew()
  await bridge.answer('chat.createThread', { status: 'created', threadId: 'first', webLink: null })
  startNew()
  expect(bridge.requests('chat.createThread')).toHaveLength(1)
  // This request is never answered. Asking for a colleague is enough to make the chat unfit for
  // use as a new one.
  void store.addMembers('first', [{ userId: 'idris', displayName: 'Idris', email: null }])
  startNew()
  await bridge.answer('chat.createThread', { status: 'created', threadId: 'second', webLink: null })

  // Here the colleague is known from the list alone, and the store must heed that as well: the
  // next call makes a third thread.
  await list(threadRow('second', { people: [{ userId: 'ada', name: 'Ada' }] })) // Added somewhere else.
  startNew()
  expect(bridge.requests('chat.createThread')).toHaveLength(3)
})

// Each row has one reason not to take over the screen. In the first the person has gone on in the
// same workspace; in the second only the workspace has changed, so the new chat also names the one
// it belongs to.
test.each([
  { what: 'somebody who has gone on', hasGoneOn: true, chooses: TIDEWELL, named: null },
  { what: 'another workspace', hasGoneOn: false, chooses: SCHOOLS, named: 'Tidewell' },
])('a new chat that comes late doesn’t interrupt $what', async ({ hasGoneOn, chooses, named }) => {
  choose(TIDEWELL)
  const key = await openThread()
  store.setDraft(key, 'Dear')
  void store.startWith(null, () => hasGoneOn)
  choose(chooses)
  await bridge.answer('chat.createThread', { status: 'created', threadId: 'new', webLink: null })
  expect(store.getState().desk).toMatchObject({ shown: key, chats: [{ key }, { chat: { threadId: 'new' } }] })
  expect(elsewhere()[1]).toBe(named)
})

test('words that were dictated into a chat reach it after a look at another one, also once it is open again', async () => {
  const key = await openThread()
  // `add` keeps this key and record for both calls, as a dictation would that began before the
  // chat was left.
  const seen = chatOf(key)
  const add = (text: string) => store.changeDraft(key, (draft) => draft + text, seen)
  store.pick(threadRow('other'), 'screen')
  // The chat had no draft, so it gave way to the other one and is closed when "One" arrives. The
  // word is kept for its thread.
  add('One')
  const reopened = store.pick(threadRow('t'), 'screen')
  add(' two')
  // The second part still comes under the old key and joins the first in the reopened chat.
  expect(chatOf(reopened).draft).toBe('One two')
})
