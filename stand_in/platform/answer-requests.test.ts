/*
 * Runs the request listener inside a real HTTP server on the loopback address and checks it from
 * outside with `fetch`. Each test gives `serve` its own routes, and a `createFaults` of its own
 * where it needs to break a request. `serve` leaves a stop function in a shared list, which the
 * hook empties after each test.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, expect, test, vi } from 'vitest'
import { z } from 'zod'
import { answerRequests } from './answer-requests'
import { createFaults } from './faults'
import { empty, eventStream, file, json, type Route, withBody } from './route'

const stops: (() => void)[] = []
afterEach(() => {
  // `splice(0)` empties the list as it reads it, so a later test doesn't stop the same server
  // again.
  for (const stop of stops.splice(0)) stop()
})

async function serve(routes: Route[], faults = createFaults()) {
  // A duplicate route throws here, before the server listens, so `serve` rejects and leaves
  // nothing to stop.
  const server = createServer(answerRequests({ routes, faults }))
  // Port 0 lets the system pick a free port, which is read back for the returned address.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  // `close` alone would wait for connections that are still open, such as an event stream.
  stops.push(() => server.close().closeAllConnections())
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

test('a route gets its params and a checked body, and what it throws becomes a 500', async () => {
  const url = await serve([
    {
      method: 'POST',
      path: '/notes/:noteId/lines/*',
      answer: withBody(z.object({ text: z.string() }), ({ params, body }) => json({ ...params, body })),
    },
    { method: 'GET', path: '/broken', answer: () => Promise.reject(new Error('out of ink')) },
  ])
  // The encoded slash must stay within one segment: params are decoded only after the path has
  // matched.
  const sent = await fetch(`${url}/notes/a%2Fb/lines/1/2`, { method: 'POST', body: '{"text":"é"}' })
  expect(await sent.json()).toEqual({ noteId: 'a/b', rest: '1/2', body: { text: 'é' } })
  for (const body of ['{"text":1}', 'not json'])
    expect(await fetch(`${url}/notes/a/lines/1`, { method: 'POST', body })).toMatchObject({ status: 400 })
  expect(await fetch(`${url}/notes/a/lines/1`)).toMatchObject({ status: 404 })

  const logError = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await fetch(`${url}/broken`)).toMatchObject({ status: 500 })
  expect(logError).toHaveBeenCalledOnce()
})

test('the most specific route answers, and a duplicate throws', async () => {
  const route = (path: string): Route => ({ method: 'GET', path, answer: () => json(path) })
  // Listed from the least specific to the most, so that answering in the given order would fail
  // the test.
  const url = await serve(['/notes/*', '/notes/:id', '/notes/recent'].map(route))
  const answers = ['recent', '7', '7/lines'].map(async (rest) => (await fetch(`${url}/notes/${rest}`)).json())
  expect(await Promise.all(answers)).toEqual(['/notes/recent', '/notes/:id', '/notes/*'])

  await expect(serve(['/notes/:id', '/notes/:noteId'].map(route))).rejects.toThrow('Duplicate route')
})

test('a lost upload is stored, a dropped one is not, and HEAD tells its size', async () => {
  let stored: Buffer = Buffer.alloc(0)
  const store: Route['answer'] = ({ bytes }) => {
    stored = bytes
    return empty(204)
  }
  const faults = createFaults()
  const url = await serve(
    [
      { method: 'PUT', path: '/file', answer: store },
      { method: 'GET', path: '/file', answer: () => file(stored, 'application/octet-stream') },
    ],
    faults,
  )
  for (const [kind, size] of [
    ['drop', '0'],
    ['lose', '3'],
  ] as const) {
    // `drop` has to come first: it leaves the stored file at 0 bytes, and `lose` then brings it to
    // 3. To the client both look the same, a rejected `fetch`.
    faults.add({ kind, method: 'PUT' })
    await expect(fetch(`${url}/file`, { method: 'PUT', body: Uint8Array.of(0, 255, 128) })).rejects.toThrow()
    expect((await fetch(`${url}/file`, { method: 'HEAD' })).headers.get('content-length')).toBe(size)
  }
  expect([...stored]).toEqual([0, 255, 128])
})

test('events are streamed, and their source ends when the client disconnects', async () => {
  const ended = vi.fn()
  async function* ticks() {
    try {
      // The loop has no end of its own, so `ended` is called only if the server closes the
      // generator.
      for (let tick = 1; ; tick += 1) {
        yield { tick }
        await wait(10)
      }
    } finally {
      ended()
    }
  }
  const url = await serve([{ method: 'GET', path: '/ticks', answer: () => eventStream(ticks()) }])
  const { body } = await fetch(`${url}/ticks`)
  const reader = body?.pipeThrough(new TextDecoderStream()).getReader()
  expect(await reader?.read()).toMatchObject({ value: expect.stringMatching(/^data: {"tick":1}\n\n/) })
  await reader?.cancel()
  await vi.waitFor(() => expect(ended).toHaveBeenCalled())
})
