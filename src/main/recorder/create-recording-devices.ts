import { readFileSync, rmSync } from 'node:fs'
import { z } from 'zod'
import { createListeners } from '../../bridge/create-listeners'
import {
  AUDIO_DIRECTIONS,
  type AudioDirection,
  type ChooseDeviceAnswer,
  type DeviceChoice,
  type RecordingDevicesState,
  type SoundDevice,
} from '../../bridge/recorder/recording-devices-state'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import { replaceFile, START_LIMIT_MS, whenFreeSync } from '../backend/replace-file'
import type { AudioDevice, RecordingEngine } from './engine/recording-engine'

/** How long a window waits for the list of devices. */
const LIST_LIMIT_MS = 5_000
/** The longest device name that is saved, in characters. */
const LONGEST = 200
const CANNOT_PICK = 'Sound devices cannot be picked on this computer'

export const RECORDING_DEVICES_COPY = {
  notSaved: "Couldn't save that. Try again.",
  notConnected: "That device isn't connected any more.",
}

const pickSchema = z.object({ id: z.string(), name: z.string() }).nullable()
const picksSchema = z.object({ input: pickSchema, output: pickSchema })
type Picks = z.infer<typeof picksSchema>
const AUTOMATIC: Picks = { input: null, output: null }

export type RecordingDevices = ReturnType<typeof createRecordingDevices>

type Deps = {
  readonly sdk: Pick<RecordingEngine, 'picksDevices' | 'listAudioDevices' | 'setAudioDevice'>
  /** Without one the picks last for the run. */
  readonly filePath: string | null
  readonly log: Log
  readonly listLimitMs?: number
  readonly schedule?: StartTimer
}

