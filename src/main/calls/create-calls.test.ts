/*
 * Checks the calls operations against prepared answers from `callsAnswering`, which also records
 * in `sent` what was asked. The cases cover the query of a list, the statuses for refusals, the
 * pictures of people, tolerance for unknown values in the schemas, and the check on recording
 * addresses. The last test runs operations of calls, playlists and tags over one shared
 * `requests`, to show that a bad id stops them before anything is sent.
 */
import { expect, test } from 'vitest'
import { callListPage, listItem } from '../../bridge/calls/call-list'
import { callsAnswering, HARBOUR, PHOTOS, refused, STORAGE } from './calls-answering'
import { createCallTags } from './create-call-tags'
import { createPlaylists } from './create-playlists'

/**
 * Three people but only two entries in `peopleMembers`, which are matched by position: Mara has a
 * member, the second is null and "Late" has no entry. The picture test relies on this uneven
 * length.
 */
const CALL = {
  id: HARBOUR.id,
  startedAtISO: '2026-03-10T09:00:00Z',
  scheduledStartISO: null,
  title: 'Balcony',
  meetingSource: 'zoom',
  durationMs: 60_000,
  thumbnailUrl: null,
  isAudioOnly: false,
  people: [{ name: 'Mara', email: 'mara@example.com' }, { name: null }, { name: 'Late' }],
  peopleMembers: [{ avatarUrl: 'mara' }, null],
  peopleTotal: 3,
  recorderName: 'Mara',
  recorderMember: { avatarUrl: 'mara' },
  capturedRecently: false,
  viewerOwnsCall: true,
  provider: null,
  sections: { actionItems: 'succeeded', decisions: 'succeeded' },
  actionItemCount: 1,
  decisionCount: 0,
}

// The second row shows that an empty month and a null client are left out of the query instead of
// being sent empty. The first and third show that the tab falls back to "my".
test.each([
  { asked: {}, query: { merchantId: HARBOUR.id, tab: 'my' } },
  { asked: { tab: 'team', month: '', client: null }, query: { merchantId: HARBOUR.id, tab: 'team' } },
  { asked: { tag: 'none', cursor: '40' }, query: { merchantId: HARBOUR.id, tab: 'my', tag: 'none', cursor: '40' } },
] as const)('a list of $asked asks for $query', async ({ asked, query }) => {
  // The answer doesn't matter for the query, so an unreachable server is enough; the list then
  // reports "unavailable".
  const { calls, sent } = callsAnswering({ kind: 'unreachable' })
  expect(await calls.list(asked)).toEqual({ status: 'unavailable', retryAfterMs: null })
  expect(sent).toMatchObject([{ path: '/api/desktop/calls', query }])
})

test('a workspace without a calls area, and one that is closed to the person', async () => {
  expect(await callsAnswering(refused(404, 'not_found')).calls.list()).toEqual({ status: 'calls-off' })
  // The code decides here and not the HTTP status: a 422 with "forbidden" still reads as
  // forbidden.
  const { calls, workspace } = callsAnswering(refused(422, 'forbidden'))
  expect(await calls.list()).toEqual({ status: 'forbidden' })
  // Polled, because the list doesn't wait for the picked workspace to be forgotten; it may still
  // be set when the answer arrives.
  await expect.poll(workspace.get).toBeNull()
})

test('people come with their pictures, and with nothing else that the server knows of them', async () => {
  const result = {
    items: [CALL],
    nextCursor: null,
    totalCount: 1,
    myCount: 1,
    teamCount: 1,
    monthCounts: {},
    clientOptions: [],
    clientOptionsOmitted: 0,
    captureOptions: [],
    monthOptions: [],
  }
  const body = {
    tab: 'my',
    recorderEnabled: true,
    comingUp: [],
    playlistCount: 0,
    tagCount: 0,
    canManageTags: true,
    result,
  }
  const answer = await callsAnswering({ kind: 'ok', status: 200, body }).calls.list()
  expect(answer).toMatchObject({ status: 'ok', page: { result: { items: [{ recorderPicture: PHOTOS.mara }] } } })
  const [shown] = answer.status === 'ok' ? answer.page.result.items : []
  // Compares whole objects, so an `email` left on Mara would fail the test. A null member and a
  // missing one both end up without a picture.
  expect(shown?.people).toEqual([{ name: 'Mara', picture: PHOTOS.mara }, { name: null }, { name: 'Late' }])
  // The recorder's member is replaced by `recorderPicture`, and must not travel beside it.
  expect(shown).not.toHaveProperty('recorderMember')
})

