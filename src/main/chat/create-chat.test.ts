/*
 * Drives the assembled chat against one test platform, which is started before the first test and
 * stopped after the last. A test gets its chat from `chatFor`, calls it, and compares the returned
 * status with the pieces in the sink, the log lines or the platform's own stores. Faults and
 * commands make the platform lose, drop or refuse requests, and both are set back after each test.
 * Where the exact answer matters, a fixed `ApiAnswer` or a replaced `stream` takes the platform's
 * place. The stores are shared between tests, so counts are compared with a size read beforehand.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { PROPOSAL_SEEDS } from '../../../stand_in/platform/chat/cards/proposal-seeds'
import { proposalStore } from '../../../stand_in/platform/chat/cards/proposal-store'
import { QUESTION_SEEDS } from '../../../stand_in/platform/chat/cards/question-seeds'
import { chatStore } from '../../../stand_in/platform/chat/chat-store'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { stableId } from '../../../stand_in/platform/company/stable-id'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { chatFor } from '../../../tests/chat-for'
import type { ApiAnswer } from '../backend/api/api-answer'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createChatActions } from './actions/create-chat-actions'
import type { Chat } from './create-chat'
import { createChatRequests, THREADS_PATH } from './create-chat-requests'

/**
 * The id follows from the kind and the title, so a test can name a thread of the platform without
 * asking for it first.
 */
const OWN_THREAD = stableId('chat', 'Balcony echo')
const NOORS_THREAD = stableId('chat', 'Studio day')
const STREAM = `${THREADS_PATH}/${OWN_THREAD}/stream`

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, wordMs: 0 })
})
afterAll(() => platform.stop())
afterEach(() => {
  // A fault that was added without `times` goes on until it is cleared, and would otherwise reach
  // into the next test.
  platform.faults.clear()
  runCommand('answers normal', platform)
})

/**
 * With an `answer`, the chat gets that answer to what it asks, so a test can check how one reply
 * is read.
 */
const chatAs = (person?: Person, answer?: ApiAnswer) => chatFor(platform, { person, answer })

