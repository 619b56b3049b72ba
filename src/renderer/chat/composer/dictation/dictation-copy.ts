/*
 * Turns the ways in which dictation can fail into sentences for the person. There are two sources:
 * `dictationMessage` reads the answer to a transcription request, and `microphoneMessage` reads
 * what the browser threw when the microphone was asked for. Both choose from the one table of
 * wording.
 */
import type { DesktopApi } from '../../../../bridge/contract'

export const DICTATION_COPY = {
  dictate: 'Dictate',
  stop: 'Stop dictating',
  listening: 'Listening…',
  transcribing: 'Transcribing…',
  off: 'Dictation isn’t available in this workspace.',

  noRecorder: 'This computer can’t record sound.',
  micDenied: 'Vemra isn’t allowed to use the microphone. Allow it in your system’s privacy settings.',
  noMic: 'No microphone was found.',
  micBusy: 'Couldn’t use the microphone. Another app may be using it.',

  empty: 'Nothing was recorded. Try again.',
  tooLarge: 'That recording is too long. Try a shorter one.',
  nothingHeard: 'No words were heard. Try again.',
  unreadable: 'Couldn’t read the recording. Try again.',
  unsupported: 'This computer records in a format that can’t be transcribed.',
  failed: 'Couldn’t transcribe the recording. Try again.',
  outOfCredits: 'Your workspace is out of credits.',
  // 30 gives `30 seconds`. Null, 0 and 1 all give `a moment`, which also avoids a plural after 1.
  rateLimited: (seconds: number | null) =>
    `You’ve dictated a lot just now. Try again in ${seconds && seconds > 1 ? `${seconds} seconds` : 'a moment'}.`,
  unavailable: 'Couldn’t reach Vemra to transcribe it. Try again.',
  notHere: 'You can’t dictate in this workspace.',
  couldNot: 'Couldn’t dictate. Try again.',
}

type Transcription = Awaited<ReturnType<DesktopApi['chat']['transcribe']>>

/** Why a recording gave no text. */
export function dictationMessage(answer: Transcription): string | null {
  switch (answer.status) {
    // Neither needs a message from here: `ok` carries text, and `unsupported` turns dictation off
    // instead.
    case 'ok':
    case 'unsupported':
      return null
    case 'refused':
      // Other reasons are used as keys of the table, so a new one needs an entry of the same name.
      // Only `too-large` is spelled differently there.
      return DICTATION_COPY[answer.reason === 'too-large' ? 'tooLarge' : answer.reason]
    case 'out-of-credits':
      // The answer's own message comes first; a blank one falls back to ours.
      return answer.message.trim() || DICTATION_COPY.outOfCredits
    case 'rate-limited':
      return DICTATION_COPY.rateLimited(answer.retryAfterSeconds)
    case 'unavailable':
      return DICTATION_COPY.unavailable
    case 'forbidden':
    case 'workspace-archived':
    case 'not-provisioned':
    case 'needs-workspace':
      return DICTATION_COPY.notHere
    default:
      return DICTATION_COPY.couldNot
  }
}

/**
 * Anything can be thrown, so the name is looked up with care. A value without one, like any name
 * not listed here, ends as `micBusy`.
 */
export function microphoneMessage(error: unknown): string {
  const name = error instanceof Object && 'name' in error ? error.name : null
  if (name === 'NotAllowedError' || name === 'SecurityError') return DICTATION_COPY.micDenied
  return name === 'NotFoundError' || name === 'OverconstrainedError' ? DICTATION_COPY.noMic : DICTATION_COPY.micBusy
}
