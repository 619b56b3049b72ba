import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { net } from '../../../../stand_in/desktop/api/net'
import { createNetFetch } from './create-net-fetch'
import { failedBeforeSending } from './fetch-failure'

const netFetch = createNetFetch(net)
const server = createServer(async (request, response) => {
  if (request.url === '/moved') response.writeHead(302, { location: '/elsewhere' }).end()
  else if (request.url === '/empty') response.writeHead(204).end()
  else if (request.url === '/endless') response.writeHead(200).write('first')
  else response.writeHead(409, { 'x-token': request.headers.authorization }).end(await text(request))
})
let origin: string

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close().closeAllConnections())

test.each(['file:///etc/passwd', 'vemra://app/index.html'])('never hands %s to Electron', async (url) => {
  const fetch = vi.fn()
  await expect(createNetFetch({ ...net, fetch })(url)).rejects.toThrow('Only http and https')
  expect(fetch).not.toHaveBeenCalled()
})

test('turns off cookies and the cache, whatever the caller asks for', async () => {
  const fetch = vi.fn()
  await createNetFetch({ ...net, fetch })(origin, { credentials: 'include', cache: 'force-cache' })
  expect(fetch.mock.lastCall?.[1]).toMatchObject({ credentials: 'omit', cache: 'no-store' })
})

test('answers with a manual redirect, which net.fetch rejects', async () => {
  await expect(net.fetch(`${origin}/moved`, { redirect: 'manual' })).rejects.toThrow('Redirect was cancelled')
  const reply = await netFetch(`${origin}/moved`, { redirect: 'manual' })
  expect([reply.status, reply.headers.get('location')]).toEqual([302, '/elsewhere'])
})

test.each(['error', 'manual'] as const)('sends, reads and aborts with redirect "%s"', async (redirect) => {
  const reply = await netFetch(origin, { method: 'POST', headers: { authorization: 'a' }, body: 'Hello', redirect })
  expect([reply.status, reply.headers.get('x-token'), await reply.text()]).toEqual([409, 'a', 'Hello'])
  expect((await netFetch(`${origin}/empty`, { redirect })).status).toBe(204)

  const abort = new AbortController()
  const body = (await netFetch(`${origin}/endless`, { redirect, signal: abort.signal })).text()
  abort.abort()
  await expect(body).rejects.toThrow()
})

test.each([
  ['net::ERR_NAME_NOT_RESOLVED', true],
  ['net::ERR_PROXY_CONNECTION_FAILED', true],
  ['net::ERR_CERT_AUTHORITY_INVALID', true],
  ['net::ERR_CONNECTION_RESET', false],
  ['net::ERR_EMPTY_RESPONSE', false],
  ['net::ERR_NETWORK_CHANGED', false],
  ['net::ERR_TIMED_OUT', false],
])('%s failed before sending: %s', (message, expected) => {
  expect(failedBeforeSending(new Error(message))).toBe(expected)
})
