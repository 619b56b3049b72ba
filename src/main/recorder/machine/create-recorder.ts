/**
 * The call recorder: the one owner of what the app knows about calls on this computer and their recording.
 *
 *   off              sign-in                              starting, then idle, needs-permission or unavailable
 *   idle             a scheduled call; recordByHand       preparing
 *                    any other call                       call-detected
 *   call-detected    recordCall                           preparing
 *                    dismissCall                          skipped
 *   preparing        the engine reports the start         recording
 *                    several workspaces to choose from    needs-workspace
 *                    somebody else records the call       skipped
 *                    a refusal, an error, a silent engine failed
 *                    stop; the call closes                idle
 *   needs-workspace  a workspace is chosen                preparing; a recording by hand only by chooseWorkspace
 *   recording        stop; the call closes; sign-out      recording and `stopping`, then idle or off
 *                    no answer to the check-in            recording and `stopping`, then skipped
 *                    the sign-in is lost                  recording and `signedOut`
 *   skipped, failed  recordCall; recordAnyway             preparing
 *                    the call closes                      idle
 *   any state        the engine restarts                  failed if an attempt was lost, else idle
 *                    the engine stops                     unavailable
 *   unavailable      the app stays open after all         starting
 *
 * The state is never stored: `deriveState` computes it from the model. After every wait, the code checks that its
 * attempt is still the current one.
 */

import { createListeners } from '../../../bridge/create-listeners'
import type { RecorderPermission, RecorderState } from '../../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { OnShutdown, OnStayOpen } from '../../backend/quit-hooks'
import { createWorkspaceChoice, type WorkspaceChoiceStore } from '../../backend/workspace/create-workspace-choice'
import type { RecordingEngine } from '../engine/recording-engine'
import type { CallToRecord, GetUploadToken } from '../upload-answer'
import { createEventHandler } from './create-event-handler'
import { createLiveCall } from './create-live-call'
import { createPreparation } from './create-preparation'
import { createReportedCalls } from './create-reported-calls'
import { createRunningRecording } from './create-running-recording'
import { createStrayRecordings } from './create-stray-recordings'
import { BY_HAND_ANSWER_MS, BY_HAND_CHECK_IN_MS, TITLE_WAIT_MS } from './recorder-limits'
import {
  canStart,
  deriveState,
  nextWaitingCall,
  RECORDER_COPY,
  type RecorderContext,
  type RecorderModel,
} from './recorder-model'

const SYSTEM_DEVICES = { async apply() {} }
const CANNOT_RECORD = 'That call cannot be recorded now'

export type Recorder = ReturnType<typeof createRecorder>

type Deps = {
  readonly sdk: RecordingEngine
  readonly getUploadToken: GetUploadToken
  readonly log: Log
  readonly onShutdown: OnShutdown
  readonly onStayOpen: OnStayOpen
  readonly workspace?: Pick<WorkspaceChoiceStore, 'offer' | 'choose' | 'onChanged'>
  /** Whether a call is recorded without asking. Any other call is offered. */
  readonly startsOnItsOwn?: (call: CallToRecord) => boolean
  readonly devices?: { readonly apply: () => Promise<void> }
  readonly titleWaitMs?: number
  readonly byHandCheckInMs?: number
  readonly byHandAnswerMs?: number
  readonly now?: () => Date
  readonly schedule?: StartTimer
}

