/*
 * Tests the proxies and the argument schemas with no server. `proxiesAnswering` builds all the
 * proxies over one mocked `send`, which gives the same answer each time, and a mocked `fetch` for
 * uploads. A test then looks either at what was sent or at the envelope that came back. The final
 * table skips the proxies and feeds the schemas directly.
 */
import { expect, test, vi } from 'vitest'
import { BRAND_KIT_BUCKET } from '../../../bridge/cortex/brand-kit-upload'
import { webJson } from '../../../bridge/web-answer'
import type { ApiAnswer, ApiRequest } from '../../backend/api/api-answer'
import { createCallsRequests } from '../../backend/api/create-calls-requests'
import { createWorkspaceChoice } from '../../backend/workspace/create-workspace-choice'
import { createCortexPanes } from './create-cortex-panes'
import { createCortexMirrorSync, createCortexSharing, createCortexWidgets, waitOf } from './create-document-proxies'
import { WEB_REQUEST_ARGUMENTS } from './web-request-arguments'

const ID = '11111111-1111-4111-8111-111111111111'
/**
 * A good upload, from which tests change single fields. The space in the name and the '&' in the
 * token are there to show the encoding.
 */
const UPLOAD = {
  workspaceId: 'w1',
  bucket: BRAND_KIT_BUCKET,
  storagePath: `w1/${ID}/Our logo.png`,
  token: 't&',
  mimeType: 'image/png',
  bytes: new Uint8Array(1),
}

function proxiesAnswering(answer: ApiAnswer) {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  const send = vi.fn(async (_request: ApiRequest) => answer)
  const fetch = vi.fn<typeof globalThis.fetch>(async () => new Response())
  // Overriding `get` fixes the chosen workspace as 'w1', which is what the query's merchantId is
  // compared with.
  const workspace = { ...createWorkspaceChoice({ filePath: null, log }), get: () => ({ id: 'w1', name: 'One' }) }
  const requests = createCallsRequests({ vemra: { send }, workspace, log })
  // Any storage address is accepted here, so a failed upload in these tests comes from the check
  // of the workspace.
  const deps = { requests, log, fetch, storageOrigin: 'https://storage.example.com', isStorageAddress: () => true }
  const proxies = { ...createCortexPanes(deps), ...createCortexWidgets(deps), ...createCortexSharing(deps) }
  return { ...proxies, ...createCortexMirrorSync(deps), send, fetch }
}

/**
 * The header's wait of 1,500 ms is in each refusal, and shows up as 2 seconds wherever the body
 * names none.
 */
const refused = (status: number, code: string | null, body: unknown = null): ApiAnswer => ({
  kind: 'refused',
  status,
  code,
  retryAfterMs: 1_500,
  body,
})

test('each request goes to its desktop route, with its body as a value', async () => {
  const proxies = proxiesAnswering({ kind: 'ok', status: 204, body: null })
  await proxies.paneRequest({ route: 'brand-kit-source-link', method: 'POST', id: null, body: '{"url":"u"}' })
  await proxies.paneRequest({ route: 'undo-document-filing', method: 'POST', id: ID, body: '{}' })
  await proxies.widgetRequest({ slug: 'a', action: 'state', widgetId: ID, body: '{}' })
  const answer = await proxies.shareRequest({ target: { folderId: ID }, method: 'DELETE', person: ID, body: null })
  // A 204 has no body, and the relay answers '' for it where the API gave null.
  expect(answer).toEqual({ kind: 'answer', status: 204, body: '' })
  // The match is partial: each row names the fields that matter to it. The first shows that the
  // JSON text was parsed before sending, and that the route's own time limit went along.
  expect(proxies.send.mock.calls.map(([request]) => request)).toMatchObject([
    { path: '/api/desktop/cortex/brand-kit/sources/link', body: { url: 'u' }, timeoutMs: 120_000 },
    { path: `/api/desktop/agent-actions/${ID}/undo-document-filing`, query: { merchantId: 'w1' } },
    { method: 'PATCH', path: `/api/desktop/cortex/documents/a/widgets/${ID}/state` },
    { method: 'DELETE', path: `/api/desktop/cortex/folders/${ID}/sharing/people/${ID}` },
  ])
})

