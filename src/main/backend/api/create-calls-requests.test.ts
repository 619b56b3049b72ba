import { expect, test } from 'vitest'
import { z } from 'zod'
import { createWorkspaceChoice } from '../workspace/create-workspace-choice'
import type { ApiAnswer, ApiRequest } from './api-answer'
import { createCallsRequests } from './create-calls-requests'
import { workspaceRefusal } from './refusals'

const HALL = { id: 'hall', name: 'Hall' }
const SCHOOL = { id: 'school', name: 'School' }

/** A signed-in person who chose the workspace "Hall", and a server that always gives one answer. */
function setUp(answer: ApiAnswer) {
  const logged: string[] = []
  const write = (event: string, context = {}) => void logged.push(`${event} ${JSON.stringify(context)}`)
  const log = { debug: write, info: write, warn: write, error: write }
  const sent: ApiRequest[] = []
  const send = async (request: ApiRequest) => {
    sent.push(request)
    return answer
  }
  const workspace = createWorkspaceChoice({ filePath: null, log })
  workspace.offer([HALL, SCHOOL])
  workspace.choose(HALL.id)
  const changingRoutes = new Set(['delete-call'])
  const requests = createCallsRequests({ vemra: { send }, workspace, log, subject: 'the Inbox', changingRoutes })
  requests.setActive(true)
  return { requests, workspace, logged, sent }
}

function refused(status: number, code: string | null, more: object = {}): ApiAnswer {
  return { kind: 'refused', status, code, retryAfterMs: null, body: { error: code, ...more } }
}

const offer = { workspaces: [SCHOOL] }

test.each([
  { answer: { kind: 'signed-out' }, expected: { status: 'signed-out' }, chosen: HALL },
  { answer: { kind: 'unreachable' }, expected: { status: 'unavailable', retryAfterMs: null }, chosen: HALL },
  { answer: refused(404, 'not_found'), expected: null, chosen: HALL },
  {
    answer: refused(422, 'workspace_required', offer),
    expected: { status: 'needs-workspace', ...offer },
    chosen: null,
  },
  { answer: refused(422, 'workspace_required'), expected: { status: 'needs-workspace', workspaces: [] }, chosen: HALL },
  {
    answer: refused(422, 'workspace_required', { workspaces: [{ id: 'unnamed', name: null }, SCHOOL] }),
    expected: { status: 'needs-workspace', ...offer },
    chosen: null,
  },
  { answer: refused(422, 'workspace_archived'), expected: { status: 'workspace-archived' }, chosen: null },
  { answer: refused(403, 'workspace_archived'), expected: { status: 'forbidden' }, chosen: null },
  { answer: refused(422, 'not_provisioned'), expected: { status: 'not-provisioned' }, chosen: HALL },
  { answer: refused(400, 'upstream_error'), expected: { status: 'unavailable', retryAfterMs: null }, chosen: HALL },
  {
    answer: { ...refused(429, null), retryAfterMs: 7_000 },
    expected: { status: 'unavailable', retryAfterMs: 7_000 },
    chosen: HALL,
  },
] as { answer: ApiAnswer; expected: object | null; chosen: object | null }[])(
  '$answer.kind $answer.status $answer.code',
  async ({ answer, expected, chosen }) => {
    const { requests, workspace } = setUp(answer)
    const asked = await requests.ask({ method: 'GET', path: '/' })
    if (!asked || asked.answer.kind === 'ok') return expect.unreachable()
    expect(workspaceRefusal(requests, 'inbox', asked.answer, asked)).toEqual(expected)
    await expect.poll(workspace.get).toEqual(chosen)
  },
)

test.each([
  { answer: refused(504, null), mayBeDone: true },
  { answer: refused(400, 'upstream_error'), mayBeDone: true },
  { answer: refused(429, null), mayBeDone: undefined },
])('a change that is refused with $answer.status $answer.code: $mayBeDone', async ({ answer, mayBeDone }) => {
  const { requests } = setUp(answer)
  const asked = await requests.ask({ method: 'POST', path: '/' })
  if (!asked || asked.answer.kind === 'ok') return expect.unreachable()
  expect(requests.refusal('inbox', asked.answer, asked)).toEqual({
    status: 'unavailable',
    retryAfterMs: null,
    mayBeDone,
  })
})

