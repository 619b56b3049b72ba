import type { Clip } from './clip'

/** They stand for the system's default devices. A listed device's id is a hash, so none can equal them. */
export const DEFAULT_CAMERA_ID = 'default-camera'
export const DEFAULT_MICROPHONE_ID = 'default-microphone'

export const CLIP_PERMISSIONS = ['screen', 'camera', 'microphone'] as const

export type ClipPermission = (typeof CLIP_PERMISSIONS)[number]
export type ClipPermissionStatus = 'allowed' | 'denied' | 'not-asked' | 'restricted' | 'unknown'

/** `elapsedMs` is what was recorded before the current run, which began at `runningSince`. */
export type ClipRecorderState =
  | { readonly status: 'idle' }
  /** `countdown` is in seconds, and stays at 0 until the first picture. */
  | { readonly status: 'starting'; readonly countdown: number }
  | {
      readonly status: 'recording'
      readonly elapsedMs: number
      readonly runningSince: number
      readonly pictureHidden?: true
    }
  | { readonly status: 'paused'; readonly elapsedMs: number; readonly pictureHidden?: true }
  | { readonly status: 'saving'; readonly elapsedMs: number }
  | { readonly status: 'saved'; readonly clip: Clip; readonly warnings: readonly string[] }
  | {
      readonly status: 'failed'
      readonly message: string
      /** What could be kept. */
      readonly clip: Clip | null
      /** The permission whose system settings set the failure right. */
      readonly permission?: ClipPermission
    }

export type ClipUnderWay = Extract<ClipRecorderState, { status: 'starting' | 'recording' | 'paused' | 'saving' }>
export type ClipOutcome = Extract<ClipRecorderState, { status: 'saved' | 'failed' }>

export type ClipSourceChoice =
  | { readonly kind: 'screen' }
  | { readonly kind: 'window'; readonly windowId: string }
  | { readonly kind: 'area' }
  | { readonly kind: 'camera'; readonly cameraId: string }

export type ClipStartRequest = {
  readonly source: ClipSourceChoice
  readonly microphoneId: string | null
  readonly computerSound: boolean
  readonly bubbleCameraId: string | null
}

export type ClipStartAnswer =
  | { readonly status: 'started' }
  | { readonly status: 'unavailable'; readonly message: string }
  | { readonly status: 'needs-permission'; readonly permission: ClipPermission; readonly message: string }

/** "reopen": the system applies the permission only to a newly started app. */
export type PermissionRecheck =
  { readonly status: 'allowed' } | { readonly status: 'missing' | 'reopen'; readonly message: string }

export type ComputerSoundSupport =
  { readonly status: 'available' } | { readonly status: 'unavailable'; readonly message: string }

export type ClipDevice = { readonly id: string; readonly label: string }
export type ClipDevices = { readonly microphones: readonly ClipDevice[]; readonly cameras: readonly ClipDevice[] }

/** A window of another app. `preview` and `icon` are data URLs. */
export type ClipWindow = {
  readonly id: string
  readonly name: string
  readonly app: string | null
  readonly preview: string | null
  readonly icon: string | null
}

export function isClipUnderWay(state: ClipRecorderState): state is ClipUnderWay {
  return isClipLive(state) || state.status === 'saving'
}

/** Counting down, recording or paused. */
export function isClipLive({ status }: { readonly status: string }): boolean {
  return status === 'starting' || isClipRecording({ status })
}

/** Also while it is paused. */
export function isClipRecording({ status }: { readonly status: string }): boolean {
  return status === 'recording' || status === 'paused'
}

export function isClipOutcome(state: ClipRecorderState): state is ClipOutcome {
  return state.status === 'saved' || state.status === 'failed'
}
