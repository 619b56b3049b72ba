/*
 * Runs page requests through `webRequest` and `canAutomate` against canned server answers.
 * `tasksAnswering` takes the answers to give and returns the tasks object along with `sent`, the
 * list of requests that went out. The tests follow a request in order: what is turned away before
 * sending, what body is sent, and how each kind of answer reaches the page. The last ones cover
 * unreadable replies, the older way of adding a task, and whether automations are offered.
 */
import { expect, test } from 'vitest'
import type { TaskPageRequest } from '../../../bridge/tasks/task-web-routes'
import { WEB_NOT_AVAILABLE, WEB_SIGNED_OUT } from '../../../bridge/web-answer'
import type { ApiAnswer } from '../../backend/api/api-answer'
import { accepted, refused, tasksAnswering } from '../tasks-answering'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const NO_BODY = 'This request sends no body'
const OTHER_BODY = 'Not a body this request sends'

/**
 * Splits a line such as 'GET /api/forms' into method and path. A string body is passed as it is,
 * which lets a test send broken JSON, while an object is serialized; no body becomes null.
 */
const request = (line: string, body?: object | string): TaskPageRequest => {
  const [method, path = ''] = line.split(' ')
  const text = typeof body === 'string' ? body : body && JSON.stringify(body)
  return { method: method as TaskPageRequest['method'], path, body: text ?? null } // Also one that isn't a method.
}

// Each row gives a request, its body and the expected error. The bodies fail in different ways: a
// name of spaces is empty once trimmed, `owner` is a key that the strict schema doesn't list, the
// automation names two places, and '[]' is valid JSON but no object.
test.each<[string, object | string | undefined, string]>([
  ['GET /api/people', undefined, 'Not a request the web pages make'],
  ['HEAD /api/forms', undefined, 'Not a request the web pages make'],
  ['GET /api/forms', {}, NO_BODY],
  [`DELETE /api/saved-views/${ID}`, {}, NO_BODY],
  ['POST /api/forms', undefined, 'This request sends a body'],
  ['POST /api/forms', '{broken', OTHER_BODY],
  ['POST /api/forms', { listId: ID, name: '   ' }, OTHER_BODY],
  ['POST /api/forms', { listId: ID, name: 'Visits', owner: ID }, OTHER_BODY],
  [`PUT /api/spaces/${ID}/workload/capacity`, { userId: ID, weeklyHours: 15 }, OTHER_BODY],
  ['POST /api/task-automations', { recipe: {}, spaceId: ID, listId: ID }, OTHER_BODY],
  [`PATCH /api/issues/${ID}`, { title: 'Seats', listId: ID }, OTHER_BODY],
  [`PATCH /api/issues/${ID}`, '[]', OTHER_BODY],
  [`PATCH /api/issues/${ID}`, { timeEstimateMs: -1 }, OTHER_BODY],
  [`PATCH /api/task-automations/${ID}`, { enabled: true, ownerId: ID }, OTHER_BODY],
])('%s with %o is not sent', async (line, body, message) => {
  // The server would accept the request, so the rejection can only come from the check made before
  // sending.
  const { tasks, sent } = tasksAnswering(accepted({}))
  await expect(tasks.webRequest(request(line, body))).rejects.toThrow(message)
  expect(sent).toEqual([])
})

// The third column is the body as sent. Names and titles arrive trimmed, the keys
// `nameUniqueIgnoringCase`, `expect` and `origin` are gone, and a pin without a body stays without
// one.
test.each([
  [`POST /api/saved-views/${ID}/pin`, undefined, undefined],
  [
    `POST /api/lists/${ID}/fields`,
    { name: ' Size ', type: 'text', nameUniqueIgnoringCase: true },
    { name: 'Size', type: 'text' },
  ],
  [`PATCH /api/issues/${ID}`, { title: ' Seats ', expect: {}, origin: 'table' }, { title: 'Seats' }],
])('%s sends %o', async (line, body, sentBody) => {
  const { tasks, sent } = tasksAnswering({ kind: 'ok', status: 204, body: null })
  expect(await tasks.webRequest(request(line, body))).toEqual({ kind: 'answer', status: 204, body: null })
  expect(sent[0]?.body).toEqual(sentBody)
})

