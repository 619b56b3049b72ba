/*
 * Drives the notetaker's live, pause, resume and stop routes through a started platform, with a
 * clock that moves only when a test advances it. The live state follows from that clock, so the
 * seconds in each test are chosen around the notetaker's delays. Each test opens its own platform,
 * which is stopped when the test finishes.
 */
import { expect, onTestFinished, test } from 'vitest'
import { runCommand } from '../commands'
import { PEOPLE, type Person } from '../company/people'
import { requestAs } from '../request-as'
import { startPlatform } from '../start-platform'
import { callStore } from './call-store'

type RequestOptions = { person?: Person; body?: unknown; query?: string }

async function openMeeting() {
  let now = Date.parse('2026-03-11T12:00:00Z')
  const platform = await startPlatform({ plain: true, now: () => now })
  onTestFinished(platform.stop)
  const calls = callStore(platform)
  const id = calls.all().find(({ live }) => live === 'recording')?.id

  // Sends GET for "live" and POST for the controls, as a recorded member unless the test names
  // somebody else.
  const request = (action: string, { person = PEOPLE.maren, body, query = '' }: RequestOptions = {}) =>
    requestAs(platform, person, action === 'live' ? 'GET' : 'POST', `/api/desktop/calls/${id}/${action}?${query}`, body)
  const advance = (seconds: number) => {
    now += seconds * 1000
  }
  return { platform, request, advance, call: () => calls.find(id) }
}

test('nothing is transcribed during a pause, and only recorded members can pause', async () => {
  const { request, advance } = await openMeeting()
  const { lines, ...before } = await request('live')
  expect(before).toMatchObject({ state: 'recording', pausable: true, stoppable: true })
  const last = lines.at(-1).order

  expect(await request('pause-recording', { person: PEOPLE.daniel })).toEqual({ error: 'not_recorded_member' })
  const { pauseStartedAt } = await request('pause-recording')
  advance(60)
  expect(await request('live', { query: `after=${last}` })).toMatchObject({
    state: 'paused',
    pauseStartedAt,
    lines: [],
  })
  // This is the same instant, but toISOString writes milliseconds and "Z" where the platform wrote
  // microseconds and "+00:00". The texts differ, so the pause isn't recognised and goes on.
  expect(
    await request('resume-recording', { body: { pauseStartedAt: new Date(pauseStartedAt).toISOString() } }),
  ).toEqual({
    error: 'not_paused',
  })
  expect(await request('resume-recording', { body: { pauseStartedAt } })).toEqual({ status: 'recording' })
  advance(30)
  const heard = await request('live', { query: `after=${last}` })
  // Lines are 12 seconds apart, so the 60-second pause swallows five. Their order numbers are
  // skipped, not reused, which puts the next line beyond last + 4.
  expect(heard.lines[0].order).toBeGreaterThan(last + 4)
})

test('a stopped recording becomes a call like any other', async () => {
  const { request, advance, call } = await openMeeting()
  expect(await request('stop-recording')).toEqual({ status: 'stopped' })
  expect(await request('stop-recording')).toEqual({ error: 'stopping' })
  // Ten seconds is past the 5-second goodbye but within the 20 seconds of writing, so the call has
  // ended and is still processing. The next 20 seconds complete it.
  advance(10)
  expect(await request('stop-recording')).toEqual({ error: 'already_ended' })
  expect(await request('live')).toMatchObject({ state: 'processing' })
  advance(20)
  expect(await request('live')).toMatchObject({ state: 'finished' })
  expect(call()).toMatchObject({ live: null, notes: 'succeeded' })
})

test.each([
  { pausing: 'leaves', answer: { status: 'left_for_pause' }, live: { state: 'processing', leftForPause: true } },
  { pausing: 'unconfirmed', answer: { error: 'pause_unconfirmed' }, live: { state: 'failed' } },
] as const)(
  'the pause outcome "$pausing" shows in the answer and the live state',
  async ({ pausing, answer, live }) => {
    const { request, platform } = await openMeeting()
    // The outcome is read when the pause is requested, so the command has to run first.
    runCommand(`pausing ${pausing}`, platform)
    expect(await request('pause-recording')).toEqual(answer)
    expect(await request('live')).toMatchObject(live)
  },
)
