import { subscribe, unsubscribe } from 'node:diagnostics_channel'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { signedInApp } from '../signed-in-app'
import { bundleRelay } from './bundle-relay'

const SEARCH = '/api/cortex/search/stream'
const SEARCH_ON_PLATFORM = '/api/desktop/cortex/search/stream'
const QUESTION = { query: 'loudspeaker cool sweep' }
const JSON_TYPE = { 'content-type': 'application/json' }

const DOCUMENT = '/api/cortex/documents/instrument-register'
/**
 * Both tests loop over this list, once with refusals and once with missing routes. Its order
 * matters: the second test compares `needsNewerHeard` with five names in a fixed order, and these
 * six requests run one after another to produce them.
 */
const KNOWLEDGE_REQUESTS: readonly [method: string, address: string, body?: object][] = [
  ['POST', `${DOCUMENT}/sync`],
  ['GET', `${DOCUMENT}/sharing`],
  ['GET', `${DOCUMENT}/source`],
  ['POST', SEARCH, QUESTION],
  ['GET', `${DOCUMENT}/widgets`],
  ['GET', '/api/cortex/brand-kit'],
]

/**
 * Started once when the file loads. `appWithRelay` awaits the same result in both tests.
 */
const relayScript = bundleRelay()

test('a request of each family comes back from the platform', async () => {
  const { page, platform, request } = await appWithRelay()

  const read = await request('GET', DOCUMENT)
  expect(read).toMatchObject({ status: 200, headers: JSON_TYPE })
  // Needed twice below: the source must carry this id in a header, and the picture upload names it
  // as its owner.
  const documentId: string = JSON.parse(read.body).document.id

  // `toEqual` and not `toMatchObject`, so a header beyond these two fails the test.
  expect(await request('GET', `${DOCUMENT}/source`)).toEqual({
    status: 200,
    headers: { 'content-type': expect.stringContaining('text/csv'), 'x-cortex-document-id': documentId },
    body: expect.stringContaining('Sound level meter,TW-014'),
  })

  // The form is built inside the page, because `evaluate` can't carry a `FormData` or a `Blob`
  // across. Only the id goes in, and only the status comes out.
  const pictureStatus = await page.evaluate(async (ownerId) => {
    testRelay.editingDocument('instrument-register', ownerId)
    const canvas = new OffscreenCanvas(1, 1)
    // Chromium's `convertToBlob` rejects on a canvas without a rendering context, so one is asked
    // for although nothing is drawn.
    canvas.getContext('2d')
    const body = new FormData()
    body.set('surface', 'cortex-document')
    body.set('ownerId', ownerId)
    body.set('file', await canvas.convertToBlob())
    return (await testRelay.webFetch('/api/attachments/images', { method: 'POST', body })).status
  }, documentId)
  expect(pictureStatus).toBe(201)

  const team = await request('GET', '/api/team/members?workspaceId=any')
  expect(team).toMatchObject({ status: 200, headers: JSON_TYPE, body: expect.stringContaining('Maren') })

  const spaceId = await page.evaluate(async () => {
    const answer = await vemra.tasks.tree()
    return answer.status === 'ok' ? answer.spaces[0]?.id : null
  })
  const saved = await request('PUT', `/api/spaces/${spaceId}/brief`, { contentMarkdown: 'Quiet rooms.' })
  expect(saved).toMatchObject({ status: 200, headers: JSON_TYPE, body: expect.stringContaining('Quiet rooms.') })
  const renamed = await request('PUT', `/api/spaces/${spaceId}/brief/title`, { title: 'Why we are here' })
  expect(renamed).toMatchObject({ status: 200, headers: JSON_TYPE, body: expect.stringContaining('Why we are here') })

  const search = await request('POST', SEARCH, QUESTION)
  expect(search).toMatchObject({ status: 200, headers: { 'content-type': 'text/event-stream' } })
  // The stream must begin with an `answer_delta` event and end with a `result` event. The `s` flag
  // lets `.` run across line breaks, and `\n\n$` asks for the blank line that closes the last
  // event.
  expect(search.body).toMatch(/^event: answer_delta\n.*event: result\ndata: .*five minutes.*\n\n$/s)

  platform.faults.add({ kind: 'refuse', status: 409, code: 'busy', path: '/api/desktop/cortex' })
  for (const [method, address, body] of KNOWLEDGE_REQUESTS) {
    const expected = { status: 409, headers: JSON_TYPE, body: expect.stringContaining('"error":"busy"') }
    // The address is the assertion's message, so a failure in the loop says which request it was.
    expect(await request(method, address, body), address).toMatchObject(expected)
  }

  expect(await request('POST', '/api/dashboards')).toMatchObject({ status: 403, headers: JSON_TYPE })
})

