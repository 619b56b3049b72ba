/*
 * Drives `webFetch` against a fake bridge and checks what a web part gets back: the response, the
 * error, or the end of an abort. A test starts a request without awaiting it, answers it through
 * the bridge, and then awaits the result; awaited first, it would wait for an answer that the test
 * has yet to give. The search tests also push pieces through the bridge's event, and check that no
 * listener stays behind. The bridge is made anew before each test, so that requests aren't counted
 * twice.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import type { CortexSearchPiece } from '../../../bridge/cortex/cortex-search'
import { isAbortError } from '../failures/request-failure'
import { NOT_IN_APP, ON_THE_WEB } from './fixed-answers'
import { onSearchNeedsNewer } from './search-family'
import { webFetch } from './web-fetch'

const TEAM = '/api/team/members'

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
})

/**
 * Turns a rejection into a value that can be compared. Its handler is attached at once, so a
 * request that fails before the test awaits it causes no unhandled rejection. A request that
 * succeeds passes its result on.
 */
const failureOf = (pending: Promise<unknown>) => pending.catch((error: unknown) => error)

test('a brief’s writes are sent one at a time', async () => {
  const path = '/api/lists/11111111-1111-4111-8111-111111111111/brief'
  void webFetch(path, { method: 'PUT', body: '{"contentMarkdown":"one"}' })
  void webFetch(`${path}/title`, { method: 'PUT', body: '{"title":"two"}' })
  // The match includes the array's length, so this also shows that the title's write is still held
  // back.
  await vi.waitFor(() => expect(bridge.requests('tasks.briefRequest')).toMatchObject([[{ action: 'save' }]]))
  // A refusal frees the queue too: after the 403 the second write goes out.
  await bridge.answer('tasks.briefRequest', { kind: 'answer', status: 403, body: '{}' })
  expect(bridge.requests('tasks.briefRequest')).toHaveLength(2)
})

test('what no family takes is refused, and a read is logged without its query', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => warn.mockRestore())
  const read = await webFetch('/api/people/ann@tidewell.test?token=secret')
  // A `Request` brings its own method, and only its path and query count as the address. HEAD
  // isn't GET, so it is refused like a write.
  const write = await webFetch(new Request(`https://app.test${TEAM}`, { method: 'HEAD' }))
  expect([read.status, await read.json(), write.status, await write.json()]).toEqual([404, NOT_IN_APP, 403, ON_THE_WEB])
  // The single entry shows that the write wasn't logged. The query is cut off before the path is
  // scrubbed, so the token can't show up.
  expect(warn.mock.calls).toEqual([['[dashboards] a board part asked to read', '/api/people/a…@tidewell.test']])
})

// A `Response` with status 204 or 304 can't be built with a body, not even an empty text. For 304
// the "{}" has to be dropped.
test.each([
  { status: 409, body: '{"error":"conflict"}', text: '{"error":"conflict"}' },
  { status: 204, body: '', text: '' },
  { status: 304, body: '{}', text: '' },
])('an answer with status $status becomes a response', async ({ status, body, text }) => {
  // Covers a `URL` as input and a method in lower case, which must still be recognized as a GET.
  const pending = webFetch(new URL('https://app.test/api/doc-page-links/search?q=ab'), { method: 'get' })
  await bridge.answer('tasks.briefMention', { kind: 'answer', status, body })
  const response = await pending
  expect(bridge.requests('tasks.briefMention')).toEqual([[{ ask: 'pages', query: 'q=ab', body: null }]])
  expect([response.status, response.headers.get('content-type'), await response.text()]).toEqual([
    status,
    'application/json',
    text,
  ])
})

test('a request fails like a browser’s when nothing answers, and with the error of a bridge that refuses', async () => {
  // Both are sent before either is answered. The first gets "unreachable" and the second the
  // bridge's own error, in the order of sending.
  const failures = [failureOf(webFetch(TEAM)), failureOf(webFetch(TEAM))]
  await bridge.answer('tasks.briefMention', { kind: 'unreachable' })
  await bridge.fail('tasks.briefMention')
  expect(await Promise.all(failures)).toEqual([
    new TypeError('Failed to fetch'),
    new Error('tasks.briefMention failed'),
  ])
})