describe('sending', () => {
  test('a first message makes the thread, sets its model and streams, without logging what was written', async () => {
    const { chat, sink, ended, logged } = chatAs()
    const agentId = stableId('agent', 'Survey')
    // `null` instead of a thread id asks for a new thread. 'r' is the request id, the same one
    // that `cancel` takes.
    const started = await chat.start(null, 'r', 'Research the balcony', sink, { agentId, modelId: 'alder-deep' })
    // The throw narrows the union, so that `threadId` can be read below, and it puts the
    // unexpected status into the failure message.
    if (started.status !== 'streaming') throw new Error(started.status)
    // `start` returns once the answer begins to stream. The saved thread can only be compared
    // after the end.
    await ended('finished')
    expect(started.webLink).toBe(`https://app.example.com/chat?thread=${started.threadId}`)
    expect(await chat.getModel(started.threadId)).toMatchObject({ catalog: { modelId: 'alder-deep' } })
    expect(await chat.getThread(started.threadId)).toMatchObject({
      rows: [{ text: 'Research the balcony' }, { agentId, markdown: expect.stringContaining('slatted oak') }],
    })
    // 'balcony' is from the question and 'oak' from the answer, so this covers both directions.
    expect(logged.join()).not.toMatch(/balcony|oak/i)
  })

  test('a thread that was made is reported when a later step fails, and nothing is sent', async () => {
    const { chat, sink } = chatAs()
    // The thread is made before its model is set. An unknown model therefore fails between the two
    // requests, when a thread exists but no message was sent.
    const started = await chat.start(null, 'r', 'Hello', sink, { modelId: 'gone' })
    if (started.status !== 'model-not-set') throw new Error(started.status)
    // The thread must be in the store and empty. If `created` were missing, the lookup would give
    // undefined, which doesn't equal an empty list.
    expect(chatStore(platform).get(started.created?.threadId ?? '')?.messages).toEqual([])

    // Not awaited on purpose: the cancel has to come while `start` is still at work. Awaiting here
    // would let the message go out first.
    const stopping = chat.start(null, 'r', 'Hello', sink, { modelId: 'alder-deep' })
    chat.cancel('r', 'left')
    const stopped = await stopping
    if (stopped.status !== 'cancelled') throw new Error(stopped.status)
    expect(stopped.neverSent).toBe(true)
    // The stop takes effect just before the send. The thread and its model are already saved by
    // then, which is why the caller is told about the thread.
    expect(chatStore(platform).get(stopped.created?.threadId ?? '')).toMatchObject({
      modelId: 'alder-deep',
      messages: [],
    })
  })

  // The first two cases fail while the thread is made, the others while the message is sent to a
  // thread that exists. The same kind of fault gets another status by its step: a dropped creation
  // is 'not-started', a dropped stream 'unavailable'.
  test.each([
    { command: `drop POST ${THREADS_PATH}`, threadId: null, status: 'not-started' },
    { command: `refuse 409 agent_not_available ${THREADS_PATH}`, threadId: null, status: 'agent-not-available' },
    { command: `drop POST ${STREAM}`, threadId: OWN_THREAD, status: 'unavailable' },
    { command: `refuse 404 thread_not_found ${STREAM}`, threadId: OWN_THREAD, status: 'not-found' },
    { command: 'answers no-credits', threadId: OWN_THREAD, status: 'out-of-credits' },
  ])('$command: $status, and the request id is free again', async ({ command, threadId, status }) => {
    runCommand(command, platform)
    const { chat, sink, pieces } = chatAs()
    expect(await chat.start(threadId, 'r', 'Hello', sink)).toMatchObject({ status })
    // The same request id is used again while the fault still holds. Getting the same status twice
    // shows that the first failure let go of the id.
    expect(await chat.start(threadId, 'r', 'Hello', sink)).toMatchObject({ status })
    // A failure before the stream is told by the returned status alone. Nothing of it reaches the
    // sink.
    expect(pieces).toEqual([])
  })

  test('an answer that begins just as its message is stopped is closed', async () => {
    const closed = vi.fn()
    // `stream` uses `chat` before the destructuring is done on paper, but it is only called by
    // `chat.start` below, when `chat` is set.
    const { chat, sink } = chatFor(platform, {
      stream: async () => {
        // The cancel comes after the request was made and before its answer is handed over, the
        // moment when a body could be left open with nobody reading it.
        chat.cancel('r', 'left')
        return { kind: 'ok', status: 200, headers: new Headers(), body: new ReadableStream({ cancel: closed }) }
      },
    })
    // `created` is null because the thread was there before, so there is no new one to report.
    expect(await chat.start(OWN_THREAD, 'r', 'Hello', sink)).toEqual({ status: 'cancelled', created: null })
    expect(closed).toHaveBeenCalledOnce()
  })

  // One refusal, read in three ways: the card answer and the hand-off have a status for it, while
  // a plain message has none and rejects with the code.
  test('an invalid body is explained for a card answer and a hand-off, and thrown for a plain message', async () => {
    runCommand(`refuse 400 invalid_body ${STREAM}`, platform)
    const { chat, sink } = chatAs()
    expect(
      await chat.answerCard(OWN_THREAD, 'r', 'Yes', { toolCallId: 't', kind: 'yes_no', value: 'yes' }, sink),
    ).toMatchObject({
      status: 'card-answer-refused',
    })
    expect(await chat.handOff(OWN_THREAD, 'r', 'Yours', 'a', sink)).toMatchObject({ reason: 'not-supported' })
    await expect(chat.start(OWN_THREAD, 'r', 'Hello', sink)).rejects.toThrow('the chat: 400 invalid_body')
  })

  test('a listed thread keeps its workspace until the sign-out, which also ends its answer', async () => {
    // The answer must still be running at the sign-out further down, or `ended('cancelled')` would
    // have nothing to wait for.
    runCommand('answers silent', platform)
    const { chat, sink, ended, workspace } = chatAs()
    // Listing is what ties the thread to its workspace. Without this call the requests below would
    // go to the workspace chosen next, which doesn't have the thread.
    await chat.listThreads()
    workspace.choose(platform.company.workspaces.quietSchools.id)
    expect(await chat.listMembers(OWN_THREAD)).toMatchObject({ status: 'ok' })
    expect(await chat.start(OWN_THREAD, 'r', 'Hello', sink)).toMatchObject({ status: 'streaming' })
    // Signing out ends the running answer and forgets which workspace a thread belongs to.
    chat.setActive(false)
    await ended('cancelled')
    chat.setActive(true)
    // With that memory gone, the request goes to the chosen workspace, where this thread can't be
    // found.
    expect(await chat.getThread(OWN_THREAD)).toEqual({ status: 'not-found' })
  })
})

