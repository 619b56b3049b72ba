/*
 * Sends requests to the callback listener and checks how its wait ends: with the code, or with an
 * error whose `reason` names the cause. Port 0 as the default gives each wait a free port, so the
 * tests don't collide.
 */
import { once } from 'node:events'
import { type IncomingMessage, request } from 'node:http'
import { Server } from 'node:net'
import { expect, test, vi } from 'vitest'
import { listenForOAuthCallback } from './listen-for-oauth-callback'

const listen = (port = 0, timeoutMs = 10_000) => listenForOAuthCallback({ port, timeoutMs })

async function ask(port: number, path: string, method = 'GET') {
  // `request` sends the path as written, so `//` and a whole address reach the server unchanged.
  const asked = request({ host: '127.0.0.1', port, path, method, agent: false }).end()
  const [response]: IncomingMessage[] = await once(asked, 'response')
  response?.resume()
  return response?.statusCode
}

test('only a request to the callback path ends the wait', async () => {
  const { port, code } = await listen()
  // The last one is appended to the listener's own address, which makes its path
  // `//elsewhere.example/auth/callback`.
  for (const path of ['//', '/', '/favicon.ico', 'http://elsewhere.example/auth/callback?code=x'])
    expect(await ask(port, path)).toBe(404)
  expect(await ask(port, '/auth/callback?code=x', 'POST')).toBe(404)
  expect(await ask(port, '/auth/callback?state=1&code=right')).toBe(200)
  expect(await code).toBe('right')
})

test('a wait without a code ends with its reason, and later events change nothing', async () => {
  const refused = await listen()
  expect(await ask(refused.port, '/auth/callback?error=access_denied')).toBe(400)
  // The wait is already over, so the reason stays `rejected`.
  refused.cancel()
  await expect(refused.code).rejects.toMatchObject({ reason: 'rejected' })

  const waiting = await listen()
  // Here the call itself rejects, as no wait has begun; in the other cases `code` does.
  await expect(listen(waiting.port)).rejects.toMatchObject({ reason: 'port-in-use' })
  waiting.cancel()
  await expect(waiting.code).rejects.toMatchObject({ reason: 'cancelled' })

  await expect((await listen(0, 10)).code).rejects.toMatchObject({ reason: 'timeout' })
})

test('a port that Windows has reserved for another program counts as taken', async () => {
  // An HTTP server inherits `listen` from this prototype. Only the next call is replaced.
  vi.spyOn(Server.prototype, 'listen').mockImplementationOnce(function (this: Server) {
    process.nextTick(() => this.emit('error', Object.assign(new Error('Permission denied'), { code: 'EACCES' })))
    return this
  })
  await expect(listen()).rejects.toMatchObject({ reason: 'port-in-use' })
})
