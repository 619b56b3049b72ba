import type { CaptureNotice, ClipContainer, PrepareCommand } from '../../../bridge/clips/capture-messages'
import type { Corner, Size } from '../../../bridge/clips/clip-area'
import { type ClipRecord, titleFor } from '../library/clip-record'
import type { ClipPlan } from './plan-clip'

const CLIP_COUNTDOWN_SECONDS = 3
/** The bubble's diameter over the shorter side of a window clip. */
const DEFAULT_BUBBLE_RATIO = 0.28

export type ClipWriter = {
  readonly size: number
  readonly write: (bytes: Uint8Array) => Promise<void>
  readonly close: () => Promise<void>
}

/** The clip being made. Whatever waits checks afterwards that its take isn't `over`. */
export type Take = ClipPlan & {
  readonly id: string
  readonly pressedAt: number
  bubbleCorner: Corner
  countdown: number
  /** Stops the countdown's timer, or later the wait for the first picture. */
  stopTimer: () => void
  prepared: { readonly container: ClipContainer; readonly size?: Size } | null
  file: { readonly name: string; readonly writer: ClipWriter } | null
  /** The making of the file, then each write. It never rejects. */
  writes: Promise<void>
  hasWriteFailed: boolean
  recordSentAt: number | null
  elapsedMs: number
  runningSince: number | null
  readonly notices: Set<CaptureNotice>
  pictureHiddenSince: number | null
  pictureEnded: boolean
  /** Why the recording was cut short. What came before is still saved. */
  failure: string | null
  endStopWait: () => void
  finishing: Promise<void> | null
  /** Nothing more is written, and the page is no longer heard. */
  over: boolean
}

export function newTake(plan: ClipPlan, id: string, pressedAt: number): Take {
  return {
    ...plan,
    id,
    pressedAt,
    bubbleCorner: 'bottom-left',
    countdown: CLIP_COUNTDOWN_SECONDS,
    stopTimer() {},
    prepared: null,
    file: null,
    writes: Promise.resolve(),
    hasWriteFailed: false,
    recordSentAt: null,
    elapsedMs: 0,
    runningSince: null,
    notices: new Set(),
    pictureHiddenSince: null,
    pictureEnded: false,
    failure: null,
    endStopWait() {},
    finishing: null,
    over: false,
  }
}

/** Only a window's clip has the bubble drawn in. On a screen the bubble's own window is recorded with the rest. */
export function prepareCommand(take: Take): PrepareCommand {
  const { source, area, bubbleCameraId: cameraId, bubbleCorner: corner, microphoneId, computerSound } = take
  const bubble = source.kind === 'window' && cameraId ? { cameraId, corner, ratio: DEFAULT_BUBBLE_RATIO } : null
  return {
    type: 'prepare',
    video:
      source.kind === 'camera'
        ? { kind: 'camera', cameraId: source.id }
        : { kind: 'display', crop: area?.crop ?? null, bubble },
    microphoneId,
    computerSound,
  }
}

export function recordOf({ id, source, pressedAt }: Take, { container, size }: NonNullable<Take['prepared']>) {
  const createdAt = new Date(pressedAt)
  return {
    id,
    file: `${id}.${container}`,
    title: titleFor(createdAt),
    durationMs: null,
    source: { kind: source.kind, name: source.kind === 'window' || source.kind === 'camera' ? source.name : null },
    createdAt: createdAt.toISOString(),
    container,
    status: 'recording',
    ...(size && { size }),
  } satisfies ClipRecord
}

export function elapsedAt({ elapsedMs, runningSince }: Take, now: number): number {
  return runningSince === null ? elapsedMs : elapsedMs + Math.max(0, now - runningSince)
}