test('an abort ends the wait, and an aborted request is not sent', async () => {
  const controller = new AbortController()
  // The controller itself can serve as `init`, since `webFetch` finds its `signal` there.
  const waiting = failureOf(webFetch(TEAM, controller))
  controller.abort()
  expect([await waiting, await failureOf(webFetch(TEAM, controller))].map(isAbortError)).toEqual([true, true])
  // The one request is the first. The second began with an aborted signal and never reached the
  // bridge.
  expect(bridge.requests('tasks.briefMention')).toHaveLength(1)
})

describe('the search', () => {
  const delta = (text: string) => ({ kind: 'event', event: { type: 'answer_delta', text } }) as const
  const frame = (text: string) => `event: answer_delta\ndata: {"type":"answer_delta","text":"${text}"}\n\n`

  // Starts a search and reads its random id from the bridge's record, which pushed pieces must
  // carry to reach the stream. This works without waiting, since `webFetch` listens and sends the
  // start before it first waits. `push` takes another id to play the piece of a different search.
  function startSearch() {
    const controller = new AbortController()
    const init = { method: 'POST', body: '{"query":"Who?"}', signal: controller.signal }
    const pending = webFetch('/api/cortex/search/stream', init)
    const requestId = bridge.requests('cortex.searchStart').at(-1)?.[0].requestId ?? ''
    const push = (piece: CortexSearchPiece, id = requestId) =>
      bridge.emit('cortex.onSearchPiece', { requestId: id, seq: 0, piece })
    const expectEnded = ({ cancels }: { cancels: boolean }) => {
      expect(bridge.listenerCount('cortex.onSearchPiece')).toBe(0)
      expect(bridge.requests('cortex.searchCancel')).toEqual(cancels ? [[requestId]] : [])
    }
    return { pending, controller, push, expectEnded }
  }

  test('streams its own pieces in order, including those that came before the start was answered', async () => {
    const { pending, controller, push, expectEnded } = startSearch()
    // The "ø" takes two bytes in UTF-8, so this also covers the encoding.
    await push(delta('Sø'))
    await push(delta('Other'), 'another search')
    await bridge.answer('cortex.searchStart', { status: 'streaming' })
    await push(delta('ren'))
    await push({ kind: 'ended' })
    // Comes after the end, when the stream no longer listens to the signal. It must neither spoil
    // the text nor send a cancel.
    controller.abort()
    const response = await pending
    expect(response.headers.get('content-type')).toBe('text/event-stream')
    expect(await response.text()).toBe(frame('Sø') + frame('ren'))
    expectEnded({ cancels: false })
  })

  test('is cancelled by an abort before the start is answered', async () => {
    const { pending, controller, expectEnded } = startSearch()
    controller.abort()
    expect(isAbortError(await failureOf(pending))).toBe(true)
    expectEnded({ cancels: true })
  })

  test('is cancelled by an abort while it streams', async () => {
    const { pending, controller, expectEnded } = startSearch()
    await bridge.answer('cortex.searchStart', { status: 'streaming' })
    // `webFetch` has already resolved here, so the abort has to surface as an error of the
    // reading.
    const reading = failureOf((await pending).text())
    controller.abort()
    expect(await reading).toMatchObject({ name: 'AbortError', message: 'The search stopped waiting.' })
    expectEnded({ cancels: true })
  })

  test('is cancelled by a reader that leaves', async () => {
    const { pending, expectEnded } = startSearch()
    await bridge.answer('cortex.searchStart', { status: 'streaming' })
    await (await pending).body?.cancel()
    expectEnded({ cancels: true })
  })

  test.each([
    { start: { status: 'answer', code: 402, body: '{}' }, outcome: { status: 402 }, heard: 0 },
    { start: { status: 'needs-newer' }, outcome: { status: 404 }, heard: 1 },
    { start: { status: 'unreachable' }, outcome: { message: 'Failed to fetch' }, heard: 0 },
  ] as const)('ends at once when the start answers $start.status', async ({ start, outcome, heard }) => {
    const listener = vi.fn()
    // The signal belongs to the module and outlives this test's bridge, so the listener has to be
    // removed at the end.
    onTestFinished(onSearchNeedsNewer(listener))
    const { pending, expectEnded } = startSearch()
    const settled = failureOf(pending)
    await bridge.answer('cortex.searchStart', start)
    // One matcher serves both outcomes: a response by its status, an error by its message.
    expect(await settled).toMatchObject(outcome)
    expect(listener).toHaveBeenCalledTimes(heard)
    expectEnded({ cancels: false })
  })
})
