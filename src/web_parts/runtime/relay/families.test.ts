/*
 * Checks which requests each relay family takes, what record it sends for them, and how it turns
 * answers into responses. The two tables put every line to all the families at once, so a row also
 * proves that no other family claims the same request. The later tests ask one family with a fixed
 * answer and look at the response, the listeners or the rejection.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ViewerAnswer } from '../../../bridge/cortex/cortex-web-requests'
import { briefFamily, briefMentionFamily, briefPlaceOfPath } from './brief-families'
import {
  mirrorSyncFamily,
  onMirrorSyncNeedsNewer,
  onSharingNeedsNewer,
  sharingFamily,
  widgetFamily,
} from './document-families'
import { onPaneNeedsNewer, paneFamily } from './pane-family'
import type { RequestFamily } from './request-family'
import { onViewerNeedsNewer, viewerFamily } from './viewer-family'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
/**
 * Tells apart the routes that take a UUID in either case from the widget routes, which want lower
 * case.
 */
const UPPER_ID = ID.toUpperCase()
/**
 * The escaped hyphen shows that the slug is decoded: "q3%2Dplan" must arrive as "q3-plan".
 */
const DOC = '/api/cortex/documents/q3%2Dplan'
const slug = 'q3-plan'
const TEXT = '{"a":1}'

/**
 * These names are also the keys of the expected records in the tables below.
 */
const FAMILIES = {
  sync: mirrorSyncFamily,
  sharing: sharingFamily,
  viewer: viewerFamily,
  widgets: widgetFamily,
  panes: paneFamily,
  briefs: briefFamily,
  mentions: briefMentionFamily,
}

function ask(family: RequestFamily, line: string, body?: unknown, signal?: AbortSignal) {
  // Splits at the space, so an address in a row can't hold a bare one; it has to be escaped.
  const [method = '', address = ''] = line.split(' ')
  return family({ method, address, body, signal })
}

/** What each family that takes the request would send. */
function recordsOf(line: string, body?: unknown) {
  const records: Record<string, unknown> = {}
  for (const [name, family] of Object.entries(FAMILIES)) {
    const send = (record: unknown) => {
      records[name] = record
      // Never settles, so no answer is handled and only the record counts. Nothing is awaited here
      // either, so a family must call `send` before it first yields, or its record would be
      // missing.
      return new Promise<never>(() => {})
    }
    ask(family(send), line, body)
  }
  return records
}

const share = (target: object, method: string, body: string | null = null, person: string | null = null) => ({
  sharing: { target, method, person, body },
})
const widget = (action: string, widgetId: string | null, body: string | null) => ({
  widgets: { slug, action, widgetId, body },
})
const pane = (route: string, method: string, id: string | null, body: string | null) => ({
  panes: { route, method, id, body },
})
/**
 * The place is fixed to `UPPER_ID`, so the rows that use this need that id in their address.
 */
const brief = (kind: string, action: string, revisionId: string | null, body: string | null) => ({
  briefs: { kind, placeId: UPPER_ID, action, revisionId, body },
})