test('a thread whose answer was lost is found again, so that no empty one is left behind', async () => {
  const { chat } = chatAs()
  const [lead, other] = ['Survey', 'Tender'].map((name) => stableId('agent', name))
  // Taken before the first creation, as earlier tests have left threads in the same store.
  const before = chatStore(platform).size
  const create = () => chat.createThread(lead ?? '', [other ?? ''])
  // A 'lose' fault lets the platform carry out the request and drops only its answer, whereas
  // 'drop' keeps the request from being done. So the thread exists here although the POST seems to
  // have failed.
  platform.faults.add({ kind: 'lose', method: 'POST', path: THREADS_PATH, times: 1 })
  expect(await create()).toMatchObject({ status: 'created' })
  // One thread more, not two: the look after the lost answer found the thread that the request had
  // made.
  expect(chatStore(platform).size).toBe(before + 1)

  // The look fails, too. Meanwhile another list was read, which also holds the new thread.
  platform.faults.add({ kind: 'drop', method: 'GET', path: THREADS_PATH })
  // Now the answer to the POST is lost and the look for its thread is dropped as well, so the chat
  // can only say that the thread may exist.
  platform.faults.add({ kind: 'lose', method: 'POST', path: THREADS_PATH, times: 1 })
  expect(await create()).toMatchObject({ status: 'unavailable', mayBeDone: true })
  platform.faults.clear()
  // This read makes the new thread a known one. The next creation must compare with what was known
  // before the lost request, or it would take the thread for an old one and make another.
  await chat.listThreads()
  // The same wish again looks first and takes the thread it finds, without a second POST. The
  // count below is therefore `before + 2`, one for each round.
  const found = await create()
  expect(found).toMatchObject({ status: 'created' })
  expect(chatStore(platform).size).toBe(before + 2)
  // A thread is handed out once. Asking again after it was found has to make another one.
  expect(await create()).not.toEqual(found)
})

test('two chats that are started at once get a thread each, although both answers were lost', async () => {
  const { chat } = chatAs()
  platform.faults.add({ kind: 'lose', method: 'POST', path: THREADS_PATH, times: 2 })
  const create = () => chat.createThread(stableId('agent', 'Survey'), [stableId('agent', 'Tender')])
  // Both requests wish for the same, so either lost thread would suit either call. The first look
  // that succeeds marks its thread as taken, which leaves the other thread for the second call.
  const [first, second] = await Promise.all([create(), create()])
  expect([first.status, second.status]).toEqual(['created', 'created'])
  expect(second).not.toEqual(first)
})

test('only the owner adds people, and a refusal about the chat keeps the workspace', async () => {
  const { chat, workspace } = chatAs()
  // This thread belongs to somebody else, so its list of addable people is refused.
  expect(await chat.listAddable(NOORS_THREAD)).toEqual({ status: 'not-allowed' })
  expect(await chat.addMember(OWN_THREAD, PEOPLE.chloe.id)).toMatchObject({ status: 'not-added' })
  // The same read before and after the adding shows that membership alone opens the thread to her.
  expect(await chatAs(PEOPLE.priya).chat.getThread(OWN_THREAD)).toEqual({ status: 'not-found' })
  expect(await chat.addMember(OWN_THREAD, PEOPLE.priya.id)).toEqual({ status: 'added' })
  expect(await chatAs(PEOPLE.priya).chat.getThread(OWN_THREAD)).toMatchObject({ status: 'ok' })
  // The refusals above concern the thread, not the workspace, so the choice must still stand.
  expect(workspace.get()).not.toBeNull()
})

const ok = (body: unknown): ApiAnswer => ({ kind: 'ok', status: 200, body })
/**
 * By default there is no wait time. Only the case with too many clips passes one.
 */
const refused = (status: number, code: string | null, body = {}, retryAfterMs: number | null = null): ApiAnswer => ({
  kind: 'refused',
  ...{ status, code, body, retryAfterMs },
})
const space = (...clients: object[]) => ({ id: 's', name: 'Space', clients })
const model = { id: 'm', provider: 'p', label: 'M' }
const WEBM_START = Uint8Array.of(0x1a, 0x45, 0xdf, 0xa3)
const dictate = (chat: Chat) => chat.transcribe({ audio: WEBM_START, mimeType: 'audio/webm', durationMs: 900 })