/** The microphone and speakers that the person picked for recordings by hand. */
export function createRecordingDevices(deps: Deps) {
  const { sdk, filePath, log, listLimitMs = LIST_LIMIT_MS, schedule = startTimer } = deps
  const listeners = createListeners<RecordingDevicesState>()
  let picks = filePath ? readSaved(filePath, log) : AUTOMATIC
  let lastChoice: Promise<unknown> = Promise.resolve()

  function stateOf(devices: readonly AudioDevice[]): RecordingDevicesState {
    const choiceOf = (direction: AudioDirection): DeviceChoice => {
      const chosen = picks[direction]
      const options = devices.filter((device) => device.direction === direction).map(({ id, name }) => ({ id, name }))
      return { chosen, options, missing: chosen !== null && !options.some(({ id }) => id === chosen.id) }
    }
    return { status: 'ready', input: choiceOf('input'), output: choiceOf('output') }
  }

  function push(devices: readonly AudioDevice[]) {
    const state = stateOf(devices)
    listeners.notify(state)
  }

  /** Device names often hold their owner's name, so they stay out of the log. */
  function withoutDevices(error: unknown, askedId?: string): string {
    const words = [picks.input?.id, picks.input?.name, picks.output?.id, picks.output?.name, askedId]
    const longestFirst = words.flatMap((word) => word || []).toSorted((a, b) => b.length - a.length)
    return longestFirst.reduce((text, word) => text.replaceAll(word, '[device]'), errorMessage(error))
  }

  function listForWindow(askedId?: string): Promise<readonly AudioDevice[]> {
    return new Promise((resolve, reject) => {
      const cancelLimit = schedule(listLimitMs, () =>
        reject(new Error('The recorder took too long to list the sound devices')),
      )
      sdk
        .listAudioDevices()
        .then(resolve, (error) => reject(new Error(withoutDevices(error, askedId))))
        .finally(cancelLimit)
    })
  }

  function save(direction: AudioDirection, pick: SoundDevice | null): boolean {
    const next = { ...picks, [direction]: pick }
    try {
      if (filePath && (next.input || next.output)) replaceFile(filePath, JSON.stringify(next))
      else if (filePath) whenFreeSync(() => rmSync(filePath, { force: true }))
    } catch (error) {
      log.error('recorder.devices_not_saved', { error: errorMessage(error) })
      return false
    }
    picks = next
    return true
  }

  async function chooseAutomatic(direction: AudioDirection): Promise<ChooseDeviceAnswer> {
    if (!save(direction, null)) return { status: 'failed', message: RECORDING_DEVICES_COPY.notSaved }
    // The choice is saved whether or not the devices can be listed.
    await listForWindow().then(push, (error) =>
      log.error('recorder.devices_list_failed', { error: errorMessage(error) }),
    )
    return { status: 'ok' }
  }

  async function chooseDevice(direction: AudioDirection, deviceId: string): Promise<ChooseDeviceAnswer> {
    const devices = await listForWindow(deviceId)
    const device = devices.find((listed) => listed.id === deviceId && listed.direction === direction)
    if (!device) return { status: 'failed', message: RECORDING_DEVICES_COPY.notConnected }
    const name = [...device.name].slice(0, LONGEST).join('')
    if (!save(direction, { id: device.id, name })) return { status: 'failed', message: RECORDING_DEVICES_COPY.notSaved }
    push(devices)
    return { status: 'ok' }
  }

  async function applyPick(direction: AudioDirection, devices: readonly AudioDevice[]) {
    const pick = picks[direction]
    const isListed = devices.some((device) => device.id === pick?.id && device.direction === direction)
    if (pick && isListed && (await setDevice(pick.id, direction))) return 'chosen'
    await setDevice(null, direction)
    return pick ? 'missing' : 'automatic'
  }

  async function setDevice(deviceId: string | null, direction: AudioDirection): Promise<boolean> {
    try {
      await sdk.setAudioDevice(deviceId, direction)
      return true
    } catch (error) {
      log.error('recorder.device_not_applied', { direction, error: withoutDevices(error) })
      return false
    }
  }

  return {
    async getState(): Promise<RecordingDevicesState> {
      return sdk.picksDevices ? stateOf(await listForWindow()) : { status: 'system' }
    },

    onStateChanged: listeners.add,

    /** Null leaves the direction to the system. Choices are carried out one at a time, in order. */
    choose(direction: AudioDirection, deviceId: string | null): Promise<ChooseDeviceAnswer> {
      const choice = lastChoice.then(() => {
        if (!sdk.picksDevices) throw new Error(CANNOT_PICK)
        return deviceId === null ? chooseAutomatic(direction) : chooseDevice(direction, deviceId)
      })
      lastChoice = choice.catch(() => {}) // Its caller gets the failure.
      return choice
    },

    /** Puts the picks on the engine. It never fails a recording: whatever goes wrong falls back to automatic. */
    async apply() {
      if (!sdk.picksDevices) return
      const devices = await sdk.listAudioDevices().catch((error) => {
        log.error('recorder.devices_list_failed', { error: withoutDevices(error) })
        return null
      })
      const outcomes: Record<string, string> = {}
      for (const direction of AUDIO_DIRECTIONS) outcomes[direction] = await applyPick(direction, devices ?? [])
      log.info('recorder.devices_applied', outcomes)
      if (devices) push(devices)
    },
  }
}

/** For a computer that can't record. */
export function createUnavailableRecordingDevices(): RecordingDevices {
  return {
    getState: async () => ({ status: 'unavailable' }),
    onStateChanged: () => () => {},
    choose: () => Promise.reject(new Error(CANNOT_PICK)),
    async apply() {},
  }
}

function readSaved(filePath: string, log: Log): Picks {
  try {
    const text = whenFreeSync(() => readFileSync(filePath, 'utf8'), { limitMs: START_LIMIT_MS })
    const saved = picksSchema.safeParse(JSON.parse(text))
    if (saved.success) return saved.data
    log.warn('recorder.devices_unreadable', { error: 'not a saved pick' })
  } catch (error) {
    const isMissing = (error as NodeJS.ErrnoException).code === 'ENOENT' // Absent on any other kind of error.
    // The parser's own message would quote the file, device names included.
    const reason = error instanceof SyntaxError ? 'not JSON' : errorMessage(error)
    if (!isMissing) log.warn('recorder.devices_unreadable', { error: reason })
  }
  return AUTOMATIC
}
