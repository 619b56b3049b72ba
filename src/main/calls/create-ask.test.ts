/*
 * Runs createAsk against a platform started for this file, with real streams in place of canned
 * answers. `askAs` signs a person in, chooses a workspace and collects the pieces that a question
 * yields. The tests then follow a question through its possible ends: finished, cancelled before
 * or during the stream, or refused at one of the two requests. The platform is shared by all
 * tests, so faults and the answering mode are reset after each.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { agentRuns } from '../../../stand_in/platform/agents/agent-run'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { FULL_REVIEW_CALL_ID as CALL } from '../../../stand_in/platform/calls/create-call-history'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { type Platform, startPlatform } from '../../../stand_in/platform/start-platform'
import type { StreamPiece } from '../../bridge/answers/stream-piece'
import { startTimer } from '../../bridge/time/start-timer'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createAsk } from './create-ask'

const THREAD = `/api/desktop/calls/${CALL}/ask-thread`
const STREAM = `/api/desktop/calls/${CALL}/ask/stream`
const QUESTION = 'What would the panels cost?'
/**
 * Waits that depend on a stream get up to ten seconds.
 */
const PATIENCE = { timeout: 10_000 }

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true, wordMs: 0 })
})
afterAll(() => platform.stop())
// A fault or answering mode left over from one test would otherwise decide the result of the next.
afterEach(() => {
  platform.faults.clear()
  runCommand('answers normal', platform)
})

/**
 * Each test asks as a different person, while the platform and the call stay the same.
 */
function askAs(person: Person) {
  const { vemra, workspace, log, logged } = apiClientFor(platform, person)
  const { id, name } = platform.company.workspaces.tidewell
  workspace.offer([{ id, name }])
  workspace.choose(id)
  const requests = createCallsRequests({ vemra, workspace, log })
  const ask = createAsk({ vemra, requests, log, timeZone: () => 'Europe/Oslo', startTimer })
  ask.setActive(true)
  const pieces: StreamPiece[] = []
  // The request id is always `r`. A second `send` therefore collides with a running question, or
  // proves that the id was released.
  const send = () => ask.send(CALL, 'r', QUESTION, ({ piece }) => pieces.push(piece))
  // Waits until the last piece collected is the end with this reason, so a piece arriving after
  // the end would fail it.
  const ended = (reason: string) => vi.waitFor(() => expect(pieces.at(-1)).toEqual({ kind: 'ended', reason }), PATIENCE)
  return { ask, send, pieces, ended, logged }
}

test('streams an answer and reads the same one back, without logging what was written', async () => {
  const { ask, send, pieces, ended, logged } = askAs(PEOPLE.maren)
  // Nothing has been asked yet, so there is a thread answer without an id or rows.
  expect(await ask.getThread(CALL)).toEqual({ status: 'ok', threadId: null, rows: [] })
  expect(await send()).toEqual({ status: 'streaming' })
  await ended('finished')

  // Text comes in deltas. Joined in order, they must equal the markdown that the server saved.
  const markdown = pieces.map((piece) => (piece.kind === 'text' ? piece.delta : '')).join('')
  expect(markdown).toContain('eighteen and twenty-four thousand')
  expect(await ask.getThread(CALL)).toMatchObject({
    rows: [
      { kind: 'question', text: QUESTION, unanswered: false },
      {
        kind: 'answer',
        markdown,
        tools: pieces.filter((piece) => piece.kind === 'tool-result').map(({ outcome }) => ({ outcome })),
        nextSteps: pieces.find((piece) => piece.kind === 'next-steps')?.labels,
      },
    ],
  })
  // The word occurs in the question, so finding it in the log would mean that the person's text
  // was logged.
  expect(logged.join()).not.toContain('panels')
})

test('signing out ends a running answer and closes its connection', async () => {
  // The answer must still be running when the person signs out.
  runCommand('answers silent', platform)
  const { ask, send, ended } = askAs(PEOPLE.priya)
  await send()
  // The second attempt fails on the duplicate id and must leave the first question running, which
  // the rest of the test relies on.
  await expect(send()).rejects.toThrow('This question is already being asked')
  ask.setActive(false)
  await ended('cancelled')
  // The count on the platform's side shows that the connection was really closed, not merely
  // ignored here.
  await vi.waitFor(() => expect(agentRuns(platform).running).toBe(0), PATIENCE)
})

test.each([
  ['left', 'cancelled'],
  ['signed-out', 'signed-out'],
] as const)('a cancel (%s) while the thread is being opened answers %s and sends no piece', async (reason, status) => {
  const { ask, send, pieces } = askAs(PEOPLE.samuel)
  // Not awaited on purpose. `send` runs up to its first wait, so the request id is already
  // registered when the cancel arrives on the next line.
  const started = send()
  ask.cancel('r', reason)
  expect(await started).toEqual({ status })
  expect(pieces).toEqual([])
  // No rows means that the question itself was never asked.
  expect(await ask.getThread(CALL)).toMatchObject({ rows: [] })
})

// The first two faults hit the opening of the thread, where a failure means "not-started". The
// same dropped connection on the stream gives "unavailable", because the question may have
// arrived.
test.each([
  { command: `drop POST ${THREAD}`, status: 'not-started' },
  { command: `refuse 503 upstream_error ${THREAD}`, status: 'not-started' },
  { command: `drop POST ${STREAM}`, status: 'unavailable' },
  { command: `refuse 404 thread_not_found ${STREAM}`, status: 'not-found' },
  { command: `refuse 403 forbidden ${STREAM}`, status: 'forbidden' },
  { command: 'answers no-credits', status: 'out-of-credits' },
])('$command: $status, and the request id is free again', async ({ command, status }) => {
  runCommand(command, platform)
  const { send, pieces } = askAs(PEOPLE.elena)
  // Sent twice with the same id. If the first failure had kept the id, the second call would throw
  // instead of giving the same status.
  expect(await send()).toMatchObject({ status })
  expect(await send()).toMatchObject({ status })
  expect(pieces).toEqual([])
})