// Each row has a name, a call, the answer to it and the part of the result that counts.
// `toMatchObject` ignores extra fields but compares the length of arrays, so a row that should be
// skipped can't slip through: of the two threads in the first case, only 'ab' may remain. Ids are
// compared in lower case, so agents 'A' and 'a' count as one and the first name stays. A wait of
// 1,500 ms is rounded up to 2 seconds.
test.each<[string, (chat: Chat) => Promise<unknown>, ApiAnswer, object]>([
  [
    'odd threads and odd agents of a thread are skipped',
    (chat) => chat.listThreads(),
    ok({
      threads: [
        { id: 'AB', titleIsCustom: null, otherAgents: [{ id: 'C', name: 'C', avatarUrl: 'c' }, {}] },
        { title: 'No id' },
      ],
    }),
    { threads: [{ threadId: 'ab', client: null, otherAgents: [{ id: 'c', picture: 'picture of c' }] }] },
  ],
  [
    'the manager comes first',
    (chat) => chat.listAgents(),
    ok({
      agents: [
        { id: 'A', name: 'A', initials: 'A', description: '' },
        { id: 'B', name: 'B', initials: 'B', isManager: true },
      ],
    }),
    { agents: [{ id: 'b' }, { id: 'a', description: null }], severalAgents: false },
  ],
  ['no agents route', (chat) => chat.listAgents(), refused(404, null), { status: 'manager-only' }],
  [
    'a client that is gone',
    (chat) => chat.createThread(null, [], 'c'),
    refused(404, 'not_found'),
    { status: 'client-not-available' },
  ],
  [
    'a space without clients is left out',
    (chat) => chat.listClients(),
    ok({ spaces: [space({ id: 'f', name: 'Folder', isClient: false })] }),
    { spaces: [] },
  ],
  [
    'a server that does not mark clients',
    (chat) => chat.listClients(),
    ok({ spaces: [space({ id: 'a', name: 'A', isClient: true }, { id: 'b', name: 'B' })] }),
    { status: 'unsupported' },
  ],
  [
    'a provider without a readable model is left out',
    (chat) => chat.getModel(null),
    ok({
      catalog: [
        { provider: 'constructor', models: [model] },
        { provider: 'q', models: [{}] },
      ],
      providerLabels: { constructor: null },
    }),
    { catalog: { groups: [{ label: 'constructor' }], presets: [] } },
  ],
  ['no model route', (chat) => chat.getModel('t'), refused(404, null), { status: 'unsupported' }],
  ['no such thread', (chat) => chat.getModel('t'), refused(404, 'thread_not_found'), { status: 'not-found' }],
  [
    'a person without a name goes by their address',
    (chat) => chat.listPeople(),
    ok({ members: [{ userId: 'U', email: 'u@example.com' }, { userId: 'v' }] }),
    { people: [{ userId: 'u', displayName: 'u@example.com' }] },
  ],
  [
    'an agent listed twice',
    (chat) => chat.listMembers('t'),
    ok({ members: [], agents: ['A', 'a'].map((id) => ({ id, name: id })) }),
    { agents: [{ name: 'A' }] },
  ],
  [
    'a member without a name',
    (chat) => chat.listMembers('t'),
    ok({ members: [{ userId: 'U', role: 'member' }] }),
    { members: [{ userId: 'u', displayName: 'Unnamed member' }] },
  ],
  ['a private thread', (chat) => chat.listAddable('t'), refused(403, 'call_thread_private'), { people: [] }],
  [
    'a lost workspace',
    (chat) => chat.listAddable('t'),
    refused(403, 'forbidden', { message: 'You do not have access to this workspace.' }),
    { status: 'forbidden' },
  ],
  ['a long title', (chat) => chat.renameThread('t', 'T'), refused(400, 'title_too_long'), { reason: 'too-long' }],
  ['dictated silence', dictate, ok({ text: ' ' }), { status: 'ok', text: '' }],
  ['too many clips', dictate, refused(429, 'rate_limited', {}, 1_500), { retryAfterSeconds: 2 }],
  ['a large clip', dictate, refused(413, 'audio_too_large'), { status: 'refused', reason: 'too-large' }],
])('%s', async (_name, run, answer, expected) => {
  // A new chat for each row, so nothing remembered from one answer can influence the next case.
  expect(await run(chatAs(PEOPLE.maren, answer).chat)).toMatchObject(expected)
})