test('a word that only a newer server knows costs a call one mark, and the list nothing', () => {
  const id = '11111111-1111-1111-1111-111111111111' // Of no standard version, as an import may bring it.
  // Three values that the schema can't use: an unknown source becomes "generic", while an unknown
  // recorder state and a `blob:` thumbnail become null. The call itself stays in the list.
  const sent = { ...CALL, id, meetingSource: 'hologram', recorderLive: 'resting', thumbnailUrl: 'blob:1' }
  expect(listItem.parse(sent)).toMatchObject({ id, meetingSource: 'generic', recorderLive: null, thumbnailUrl: null })
})

test('a coming meeting without a start costs itself alone', () => {
  const meeting = { id: 'm', title: 'Balcony', scheduledStartISO: '2026-03-10T09:00:00Z' }
  // The broken meeting comes first, so the test also shows that reading goes on after it.
  const sent = [{ ...meeting, id: 'n', scheduledStartISO: null }, meeting]
  expect(callListPage.shape.comingUp.parse(sent)).toEqual([meeting])
})

// Besides another host, the refused rows hold plain http and an address with a user name before
// the host. Both name the storage host, so comparing hosts alone would not be enough.
test.each([
  [`${STORAGE}/calls/1.mp4?token=a`, 'ok'],
  ['https://elsewhere.example.com/calls/1.mp4', 'link-refused'],
  ['http://storage.example.com/calls/1.mp4', 'link-refused'],
  ['https://me@storage.example.com/calls/1.mp4', 'link-refused'],
])('a recording at %s: %s', async (url, status) => {
  const { calls } = callsAnswering({ kind: 'ok', status: 200, body: { url, contentType: 'video/mp4' } })
  expect(await calls.getMediaUrl('1')).toMatchObject({ status })
})

test('no operation sends a request for an id that would reach another route', async () => {
  const { calls, requests, sent } = callsAnswering({ kind: 'unreachable' })
  const playlists = createPlaylists({ requests, photos: { get: async () => null, clear() {} } })
  const tags = createCallTags(requests)
  // Only `playlistId` is bad here, so a failure must come from the id in the path and not from one
  // in the body.
  const inPlaylist = { playlistId: '..', callId: 'c', name: 'n', itemIds: [] }
  // Keyed by name so that a failing expectation says which operation it was.
  const operations: Readonly<Record<string, () => unknown>> = {
    get: () => calls.get('..'),
    getMediaUrl: () => calls.getMediaUrl('..'),
    botLive: () => calls.botLive('..', 0),
    pauseBot: () => calls.pauseBot('..'),
    approveItem: () => calls.approveItem('..'),
    rejectItem: () => calls.rejectItem('..'),
    setTag: () => calls.setTag('..', null),
    setClient: () => calls.setClient('..', null),
    deleteCall: () => calls.deleteCall('..'),
    members: () => calls.members('..'),
    addMembers: () => calls.addMembers('..', []),
    removeMember: () => calls.removeMember('..', 'u'),
    setSharedWithTeam: () => calls.setSharedWithTeam('..', true),
    'playlists.get': () => playlists.get('..'),
    'playlists.rename': () => playlists.rename(inPlaylist),
    'playlists.remove': () => playlists.remove('..'),
    'playlists.setOrder': () => playlists.setOrder(inPlaylist),
    'playlists.addCall': () => playlists.addCall(inPlaylist),
    'playlists.removeCall': () => playlists.removeCall(inPlaylist),
    'callTags.remove': () => tags.remove('..'),
  }
  for (const [name, run] of Object.entries(operations)) {
    // The async wrapper turns a throw into a rejection. Functions such as `members` build their
    // path before there is a promise, so they throw at once, while async ones such as `get`
    // reject; both can be checked the same way.
    await expect(async () => run(), name).rejects.toThrow('Not an id')
  }
  // One check after the loop is enough, since all operations share the same `requests`.
  expect(sent).toEqual([])
})
