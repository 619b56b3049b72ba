import { errorMessage } from '../../backend/error-message'
import { STOP_CONFIRM_MS, STOP_RETRY_MS } from './recorder-limits'
import { endAttempt, RECORDER_COPY, type RecorderContext, type RecordingAttempt } from './recorder-model'

export type RunningRecording = ReturnType<typeof createRunningRecording>

type StopReason = 'person' | 'no_answer' | 'signed_out' | 'call_closed'
type Deps = { readonly byHandCheckInMs: number; readonly byHandAnswerMs: number; readonly onFinished: () => void }

/**
 * An attempt while it is "recording": pausing, the check-in of a recording by hand, and stopping.
 *
 * What follows when the engine refuses a stop depends on the reason:
 *   person       the recording goes on, and the caller gets the error
 *   no_answer    it is tried again, unless the person keeps the recording meanwhile
 *   signed_out   the recording goes on as one that was kept after a sign-out
 *   call_closed  it counts as accepted
 */
export function createRunningRecording(context: RecorderContext, deps: Deps) {
  const { model, sdk, log, now, schedule, emit } = context
  const { byHandCheckInMs, byHandAnswerMs, onFinished } = deps
  const isCurrent = (attempt: RecordingAttempt) => model.session === attempt

  function begin(attempt: RecordingAttempt) {
    const meetingId = attempt.meeting.id
    const startedAt = now()
    const noticedAt = model.calls.get(meetingId)?.noticedAt
    attempt.timers.start?.()
    attempt.startedAt = startedAt.toISOString()
    if (attempt.byHand) scheduleCheckIn(attempt)
    log.info('recorder.recording_started', {
      liveTranscript: sdk.liveTranscript,
      msSinceDetected: noticedAt === undefined ? null : startedAt.getTime() - noticedAt,
      msSinceAsked: startedAt.getTime() - attempt.askedAt,
    })
    if (sdk.liveTranscript) {
      model.live.update({ type: 'reset', live: { meetingId, transcript: [], raised: sdk.inCallAgent ? [] : null } })
    }
    emit()
  }

  async function setPaused(paused: boolean) {
    const attempt = model.session
    if (!attempt?.startedAt || attempt.stopping || attempt.paused === paused) return
    await (paused ? sdk.pauseRecording(attempt.meeting.id) : sdk.resumeRecording(attempt.meeting.id))
    if (!isCurrent(attempt)) return
    attempt.paused = paused
    log.info(paused ? 'recorder.paused' : 'recorder.resumed')
    emit()
  }

  function scheduleCheckIn(attempt: RecordingAttempt) {
    setCheckInTimer(attempt, byHandCheckInMs, () => unlessStopping(attempt, () => checkIn(attempt)))
  }

  function checkIn(attempt: RecordingAttempt) {
    attempt.stopsAt = new Date(now().getTime() + byHandAnswerMs).toISOString()
    log.info('recorder.by_hand_check_in')
    setCheckInTimer(attempt, byHandAnswerMs, () => stopForNoAnswer(attempt))
    emit()
  }

  function keepRecording() {
    const attempt = model.session
    if (!attempt?.stopsAt) return
    attempt.stopsAt = null
    log.info('recorder.by_hand_kept')
    scheduleCheckIn(attempt)
    emit()
  }

  function setCheckInTimer(attempt: RecordingAttempt, ms: number, run: () => void) {
    attempt.timers.checkIn?.()
    attempt.timers.checkIn = schedule(ms, run)
  }

  /** While a stop is out, `run` is kept for the case that the stop fails. */
  function unlessStopping(attempt: RecordingAttempt, run: () => void) {
    if (attempt.stopping) attempt.ifStopFails.push(run)
    else run()
  }

  async function stopForPerson(attempt: RecordingAttempt) {
    if (attempt.stopping) stopInBackground(attempt, 'person')
    else await stopCapture(attempt, 'person')
  }

  function stopForNoAnswer(attempt: RecordingAttempt) {
    unlessStopping(attempt, () => {
      if (!attempt.stopsAt) return
      stopInBackground(attempt, 'no_answer', () => {
        if (attempt.stopsAt) setCheckInTimer(attempt, STOP_RETRY_MS, () => stopForNoAnswer(attempt))
      })
    })
  }

  function stopForSignOut(attempt: RecordingAttempt) {
    model.signedOutDuring = 'stopped'
    stopInBackground(attempt, 'signed_out', () => {
      if (model.active) return
      model.signedOutDuring = 'kept'
      emit()
    })
  }

  function stopInBackground(attempt: RecordingAttempt, reason: StopReason, onRefused?: () => void) {
    unlessStopping(attempt, () =>
      stopCapture(attempt, reason).catch((error) => {
        log.error('recorder.stop_failed', { reason, error: errorMessage(error) })
        if (isCurrent(attempt)) onRefused?.()
      }),
    )
  }

  async function stopCapture(attempt: RecordingAttempt, reason: StopReason) {
    attempt.stopping = true
    attempt.stoppedForNoAnswer = reason === 'no_answer'
    log.info('recorder.stop_requested', { reason })
    emit()
    try {
      await sdk.stopRecording(attempt.meeting.id)
    } catch (error) {
      if (reason !== 'call_closed') {
        if (isCurrent(attempt)) continueAfterRefusal(attempt)
        throw error
      }
      log.warn('recorder.stop_refused', { error: errorMessage(error) })
    }
    if (!isCurrent(attempt)) return
    attempt.timers.stop = schedule(STOP_CONFIRM_MS, () => {
      log.warn('recorder.stop_unconfirmed', { reason })
      finishRecording(attempt)
    })
  }

  function continueAfterRefusal(attempt: RecordingAttempt) {
    attempt.stopping = false
    attempt.stoppedForNoAnswer = false
    // Once one of these asks for a stop, the rest wait for that one.
    for (const run of attempt.ifStopFails.splice(0)) unlessStopping(attempt, run)
    emit()
  }

  function finishRecording({ meeting, stoppedForNoAnswer }: RecordingAttempt) {
    endAttempt(model)
    model.calls.passOver(meeting.id, 'settled')
    if (stoppedForNoAnswer) model.failure = { meeting, message: RECORDER_COPY.noAnswer, skipped: true }
    emit()
    onFinished()
  }

  /** The engine still ends a recording that a sign-out has stopped. Nobody follows it any more. */
  function leaveToEngine({ meeting }: RecordingAttempt) {
    endAttempt(model)
    model.calls.passOver(meeting.id, 'settled')
    model.strays.stop(meeting.id)
  }

  return {
    begin,
    leaveToEngine,
    setPaused,
    keepRecording,
    stopForPerson,
    stopForSignOut,
    stopForClosedCall: (attempt: RecordingAttempt) => stopInBackground(attempt, 'call_closed'),
    finishRecording,
  }
}
