import { EventEmitter, once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterEach, expect, test } from 'vitest'
import { net } from '../../../../stand_in/desktop/api/net'
import { startPlatform } from '../../../../stand_in/platform/start-platform'
import type { ApiRequest } from './api-answer'
import { createNetFetch } from './create-net-fetch'
import { createVemraClient } from './create-vemra-client'

const TOKEN = 'first-token'
const UNAUTHENTICATED = reply(401, { error: 'unauthenticated' })
const OK = reply(200, { fine: true })

const stops: (() => void)[] = []
const logged: string[] = []
afterEach(() => {
  for (const stop of stops.splice(0)) stop()
  expect(logged.splice(0).join('\n')).not.toMatch(/-token|secret/)
})

type Reply = (response: ServerResponse, request: IncomingMessage) => void

function reply(status: number, body: unknown, headers: Record<string, string> = {}): Reply {
  return (response) => response.writeHead(status, headers).end(typeof body === 'string' ? body : JSON.stringify(body))
}
const drop: Reply = (_response, request) => request.socket.destroy()
const reset: Reply = (_response, request) => request.socket.resetAndDestroy()
const silence: Reply = () => {}

/** A time limit runs out when a test says so, however busy the machine is. */
const clock = new EventEmitter()
const pass = (ms: number) => clock.emit(`${ms} ms`)
const HEADERS_LIMIT_MS = 30_000

