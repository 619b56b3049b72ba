/*
 * Checks what the notetaker methods send and how they translate replies and refusals. The cases
 * cover the defaults of the live state, a pause start that goes out and back unaltered, and the
 * statuses that depend on which action was refused.
 */
import { expect, test } from 'vitest'
import { accepted, callsAnswering, HARBOUR, refused } from './calls-answering'

test('the live state has defaults for what the server omits', async () => {
  // Only `state` and `lines` are given; the other seven fields of the result are defaults.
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
  // The slash in the call id is encoded so that it stays one path segment, and the numeric cursor
  // goes out as text.
  expect(sent).toMatchObject([{ path: '/api/desktop/calls/a%2Fb/live', query: { after: '41' } }])
})

test('the start of a pause is sent back unchanged', async () => {
  // Has microseconds and an offset of its own. Passing it through a JavaScript Date would lose
  // both, and the strings would no longer match.
  const start = '2026-03-10T09:00:00.123456+05:30'
  const paused = callsAnswering(accepted({ status: 'paused', pauseStartedAt: start })).calls
  expect(await paused.pauseBot('1')).toEqual({ status: 'paused', pauseStartedAt: start })
  const { calls, sent } = callsAnswering(accepted({ status: 'recording' }))
  expect(await calls.resumeBot('1', start)).toEqual({ status: 'recording' })
  expect(sent).toMatchObject([{ path: '/api/desktop/calls/1/resume-recording', body: { pauseStartedAt: start } }])
})

test('a notetaker that could not pause has left', async () => {
  // The server accepts this request, so it is a result of its own and not a refusal.
  const { calls } = callsAnswering(accepted({ status: 'left_for_pause' }))
  expect(await calls.pauseBot('1')).toEqual({ status: 'left-for-pause' })
})

// The same `not_recorded_member` gives "not-recorded-member" for a pause but plain "refused" for a
// stop, because only pausing and resuming have a rule for it.
test.each([
  { action: 'pauseBot', refusal: refused(409, 'pause_unconfirmed'), expected: 'conflict' },
  { action: 'stopBot', refusal: refused(409, 'stopping'), expected: 'conflict' },
  { action: 'pauseBot', refusal: refused(403, 'not_recorded_member'), expected: 'not-recorded-member' },
  { action: 'stopBot', refusal: refused(403, 'not_recorded_member'), expected: 'refused' },
  { action: 'stopBot', refusal: refused(403, 'forbidden'), expected: 'forbidden', isLost: true },
  { action: 'stopBot', refusal: refused(404, 'not_found'), expected: 'not-found' },
  { action: 'stopBot', refusal: { kind: 'unreachable' }, expected: 'unavailable' },
] as const)(
  '$action refused with $refusal.status $refusal.code: $expected',
  async ({ action, refusal, expected, ...more }) => {
    const { calls, sent, workspace } = callsAnswering(refusal)
    expect(await calls[action]('1')).toMatchObject({ status: expected })
    // An action must go out exactly once, even when the server was unreachable. A silent retry
    // would fail here.
    expect(sent.filter(({ method }) => method === 'POST')).toHaveLength(1)
    // The rows are constants and only one has the key, so its presence is tested instead of its
    // value.
    await expect.poll(workspace.get).toEqual('isLost' in more ? null : HARBOUR)
  },
)
