/*
 * Takes a request to record from the first click or automatic start to the moment the engine is
 * asked, and deals with what goes wrong on the way. The attempt becomes the model's session at
 * once, then waits for its token, then for a free engine; the start itself is reported through the
 * event handler. Since the session can change during each wait, late answers are checked against
 * it before they change the state. Failures end the attempt, store a message and pass over the
 * call, so that it isn't started again at once.
 */
import type { Workspace } from '../../../bridge/account/workspace-choice'
import { errorMessage } from '../../backend/error-message'
import type { GetUploadToken, UploadRefusal } from '../upload-answer'
import { START_LIMIT_MS } from './recorder-limits'
import {
  canStart,
  endAttempt,
  type Failure,
  nextWaitingCall,
  RECORDER_COPY,
  type RecorderContext,
  type RecordingAttempt,
  type RecordRequest,
} from './recorder-model'

export type Preparation = ReturnType<typeof createPreparation>

type Deps = {
  readonly getUploadToken: GetUploadToken
  readonly offerWorkspaces: (workspaces: readonly Workspace[]) => void
}

/** An attempt while it is "preparing": ask for an upload token, hand it to the engine, wait for the start. */
export function createPreparation(context: RecorderContext, { getUploadToken, offerWorkspaces }: Deps) {
  const { model, sdk, log, now, schedule, startsOnItsOwn, emit } = context
  // Compares the attempt itself, not the meeting id: after a sign-out and a new sign-in, the same
  // call can have a second attempt, and the first one's answer must not count for it.
  const isPreparing = (attempt: RecordingAttempt) => model.session === attempt && !attempt.startedAt

  /** Starts whatever is due by itself. Called after every change that may have cleared the way. */
  function maybeRecord() {
    // With a session no second one begins. The call then serves to hand over a token that was
    // waiting for a stray recording to end.
    if (model.session) return startEngineIfFree(model.session)
    const waiting = nextWaitingCall(model)
    if (waiting && startsOnItsOwn(waiting)) record({ meeting: waiting.meeting })
  }

  function record({
    meeting,
    byHand = false,
    recordAnyway = false,
  }: Pick<RecordRequest, 'meeting'> & Partial<RecordRequest>) {
    const attempt = newAttempt({ meeting, byHand, recordAnyway }, now().getTime())
    model.calls.reconsider(meeting.id)
    model.session = attempt
    model.failure = null
    emit()
    askForToken(attempt).catch((error) => failWithError(attempt, error))
  }

  async function askForToken(attempt: RecordingAttempt) {
    const { meeting, recordAnyway } = attempt
    // A recording by hand has no entry among the calls, so its link and platform are sent as null.
    const { link = null, platform = null } = model.calls.get(meeting.id) ?? {}
    const answer = await getUploadToken({ meeting, link, platform }, recordAnyway ? { recordAnyway } : undefined)
    log.info('recorder.upload_answered', { ok: answer.ok, ms: now().getTime() - attempt.askedAt })
    if (!isPreparing(attempt)) return
    if (!answer.ok) return handleRefusal(attempt, answer)
    attempt.token = answer.token
    limitStart(attempt) // The engine may never become free.
    startEngineIfFree(attempt)
  }

  function handleRefusal(attempt: RecordingAttempt, refusal: UploadRefusal) {
    // A question for a workspace is no failure, so it takes its own path. The two "skipped"
    // refusals settle the call, and the last branch leaves it to the server's answer whether a
    // retry is offered.
    if ('chooseFrom' in refusal) {
      log.info('recorder.workspace_needed', { offered: refusal.chooseFrom.length })
      offerWorkspaces(refusal.chooseFrom)
      askForWorkspace(attempt, refusal.chooseFrom)
    } else if ('recordedElsewhere' in refusal) {
      log.info('recorder.recorded_elsewhere')
      fail(attempt, { message: refusal.recordedElsewhere, skipped: true })
    } else if ('notetakerRecording' in refusal) {
      log.info('recorder.notetaker_recording', refusal.notetakerRecording)
      fail(attempt, { message: refusal.message, skipped: true, notetaker: refusal.notetakerRecording })
    } else {
      log.warn('recorder.upload_refused')
      fail(attempt, { message: refusal.message, retry: refusal.retry })
    }
  }

  function startEngineIfFree(attempt: RecordingAttempt) {
    const { token, meeting } = attempt
    // Returning here loses nothing: the token stays on the attempt, and maybeRecord tries again.
    // An abandoned start of the same meeting also blocks, as its event would look like the start
    // of this attempt.
    if (token === null || model.strays.isAnyRunning() || model.strays.mayStillStart(meeting.id)) return
    // Emptied so that a second pass through maybeRecord can't ask the engine twice.
    attempt.token = null
    // Set before the request goes out, because recordingStarted treats a start as a stray while
    // this is null.
    attempt.engineAskedAt = now().getTime()
    limitStart(attempt)
    sdk.startRecording(meeting.id, token).catch((error) => {
      failWithError(attempt, error)
      model.strays.startFailed(meeting.id)
    })
  }

  function limitStart(attempt: RecordingAttempt) {
    // The limit is set when the token arrives and set anew when the engine is asked, so time spent
    // waiting for a free engine isn't taken from the engine's own time.
    attempt.timers.start?.()
    attempt.timers.start = schedule(START_LIMIT_MS, () => {
      log.error('recorder.start_timed_out', { engineAsked: attempt.engineAskedAt !== null })
      if (attempt.engineAskedAt !== null) model.strays.cancelStart(attempt.meeting.id)
      failStart(attempt)
    })
  }

  function failWithError(attempt: RecordingAttempt, error: unknown) {
    log.error('recorder.record_failed', { error: errorMessage(error) })
    failStart(attempt)
  }

  function failStart(attempt: RecordingAttempt) {
    fail(attempt, { message: RECORDER_COPY.startFailed, retry: true })
  }

  /** No other call starts now: the person should see what happened to this one. */
  function fail(attempt: RecordingAttempt, failure: Omit<Failure, 'meeting'>) {
    // Makes late failures harmless: an error that arrives after the start, or after another
    // attempt took over, ends here.
    if (!isPreparing(attempt)) return
    endAttempt(model)
    model.failure = { ...failure, meeting: attempt.meeting }
    // A settled call stays passed over at the next sign-in, while a blocked one is tried again
    // then.
    model.calls.passOver(attempt.meeting.id, failure.skipped ? 'settled' : 'blocked')
    emit()
  }

  function askForWorkspace(attempt: RecordingAttempt, workspaces: readonly Workspace[]) {
    if (!isPreparing(attempt)) return
    const { meeting, byHand, recordAnyway } = attempt
    endAttempt(model)
    model.calls.passOver(meeting.id, 'blocked')
    // Several calls can wait for one answer. The copied map keeps the order in which they asked,
    // which decides who goes first, and the two flags let the request be repeated unchanged.
    const waiting = new Map(model.workspaceQuestion?.waiting).set(meeting.id, { meeting, byHand, recordAnyway })
    model.workspaceQuestion = { workspaces, waiting }
    emit()
  }

  /**
   * The first request that waited is made again. The others become ordinary calls. A choice that was made elsewhere, to
   * see an inbox, starts no recording by hand.
   */
  function workspaceChosen(isAnswer: boolean) {
    if (!model.workspaceQuestion) return
    const waiting = [...model.workspaceQuestion.waiting.values()]
    model.workspaceQuestion = null
    for (const { meeting } of waiting) model.calls.reconsider(meeting.id)
    // Suppose a recording by hand asked first and call "a" second. A choice made elsewhere passes
    // over the first and starts "a", provided that call is still open.
    const first =
      canStart(model) && waiting.find(({ meeting, byHand }) => (byHand ? isAnswer : model.calls.get(meeting.id)))
    if (!first) {
      emit()
      return maybeRecord()
    }
    log.info('recorder.recording_after_workspace', { byHand: first.byHand, recordAnyway: first.recordAnyway })
    record({ ...first, meeting: model.calls.get(first.meeting.id)?.meeting ?? first.meeting })
  }

  /** Ends an attempt that hasn't started, without a trace in the state. */
  function abandon({ meeting, engineAskedAt }: RecordingAttempt) {
    endAttempt(model)
    // The watch lasts for what is left of the limit: after 2,000 ms of waiting, START_LIMIT_MS
    // minus 2,000. If the engine wasn't asked, no start can follow.
    if (engineAskedAt !== null) model.strays.abandonStart(meeting.id, engineAskedAt + START_LIMIT_MS - now().getTime())
  }

  return { maybeRecord, record, failStart, workspaceChosen, abandon }
}

function newAttempt(request: RecordRequest, askedAt: number): RecordingAttempt {
  return {
    ...request,
    askedAt,
    token: null,
    engineAskedAt: null,
    startedAt: null,
    stopping: false,
    ifStopFails: [],
    paused: false,
    stopsAt: null,
    stoppedForNoAnswer: false,
    notice: null,
    notCapturing: new Set(),
    timers: {},
  }
}