test.each([
  { name: 'a sign-out', change: ({ requests }: ReturnType<typeof setUp>) => void requests.setActive(false) },
  {
    name: 'the next sign-in',
    change({ requests }: ReturnType<typeof setUp>) {
      requests.setActive(false)
      requests.setActive(true)
    },
  },
])('a refusal that arrives after $name changes nothing', async ({ change }) => {
  for (const answer of [refused(422, 'workspace_required', offer), refused(422, 'workspace_archived')]) {
    const backend = setUp(answer)
    const asked = await backend.requests.ask({ method: 'GET', path: '/' })
    if (!asked || asked.answer.kind === 'ok') return expect.unreachable()
    change(backend)
    workspaceRefusal(backend.requests, 'inbox', asked.answer, asked)
    expect(backend.workspace.get()).toEqual(HALL)
  }
})

test('an archived workspace does not clear the choice of another', async () => {
  const { requests, workspace, sent } = setUp(refused(422, 'workspace_archived'))
  for (const ask of [
    () => requests.ask({ method: 'GET', path: '/' }, SCHOOL),
    () => requests.ask({ method: 'GET', path: '/', query: { merchantId: SCHOOL.id } }),
  ]) {
    const asked = await ask()
    if (!asked || asked.answer.kind === 'ok') return expect.unreachable()
    expect(workspaceRefusal(requests, 'inbox', asked.answer, asked)).toEqual({ status: 'workspace-archived' })
    expect(sent.at(-1)?.query).toEqual({ merchantId: SCHOOL.id })
    expect(workspace.get()).toEqual(HALL)
  }
})

test('after a loss nothing goes to another workspace until one is chosen', async () => {
  const { requests, workspace, sent } = setUp(refused(422, 'workspace_archived'))
  const create = () => requests.ask({ method: 'POST', path: '/' })
  const read = () => requests.ask({ method: 'GET', path: '/' })
  workspace.lose(HALL.id)
  expect((await create())?.answer).toMatchObject({ code: 'workspace_required', body: { workspaces: [SCHOOL] } })
  workspace.offer([]) // Whatever the platform would take now has no name.
  for (const ask of [create, read]) expect((await ask())?.answer).toMatchObject({ body: { workspaces: [] } })
  expect(sent).toEqual([])
  workspace.offer([SCHOOL])
  workspace.choose(SCHOOL.id)
  await create()
  expect(sent).toMatchObject([{ query: { merchantId: SCHOOL.id } }])
})

test("the feature's own rule runs first, and an unmapped refusal throws", async () => {
  const { requests, logged } = setUp(refused(400, 'too_long', { text: 'Dear Maren' }))
  const asked = await requests.ask({ method: 'POST', path: '/' })
  if (!asked || asked.answer.kind === 'ok') return expect.unreachable()
  const { answer } = asked
  const own = () => ({ status: 'too-long' })
  expect(workspaceRefusal(requests, 'delete-call', answer, asked, own)).toEqual({ status: 'too-long' })
  expect(() => workspaceRefusal(requests, 'inbox', answer, asked)).toThrow(
    'Vemra refused a request for the Inbox: 400 too_long',
  )
  expect(logged).toEqual([
    'the Inbox.not_done {"route":"delete-call","status":400,"code":"too_long"}',
    'the Inbox.not_read {"route":"inbox","status":400,"code":"too_long"}',
  ])
})

test('an invalid reply is logged with its fields, each once, and without its content', () => {
  const { requests, logged } = setUp({ kind: 'signed-out' })
  const schema = z.object({ notes: z.record(z.string(), z.object({ sentAt: z.string() })) })
  const body = { notes: { 'Dear Maren': { sentAt: 7 }, 'Dear Elena': {} } }
  expect(() => requests.read('inbox', schema, 200, body)).toThrow()
  expect(logged).toEqual([
    'calls.unexpected_reply {"route":"inbox","status":200}',
    'calls.unexpected_fields {"route":"inbox","fields":["notes.sentAt"]}',
  ])
})