// A 404 without a code means that the route is missing, while a 404 with a code is an ordinary
// refusal and reaches the page. `token` is dropped since the schema of refusal words doesn't list
// it. A message of 501 characters is one over the limit and fails that schema as a whole, so
// `field` is lost with it.
test.each<[ApiAnswer, object]>([
  [{ kind: 'signed-out' }, WEB_SIGNED_OUT],
  [{ kind: 'unreachable' }, { kind: 'unreachable' }],
  [refused(404, null), WEB_NOT_AVAILABLE],
  [refused(404, 'not_found'), { kind: 'answer', status: 404, body: '{"error":"not_found"}' }],
  [
    refused(422, 'taken', { message: 'Taken.', field: 'name', token: 'x' }),
    { status: 422, body: '{"error":"taken","message":"Taken.","field":"name"}' },
  ],
  [refused(422, null, { message: 'x'.repeat(501), field: 'name' }), { status: 422, body: '{"error":"refused"}' }],
  [accepted({ task: { id: ID }, changeId: 'c' }), { status: 200, body: `{"id":"${ID}"}` }],
  [accepted({ changeId: 'c' }), { status: 200, body: '{"changeId":"c"}' }],
])('the answer %o to a change', async (given, answer) => {
  const { tasks } = tasksAnswering(given)
  // `toMatchObject` lets a row name just the members that matter to it.
  expect(await tasks.webRequest(request(`PATCH /api/issues/${ID}`, { title: 'Seats' }))).toMatchObject(answer)
})

// The id is a number where the schema wants text. This is a read, so the request fails; the same
// fault in the reply to a change would give an answer without a body.
test('a reply that a page could not read fails the request', async () => {
  const { tasks } = tasksAnswering(accepted({ forms: [{ id: 7 }] }))
  await expect(tasks.webRequest(request('GET /api/forms'))).rejects.toThrow("can't read")
})

// The card has no `id`, which the schema allows as long as `cardType` is there.
test('an Overview is handed on before its starting cards have ids', async () => {
  const overview = { redesign: true, cards: [{ cardType: 'lists' }], layoutSaved: false, canCreateList: true }
  const { tasks } = tasksAnswering(accepted({ overview }))
  expect(await tasks.webRequest(request(`GET /api/spaces/${ID}/overview`))).toMatchObject({ status: 200 })
})

// One reply has a form without an id, the other is null. Both keep status 200 and lose the body,
// so the page doesn't take a saved change for a failed one.
test.each([{ form: {} }, null])('a change that was answered with %j is not called a failure', async (body) => {
  const { tasks } = tasksAnswering({ kind: 'ok', status: 200, body })
  const answer = await tasks.webRequest(request('POST /api/forms', { listId: ID, name: 'Visits' }))
  expect(answer).toEqual({ kind: 'answer', status: 200, body: null })
})

// The two answers are given in turn: the first add meets a missing route, the second succeeds.
test('a server without the newer add gets the older one, in the same workspace', async () => {
  const { tasks, sent } = tasksAnswering(refused(404, null), accepted({ task: { id: ID, title: 'Seats' } }))
  const answer = await tasks.webRequest(request(`POST /api/lists/${ID}/tasks`, { title: 'Seats', assignToMe: true }))
  expect(answer).toMatchObject({ status: 200, body: `{"id":"${ID}","title":"Seats"}` })
  // Only the last part of each path is compared, as that is where the two adds differ.
  // `assignToMe` is in the first body and absent from the second.
  expect(sent.map(({ path, body }) => [path.split('/').at(-1), body])).toEqual([
    ['tasks-wire', { title: 'Seats', assignToMe: true }],
    ['tasks', { title: 'Seats' }],
  ])
})

test('automations are offered only by a server that lists them', async () => {
  const offered = [accepted({ automations: [] }), refused(404, null), { kind: 'unreachable' } as const]
  // Each answer gets its own tasks object, so the three checks don't share a queue of answers.
  const answers = offered.map((given) => tasksAnswering(given).tasks.canAutomate({ listId: ID }))
  expect(await Promise.all(answers)).toEqual([true, false, false])
})