// Each row holds the request line, the body and the record of the one family that takes it. Text
// given with a GET or DELETE must come out as null. A write without a body differs by family: sync
// sends null, while widgets and panes send "{}". Empty slide ids are dropped, so "a,,b" becomes
// two.
test.each<[string, unknown, object]>([
  [`POST ${DOC}/sync`, undefined, { sync: { slug, body: null } }],
  [`POST ${DOC}/sync`, TEXT, { sync: { slug, body: TEXT } }],
  [`GET ${DOC}/sharing`, TEXT, share({ slug }, 'GET')],
  [`PUT /api/cortex/folders/${UPPER_ID}/sharing`, TEXT, share({ folderId: UPPER_ID }, 'PUT', TEXT)],
  [`POST ${DOC}/sharing/people`, TEXT, share({ slug }, 'POST', TEXT)],
  [`DELETE ${DOC}/sharing/people/${ID}`, TEXT, share({ slug }, 'DELETE', null, ID)],
  [`GET ${DOC}/source-url`, null, { viewer: { slug, what: 'source-url' } }],
  [`GET ${DOC}/export/pdf`, null, { viewer: { slug, what: 'export-pdf' } }],
  [`GET ${DOC}/export/sheet`, null, { viewer: { slug, what: 'export-sheet', tab: null } }],
  [`GET ${DOC}/export/sheet?tab=1000`, null, { viewer: { slug, what: 'export-sheet', tab: 1000 } }],
  [`GET ${DOC}/slides/thumbnails?ids=a,,b`, null, { viewer: { slug, what: 'slide-pictures', slideIds: ['a', 'b'] } }],
  [`GET ${DOC}/widgets`, null, widget('list', null, null)],
  [`POST ${DOC}/widgets`, undefined, widget('create', null, '{}')],
  [`POST ${DOC}/widgets/generate`, TEXT, widget('generate', null, TEXT)],
  [`PATCH ${DOC}/widgets/${ID}/state`, TEXT, widget('state', ID, TEXT)],
  [`DELETE ${DOC}/widgets/${ID}`, TEXT, widget('remove', ID, null)],
  ['PUT /api/cortex/brand-kit/facts', undefined, pane('brand-kit-facts', 'PUT', null, '{}')],
  ['DELETE /api/cortex/brand-kit', undefined, pane('brand-kit', 'DELETE', null, null)],
  ['PATCH /api/slack-agent/learnings/a%2Db', TEXT, pane('memory-fact', 'PATCH', 'a-b', TEXT)],
  [`DELETE /api/cortex/brand-kit/sources/${ID}`, null, pane('brand-kit-source', 'DELETE', ID, null)],
  [`POST /api/agent-actions/${ID}/undo-document-filing`, null, pane('undo-document-filing', 'POST', ID, '{}')],
  [`PUT /api/spaces/${UPPER_ID}/brief`, TEXT, brief('space', 'save', null, TEXT)],
  [`PUT /api/spaces/${UPPER_ID}/brief/title`, TEXT, brief('space', 'title', null, TEXT)],
  [`GET /api/lists/${UPPER_ID}/brief/revisions/${ID}`, TEXT, brief('list', 'revision', ID, null)],
  [`POST /api/folders/${UPPER_ID}/brief/revisions/${ID}/restore`, TEXT, brief('folder', 'restore', ID, TEXT)],
  ['GET /api/team/members?workspaceId=w1', null, { mentions: { ask: 'team', query: null, body: null } }],
  ['GET /api/doc-page-links/search?q=a?b', null, { mentions: { ask: 'pages', query: 'q=a?b', body: null } }],
  ['POST /api/doc-page-links?workspaceId=w1', TEXT, { mentions: { ask: 'page-names', query: null, body: TEXT } }],
  ['POST /api/doc-page-links/new-page', TEXT, { mentions: { ask: 'new-page', query: null, body: TEXT } }],
])('%s with the body %s is taken', (line, body, records) => {
  expect(recordsOf(line, body)).toEqual(records)
})

// Near misses of the rows above. "%E0%A4%A" is a broken escape, "%2E%2E" decodes to ".." and "%2F"
// to a slash inside a single segment. For sheets, 1000 is taken above while 1001, "01" and a
// repeated tab are refused. The repeated "a," lists eleven slides. Rows without a second item pass
// undefined as the body.
test.each<[string, unknown?]>([
  [`GET ${DOC}/sync`],
  [`POST ${DOC}/sync?now`],
  [`POST ${DOC}/sync`, new Blob()],
  ['POST /api/cortex/documents/%E0%A4%A/sync'],
  ['GET /api/cortex/documents/%2E%2E/source'],
  ['GET /api/cortex/documents/a%2Fb/source'],
  [`PUT ${DOC}/sharing`],
  [`DELETE ${DOC}/sharing/people/..`],
  ['GET /api/cortex/folders/../sharing'],
  [`GET ${DOC}/source?download=1`],
  [`GET ${DOC}/source#page`],
  [`HEAD ${DOC}/source`],
  [`GET ${DOC}/export/sheet?tab=1001`],
  [`GET ${DOC}/export/sheet?tab=01`],
  [`GET ${DOC}/export/sheet?tab=1&tab=2`],
  [`GET ${DOC}/slides/thumbnails?ids=`],
  [`GET ${DOC}/slides/thumbnails?ids=a/b`],
  [`GET ${DOC}/slides/thumbnails?ids=${'a,'.repeat(11)}`],
  [`GET ${DOC}/widgets/${ID}`],
  [`POST ${DOC}/widgets/${UPPER_ID}/refresh`],
  [`POST ${DOC}/widgets/generate/refresh`],
  [`POST ${DOC}/widgets`, new FormData()],
  ['GET /api/cortex/brand-kit?fresh=1'],
  ['OPTIONS /api/cortex/brand-kit'],
  ['DELETE /api/slack-agent/learnings/a%2Fb'],
  [`GET /api/spaces/${ID}/brief`],
  [`PUT /api/spaces/${ID}/brief`],
  [`PUT /api/tasks/${ID}/brief`, TEXT],
  [`GET /api/spaces/${ID}/brief/revisions/..`],
  ['GET /api/team/members#all'],
])('%s with the body %s is not taken', (line, body) => {
  // Empty means that no family called `send`, not merely that the expected one didn't.
  expect(recordsOf(line, body)).toEqual({})
})

