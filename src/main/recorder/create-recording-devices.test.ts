import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeScanner } from '../../../tests/fake-scanner'
import { createRecordingDevices, RECORDING_DEVICES_COPY } from './create-recording-devices'
import { createSimulatedSdk, type SimulationOptions } from './engine/create-simulated-sdk'
import type { RecordingEngine } from './engine/recording-engine'
import { createFakeClock, SILENT } from './machine/recorder-harness'

const HEADSET = { id: 'headset-microphone', name: 'Headset microphone' }

let folder: string
let filePath: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vemra-devices-'))
  filePath = join(folder, 'recording-devices.json')
})
afterEach(() => rmSync(folder, { recursive: true }))

/** A run of the app. The file of an earlier one is still there. */
function startRun(mode: SimulationOptions['devices'] = 'windows', overrides: Partial<RecordingEngine> = {}) {
  const engine = createSimulatedSdk({ devices: mode })
  const setAudioDevice = vi.fn(engine.setAudioDevice)
  const clock = createFakeClock()
  const sdk = { ...engine, setAudioDevice, ...overrides }
  return { devices: createRecordingDevices({ sdk, filePath, log: SILENT, ...clock }), setAudioDevice, clock }
}

test('a pick lasts from run to run, and falls back to automatic while it is unplugged', async () => {
  expect(await startRun().devices.choose('input', HEADSET.id)).toEqual({ status: 'ok' })

  const plugged = startRun()
  await plugged.devices.apply()
  expect(plugged.setAudioDevice.mock.calls.flat()).toEqual([HEADSET.id, 'input', null, 'output'])

  const unplugged = startRun('unplugged')
  expect(await unplugged.devices.getState()).toMatchObject({ input: { chosen: HEADSET, missing: true } })
  await unplugged.devices.apply()
  expect(unplugged.setAudioDevice.mock.calls.flat()).toEqual([null, 'input', null, 'output'])
})

test('another program may hold the picks for a moment', async () => {
  const scanner = fakeScanner(filePath)
  await startRun().devices.choose('input', HEADSET.id)
  scanner.hold(4)
  const { devices } = startRun()
  expect(await devices.getState()).toMatchObject({ input: { chosen: HEADSET } })
  scanner.hold(1)
  expect(await devices.choose('input', null)).toEqual({ status: 'ok' })
})

test('choices run in order, past a failure; automatic for both removes the file', async () => {
  await startRun().devices.choose('input', HEADSET.id)
  const { devices } = startRun('failing')
  const outcomes = await Promise.allSettled([devices.choose('output', 'any'), devices.choose('input', null)])
  expect(outcomes).toMatchObject([{ status: 'rejected' }, { value: { status: 'ok' } }])
  expect(existsSync(filePath)).toBe(false)
  await devices.apply()
})

test('saves nothing for a device that is gone, and keeps the old pick when the file cannot be written', async () => {
  const { devices } = startRun()
  expect(await devices.choose('output', HEADSET.id)).toMatchObject({ message: RECORDING_DEVICES_COPY.notConnected })
  mkdirSync(`${filePath}.tmp`)
  expect(await devices.choose('input', HEADSET.id)).toMatchObject({ message: RECORDING_DEVICES_COPY.notSaved })
  expect(await devices.getState()).toMatchObject({ input: { chosen: null }, output: { chosen: null } })
})

test.each(['{', '{"input":3}'])('the file %s counts as no picks', async (text) => {
  writeFileSync(filePath, text)
  expect(await startRun().devices.getState()).toMatchObject({ input: { chosen: null } })
})

test('a listing that hangs is given up, and one that fails names no device', async () => {
  await startRun().devices.choose('input', HEADSET.id)
  const hanging = startRun('windows', { listAudioDevices: () => new Promise(() => {}) })
  await Promise.all([expect(hanging.devices.getState()).rejects.toThrow('took too long'), hanging.clock.advance(5_000)])

  const failure = new Error(`${HEADSET.name} (${HEADSET.id}) is busy`)
  const failing = startRun('windows', { listAudioDevices: () => Promise.reject(failure) })
  await expect(failing.devices.getState()).rejects.toThrow('[device] ([device]) is busy')
})

test('picks nothing where the engine uses the devices of the system', async () => {
  const { devices, setAudioDevice } = startRun('system')
  expect(await devices.getState()).toEqual({ status: 'system' })
  await expect(devices.choose('input', null)).rejects.toThrow('cannot be picked')
  await devices.apply()
  expect(setAudioDevice).not.toHaveBeenCalled()
})
