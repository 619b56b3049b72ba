/*
 * Translates events of the engine into changes of the shared recorder model. An event that names a
 * meeting is matched against the current attempt by its id, so news about another call leaves that
 * attempt alone. After a change, emit publishes the state, and where the change may have cleared
 * the way for a waiting call, maybeRecord follows it. Starts and ends that belong to no attempt go
 * to the model's strays.
 */
import type { LiveLine } from '../../../bridge/recorder/live-call'
import type { EngineEvent, MeetingEvent } from '../engine/recording-engine'
import type { Preparation } from './create-preparation'
import type { RunningRecording } from './create-running-recording'
import { endAttempt, RECORDER_COPY, type RecorderContext } from './recorder-model'

/** A recording by hand knows no participants, only the microphone and the speakers. */
const BY_HAND_SPEAKERS: ReadonlyMap<string, string> = new Map([
  ['Host', 'You'],
  ['Guest', 'Others'],
])

type EventOf<Type extends EngineEvent['type']> = Extract<EngineEvent, { type: Type }>

/** What each event of the engine does to the recorder. */
export function createEventHandler(
  context: RecorderContext,
  preparation: Preparation,
  recording: RunningRecording,
  titleWaitMs: number,
) {
  const { model, log, now, schedule, emit } = context
  // An error without a meeting passes null here, which matches no attempt, not even when there is
  // no session: the missing id is undefined, and the comparison is strict.
  const attemptFor = (meetingId: string | null) => (model.session?.meeting.id === meetingId ? model.session : null)
  const platformOf = (meetingId: string) => model.calls.get(meetingId)?.platform ?? null
  const isLive = (meetingId: string) => model.live.get()?.meetingId === meetingId

  function handleEvent(event: EngineEvent) {
    switch (event.type) {
      case 'meeting-detected':
      case 'meeting-updated':
        return meetingReported(event)
      case 'meeting-closed':
        return meetingClosed(event.meetingId)
      case 'recording-started':
        return recordingStarted(event.meetingId)
      case 'recording-ended':
        return recordingEnded(event.meetingId)
      case 'transcript':
        if (isLive(event.meetingId)) model.live.update({ type: 'line', line: withShownSpeaker(event.line) })
        return
      case 'raised':
        if (isLive(event.meetingId)) model.live.update({ type: 'raised', item: event.item })
        return
      case 'notice':
        return noticeReported(event)
      case 'media':
        return mediaChanged(event)
      case 'permission':
        return permissionChanged(event)
      case 'error':
        return errorReported(event)
      case 'restarting':
        return engineRestarting()
      case 'stopped':
        return engineStopped()
    }
  }

  function meetingReported(event: MeetingEvent) {
    // Asked before calls.report below, because this block is for calls the model doesn't hold yet.
    // A later update of the same call must not restart the wait for its title.
    if (!model.calls.get(event.meeting.id)) {
      // A failure about a recording by hand, or from before a restart, has no call whose closing would clear it.
      if (model.failure && !model.calls.get(model.failure.meeting.id)) model.failure = null
      log.info('recorder.meeting_detected', { platform: event.platform ?? null })
      if (event.meeting.title === null && titleWaitMs > 0) waitForTitle(event.meeting.id)
    }
    const meeting = model.calls.report(event)
    // The attempt and the failure hold the meeting themselves, so a title that arrives late has to
    // be written to both.
    const attempt = attemptFor(meeting.id)
    if (attempt) attempt.meeting = meeting
    if (model.failure?.meeting.id === meeting.id) model.failure = { ...model.failure, meeting }
    emit()
    preparation.maybeRecord()
  }

  function waitForTitle(meetingId: string) {
    // Without this cancel, the timer of the first window would remove the entry of the second one
    // and end its wait too early.
    model.titleWaits.get(meetingId)?.() // The call's window closed and opened again.
    const endWait = () => {
      model.titleWaits.delete(meetingId)
      emit()
    }
    model.titleWaits.set(meetingId, schedule(titleWaitMs, endWait))
  }

  function meetingClosed(meetingId: string) {
    model.calls.close(meetingId)
    // A closed call must not be started by a later answer to the workspace question.
    model.workspaceQuestion?.waiting.delete(meetingId)
    if (model.failure?.meeting.id === meetingId) model.failure = null
    const attempt = attemptFor(meetingId)
    // What has started needs a real stop. An attempt still in preparation is dropped, and abandon
    // watches for a start the engine may yet report.
    if (attempt?.startedAt) recording.stopForClosedCall(attempt)
    else if (attempt) preparation.abandon(attempt)
    emit()
    preparation.maybeRecord()
  }

  function recordingStarted(meetingId: string) {
    const attempt = attemptFor(meetingId)
    // An attempt that hasn't asked the engine yet can't be the cause of this start, even with the
    // same meeting id: it stems from an earlier attempt, so it is stopped as a stray. A repeated
    // start of a running recording falls through both branches.
    if (!attempt || attempt.engineAskedAt === null) {
      log.warn('recorder.unexpected_recording')
      model.strays.stop(meetingId)
      emit() // No call is offered until it has stopped.
    } else if (!attempt.startedAt) {
      recording.begin(attempt)
    }
  }

  function recordingEnded(meetingId: string) {
    const attempt = attemptFor(meetingId)
    // The same test as for a start, so the end of a stray doesn't finish the attempt that waits
    // for it.
    if (!attempt || attempt.engineAskedAt === null) return model.strays.ended(meetingId)
    log.info('recorder.recording_ended')
    if (!attempt.startedAt) preparation.abandon(attempt)
    recording.finishRecording(attempt)
  }

  function withShownSpeaker(line: LiveLine): LiveLine {
    const speaker = model.session?.byHand && BY_HAND_SPEAKERS.get(line.speaker)
    return speaker ? { ...line, speaker } : line
  }

  function noticeReported({ meetingId, status }: EventOf<'notice'>) {
    const attempt = attemptFor(meetingId)
    if (!attempt) return
    const msSinceRecordingStarted = attempt.startedAt ? now().getTime() - Date.parse(attempt.startedAt) : null
    log.info('recorder.notice', { status, platform: platformOf(meetingId), msSinceRecordingStarted })
    // A cancelled notice is logged but leaves the last status in place, so "sent" stays "sent".
    if (status === 'cancelled') return
    attempt.notice = status
    emit()
  }

  function mediaChanged({ meetingId, media, capturing }: EventOf<'media'>) {
    const attempt = attemptFor(meetingId)
    if (!attempt) return
    log.info('recorder.media', { type: media, capturing, platform: platformOf(meetingId) })
    if (capturing) attempt.notCapturing.delete(media)
    else attempt.notCapturing.add(media)
    emit()
  }

  function permissionChanged({ permission, granted }: EventOf<'permission'>) {
    if (granted) model.missing.delete(permission)
    else model.missing.add(permission)
    emit()
    preparation.maybeRecord()
  }

  /** An error about a running recording changes nothing: the engine reports the end if there is one. */
  function errorReported({ meetingId, message }: EventOf<'error'>) {
    log.error('recorder.engine_error', { message, aboutCall: meetingId !== null })
    const attempt = attemptFor(meetingId)
    // Has an effect only while the attempt is preparing, because fail returns early once startedAt
    // is set.
    if (attempt) preparation.failStart(attempt)
    if (meetingId !== null) model.strays.startFailed(meetingId)
  }

  /** The engine reports its calls again when it is back, but doesn't continue a recording. */
  function engineRestarting() {
    // Read before forgetCalls, which ends the attempt. With no session this is null, and the
    // assignment below then clears an older failure as well.
    const lost = model.session
    log.warn('recorder.engine_restarting', { wasRecording: Boolean(lost?.startedAt) })
    forgetCalls()
    model.failure = lost && { meeting: lost.meeting, message: RECORDER_COPY.restarted }
    emit()
  }

  function engineStopped() {
    log.warn('recorder.engine_stopped', { wasRecording: Boolean(model.session?.startedAt) })
    forgetCalls()
    model.engine = 'stopped'
    model.failure = null
    emit()
  }

  // Drops what hangs on the calls of the engine that went away. A stray left behind would hold
  // back later starts in startEngineIfFree.
  function forgetCalls() {
    endAttempt(model)
    model.workspaceQuestion = null
    model.calls.clear()
    model.strays.clear()
  }

  return handleEvent
}