test('what was dictated isn’t lost with the first answer', async () => {
  // Only the first answer is lost. The text can therefore only come from a second request with the
  // same clip.
  platform.faults.add({ kind: 'lose', method: 'POST', path: '/api/desktop/chat/transcribe', times: 1 })
  expect(await dictate(chatAs().chat)).toMatchObject({ status: 'ok', text: expect.stringMatching(/./) })
})

test('what was dictated isn’t sent again as whoever has signed in since', async () => {
  const path = '/api/desktop/chat/transcribe'
  // The answer is lost after half a second, which leaves time to change the sign-in while the
  // request is under way.
  platform.faults.add({ kind: 'lose', path, times: 1, afterMs: 500 })
  const arrived = vi.spyOn(platform.faults, 'take')
  const { chat } = chatAs()
  const dictated = dictate(chat)
  // Waits until the platform has the request. Changing the sign-in earlier would test a dictation
  // that was never sent.
  await vi.waitFor(() => expect(arrived).toHaveBeenCalledWith('POST', path))
  // Signing out and in again starts another sign-in. Sending the clip again now would do so under
  // that one, so the dictation has to end without a text.
  for (const isSignedIn of [false, true]) chat.setActive(isSignedIn)
  expect(await dictated).toMatchObject({ status: 'unavailable' })
})

test.each([
  ['comes after a gap in the network', false, 'ok'],
  ['isn’t sent after the gap as whoever has signed in since', true, 'unavailable'],
])('what was dictated %s', async (_name, changesPerson, status) => {
  // Without `times` the requests are dropped until the timer below clears the fault, so the length
  // of the gap is in the test's hands.
  platform.faults.add({ kind: 'drop', path: '/api/desktop/chat/transcribe' })
  const { chat } = chatFor(platform, {
    // Takes the place of the wait before the next attempt and fires at once. The network is back
    // before `onTimeout` runs, and so is the other person in the second case, so the attempt meets
    // both changes.
    startTimer(_ms, onTimeout) {
      platform.faults.clear()
      if (changesPerson) for (const isSignedIn of [false, true]) chat.setActive(isSignedIn)
      onTimeout()
      // The timer has already fired, so there is nothing left to stop.
      return () => {}
    },
  })
  expect(await dictate(chat)).toMatchObject({ status })
})

test('a refusal’s code is logged only when it is a plain word', async () => {
  // The code holds spaces and quotes, and might repeat something the user wrote. The log line has
  // null in its place and keeps the status.
  const { chat, logged } = chatAs(PEOPLE.maren, refused(500, 'Could not save "my secret"'))
  await chat.deleteThread('t')
  expect(logged).toContain('chat.not_done {"step":"delete","status":500,"code":null}')
})

