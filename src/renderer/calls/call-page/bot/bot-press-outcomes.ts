/*
 * Translates the bridge's answers to pause, resume and stop into what the page should show and do
 * next. Pause and resume share one result shape and the same handling of conflicts and failures;
 * stop has its own shape, built by `settledOf`. The functions send nothing and keep no state: they
 * return patches, notices and flags for the caller to apply.
 */
import type { RecorderLiveState } from '../../../../bridge/calls/call-values'
import type { DesktopApi } from '../../../../bridge/contract'
import { unanswered } from '../../../shared/writes/settle'
import { PAUSE_UNCONFIRMED } from './bot-copy'
import type { LivePatch } from './shown-bot'

type Calls = DesktopApi['calls']
/** "rejected": the bridge call threw, and the request may have reached the notetaker. */
type Rejected = { readonly status: 'rejected' }
export type PauseAnswer = Awaited<ReturnType<Calls['pauseBot']>> | Rejected
export type ResumeAnswer = Awaited<ReturnType<Calls['resumeBot']>> | Rejected
export type StopAnswer = Awaited<ReturnType<Calls['stopBot']>> | Rejected

export type PauseNotice = { readonly text: string; readonly tone: 'success' | 'info' | 'error' }
export type PressOutcome = {
  /**
   * Null when the answer gives no new state to show, as after a failed press.
   */
  readonly live: LivePatch | null
  readonly notice: PauseNotice | null
  /** The notetaker has left: its controls stay hidden until the page is closed. */
  readonly hold: boolean
  /**
   * Set when the recording turns out to have ended already.
   */
  readonly reread: boolean
  /** The notice is cleared once the notetaker reports this state. */
  readonly clearIfState: RecorderLiveState | null
}

export const PRESS_COPY = {
  paused: 'Nothing is recorded until you resume.',
  resumed: 'Everybody is recorded again.',
  resumeNotSent: "Couldn't resume: the start of the pause isn't known yet. Try again in a moment.",
  pauseFailed: "Couldn't pause the recording. Try again.",
  pauseUnclear: 'No answer came. The recording may not be paused.',
  resumeFailed: "Couldn't resume the recording. Try again.",
  resumeUnclear: 'No answer came. The recording may still be paused.',
  notRecordedMember: 'Only somebody who is in the meeting can do that.',
  stopped: 'Recording stopped. The notes are on their way.',
  stopping: 'The recording is already being stopped.',
  alreadyEnded: 'The recording has already ended.',
  notRecording: "The notetaker isn't recording yet.",
  stopFailed: "Couldn't stop the recording. Try again.",
  stopUnclear: 'No answer came. The recording may have been stopped.',
}

const CONFLICT_SENTENCES = {
  already_paused: 'The recording is already paused.',
  not_paused: 'The recording is already running.',
  not_recording: PRESS_COPY.notRecording,
}

/**
 * The base that each outcome spreads and overrides, so a branch names just what differs from
 * "nothing happens".
 */
const NOTHING: PressOutcome = { live: null, notice: null, hold: false, reread: false, clearIfState: null }

export function botPauseOutcome(answer: PauseAnswer): PressOutcome {
  if (answer.status === 'paused') {
    const { pauseStartedAt } = answer
    const notice = { text: PRESS_COPY.paused, tone: 'success' } as const
    // The notice says that nothing is recorded, which stops being true once "recording" is
    // reported, so that state clears it.
    return { ...NOTHING, live: { state: 'paused', pausable: true, pauseStartedAt }, notice, clearIfState: 'recording' }
  }
  if (answer.status === 'left-for-pause') {
    // Needs no notice: `botLiveWords` has a sentence for `leftForPause`. Both controls are
    // switched off with it, since the notetaker is no longer in the meeting.
    return { ...NOTHING, live: { leftForPause: true, pausable: false, stoppable: false, pauseStartedAt: null } }
  }
  if (answer.status === 'conflict') return conflictOutcome(answer.reason)
  return failedPress(answer.status, { failed: PRESS_COPY.pauseFailed, unclear: PRESS_COPY.pauseUnclear }, 'paused')
}

export function botResumeOutcome(answer: ResumeAnswer): PressOutcome {
  if (answer.status === 'recording') {
    const notice = { text: PRESS_COPY.resumed, tone: 'success' } as const
    // Mirrors the pause: the start of the pause is dropped, and a later "paused" clears the
    // notice.
    return { ...NOTHING, live: { state: 'recording', pauseStartedAt: null }, notice, clearIfState: 'paused' }
  }
  if (answer.status === 'conflict') return conflictOutcome(answer.reason)
  return failedPress(answer.status, { failed: PRESS_COPY.resumeFailed, unclear: PRESS_COPY.resumeUnclear }, 'recording')
}

