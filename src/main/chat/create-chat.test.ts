import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest'
import { chatStore } from '../../../stand_in/platform/chat/chat-store'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { stableId } from '../../../stand_in/platform/company/stable-id'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import { chatFor } from '../../../tests/chat-for'
import type { ApiAnswer } from '../backend/api/api-answer'
import type { Chat } from './create-chat'
import { THREADS_PATH } from './create-chat-requests'

const OWN_THREAD = stableId('chat', 'Balcony echo')
const NOORS_THREAD = stableId('chat', 'Studio day')
const STREAM = `${THREADS_PATH}/${OWN_THREAD}/stream`

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, wordMs: 0 })
})
afterAll(() => platform.stop())
afterEach(() => {
  platform.faults.clear()
  runCommand('answers normal', platform)
})

const chatAs = (person?: Person, answer?: ApiAnswer) => chatFor(platform, { person, answer })

describe('sending', () => {
  test('a first message makes the thread, sets its model and streams, without logging what was written', async () => {
    const { chat, sink, ended, logged } = chatAs()
    const agentId = stableId('agent', 'Survey')
    const started = await chat.start(null, 'r', 'Research the balcony', sink, { agentId, modelId: 'alder-deep' })
    if (started.status !== 'streaming') throw new Error(started.status)
    await ended('finished')
    expect(started.webLink).toBe(`https://app.example.com/chat?thread=${started.threadId}`)
    expect(await chat.getModel(started.threadId)).toMatchObject({ catalog: { modelId: 'alder-deep' } })
    expect(await chat.getThread(started.threadId)).toMatchObject({
      rows: [{ text: 'Research the balcony' }, { agentId, markdown: expect.stringContaining('slatted oak') }],
    })
    expect(logged.join()).not.toMatch(/balcony|oak/i)
  })

  test('a thread that was made is reported when a later step fails, and nothing is sent', async () => {
    const { chat, sink } = chatAs()
    const started = await chat.start(null, 'r', 'Hello', sink, { modelId: 'gone' })
    if (started.status !== 'model-not-set') throw new Error(started.status)
    expect(chatStore(platform).get(started.created?.threadId ?? '')?.messages).toEqual([])

    const cancelled = chat.start(null, 'r', 'Hello', sink)
    chat.cancel('r', 'left')
    expect(await cancelled).toMatchObject({ status: 'cancelled', created: { threadId: expect.any(String) } })
  })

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
    expect(await chat.start(threadId, 'r', 'Hello', sink)).toMatchObject({ status })
    expect(pieces).toEqual([])
  })

  test('an invalid body is explained for a card answer and a hand-off, and thrown for a plain message', async () => {
    runCommand(`refuse 400 invalid_body ${STREAM}`, platform)
    const { chat, sink } = chatAs()
    expect(await chat.answerCard(OWN_THREAD, 'r', 'Yes', { toolCallId: 't' }, sink)).toMatchObject({
      status: 'card-answer-refused',
    })
    expect(await chat.handOff(OWN_THREAD, 'r', 'Yours', 'a', sink)).toMatchObject({ reason: 'not-supported' })
    await expect(chat.start(OWN_THREAD, 'r', 'Hello', sink)).rejects.toThrow('the chat: 400 invalid_body')
  })

  test('a listed thread keeps its workspace until the sign-out, which also ends its answer', async () => {
    runCommand('answers silent', platform)
    const { chat, sink, ended, workspace } = chatAs()
    await chat.listThreads()
    workspace.choose(platform.company.workspaces.quietSchools.id)
    expect(await chat.listMembers(OWN_THREAD)).toMatchObject({ status: 'ok' })
    expect(await chat.start(OWN_THREAD, 'r', 'Hello', sink)).toMatchObject({ status: 'streaming' })
    chat.setActive(false)
    await ended('cancelled')
    chat.setActive(true)
    expect(await chat.getThread(OWN_THREAD)).toEqual({ status: 'not-found' })
  })
})

test('only the owner adds people, and a refusal about the chat keeps the workspace', async () => {
  const { chat, workspace } = chatAs()
  expect(await chat.listAddable(NOORS_THREAD)).toEqual({ status: 'not-allowed' })
  expect(await chat.addMember(OWN_THREAD, PEOPLE.chloe.id)).toMatchObject({ status: 'not-added' })
  expect(await chatAs(PEOPLE.priya).chat.getThread(OWN_THREAD)).toEqual({ status: 'not-found' })
  expect(await chat.addMember(OWN_THREAD, PEOPLE.priya.id)).toEqual({ status: 'added' })
  expect(await chatAs(PEOPLE.priya).chat.getThread(OWN_THREAD)).toMatchObject({ status: 'ok' })
  expect(workspace.get()).not.toBeNull()
})

const ok = (body: unknown): ApiAnswer => ({ kind: 'ok', status: 200, body })
const refused = (status: number, code: string | null, body = {}, retryAfterMs: number | null = null): ApiAnswer => ({
  kind: 'refused',
  ...{ status, code, body, retryAfterMs },
})
const space = (...clients: object[]) => ({ id: 's', name: 'Space', clients })
const model = { id: 'm', provider: 'p', label: 'M' }
const dictate = (chat: Chat) => chat.transcribe({ audio: new Uint8Array(4), mimeType: 'audio/webm', durationMs: 900 })

test.each<[string, (chat: Chat) => Promise<unknown>, ApiAnswer, object]>([
  [
    'odd threads and odd agents of a thread are skipped',
    (chat) => chat.listThreads(),
    ok({ threads: [{ id: 'AB', otherAgents: [{ id: 'C', name: 'C', avatarUrl: 'c' }, {}] }, { title: 'No id' }] }),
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
  ['a private thread', (chat) => chat.listAddable('t'), refused(403, 'call_thread_private'), { people: [] }],
  [
    'a lost workspace',
    (chat) => chat.listAddable('t'),
    refused(403, 'forbidden', { message: 'You are not a member of this workspace.' }),
    { status: 'forbidden' },
  ],
  ['a long title', (chat) => chat.renameThread('t', 'T'), refused(400, 'title_too_long'), { reason: 'too-long' }],
  ['dictated silence', dictate, ok({ text: ' ' }), { status: 'ok', text: '' }],
  ['too many clips', dictate, refused(429, 'rate_limited', {}, 1_500), { retryAfterSeconds: 2 }],
  ['a large clip', dictate, refused(413, 'audio_too_large'), { status: 'refused', reason: 'too-large' }],
])('%s', async (_name, run, answer, expected) => {
  expect(await run(chatAs(PEOPLE.maren, answer).chat)).toMatchObject(expected)
})

test('a refusal’s code is logged only when it is a plain word', async () => {
  const { chat, logged } = chatAs(PEOPLE.maren, refused(500, 'Could not save "my secret"'))
  await chat.deleteThread('t')
  expect(logged).toContain('chat.not_done {"step":"delete","status":500,"code":null}')
})