test('every path of a brief names its place', () => {
  expect(briefPlaceOfPath(`/api/lists/${ID}/brief/revisions`)).toEqual({ kind: 'list', placeId: ID })
  // An unknown tail fits no route, so it gives no place even though the id is good.
  expect(briefPlaceOfPath(`/api/lists/${ID}/brief/other`)).toBeNull()
})

// Sync has no message of its own, and widgets have no listeners to tell.
test.each([
  { name: 'sync', line: `POST ${DOC}/sync`, subscribe: onMirrorSyncNeedsNewer, message: undefined },
  { name: 'sharing', line: `GET ${DOC}/sharing`, subscribe: onSharingNeedsNewer, message: 'Sharing from the app' },
  { name: 'viewer', line: `GET ${DOC}/source`, subscribe: onViewerNeedsNewer, message: 'Showing this file' },
  { name: 'panes', line: 'GET /api/cortex/brand-kit', subscribe: onPaneNeedsNewer, message: 'This needs a newer' },
  { name: 'widgets', line: `GET ${DOC}/widgets`, subscribe: undefined, message: 'Widgets in the app' },
] as const)('a server without the $name routes gives a 404, after the listeners heard', async (row) => {
  const { name, line, subscribe, message } = row
  const [listener, removed] = [vi.fn(), vi.fn()]
  // The signals belong to their modules and outlive a test, so the listener is taken off when this
  // one ends.
  if (subscribe) onTestFinished(subscribe(listener))
  // Subscribes and unsubscribes at once; this listener must hear nothing.
  subscribe?.(removed)()

  const response = await ask(
    FAMILIES[name](async () => ({ kind: 'needs-newer' as const })),
    line,
  )
  // One call where there is a signal and none for widgets; the removed listener stays at zero in
  // every row.
  expect([listener.mock.calls.length, removed.mock.calls.length]).toEqual([subscribe ? 1 : 0, 0])
  expect(response?.status).toBe(404)
  // For sync, `message` is undefined here, and `toEqual` treats that the same as an absent field.
  expect(await response?.json()).toEqual({
    error: 'not_available',
    message: message && expect.stringContaining(message),
  })
})

test('a file comes with its bytes and headers', async () => {
  const read = (answer: ViewerAnswer, signal?: AbortSignal) =>
    ask(
      viewerFamily(async () => answer),
      `GET ${DOC}/source`,
      null,
      signal,
    )
  // 255 is never valid in UTF-8, so bytes that went through text on the way would come out
  // changed.
  const body = new Uint8Array([0, 255, 7])
  const file = { kind: 'answer', status: 200, contentType: 'application/pdf', documentId: ID, body } as const

  const response = await read(file)
  expect(Object.fromEntries(response?.headers ?? [])).toEqual({
    'content-type': 'application/pdf',
    'x-cortex-document-id': ID,
  })
  expect([...new Uint8Array((await response?.arrayBuffer()) ?? [])]).toEqual([0, 255, 7])
  // Null fields must leave their headers out altogether. The "none" fallback makes a missing
  // response fail here, where an empty list would pass unnoticed.
  expect([...((await read({ ...file, contentType: null, documentId: null }))?.headers ?? ['none'])]).toEqual([])
  // An unreachable server rejects, as `fetch` itself does, instead of giving a response with an
  // error status.
  await expect(read({ kind: 'unreachable' })).rejects.toThrow('Failed to fetch')
  // The signal is aborted before the request starts, so the caller gets a rejection although
  // `send` has an answer ready.
  await expect(read(file, AbortSignal.abort())).rejects.toThrow('The viewer stopped waiting.')
})
