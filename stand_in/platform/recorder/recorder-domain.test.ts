/*
 * Checks when a recording may go ahead although something else records the call, and that a
 * recorded call turns ready as the platform's clock moves on.
 */
import { expect, onTestFinished, test } from 'vitest'
import { callStore } from '../calls/call-store'
import { runCommand } from '../commands'
import { PEOPLE } from '../company/people'
import { requestAs } from '../request-as'
import { startPlatform } from '../start-platform'

test('only a notetaker that allows it can be overruled, and the call becomes ready by itself', async () => {
  // The platform reads this variable through `now`, so the test can let a minute pass without
  // waiting.
  let now = Date.parse('2026-03-11T12:00:00Z')
  const platform = await startPlatform({ plain: true, now: () => now })
  onTestFinished(platform.stop)
  const record = (body: object) => requestAs(platform, PEOPLE.priya, 'POST', '/api/desktop/recordings', body)

  runCommand('already-recording notetaker-only', platform)
  // Asking to record anyway doesn't help here, since this form of the answer doesn't allow it.
  expect(await record({ recordAnyway: true })).toEqual({ error: 'already_recording', canRecordAnyway: false })
  runCommand('already-recording notetaker', platform)
  expect(await record({})).toEqual({ error: 'already_recording', canRecordAnyway: true })
  const { callSessionId } = await record({ recordAnyway: true })

  expect(callStore(platform).find(callSessionId)).toMatchObject({ capture: 'desktop', live: 'processing' })
  // Exactly the delay after which a recording is ready; nothing but the clock changes between the
  // two lookups.
  now += 60_000
  expect(callStore(platform).find(callSessionId)).toMatchObject({ live: null, notes: 'succeeded' })
})
