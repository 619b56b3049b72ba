export const AUDIO_DIRECTIONS = ['input', 'output'] as const
export type AudioDirection = (typeof AUDIO_DIRECTIONS)[number]

export type SoundDevice = { readonly id: string; readonly name: string }

export type DeviceChoice = {
  /** Null leaves the choice to the system. */
  readonly chosen: SoundDevice | null
  readonly options: readonly SoundDevice[]
  /** The chosen device isn't connected. */
  readonly missing: boolean
}

/** The microphone and speakers of a recording by hand. */
export type RecordingDevicesState =
  | { readonly status: 'ready'; readonly input: DeviceChoice; readonly output: DeviceChoice }
  /** `system`: the engine uses the system's own devices. `unavailable`: this computer can't record. */
  | { readonly status: 'system' | 'unavailable' }

export type ChooseDeviceAnswer = { readonly status: 'ok' } | { readonly status: 'failed'; readonly message: string }