export function createRecorder({
  sdk,
  getUploadToken,
  log,
  onShutdown,
  onStayOpen,
  workspace = createWorkspaceChoice({ filePath: null, log }),
  startsOnItsOwn = () => true,
  devices = SYSTEM_DEVICES,
  titleWaitMs = TITLE_WAIT_MS,
  byHandCheckInMs = BY_HAND_CHECK_IN_MS,
  byHandAnswerMs = BY_HAND_ANSWER_MS,
  now = () => new Date(),
  schedule = startTimer,
}: Deps) {
  const model: RecorderModel = {
    active: false,
    engine: 'not-started',
    session: null,
    failure: null,
    signedOutDuring: null,
    workspaceQuestion: null,
    missing: new Set(),
    titleWaits: new Map(),
    calls: createReportedCalls(() => now().getTime()),
    strays: createStrayRecordings({ sdk, log, schedule, onCleared: emitAndContinue }),
    live: createLiveCall(),
  }
  const getState = () => deriveState(model, startsOnItsOwn)
  const listeners = createListeners<RecorderState>()
  let lastPushed = JSON.stringify(getState())
  /** How far a quit has come that shut the engine down. */
  let quit: 'under-way' | 'called-off' | null = null

  const context: RecorderContext = { model, sdk, log, now, schedule, startsOnItsOwn, emit }
  const preparation = createPreparation(context, { getUploadToken, offerWorkspaces: workspace.offer })
  const recording = createRunningRecording(context, {
    byHandCheckInMs,
    byHandAnswerMs,
    onFinished: preparation.maybeRecord,
  })
  const handleEvent = createEventHandler(context, preparation, recording, titleWaitMs)
  /** The choice is the answer to the recorder's own question. */
  let isAnswer = false
  workspace.onChanged(({ chosen }) => chosen && preparation.workspaceChosen(isAnswer))

  function emit() {
    const state = getState()
    const serialized = JSON.stringify(state)
    if (serialized === lastPushed) return
    lastPushed = serialized
    listeners.notify(state)
  }

  function emitAndContinue() {
    emit()
    preparation.maybeRecord()
  }

  function setActive(signedIn: boolean, cause: 'asked' | 'lost' | null = null) {
    if (signedIn !== model.active) {
      model.active = signedIn
      const stopped = model.signedOutDuring === 'stopped' ? model.session : null
      if (signedIn && stopped) recording.leaveToEngine(stopped) // Whoever signs in now must not see it.
      model.signedOutDuring = null
      if (!signedIn) signOut(cause)
      else if (model.engine === 'not-started') void startEngine()
      emitAndContinue()
    } else if (cause === 'asked' && model.signedOutDuring === 'kept' && model.session) {
      recording.stopForSignOut(model.session)
      emit()
    }
  }

  function signOut(cause: 'asked' | 'lost' | null) {
    model.failure = null
    model.workspaceQuestion = null
    model.calls.reconsiderBlocked()
    const attempt = model.session
    if (!attempt) return
    if (!attempt.startedAt) return preparation.abandon(attempt)
    if (cause === 'asked') return recording.stopForSignOut(attempt)
    model.signedOutDuring = 'kept'
    if (!attempt.stopping) log.info('recorder.kept_after_sign_out', { reason: 'lost' })
  }

  async function startEngine() {
    model.engine = 'starting'
    try {
      await sdk.start((event) => {
        handleEvent(event)
        if (event.type === 'stopped') restartAfterQuit()
      })
      if (model.engine === 'starting') model.engine = 'running'
    } catch (error) {
      log.error('recorder.engine_start_failed', { error: errorMessage(error) })
      model.engine = 'stopped'
    }
    emitAndContinue()
  }

  onShutdown(async () => {
    if (model.engine !== 'starting' && model.engine !== 'running') return
    quit = 'under-way'
    await sdk.shutdown()
  })
  onStayOpen(() => {
    if (quit) quit = 'called-off'
    restartAfterQuit()
  })

  /** Not before the engine has reported its stop, which would otherwise count for the new start. */
  function restartAfterQuit() {
    if (quit !== 'called-off' || model.engine !== 'stopped') return
    quit = null
    model.engine = 'not-started'
    if (model.active) void startEngine()
    emit()
  }

  async function recordByHand() {
    if (!canStart(model)) throw new Error('A recording by hand can only start while nothing else is recorded')
    await devices.apply()
    let id: string
    try {
      id = await sdk.prepareByHandRecording()
    } catch (error) {
      log.error('recorder.by_hand_prepare_failed', { error: errorMessage(error) })
      model.failure = { meeting: { id: 'by-hand', title: null, app: null }, message: RECORDER_COPY.startFailed }
      return emit()
    }
    if (!canStart(model)) {
      throw new Error('Recording by hand could not start: something changed while the recorder got ready')
    }
    log.info('recorder.by_hand_started')
    preparation.record({ meeting: { id, title: null, app: null }, byHand: true })
  }

  function chooseWorkspace(workspaceId: string) {
    isAnswer = true
    try {
      workspace.choose(workspaceId)
    } finally {
      isAnswer = false
    }
  }

  /** Records the offered call, or asks again after a failure that allows it. */
  function recordCall(meetingId: string) {
    const call = model.calls.get(meetingId)
    const isOffered = nextWaitingCall(model)?.meeting.id === meetingId
    const mayRetry = model.failure?.meeting.id === meetingId && model.failure.retry
    if (!call || !canStart(model) || !(isOffered || mayRetry)) throw new Error(CANNOT_RECORD)
    log.info('recorder.record_call_asked', { again: !isOffered })
    preparation.record({ meeting: call.meeting })
  }

  /** Records a call that the notetaker records already. */
  function recordAnyway(meetingId: string) {
    const call = model.calls.get(meetingId)
    const isAllowed = model.failure?.meeting.id === meetingId && model.failure.notetaker?.canRecordAnyway
    if (!call || !canStart(model) || !isAllowed) throw new Error(CANNOT_RECORD)
    log.info('recorder.record_anyway_asked')
    preparation.record({ meeting: call.meeting, recordAnyway: true })
  }

  function dismissCall(meetingId: string) {
    const meeting = nextWaitingCall(model)?.meeting
    if (meeting?.id !== meetingId) return
    log.info('recorder.call_dismissed')
    model.calls.decline(meetingId)
    model.failure = { meeting, message: RECORDER_COPY.dismissed, skipped: true, retry: true }
    emitAndContinue()
  }

  async function stop() {
    const attempt = model.session
    if (!attempt) return
    model.calls.decline(attempt.meeting.id)
    if (attempt.startedAt) return recording.stopForPerson(attempt)
    preparation.abandon(attempt)
    emitAndContinue()
  }

  return {
    getState,
    onStateChanged: listeners.add,
    getLive: model.live.get,
    onLiveChanged: model.live.onChanged,
    setActive,
    recordByHand,
    chooseWorkspace,
    recordCall,
    recordAnyway,
    dismissCall,
    stop,
    keepRecording: recording.keepRecording,
    pause: () => recording.setPaused(true),
    resume: () => recording.setPaused(false),
    requestPermission: (permission: RecorderPermission) => sdk.requestPermission(permission),
  }
}
