// The recorder's states for one call, for tests and pictures.
import type { RecorderMeeting, RecorderState, RecordingState } from '../src/bridge/recorder/recorder-state'

/**
 * The states below that have a meeting share this one, so a test can go from one to the next
 * within the same call.
 */
export const CALL: RecorderMeeting = { id: 'call-1', title: 'Reflector review', app: 'zoom' }
const BEGAN_AT = '2026-03-07T09:00:00Z'

export const IDLE: RecorderState = { status: 'idle' }
/**
 * `satisfies` checks the shape but keeps the narrow type, so a test can read `noticedAt` without
 * first asking for the status.
 */
export const DETECTED = { status: 'call-detected', meeting: CALL, noticedAt: BEGAN_AT } satisfies RecorderState
export const PREPARING = { status: 'preparing', meeting: CALL } satisfies RecorderState
export const SKIPPED = {
  status: 'skipped',
  meeting: CALL,
  message: 'You chose not to record this call.',
  canRecord: true,
  notetaker: null,
} satisfies RecorderState
export const FAILED = {
  status: 'failed',
  meeting: CALL,
  message: "Vemra can't be reached. Check your connection.",
  canRecord: true,
} satisfies RecorderState
export const RECORDING: RecordingState = {
  status: 'recording',
  meeting: CALL,
  startedAt: BEGAN_AT,
  live: true,
  stopping: false,
  paused: false,
  byHand: false,
  stopsAt: null,
  notice: null,
  lost: null,
  signedOut: false,
}

/** The live call of `CALL`, from lines such as "Noor: Hello". */
export function liveCallOf(...said: string[]) {
  const transcript = said.map((line, index) => {
    // "Noor: Hello" as the first line gives `line-0`, begun at 0, with speaker "Noor" and text
    // "Hello". A line without ": " becomes a speaker with no text, and whatever follows a second
    // ": " is dropped.
    const [speaker = '', text = ''] = line.split(': ')
    return { id: `line-${index}`, startedAt: index, speaker, text, final: true }
  })
  return { meetingId: CALL.id, transcript, raised: null }
}
