/*
 * Tests the brief and mention calls of the tasks service against canned API answers.
 * `tasksAnswering` gives back the service together with `sent`, the list of requests it made, so a
 * test can check both the answer and what went out. The cases cover stale saves, failures turned
 * into web answers, asks that are refused before sending, and replies that are trimmed on the way
 * to the editor.
 */
import { expect, test } from 'vitest'
import type { BriefRequest, MentionAsk } from '../../../bridge/tasks/brief'
import { WEB_NOT_AVAILABLE, WEB_SIGNED_OUT, webJson } from '../../../bridge/web-answer'
import type { ApiAnswer } from '../../backend/api/api-answer'
import { accepted, refused, tasksAnswering } from '../tasks-answering'

const EDITED = '2026-03-07T10:00:00.000Z'
const EARLIER = '2026-03-07T09:00:00.000Z'
const BRIEF = { title: 'Hall', frozenSections: [], marks: [], canEdit: true, canLead: false }
const WRITTEN = { contentMarkdown: 'Theirs', lastEditedAt: EDITED }
/** A reply can leave out what is null. */
const NEVER_EDITED = { contentMarkdown: '' }
/**
 * A valid request except for its null body. Cases spread it and override what they are about.
 */
const SAVE: BriefRequest = { kind: 'space', placeId: 'p', action: 'save', revisionId: null, body: null }

// A space's save, and a folder's with a base, go out in one PUT that carries the base. The others
// read the brief first. In the fourth row 11:00 at +01:00 is the same instant as `EDITED`, 10:00
// UTC, so the save goes on; comparing the strings would refuse it. A base against a brief with no
// edit time counts as moved.
test.each([
  ['space', EARLIER, WRITTEN, ['PUT with base'], 200],
  ['folder', EARLIER, WRITTEN, ['PUT with base'], 200],
  ['folder', undefined, WRITTEN, ['GET'], 409],
  ['list', '2026-03-07T11:00:00+01:00', WRITTEN, ['GET', 'PUT'], 200],
  ['list', EARLIER, WRITTEN, ['GET'], 409],
  ['list', EARLIER, NEVER_EDITED, ['GET'], 409],
  ['list', undefined, NEVER_EDITED, ['GET', 'PUT'], 200],
] as const)('saving the brief of a %s from the base %s (%#)', async (kind, base, stored, requests, status) => {
  const { tasks, sent } = tasksAnswering(accepted({ brief: { ...BRIEF, ...stored } }))
  // `JSON.stringify` leaves out an undefined base, so those rows send a body without the key.
  const body = JSON.stringify({ contentMarkdown: 'Mine', baseLastEditedAt: base })
  expect(await tasks.briefRequest({ ...SAVE, kind, body })).toMatchObject({ status })
  // Marks the requests that carry a base, because a list's PUT must go out without one.
  const hasBase = (sentBody: unknown) => JSON.stringify(sentBody ?? {}).includes('baseLastEditedAt')
  expect(sent.map(({ method, body }) => (hasBase(body) ? `${method} with base` : method))).toEqual(requests)
})

// Guards the reply schema: if one such source failed it, the whole brief would not open.
test('a brief opens when a source in it has neither an id nor a value', async () => {
  const source = { type: 'call', id: null, value: null }
  const mark = { id: 'm', startOffset: 0, endOffset: 6, agentId: 'a', confidence: 1, sourceRefs: [source] }
  const { tasks } = tasksAnswering(accepted({ brief: { ...BRIEF, ...WRITTEN, marks: [mark] } }))
  expect(await tasks.brief({ kind: 'space', placeId: 'p' })).toMatchObject({ brief: { marks: [{ id: 'm' }] } })
})

// The two 404 rows differ by code alone: an unknown code means that the server lacks the route,
// while `not_found` is passed on. The last row shows that `serverLastEditedAt` survives and other
// details, such as `trace`, do not.
test.each<[ApiAnswer, object]>([
  [{ kind: 'signed-out' }, WEB_SIGNED_OUT],
  [{ kind: 'unreachable' }, { kind: 'unreachable' }],
  [refused(404, 'no_such_route'), WEB_NOT_AVAILABLE],
  [refused(404, 'not_found'), webJson(404, { error: 'not_found' })],
  [
    refused(409, 'conflict', { serverLastEditedAt: EDITED, trace: 'internal' }),
    webJson(409, { error: 'conflict', serverLastEditedAt: EDITED }),
  ],
])('a failure reaches the editor as a web answer (%#)', async (answer, expected) => {
  const body = '{"contentMarkdown":"Mine"}'
  expect(await tasksAnswering(answer).tasks.briefRequest({ ...SAVE, body })).toEqual(expected)
})

// Each row breaks one rule of a single ask. The empty `sent` matters as much as the message: the
// check must come before the request.
test.each<[Partial<BriefRequest> | MentionAsk, string]>([
  [{}, 'A body is needed'],
  [{ body: '{broken' }, 'Not a body this ask takes'],
  [{ revisionId: 'r', body: '{}' }, 'This ask names no version'],
  [{ kind: 'list', action: 'title', body: '{"title":"A"}' }, 'A Folder or List names its Brief with its text'],
  [{ action: 'revisions', body: '{}' }, 'This ask takes no body'],
  [{ action: 'restore' }, 'A version is needed'],
  [{ ask: 'team', query: '', body: null }, 'The team is asked for with nothing'],
  [{ ask: 'pages', query: 'exclude=a', body: null }, 'Not a search the web takes'],
  [{ ask: 'page-names', query: null, body: '{"targets":[]}' }, 'Not a body this ask takes'],
])('%o is never sent', async (request, message) => {
  const { tasks, sent } = tasksAnswering(accepted({}))
  const answer = 'ask' in request ? tasks.briefMention(request) : tasks.briefRequest({ ...SAVE, ...request })
  await expect(answer).rejects.toThrow(message)
  expect(sent).toEqual([])
})

// The second row has no `userId` and goes. The third keeps its place, with null for the missing
// name and email, and without the keys for role and picture.
test('the team comes with pictures in place of addresses, and without the rows that do not fit', async () => {
  const members = [{ userId: 'a', name: 'Ada', role: 'owner', avatarUrl: '/a.png' }, { name: 'No id' }, { userId: 'b' }]
  const { tasks } = tasksAnswering(accepted({ members }))
  expect(await tasks.briefMention({ ask: 'team', query: null, body: null })).toEqual(
    webJson(200, {
      members: [
        { userId: 'a', name: 'Ada', email: null, role: 'owner', avatarUrl: 'face at /a.png' },
        { userId: 'b', name: null, email: null },
      ],
    }),
  )
})

// The plus sign decodes to a space, and keys outside the search schema are stripped without an
// error.
test('a page search cannot name another workspace', async () => {
  const { tasks, sent } = tasksAnswering(accepted({ pages: [] }))
  await tasks.briefMention({ ask: 'pages', query: 'q=a+b&workspaceId=w&merchantId=other', body: null })
  expect(sent[0]?.query).toEqual({ q: 'a b' })
})
