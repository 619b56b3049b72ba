/*
 * Holds the notetaker's wording and picks the status sentence for a view. `botLiveWords` narrows
 * step by step: no view of the notetaker, then a failed state, then a leave for a pause, then the
 * line for the plain state. The first match returns, so the order of the tests decides which fact
 * is told.
 */
import { JOIN_FAILURE_REASONS, RECORDER_LIVE_LINES } from '../../notetaker-copy'
import type { BotView } from './shown-bot'

const BOT_LIVE_COPY = {
  unavailable: "Can't see the notetaker right now",
  pauseNotConfirmed: 'The pause was not confirmed. The notetaker may still be recording',
  pauseNotConfirmedLeaving: 'The pause was not confirmed, so the notetaker is leaving the meeting',
  leftForPause: 'The notetaker left the meeting to keep the pause',
  notJoined: "The notetaker didn't get in",
  failed: 'The recording failed',
}

/** Failure reasons of a pause that the notetaker never confirmed. */
export const PAUSE_UNCONFIRMED = 'pause_unconfirmed'
const PAUSE_UNCONFIRMED_LEAVING = 'pause_unconfirmed_leaving'

export type BotStatusText = {
  readonly sentence: string
  readonly reason: string | null
  /** Shown as a warning: somebody may still be recorded who doesn't want to be. */
  readonly isWarning?: true
}

/** The notetaker's status label. */
export function botLiveWords(view: BotView): BotStatusText {
  // Leaves `isWarning` out, so a sentence is a warning just where a branch adds it.
  const say = (sentence: string, reason: string | null = null) => ({ sentence, reason })
  if (view.kind === 'unavailable') return say(BOT_LIVE_COPY.unavailable)
  const { state, failureReason, leftForPause, neverJoined } = view
  if (state === 'failed') {
    // Tested before `leftForPause` and `neverJoined`, so neither can hide that a pause was not
    // confirmed. `conflictOutcome` patches in the same reason, which gives a refused press this
    // same sentence.
    if (failureReason === PAUSE_UNCONFIRMED) return { ...say(BOT_LIVE_COPY.pauseNotConfirmed), isWarning: true }
    if (failureReason === PAUSE_UNCONFIRMED_LEAVING) return say(BOT_LIVE_COPY.pauseNotConfirmedLeaving)
    if (leftForPause) return say(BOT_LIVE_COPY.leftForPause)
    // A failure reason without an entry in the table becomes null, and the sentence then stands
    // alone.
    if (neverJoined) return say(BOT_LIVE_COPY.notJoined, JOIN_FAILURE_REASONS[failureReason ?? ''] ?? null)
    return say(BOT_LIVE_COPY.failed)
  }
  if (leftForPause) return say(BOT_LIVE_COPY.leftForPause)
  // A state without a line of its own reads as unavailable, so the label is never undefined.
  return say(RECORDER_LIVE_LINES[state] ?? BOT_LIVE_COPY.unavailable)
}

export const BOT_PAUSE_COPY = {
  pause: 'Pause',
  pausing: 'Pausing…',
  resume: 'Resume',
  resuming: 'Resuming…',
  question: {
    title: 'Record again?',
    text: 'Everybody in the meeting will be recorded from now on.',
    cancel: 'Stay paused',
    confirm: 'Record again',
  },
}

export const BOT_STOP_COPY = {
  stop: 'Stop',
  stopping: 'Stopping…',
  question: {
    title: 'Stop recording this call?',
    text: "The notetaker leaves the meeting and writes up what it has heard. It can't come back to this call.",
    cancel: 'Keep recording',
    confirm: 'Stop recording',
  },
}