// A 404 without a code means that the route itself is unknown, hence 'needs-newer'. In the second
// row the user's message is passed on and `secret` is not, and the wait comes from the header
// because the body has none.
test.each([
  [refused(404, null), { kind: 'needs-newer' }],
  [
    refused(429, 'too_soon', { userMessage: 'Wait.', secret: 1 }),
    webJson(429, { error: 'too_soon', userMessage: 'Wait.', retry_after_seconds: 2 }),
  ],
  [{ kind: 'unreachable' } as const, { kind: 'unreachable' }],
  [{ kind: 'ok', status: 200, body: { synced: true } } as const, webJson(200, { synced: true })],
])('a sync answered %j', async (answer, envelope) => {
  expect(await proxiesAnswering(answer).mirrorSync({ slug: 'a', body: null })).toEqual(envelope)
})

test('the wait in a refusal’s body wins over the header’s, unless it is absurd', () => {
  expect(waitOf({ retry_after_seconds: 30 }, 1_500)).toEqual({ retry_after_seconds: 30 })
  // 90,000 is more than a day, and with no header to fall back on nothing is left.
  expect(waitOf({ retry_after_seconds: 90_000 }, null)).toEqual({})
})

test('a brand kit file goes into the folder of the workspace in which it was added', async () => {
  // `send` would answer 'unreachable', yet the good upload succeeds, since it goes by `fetch`.
  const { brandKitUpload, fetch } = proxiesAnswering({ kind: 'unreachable' })
  expect(await brandKitUpload({ ...UPLOAD, storagePath: `w2/${ID}/a.png` })).toBe('failed')
  expect(await brandKitUpload(UPLOAD)).toBe('uploaded')
  // One address in the list also proves that the refused upload never reached the network.
  expect(fetch.mock.calls.map(([url]) => url)).toEqual([
    `https://storage.example.com/storage/v1/object/upload/sign/brand-kit/w1/${ID}/Our%20logo.png?token=t%26`,
  ])
})

// Each row has a schema's name, arguments that fit, and changes that must each spoil them. The
// route 'toString' is there because every object inherits that name, so a lookup that counted
// inherited keys would let it in.
test.each([
  ['brandKitUpload', UPLOAD, [{ bucket: '../avatars' }, { storagePath: `w1/${ID}/..` }, { storagePath: 'w1/../w2/a' }]],
  [
    'shareRequest',
    { target: { slug: 'a' }, method: 'DELETE', person: ID, body: null },
    [{ person: '..' }, { person: null }, { target: { folderId: '..' } }],
  ],
  [
    'paneRequest',
    { route: 'memory-fact', method: 'PATCH', id: 'f1', body: '{}' },
    [{ id: '../a' }, { method: 'GET' }, { route: 'toString' }, { body: '{' }],
  ],
  [
    'widgetRequest',
    { slug: 'a', action: 'save', widgetId: ID, body: '{}' },
    [{ widgetId: null }, { slug: '..' }, { action: 'x' }],
  ],
  ['picture', { documentId: ID, file: `${ID}.png` }, [{ file: '..' }]],
] as const)('%s takes nothing that could change its address', (name, good, changes) => {
  // The schemas describe a call's argument list, so the one argument is wrapped in an array.
  const isTaken = (change: object) => WEB_REQUEST_ARGUMENTS[name].safeParse([{ ...good, ...change }]).success
  // The empty change stands for the good arguments. It has to pass, or the others might be refused
  // for some unrelated reason.
  expect([{}, ...changes].filter(isTaken)).toEqual([{}])
})
