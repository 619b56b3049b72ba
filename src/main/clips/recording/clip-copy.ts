/*
 * Holds the sentences that tell a person why a clip couldn't start, why it ended early or what it
 * lacks, and picks the one for a file that couldn't be written.
 */
import type { CaptureFailure, CaptureNotice } from '../../../bridge/clips/capture-messages'
import type { ClipSourceKind } from '../../../bridge/clips/clip'

/**
 * The `satisfies` checks tie the inner tables to their unions: a new failure, notice or source
 * kind doesn't compile until it has a sentence here. A lost camera appears twice because it
 * matters differently: as the bubble it leaves a notice, and as the clip's own picture it ends the
 * clip.
 */
export const CLIP_COPY = {
  busy: 'A clip is already being recorded.',
  noArea: 'Drag over the screen to pick the part to record first.',
  windowGone: 'That window isn’t open anymore. Pick another one.',
  screenGone: 'That screen isn’t connected anymore. Pick the part again.',
  noScreen: 'Vemra couldn’t find a screen to record.',
  couldNotStart: 'Vemra couldn’t start recording.',
  nothingRecorded: 'Nothing was recorded.',
  stoppedUnexpectedly: 'The recording stopped unexpectedly. What was recorded until then is saved.',
  computerSoundOnMac:
    'The clip has no computer sound. Allow Vemra under Screen & System Audio Recording in System Settings.',
  failure: {
    'display-refused': 'Vemra wasn’t allowed to record the screen.',
    'camera-missing': 'That camera isn’t connected.',
    'camera-refused': 'Vemra couldn’t use the camera. It may not be allowed to, or another app may be using it.',
    'microphone-missing': 'That microphone isn’t connected.',
    'microphone-refused':
      'Vemra couldn’t use the microphone. It may not be allowed to, or another app may be using it.',
    'recorder-failed': 'Vemra couldn’t start recording.',
    'source-ended': 'What you picked went away before the recording began.',
  } satisfies Record<CaptureFailure, string>,
  notice: {
    'computer-sound-unavailable': 'The computer’s sound couldn’t be recorded.',
    'computer-sound-lost': 'The computer’s sound stopped partway through.',
    'microphone-lost': 'The microphone stopped partway through.',
    'camera-unavailable': 'The camera couldn’t be used, so the clip has no bubble.',
    'camera-lost': 'The camera stopped partway through, and the bubble with it.',
  } satisfies Record<CaptureNotice, string>,
  pictureEnded: {
    screen: 'The screen stopped being shared, so the clip ends there.',
    window: 'The window closed, so the clip ends there.',
    area: 'The screen stopped being shared, so the clip ends there.',
    camera: 'The camera was disconnected, so the clip ends there.',
  } satisfies Record<ClipSourceKind, string>,
}

export function writeFailureMessage(error: unknown): string {
  // Node puts `ENOSPC` in an error's `code` when the disk has no space left. `Error` itself
  // declares no `code`, hence the `in` check before it is read. Another code, such as `EACCES`, or
  // a thrown value that isn't an `Error` gets the general sentence.
  const isDiskFull = error instanceof Error && 'code' in error && error.code === 'ENOSPC'
  return isDiskFull
    ? 'This computer’s disk is full, so the recording stopped.'
    : 'Vemra couldn’t write the clip’s file.'
}
