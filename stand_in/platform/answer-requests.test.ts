import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, expect, test, vi } from 'vitest'
import { answerRequests } from './answer-requests'
import { createFaults } from './faults'
import { eventStream, json, type Route } from './route'

const stops: (() => void)[] = []
afterEach(() => {
  for (const stop of stops.splice(0)) stop()
})

async function serve(routes: Route[]) {
  const server = createServer(answerRequests({ routes, faults: createFaults() }))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  stops.push(() => server.close().closeAllConnections())
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

test('a route gets the names in its path, and what it throws is a failure of the platform', async () => {
  const url = await serve([
    { method: 'POST', path: '/notes/:noteId/lines/*', answer: ({ params, body }) => json({ ...params, body }) },
    { method: 'GET', path: '/broken', answer: () => Promise.reject(new Error('out of ink')) },
  ])
  const sent = await fetch(`${url}/notes/a%2Fb/lines/1/2`, { method: 'POST', body: '{"text":"é"}' })
  expect(await sent.json()).toEqual({ noteId: 'a/b', body: { text: 'é' } })
  expect(await fetch(`${url}/notes/a/lines/1`)).toMatchObject({ status: 404 })

  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await fetch(`${url}/broken`)).toMatchObject({ status: 500 })
  expect(complaint).toHaveBeenCalledOnce()
})

test('events arrive one by one, and end when the asker leaves', async () => {
  const ended = vi.fn()
  async function* ticks() {
    try {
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
