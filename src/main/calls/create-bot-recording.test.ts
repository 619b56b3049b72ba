import { expect, test } from 'vitest'
import { accepted, callsAnswering, HARBOUR, refused } from './calls-answering'

test('a look at the notetaker tells everything, also what the server leaves out', async () => {
  const { calls, sent } = callsAnswering(accepted({ state: 'recording', lines: [] }))
  expect(await calls.botLive('a/b', 41)).toEqual({
    status: 'ok',
    live: {
      state: 'recording',
      failureReason: null,
      neverJoined: false,
      stoppable: false,
      pausable: false,
      pauseStartedAt: null,
      leftForPause: false,
      lines: [],
      hasMore: false,
    },
  })
  expect(sent).toMatchObject([{ path: '/api/desktop/calls/a%2Fb/live', query: { after: '41' } }])
})

test('the start of a pause goes back to the letter', async () => {
  const start = '2026-03-10T09:00:00.123456+05:30'
  const paused = callsAnswering(accepted({ status: 'paused', pauseStartedAt: start })).calls
  expect(await paused.pauseBot('1')).toEqual({ status: 'paused', pauseStartedAt: start })
  const { calls, sent } = callsAnswering(accepted({ status: 'recording' }))
  expect(await calls.resumeBot('1', start)).toEqual({ status: 'recording' })
  expect(sent).toMatchObject([{ path: '/api/desktop/calls/1/resume-recording', body: { pauseStartedAt: start } }])
})

test('a notetaker that could not pause has left', async () => {
  const { calls } = callsAnswering(accepted({ status: 'left_for_pause' }))
  expect(await calls.pauseBot('1')).toEqual({ status: 'left-for-pause' })
})

test.each([
  { press: 'pauseBot', refusal: refused(409, 'pause_unconfirmed'), word: 'conflict' },
  { press: 'stopBot', refusal: refused(409, 'stopping'), word: 'conflict' },
  { press: 'pauseBot', refusal: refused(403, 'not_recorded_member'), word: 'not-recorded-member' },
  { press: 'stopBot', refusal: refused(403, 'not_recorded_member'), word: 'refused' },
  { press: 'stopBot', refusal: refused(403, 'forbidden'), word: 'forbidden', isLost: true },
  { press: 'stopBot', refusal: refused(404, 'not_found'), word: 'not-found' },
  { press: 'stopBot', refusal: { kind: 'unreachable' }, word: 'unavailable' },
] as const)('$press refused with $refusal.status $refusal.code: $word', async ({ press, refusal, word, ...more }) => {
  const { calls, sent, workspace } = callsAnswering(refusal)
  expect(await calls[press]('1')).toMatchObject({ status: word })
  expect(sent).toHaveLength(1)
  expect(workspace.get()).toEqual('isLost' in more ? null : HARBOUR)
})