describe('cards and proposals', () => {
  const CARD_THREAD = stableId('chat', 'Next steps for the hall')
  const idOf = (word: keyof typeof PROPOSAL_SEEDS) => stableId('proposal', word)

  // Reads an action and fails with its status if there is none, which spares the tests the
  // narrowing.
  async function read(chat: Chat, actionId: string) {
    const answer = await chat.readAction(CARD_THREAD, actionId)
    if (answer.status !== 'ok') throw new Error(answer.status)
    return answer.action
  }

  // The names of the seeds are joined with commas into the message, so the number of cards beside
  // it depends on the seeds.
  test.each([
    [`Ask me ${Object.keys(QUESTION_SEEDS)}`, 4],
    [`Propose deletion, slides, ${Object.keys(PROPOSAL_SEEDS)}`, 12],
    ['Suggest a link', 1],
    ['Send this to Slack, to #general, word for word:\n\nHello 👋', 1],
  ])('the stream and the saved thread give the same cards for %j', async (message, count) => {
    const { chat, sink, pieces, ended } = chatAs()
    const started = await chat.start(null, 'r', message, sink)
    if (started.status !== 'streaming') throw new Error(started.status)
    await ended('finished')
    // Keyed by tool call: a later piece for the same call replaces the card but keeps its place,
    // which gives the order to compare with the saved tools.
    const live = new Map(
      pieces.flatMap((piece) => (piece.kind === 'tool-card' ? [[piece.toolCallId, piece.card] as const] : [])),
    )
    // Checked first, because an empty map would also match a saved row without tools.
    expect(live.size).toBe(count)
    expect(await chat.getThread(started.threadId)).toMatchObject({
      rows: [{}, {}, { tools: [...live.values()].map((card) => ({ card })) }],
    })
  })

  test('an edit needs the latest read, an approval the latest values, and a task arrives in its list', async () => {
    const { chat } = chatAs()
    const id = idOf('task')
    const assignee = { kind: 'assignee', userId: PEOPLE.idris.id, name: PEOPLE.idris.name } as const
    // The awaits run one after the other, so the second read outdates the first. The upper-case id
    // must lead to the same proposal.
    const [first, second] = [await read(chat, id), await read(chat, id.toUpperCase())]
    expect(await chat.editAction(CARD_THREAD, id, first.revision, assignee)).toEqual({
      status: 'changed',
      message: null,
    })
    // Text for Slack doesn't fit a task. That is a wrong call and no answer of the platform, so it
    // rejects.
    await expect(chat.editAction(CARD_THREAD, id, second.revision, { kind: 'slack-text', text: '' })).rejects.toThrow()
    expect(await chat.editAction(CARD_THREAD, id, second.revision, assignee)).toEqual({ status: 'saved' })
    // These values were read before the edit was saved, so approving them would approve something
    // other than what is stored now.
    expect(await chat.approveAction(CARD_THREAD, id, second.approval)).toMatchObject({ status: 'refused' })

    const { approval } = await read(chat, id)
    expect(await chat.approveAction(CARD_THREAD, id, approval)).toEqual({ status: 'done' })
    expect(await chat.rejectAction(CARD_THREAD, id, null)).toEqual({ status: 'already-decided', message: null })
    // The approved task keeps the id of its proposal, which is how it is found in the task list.
    expect(taskStore(platform, platform.company.workspaces.tidewell).tasks.get(id)).toMatchObject({
      list: { name: 'Seat measurements' },
      assignee: { id: PEOPLE.idris.id },
    })
  })

  test.each([
    ['chloe', 'rename', 'guest'],
    ['idris', 'scorecard', 'owner_or_admin'],
  ] as const)('%s may not approve the %s', async (name, word, approveBlocked) => {
    const { chat } = chatAs(PEOPLE[name])
    // The reason is already known from the read. The approval below is refused too, so the rule
    // doesn't depend on the card hiding its button.
    expect(await read(chat, idOf(word))).toMatchObject({ approveBlocked })
    expect(await chat.approveAction(CARD_THREAD, idOf(word), {})).toMatchObject({ status: 'refused' })
  })

  test('a rejection without a reason sends the default of its kind', async () => {
    const { chat } = chatAs()
    // The default reason depends on the kind of proposal, which the chat learns by reading it.
    await read(chat, idOf('folder'))
    await chat.rejectAction(CARD_THREAD, idOf('folder'), null)
    expect(proposalStore(platform).get(idOf('folder'))?.rejectionReason).toBe('Cancelled from chat')
  })

  // The first two rows differ only in the message: the one about access to the workspace means
  // 'forbidden', any other is a refusal of this edit. A 404 without a code means that the route is
  // missing.
  test.each([
    [403, 'forbidden', { message: 'Not yours.' }, 'refused'],
    [403, 'forbidden', { message: 'You do not have access to this workspace.' }, 'forbidden'],
    [429, 'slow_down', { userMessage: 'Later.' }, 'unavailable'],
    [409, 'draft_changed', null, 'changed'],
    [404, null, null, 'unsupported'],
  ])('an edit that is refused with %d %s %j', async (status, code, body, expected) => {
    // Taken in order: the first answers the read, the second the edit. A third request would find
    // the list empty and count as unreachable.
    const answers: ApiAnswer[] = [
      { kind: 'ok', status: 200, body: { action: { status: 'odd', actionType: 'send_slack' } } },
      { kind: 'refused', status, code, body, retryAfterMs: null },
    ]
    const requests = createChatRequests({
      log: apiClientFor(platform, PEOPLE.maren).log,
      // Keeps the options that the chat's request helper passes and replaces only the sending, so
      // the refusals go through the real reading of answers.
      createRequests: (options) =>
        createCallsRequests({
          ...options,
          workspace: chatAs().workspace,
          vemra: { send: async () => answers.shift() ?? { kind: 'unreachable' } },
        }),
    })
    const actions = createChatActions({ api: requests })
    // A status that isn't known must not fail the read. It becomes 'unknown', and so does the
    // question of who may approve.
    expect(await actions.readAction('t', 'a')).toMatchObject({
      action: { status: 'unknown', approveBlocked: 'unknown' },
    })
    expect(await actions.editAction('t', 'a', 1, { kind: 'slack-text', text: 'Hi' })).toMatchObject({
      status: expected,
    })
  })
})
