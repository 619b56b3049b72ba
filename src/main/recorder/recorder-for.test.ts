/*
 * Tests the path from the facts about a computer and a build to a working recorder:
 * `chooseRecorder` picks, `engineFor` loads, `recorderFor` assembles. The last test drives the
 * recorder through `sdk.computer`, so the `sdk` imported here and the module that `BUILD` names by
 * its file address must be the same instance.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import sdk from '../../../stand_in/recording_sdk/recording-sdk'
import { fakeQuit } from '../backend/fake-quit'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { chooseRecorder, soundOnlyAvailability } from './choose-recorder'
import { SILENT } from './machine/recorder-harness'
import { engineFor, recorderFor } from './recorder-for'

const BUILD = {
  VEMRA_RECORDER_URL: 'https://recorder.test',
  VEMRA_RECORDER_MODULE: new URL('../../../stand_in/recording_sdk/recording-sdk.ts', import.meta.url).href,
}
const MAC = { dev: false, env: {}, build: BUILD, platform: 'darwin', arch: 'arm64', systemVersion: '14.2.1' }
const SWITCHES = { VEMRA_SIMULATE_RECORDER: '1', VEMRA_PROBE_DIR: '/probe', VEMRA_PROBE_UPLOAD_TOKEN: 'probe' }

async function setUp(facts: typeof MAC) {
  const choice = chooseRecorder(facts)
  const engine = { choice, sdk: await engineFor(choice, facts.platform, SILENT), soundOnly: 'available' } as const
  const workspace = createWorkspaceChoice({ filePath: null, log: SILENT })
  const settings = { get: () => ({ recordVideo: true }) }
  return recorderFor(engine, {
    ...fakeQuit().hooks,
    vemra: null,
    workspace,
    settings,
    // A new signal each time that nothing aborts, so nobody signs out in these tests.
    signal: () => new AbortController().signal,
    devicesFile: null,
    log: SILENT,
  })
}

// Each row holds only what differs from `MAC`, and `toMatchObject` compares only the fields a row
// lists. The first two rows share their switches: without `dev` they have no effect and the probe
// stays null, with it the engine is simulated. An x64 processor rules out a Mac but not Windows.
test.each([
  [{ env: SWITCHES }, { kind: 'recall', probe: null }, 'available'],
  [{ env: SWITCHES, dev: true, platform: 'linux' }, { kind: 'simulated' }, 'available'],
  [{ systemVersion: '14.1' }, { kind: 'recall' }, 'needs-newer-macos'],
  [{ systemVersion: '15' }, { kind: 'recall' }, 'available'],
  [{ arch: 'x64' }, { status: 'unsupported' }, 'cannot-record'],
  [{ platform: 'win32', arch: 'x64', systemVersion: '10.0' }, { kind: 'recall' }, 'available'],
  [{ build: { ...BUILD, VEMRA_RECORDER_URL: '' } }, { status: 'not-configured' }, 'available'],
])('a Mac with %j gets %j', (difference, expected, soundOnly) => {
  // A shallow merge: a row that changes `build` has to spread `BUILD` itself or it loses the other
  // setting.
  const facts = { ...MAC, ...difference }
  const choice = chooseRecorder(facts)
  expect(choice).toMatchObject(expected)
  expect(soundOnlyAvailability(choice, facts)).toBe(soundOnly)
})

test.each(['', 'no-such-module', 'node:os'])('the module "%s" leaves recording unavailable', async (name) => {
  const { recorder, devices } = await setUp({ ...MAC, build: { ...BUILD, VEMRA_RECORDER_MODULE: name } })
  expect(recorder.getState()).toEqual({ status: 'unavailable' })
  await expect(recorder.recordByHand()).rejects.toThrow('not available on this computer')
  expect(await devices.getState()).toEqual({ status: 'unavailable' })
})

test('loads the SDK by its setting, records a named call by itself and survives a crash', async () => {
  const dir = mkdtempSync(join(tmpdir(), 'vemra-probe-'))
  // Registered before anything can fail, so the folder goes away after a failed run too.
  onTestFinished(() => rmSync(dir, { recursive: true }))
  const env = { VEMRA_PROBE_DIR: dir, VEMRA_PROBE_UPLOAD_TOKEN: 'probe' }
  const { recorder } = await setUp({ ...MAC, dev: true, env })
  // Asks again every millisecond for up to ten seconds, since the recorder changes state in its
  // own time after each step.
  const status = () => expect.poll(() => recorder.getState().status, { interval: 1, timeout: 10_000 })
  recorder.setActive(true)
  await status().toBe('idle')

  // `Zoom Meeting` doesn't count as a name somebody gave, so the recorder only offers the call.
  // The new title `Review` does, and recording starts without a request.
  sdk.computer.openMeeting({ id: 'w1', title: 'Zoom Meeting' })
  await status().toBe('call-detected')
  sdk.computer.emit('meeting-updated', { window: { id: 'w1', title: 'Review' } })
  await status().toBe('recording')
  expect([...sdk.computer.recordings]).toEqual([['w1', 'probe']])

  sdk.computer.crash()
  // Read at once and not polled: the state soon moves on to `call-detected`.
  expect(recorder.getState().status).toBe('failed')
  await status().toBe('call-detected')
  expect(readFileSync(join(dir, 'sdk-events.jsonl'), 'utf8')).toContain('"event":"recording-started"')
})
