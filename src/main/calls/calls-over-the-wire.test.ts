/*
 * Checks the calls object against one canned answer per case, from the request that goes out to
 * the result that comes back. The first table pairs accepted replies with the method, path, query
 * and body that must have been sent. The second feeds in refusals and compares the whole result,
 * then looks at the workspace, because one kind of refusal also takes that away. Every row gets a
 * fresh set from callsAnswering, so nothing carries over between cases.
 */
import { expect, test } from 'vitest'
import { accepted, callsAnswering, HARBOUR, refused } from './calls-answering'

type Calls = ReturnType<typeof callsAnswering>['calls']
const ANN = HARBOUR.id
const PATH = '/api/desktop/calls/1'

// `answer` is what the caller should see beside the status. A row gives it only when that differs
// from the fields of the reply; otherwise the reply itself is expected.
test.each<{ ask: (calls: Calls) => Promise<unknown>; sends: object; reply: unknown; answer?: object }>([
  {
    ask: (calls) => calls.setTag('1', null),
    sends: { method: 'PATCH', path: `${PATH}/tag`, body: { tagId: null } },
    reply: { tagId: null, name: null, source: 'person' },
  },
  {
    ask: (calls) => calls.setClient('1', ANN),
    sends: { method: 'PATCH', path: `${PATH}/client`, body: { agencyClientId: ANN } },
    reply: { agencyClientId: ANN, agencyClientSource: 'person' },
  },
  {
    // The reply's `deleting` flag is checked and then dropped, so the caller gets a bare status
    // and `answer` is empty.
    ask: (calls) => calls.deleteCall('1'),
    sends: { method: 'DELETE', path: PATH },
    reply: { deleting: true },
    answer: {},
  },
  {
    ask: (calls) => calls.removeMember('1', ANN),
    sends: { method: 'DELETE', path: `${PATH}/members`, body: { userId: ANN } },
    reply: { userIds: [] },
  },
  {
    ask: (calls) => calls.addMembers('1', [ANN]),
    sends: { method: 'POST', path: `${PATH}/members`, body: { userIds: [ANN] } },
    reply: { userIds: [ANN] },
  },
  {
    ask: (calls) => calls.setSharedWithTeam('1', false),
    sends: { method: 'PATCH', path: PATH, body: { sharedWithTeam: false } },
    reply: { sharedWithTeam: false },
  },
  {
    ask: (calls) => calls.pushTodos('1', ANN),
    sends: { method: 'POST', path: `${PATH}/push-todos`, body: { listId: ANN } },
    reply: { created: 2, failed: [{ title: 'Call the bank' }] },
  },
  {
    ask: (calls) => calls.approveItem(ANN),
    sends: { method: 'POST', path: `/api/desktop/agent-actions/${ANN}/approve` },
    reply: { actionId: ANN },
    answer: {},
  },
  {
    // The host is put in lower case and the query is cut off, so the meeting password does not
    // appear in the request.
    ask: (calls) => calls.recordCallTitle('ZOOM.us/j/8123456789?pwd=secret'),
    sends: { path: '/api/desktop/meetings/match', query: { meetingUrl: 'https://zoom.us/j/8123456789' } },
    reply: { title: 'Survey' },
  },
  {
    // The method takes no arguments. `roster` is added by the method itself, and `merchantId` is
    // the id of the chosen workspace.
    ask: (calls) => calls.clientOptions(),
    sends: { path: '/api/desktop/clients/picker-options', query: { merchantId: HARBOUR.id, roster: 'own' } },
    reply: [],
    answer: { clients: [] },
  },
])('$sends.method $sends.path $sends.body', async ({ ask, sends, reply, answer = Object(reply) }) => {
  // The reply is wrapped in an accepted answer, and `sent` records what the method asked for.
  const { calls, sent } = callsAnswering(accepted(reply))
  // With the tag reply this expects `{ status: 'ok', tagId: null, name: null, source: 'person' }`.
  // The comparison is exact, so an extra field that reached the caller would fail.
  expect(await ask(calls)).toEqual({ status: 'ok', ...answer })
  // The array must have the same length, so a second request fails the case. Within the request
  // only the listed fields are compared, which leaves room for others such as a timeout.
  expect(sent).toMatchObject([sends])
})

/**
 * The message in the refusal must reach the caller word for word, because it names who decided.
 */
const handled = refused(409, 'action_not_pending_or_not_found', { message: 'Noor approved this.' })

test.each<{ name: string; ask: (calls: Calls) => Promise<unknown>; refusal: ReturnType<typeof refused> } & Expected>([
  {
    name: 'a decision that came too late',
    ask: (calls) => calls.approveItem(ANN),
    refusal: handled,
    expected: { status: 'already-handled', message: 'Noor approved this.' },
  },
  {
    name: 'to-dos that are already being pushed',
    ask: (calls) => calls.pushTodos('1', ANN),
    refusal: refused(409, 'push_in_progress'),
    expected: { status: 'push-in-progress' },
  },
  {
    name: "somebody else's call",
    // Three of these rows are a 403. The code, not the HTTP status, decides between "refused" and
    // "forbidden".
    ask: (calls) => calls.members('1'),
    refusal: refused(403, 'not_the_owner'),
    expected: { status: 'refused' },
  },
  {
    name: 'a workspace that is lost',
    // Only the code `forbidden` costs the workspace.
    ask: (calls) => calls.members('1'),
    refusal: refused(403, 'forbidden'),
    expected: { status: 'forbidden' },
    isLost: true,
  },
  {
    name: 'a tag that the person may not set',
    ask: (calls) => calls.setTag('1', null),
    refusal: refused(403, 'tags_are_closed'),
    expected: { status: 'refused' },
  },
  {
    name: 'somebody who has left the team',
    ask: (calls) => calls.addMembers('1', [ANN]),
    refusal: refused(400, 'not_a_member'),
    expected: { status: 'not-taken' },
  },
  {
    name: 'a meeting that the notetaker is booked for',
    // This refusal has no code. The result is read from the body, where `already_scheduled`
    // becomes `already-scheduled` and the session id is kept.
    ask: (calls) => calls.recordCall({ meetingUrl: 'https://zoom.us/j/8123456789' }),
    refusal: refused(409, null, { status: 'already_scheduled', callSessionId: ANN }),
    expected: { status: 'already-scheduled', callSessionId: ANN },
  },
  {
    name: 'a call that is gone',
    ask: (calls) => calls.deleteCall('1'),
    refusal: refused(404, 'not_found'),
    expected: { status: 'not-found' },
  },
])('$name: $expected.status', async ({ ask, refusal, expected, isLost = false }) => {
  const { calls, workspace } = callsAnswering(refusal)
  expect(await ask(calls)).toEqual(expected)
  // Polled, as the workspace may change after the answer has been given.
  await expect.poll(workspace.get).toEqual(isLost ? null : HARBOUR)
})

/**
 * A row without `isLost` expects the workspace to be still chosen afterwards.
 */
type Expected = { readonly expected: object; readonly isLost?: boolean }