test('a lost connection, an older platform and an abandoned search', async () => {
  const { page, platform, request } = await appWithRelay()

  // The page asks for `/api/team/members`, but the fault sits on the platform's path behind it. A
  // dropped connection has to reject as the browser's `fetch` does, not resolve with an error
  // status.
  platform.faults.add({ kind: 'drop', path: '/api/desktop/mentions' })
  await expect(request('GET', '/api/team/members')).rejects.toThrow('TypeError: Failed to fetch')

  platform.faults.add({ kind: 'missing', path: '/api/desktop/cortex' })
  for (const [method, address, body] of KNOWLEDGE_REQUESTS) {
    const expected = { status: 404, body: expect.stringContaining('"not_available"') }
    expect(await request(method, address, body), address).toMatchObject(expected)
  }
  expect(await page.evaluate(() => testRelay.needsNewerHeard)).toEqual(['sync', 'sharing', 'viewer', 'search', 'panes'])

  // Ten minutes, so the search is still unanswered when the page abandons it.
  platform.faults.add({ kind: 'slow', ms: 600_000, path: SEARCH_ON_PLATFORM })
  const searches = watchResponses(SEARCH_ON_PLATFORM)
  // The handle keeps the controller alive in the page, so that a later `evaluate` can abort this
  // very request. The fetch isn't awaited, and the empty `catch` takes the rejection that the
  // abort causes.
  const controller = await page.evaluateHandle(
    ([address, body]) => {
      const controller = new AbortController()
      testRelay.webFetch(address, { method: 'POST', body, signal: controller.signal }).catch(() => {})
      return controller
    },
    [SEARCH, JSON.stringify(QUESTION)] as const,
  )
  // Exactly one open response must be there before the abort. Otherwise the abort could come
  // before the request has reached the platform, and nothing would be seen to close.
  await expect.poll(() => searches.map(({ destroyed }) => destroyed)).toEqual([false])
  await controller.evaluate((running) => running.abort())
  // Sooner than the API client would give up by itself.
  await expect.poll(() => searches.map(({ destroyed }) => destroyed), { timeout: 20_000 }).toEqual([true])
})

async function appWithRelay() {
  const launched = await signedInApp()
  await launched.page.evaluate(await relayScript)
  const request = (method: string, address: string, body?: object) => requestIn(launched.page, method, address, body)
  return { ...launched, request }
}

/**
 * A `Response` can't leave the page, so its status, headers and text are read there. Without
 * `json` the body stays `undefined`, as a GET needs.
 */
function requestIn(page: Page, method: string, address: string, json?: object) {
  return page.evaluate(
    async ({ address, ...init }) => {
      const response = await testRelay.webFetch(address, init)
      return { status: response.status, headers: Object.fromEntries(response.headers), body: await response.text() }
    },
    { address, method, body: json && JSON.stringify(json) },
  )
}

/** The platform's responses to a path from now on. It runs in this process. */
function watchResponses(path: string): ServerResponse[] {
  // Returned empty and filled in place as requests arrive, so a caller has to look at it again
  // each time, as the polls above do.
  const responses: ServerResponse[] = []
  function onRequest(message: unknown) {
    const { request, response } = message as { request: IncomingMessage; response: ServerResponse } // Node's own event.
    if (request.url?.startsWith(path)) responses.push(response)
  }
  subscribe('http.server.request.start', onRequest)
  // The channel belongs to the whole process, so the listener would outlive the test.
  // Unsubscribing works only with the same function.
  onTestFinished(() => void unsubscribe('http.server.request.start', onRequest))
  return responses
}
