import { expect, test } from 'vitest'
import type { ApiAnswer, ApiRequest } from '../backend/api/api-answer'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createVemraUploads, UPLOAD_COPY } from './create-vemra-uploads'
import { SILENT } from './machine/recorder-harness'

const HALL = { id: 'hall', name: 'Hall' }
const SCHOOL = { id: 'school', name: 'School' }
const CALL = { meeting: { id: 'a', title: null, app: null }, link: null, platform: null }
const CREATED: ApiAnswer = { kind: 'ok', status: 201, body: { callSessionId: 'call', uploadToken: 'token' } }

function refused(code: string, body: unknown = {}, retryAfterMs: number | null = null): ApiAnswer {
  return { kind: 'refused', status: 400, code, body, retryAfterMs }
}

/** The last answer is repeated. */
function answering(answers: readonly ApiAnswer[], { soundOnly = false, chosen = false, isClosed = false } = {}) {
  const workspace = createWorkspaceChoice({ filePath: null, log: SILENT })
  workspace.offer([HALL, SCHOOL])
  if (chosen) workspace.choose(HALL.id)
  const bodies: unknown[] = []
  const waits: number[] = []
  async function send({ method, body }: ApiRequest) {
    if (method === 'GET') return isClosed ? refused('forbidden') : CREATED // Whether the workspace is still open.
    return answers[Math.min(bodies.push(body), answers.length) - 1] ?? CREATED
  }
  const wait = async (ms: number) => waits.push(ms)
  const signal = () => new AbortController().signal
  const ask = createVemraUploads({ vemra: { send }, workspace, soundOnly: () => soundOnly, signal, log: SILENT, wait })
  return { ask, bodies, waits, workspace }
}

test('sends what is known about the call, and nothing empty or unsafe', async () => {
  const full = answering([CREATED], { soundOnly: true, chosen: true })
  const call = { meeting: { ...CALL.meeting, title: ' Hall\n review ' }, link: 'https://meet.test/a', platform: 'meet' }
  expect(await full.ask(call, { recordAnyway: true })).toMatchObject({ ok: true, token: 'token' })
  expect(full.bodies).toEqual([
    {
      merchantId: 'hall',
      meetingUrl: call.link,
      platform: 'meet',
      title: 'Hall review',
      soundOnly: true,
      recordAnyway: true,
    },
  ])

  const bare = answering([CREATED])
  await bare.ask({ ...CALL, link: 'https://me:secret@meet.test/a', platform: ' ' })
  expect(bare.bodies).toStrictEqual([{}])
})

test.each<[ApiAnswer, object, number[]]>([
  [{ kind: 'signed-out' }, { message: UPLOAD_COPY.signInAgain, retry: false }, []],
  [{ kind: 'unreachable' }, { message: UPLOAD_COPY.offline, retry: true }, []],
  [{ kind: 'ok', status: 201, body: {} }, { message: UPLOAD_COPY.notAvailable, retry: false }, []],
  [refused('already_recording', { canRecordAnyway: true }), { notetakerRecording: { canRecordAnyway: true } }, []],
  [refused('already_recording', { recordedBy: 'Idris' }), { recordedElsewhere: UPLOAD_COPY.recordedBy('Idris') }, []],
  [refused('workspace_required', { workspaces: [HALL] }), { chooseFrom: [HALL] }, []],
  [refused('workspace_required'), { message: UPLOAD_COPY.notAvailable }, []],
  [refused('mfa_required'), { message: UPLOAD_COPY.twoStep }, []],
  [refused('forbidden'), { message: UPLOAD_COPY.notAllowed }, []],
  [refused('not_found'), { message: UPLOAD_COPY.notTurnedOn }, []],
  [refused('rate_limited'), { message: UPLOAD_COPY.tooMany, retry: true }, []],
  [refused('rate_limited', {}, 2_000), { message: UPLOAD_COPY.tooMany }, [2_000, 2_000]],
  [refused('rate_limited', {}, 11_000), { message: UPLOAD_COPY.tooMany }, []],
  [refused('upstream_error', { retryable: true }), { message: UPLOAD_COPY.notAvailable, retry: true }, [1_000, 1_000]],
  [refused('upstream_error', { retryable: false }), { message: UPLOAD_COPY.notAvailable, retry: true }, []],
])('%j', async (answer, expected, expectedWaits) => {
  const { ask, waits, bodies } = answering([answer])
  expect(await ask(CALL)).toMatchObject({ ok: false, ...expected })
  expect(waits).toEqual(expectedWaits)
  expect(bodies).toHaveLength(expectedWaits.length + 1)
})

test('a workspace where the person may not record is never exchanged for another', async () => {
  const { ask, bodies, workspace } = answering([refused('forbidden'), CREATED], { chosen: true })
  expect(await ask(CALL)).toEqual({ ok: false, message: UPLOAD_COPY.notAllowed, retry: true })
  expect(bodies).toEqual([{ merchantId: 'hall' }])
  expect(workspace.get()).toEqual(HALL)
})

test('asks for a workspace once the chosen one is closed, and records into no other one', async () => {
  const { ask, bodies, workspace } = answering([refused('forbidden'), CREATED], { chosen: true, isClosed: true })
  const question = { ok: false, chooseFrom: [SCHOOL] }
  expect(await ask(CALL)).toEqual(question)
  expect(await ask(CALL)).toEqual(question)
  expect(bodies).toEqual([{ merchantId: 'hall' }])

  workspace.offer([])
  expect(await ask(CALL)).toMatchObject({ ok: false, message: UPLOAD_COPY.notAllowed })
  workspace.offer([SCHOOL])
  workspace.choose(SCHOOL.id)
  expect(await ask(CALL)).toMatchObject({ ok: true })
  expect(bodies.at(-1)).toEqual({ merchantId: 'school' })
})

test('asks again with a workspace that was chosen while the request was out', async () => {
  const { ask, bodies, workspace } = answering([refused('workspace_required', { workspaces: [HALL] }), CREATED])
  const answer = ask(CALL)
  workspace.choose(HALL.id)
  expect(await answer).toMatchObject({ ok: true })
  expect(bodies).toEqual([{}, { merchantId: 'hall' }])
})

test('a repeated request stays in the workspace where the call began', async () => {
  const { ask, bodies, workspace } = answering([refused('rate_limited', {}, 1_000), CREATED], { chosen: true })
  const answer = ask(CALL)
  workspace.clear()
  expect(await answer).toMatchObject({ ok: true })
  expect(bodies).toEqual([{ merchantId: 'hall' }, { merchantId: 'hall' }])
})

test('never repeats a request to record anyway', async () => {
  const { ask } = answering([refused('rate_limited', {}, 1_000), CREATED])
  expect(await ask(CALL, { recordAnyway: true })).toMatchObject({ ok: false })
})
