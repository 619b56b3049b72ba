// Between main and the hidden capture page. One clip runs:
//   main: prepare        record                pause, resume, bubble-corner   stop
//   page:       prepared       started, then a piece every second                 last pieces, stopped
// "notice" and "picture" may come at any time, and "failed" ends it. After "cancel" the page says nothing more.
import type { Corner, Rect, Size } from './clip-area'
import type { ClipDevices } from './clip-recording'

export const MAX_VIDEO_SIDE = 16_384
export const CAPTURE_ERROR_NAME = /^[A-Za-z]{1,64}$/

export const CAPTURE_FAILURES = [
  'display-refused',
  'camera-missing',
  'camera-refused',
  'microphone-missing',
  'microphone-refused',
  'recorder-failed',
  'source-ended',
] as const

/** What a clip can go on without. */
export const CAPTURE_NOTICES = [
  'computer-sound-unavailable',
  'computer-sound-lost',
  'microphone-lost',
  'camera-unavailable',
  'camera-lost',
] as const

export type CaptureFailure = (typeof CAPTURE_FAILURES)[number]
export type CaptureNotice = (typeof CAPTURE_NOTICES)[number]
export type ClipContainer = 'mp4' | 'webm'

/** `ratio` is the bubble's diameter over the picture's shorter side. */
export type CaptureBubble = { readonly cameraId: string; readonly corner: Corner; readonly ratio: number }

export type CaptureVideo =
  | { readonly kind: 'camera'; readonly cameraId: string }
  /** `crop` is in fractions of the picture's width and height. */
  | { readonly kind: 'display'; readonly crop: Rect | null; readonly bubble: CaptureBubble | null }

export type PrepareCommand = {
  readonly type: 'prepare'
  readonly video: CaptureVideo
  readonly microphoneId: string | null
  readonly computerSound: boolean
}

export type CaptureCommand =
  | PrepareCommand
  | { readonly type: 'record' | 'pause' | 'resume' | 'stop' | 'cancel' }
  | { readonly type: 'bubble-corner'; readonly corner: Corner }
  | { readonly type: 'list-devices'; readonly requestId: number }

/** `error` and `soundError` are the names of errors, never their messages. */
export type CaptureReport =
  | ({ readonly type: 'devices'; readonly requestId: number } & ClipDevices)
  | { readonly type: 'prepared'; readonly container: ClipContainer; readonly size?: Size }
  | { readonly type: 'started' | 'stopped' }
  | { readonly type: 'picture'; readonly live: boolean }
  | { readonly type: 'notice'; readonly notice: CaptureNotice; readonly error?: string }
  | { readonly type: 'failed'; readonly reason: CaptureFailure; readonly error?: string; readonly soundError?: string }

export type CaptureApi = {
  readonly onCommand: (listener: (command: CaptureCommand) => void) => () => void
  readonly ready: () => Promise<unknown>
  /** Resolves once the piece is on disk. */
  readonly chunk: (bytes: Uint8Array) => Promise<unknown>
  readonly report: (report: CaptureReport) => Promise<unknown>
}