/** A server that plays its replies in order, and the last one from then on. */
async function serve(...replies: Reply[]) {
  const seen: { line: string; headers: IncomingMessage['headers']; body: string }[] = []
  const server = createServer(async (request, response) => {
    seen.push({ line: `${request.method} ${request.url}`, headers: request.headers, body: await text(request) })
    const next = replies.length > 1 ? replies.shift() : replies[0]
    next?.(response, request)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const stop = () => server.close().closeAllConnections()
  stops.push(stop)
  return { apiUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, seen, stop }
}

function connect(apiUrl: string, { token = TOKEN } = {}) {
  const waits: number[] = []
  const write = (event: string, context = {}) => void logged.push(`${event} ${JSON.stringify(context)}`)
  const client = createVemraClient({
    apiUrl,
    fetch: createNetFetch(net),
    signIn: { getAccessToken: async () => token, refreshAccessToken: async () => 'second-token' },
    log: { debug: write, info: write, warn: write, error: write },
    async wait(ms, signal) {
      if (signal) await once(clock, `${ms} ms`, { signal })
      else waits.push(ms)
    },
    now: () => waits.reduce((sum, ms) => sum + ms, 0), // Only the waits take time.
  })
  return { ...client, waits }
}

const GET: ApiRequest = { method: 'GET', path: '/api/desktop/calls/7' }
const POST: ApiRequest = { method: 'POST', path: '/api/desktop/calls', body: { title: 'secret' } }
const busy = (headers = {}) => reply(503, { error: 'auth_unavailable' }, headers)

test.each<{ name: string; request: ApiRequest; replies: Reply[]; answer: object; sent: number; waits: number[] }>([
  {
    name: 'retries a read',
    request: GET,
    replies: [drop, drop, OK],
    answer: { kind: 'ok', status: 200, body: { fine: true } },
    sent: 3,
    waits: [1_000, 1_000],
  },
  {
    name: 'gives up on a read after three attempts',
    request: GET,
    replies: [drop],
    answer: { kind: 'unreachable' },
    sent: 3,
    waits: [1_000, 1_000],
  },
  {
    name: 'never retries a write that may have arrived',
    request: POST,
    replies: [reset, OK],
    answer: { kind: 'unreachable' },
    sent: 1,
    waits: [],
  },
  {
    name: 'never retries a write that timed out',
    request: { ...POST, timeoutMs: 7_000 },
    replies: [() => pass(7_000), OK],
    answer: { kind: 'unreachable' },
    sent: 1,
    waits: [],
  },
  {
    name: 'refreshes an expired token, on the last attempt too',
    request: GET,
    replies: [drop, drop, UNAUTHENTICATED, OK],
    answer: { kind: 'ok', status: 200, body: { fine: true } },
    sent: 4,
    waits: [1_000, 1_000],
  },
  {
    name: 'is signed out when the refreshed token is refused',
    request: POST,
    replies: [UNAUTHENTICATED],
    answer: { kind: 'signed-out' },
    sent: 2,
    waits: [],
  },
  {
    name: 'waits while the sign-in service is busy',
    request: POST,
    replies: [busy(), busy({ 'retry-after': '3' }), OK],
    answer: { kind: 'ok', status: 200, body: { fine: true } },
    sent: 3,
    waits: [1_000, 3_000],
  },
  {
    name: 'gives up on a long Retry-After',
    request: POST,
    replies: [busy({ 'retry-after': '11' })],
    answer: { kind: 'unreachable', neverSent: true },
    sent: 1,
    waits: [],
  },
  {
    name: 'a refusal is an answer',
    request: GET,
    replies: [reply(429, { error: 'slow_down' }, { 'retry-after': '9' })],
    answer: { kind: 'refused', status: 429, code: 'slow_down', retryAfterMs: 9_000, body: { error: 'slow_down' } },
    sent: 1,
    waits: [],
  },
  {
    name: "a proxy's page has no code",
    request: GET,
    replies: [reply(502, '<h1>Bad gateway</h1>')],
    answer: { kind: 'refused', status: 502, code: null, retryAfterMs: null, body: null },
    sent: 1,
    waits: [],
  },
  {
    name: 'an empty reply has a null body',
    request: POST,
    replies: [reply(204, '')],
    answer: { kind: 'ok', status: 204, body: null },
    sent: 1,
    waits: [],
  },
  {
    name: "a Wi-Fi portal's page says nothing about a write",
    request: POST,
    replies: [reply(200, '<h1>Welcome</h1>', { 'content-type': 'text/html' }), OK],
    answer: { kind: 'unreachable' },
    sent: 1,
    waits: [],
  },
  {
    name: 'an empty reply to a write is good, whatever its type',
    request: POST,
    replies: [reply(200, '', { 'content-type': 'text/html' })],
    answer: { kind: 'ok', status: 200, body: null },
    sent: 1,
    waits: [],
  },
  {
    name: 'so is a plain "OK"',
    request: POST,
    replies: [reply(200, 'OK', { 'content-type': 'text/html' })],
    answer: { kind: 'ok', status: 200, body: null },
    sent: 1,
    waits: [],
  },
  {
    name: 'a redirect is not followed',
    request: POST,
    replies: [reply(302, '', { location: '/elsewhere' }), OK],
    answer: { kind: 'unreachable' },
    sent: 1,
    waits: [],
  },
  {
    name: 'a redirect can be the answer',
    request: { ...GET, redirect: 'answer' },
    replies: [reply(302, '', { location: '/file' })],
    answer: { kind: 'ok', status: 302, body: { location: '/file' } },
    sent: 1,
    waits: [],
  },
])('$name', async ({ request, replies, answer, sent, waits }) => {
  const { apiUrl, seen } = await serve(...replies)
  const client = connect(apiUrl)
  expect(await client.send(request)).toEqual(answer)
  expect(seen).toHaveLength(sent)
  expect(client.waits).toEqual(waits)
})

test('retries a write that was never sent, and answers neverSent', async () => {
  const gone = await serve(OK)
  gone.stop()
  const stranger = await startPlatform() // Nobody here trusts its certificate.
  stops.push(() => void stranger.stop())
  for (const apiUrl of [gone.apiUrl, stranger.apiUrl, 'https://vemra.invalid']) {
    const client = connect(apiUrl)
    expect(await client.send(POST), apiUrl).toEqual({ kind: 'unreachable', neverSent: true })
    expect(client.waits).toHaveLength(2)
  }
})

test('once it may have arrived, a later failure to connect changes nothing', async () => {
  const server = await serve((response, request) => {
    server.stop()
    drop(response, request)
  })
  expect(await connect(server.apiUrl).send(GET)).toEqual({ kind: 'unreachable' })
  expect(logged.join()).toContain('net::ERR_CONNECTION_REFUSED') // The later attempts did fail in that way.
})

test('logs a slow request without the end of its path', async () => {
  const { apiUrl } = await serve(busy({ 'retry-after': '2' }), OK)
  await connect(apiUrl).send({ ...GET, path: '/api/desktop/documents/secret-plans?open=1' })
  expect(logged.at(-1)).toBe('vemra.slow {"path":"/api/desktop/documents/…","method":"GET","ms":2000,"attempts":2}')
})

test('a token that is an invalid header value stays out of the log', async () => {
  const { apiUrl, seen } = await serve(OK)
  expect(await connect(apiUrl, { token: 'broken\n-token' }).send(GET)).toMatchObject({ kind: 'unreachable' })
  expect(seen).toHaveLength(0)
})

test('sends the query, the headers and the body as given', async () => {
  const { apiUrl, seen } = await serve(OK)
  const { send } = connect(apiUrl)
  await send({ ...GET, query: { merchantId: 'w1', tag: ['a&b', 'ç'] } })
  await send(POST)
  const form = new FormData()
  form.set('file', new Blob(['bytes']), 'notes.txt')
  await send({ ...POST, form })
  expect(seen).toMatchObject([
    {
      line: 'GET /api/desktop/calls/7?merchantId=w1&tag=a%26b&tag=%C3%A7',
      headers: { authorization: `Bearer ${TOKEN}` },
    },
    { headers: { 'content-type': 'application/json' }, body: '{"title":"secret"}' },
    { headers: { 'content-type': expect.stringContaining('multipart/form-data; boundary=') } },
  ])
  expect(seen[0]?.headers).not.toHaveProperty('content-type')
})

test("a Wi-Fi portal's page is no stream", async () => {
  const { apiUrl } = await serve(reply(200, '<h1>Welcome</h1>', { 'content-type': 'text/html' }))
  expect(await connect(apiUrl).stream(POST, new AbortController())).toEqual({ kind: 'unreachable' })
})

test('a stream is handed over unread, and can be aborted at any time', async () => {
  const { apiUrl, seen } = await serve((response) => {
    response.writeHead(200).write('first')
    clock.once('read', () => response.write('second'))
  }, silence)
  const { stream } = connect(apiUrl)
  const leaving = new AbortController()
  const answer = await stream(GET, leaving)
  if (answer.kind !== 'ok') return expect.unreachable(answer.kind)
  const reader = answer.body.getReader()
  for (const piece of ['first', 'second']) {
    expect(Buffer.from((await reader.read()).value ?? []).toString()).toBe(piece)
    pass(HEADERS_LIMIT_MS) // It was for the headers alone.
    clock.emit('read')
  }
  leaving.abort()
  await expect(reader.read()).rejects.toThrow('aborted')
  expect(await stream(GET, leaving)).toEqual({ kind: 'cancelled' })
  expect(seen).toHaveLength(1)

  const waiting = new AbortController()
  const answered = stream(POST, waiting)
  await expect.poll(() => seen).toHaveLength(2)
  waiting.abort()
  expect(await answered).toEqual({ kind: 'cancelled' })
})

test('a stream whose headers time out is unreachable, not cancelled', async () => {
  const { apiUrl } = await serve(() => pass(HEADERS_LIMIT_MS))
  const { stream } = connect(apiUrl)
  expect(await stream(POST, new AbortController())).toMatchObject({ kind: 'unreachable' })
  expect(logged.join()).toContain('No answer in time')
})