/** What the person must know of a press, wherever they are. Null if it did what they wanted. */
export function pressFailure({ live, notice }: PressOutcome): string | null {
  // An unconfirmed pause carries its failure in the patch and has no notice, so testing the notice
  // alone would miss it. An "already_paused" conflict has an "info" notice and gives null.
  if (live && 'failureReason' in live && live.failureReason === PAUSE_UNCONFIRMED) return PRESS_COPY.pauseUnclear
  return notice?.tone === 'error' ? notice.text : null
}

function conflictOutcome(
  reason: Extract<PauseAnswer | ResumeAnswer, { readonly status: 'conflict' }>['reason'],
): PressOutcome {
  // Can follow a resume as well as a pause, since both send their conflicts here.
  if (reason === 'pause_unconfirmed') {
    // Shown in the status line: whoever asked for the pause must know at once.
    const live = { state: 'failed', failureReason: PAUSE_UNCONFIRMED, pausable: false } as const
    return { ...NOTHING, live }
  }
  if (reason === 'already_ended') {
    return { ...NOTHING, notice: { text: PRESS_COPY.alreadyEnded, tone: 'info' }, hold: true, reread: true }
  }
  // The branches above leave just the reasons that have a sentence in the table. A new reason in
  // the contract fails the type check here until it is handled.
  return { ...NOTHING, notice: { text: CONFLICT_SENTENCES[reason], tone: 'info' } }
}

/** Without a response the outcome is unknown until the notetaker's next state arrives. */
function failedPress(
  status: string,
  messages: { readonly failed: string; readonly unclear: string },
  wanted: RecorderLiveState,
): PressOutcome {
  const error = (text: string) => ({ ...NOTHING, notice: { text, tone: 'error' } as const })
  if (status === 'not-recorded-member') return error(PRESS_COPY.notRecordedMember)
  // Any other status is an answer, so the press is known to have failed. The two excluded ones
  // leave open whether it took effect.
  if (status !== 'unavailable' && status !== 'rejected') return error(messages.failed)
  // Waits for the state that was wanted, the reverse of a success. A resume that was rejected
  // shows `resumeUnclear` until "recording" is reported, which proves that it worked after all.
  return { ...error(messages.unclear), clearIfState: wanted }
}

export type StopNotice = { readonly text: string; readonly tone: 'status' | 'alert' }
export type StopOutcome = {
  readonly notice: StopNotice
  /** Not cleared by later state changes. */
  readonly sticky: boolean
  /**
   * "forVisit" is set when the recording is over: after a successful stop, or when it had already
   * ended.
   */
  readonly hold: 'none' | 'forVisit'
  readonly outcome: LivePatch | null
  readonly reread: boolean
}

/** The outcome of a stop request. */
export function settledOf(answer: StopAnswer): StopOutcome {
  // `more` is spread last, so it can replace any default. The alerts below pass a whole `notice`
  // because the spread is shallow and the tone can't be changed alone.
  const withNotice = (text: string, more: Partial<StopOutcome> = {}): StopOutcome => ({
    notice: { text, tone: 'status' },
    sticky: false,
    hold: 'none',
    outcome: null,
    reread: false,
    ...more,
  })
  if (answer.status === 'stopped') return withNotice(PRESS_COPY.stopped, { sticky: true, hold: 'forVisit' })
  // Must come before the general failure below, which would report a failed stop and invite
  // another try. Without an answer the stop may have gone through, so the call is read again.
  if (unanswered(answer)) {
    return withNotice(PRESS_COPY.stopUnclear, { notice: { text: PRESS_COPY.stopUnclear, tone: 'alert' }, reread: true })
  }
  if (answer.status !== 'conflict') {
    return withNotice(PRESS_COPY.stopFailed, { notice: { text: PRESS_COPY.stopFailed, tone: 'alert' } })
  }
  // Has no default: the declared return type makes the compiler reject a conflict reason that has
  // no case.
  switch (answer.reason) {
    case 'stopping':
      // The stop isn't finished yet, so nothing is held for the visit; the patch just marks the
      // recording as no longer stoppable.
      return withNotice(PRESS_COPY.stopping, { outcome: { stoppable: false } })
    case 'already_ended':
      return withNotice(PRESS_COPY.alreadyEnded, { sticky: true, hold: 'forVisit', reread: true })
    case 'not_recording':
      return withNotice(PRESS_COPY.notRecording)
  }
}
