import type { Workspace } from '../../../bridge/account/workspace-choice'
import {
  RECORDER_PERMISSIONS,
  type RecorderMeeting,
  type RecorderPermission,
  type RecorderState,
} from '../../../bridge/recorder/recorder-state'
import type { StartTimer } from '../../../bridge/time/start-timer'
import type { Log } from '../../backend/logger'
import type { RecordingEngine } from '../engine/recording-engine'
import type { CallToRecord } from '../upload-answer'
import type { createLiveCall } from './create-live-call'
import type { createReportedCalls, ReportedCall } from './create-reported-calls'
import type { createStrayRecordings } from './create-stray-recordings'

export const RECORDER_COPY = {
  startFailed: "The recording didn't start.",
  noAnswer: 'Vemra asked whether to keep recording and got no answer, so it stopped.',
  restarted: 'The recorder had to restart, which ended this recording.',
  dismissed: 'You chose not to record it.',
}

export type RecordRequest = {
  readonly meeting: RecorderMeeting
  readonly byHand: boolean
  /** Although a notetaker records the call already. */
  readonly recordAnyway: boolean
}

/** One try at recording a call, from the request for its upload token to the end of the recording. */
export type RecordingAttempt = Omit<RecordRequest, 'meeting'> & {
  readonly askedAt: number
  meeting: RecorderMeeting
  /** Held from its arrival until the engine is free to take it. */
  token: string | null
  /** Null until the engine is asked to start. Until then its events about this call are an earlier attempt's. */
  engineAskedAt: number | null
  startedAt: string | null
  stopping: boolean
  /** What came up while a stop was out, and is due if that stop fails. */
  readonly ifStopFails: (() => void)[]
  paused: boolean
  stopsAt: string | null
  stoppedForNoAnswer: boolean
  notice: string | null
  readonly notCapturing: Set<'audio' | 'video'>
  /** The functions that cancel its pending timers. */
  readonly timers: { start?: () => void; checkIn?: () => void; stop?: () => void }
}

export type Failure = {
  readonly meeting: RecorderMeeting
  readonly message: string
  /** Nothing is wrong: the call just isn't recorded. */
  readonly skipped?: boolean
  /** The person may ask again. */
  readonly retry?: boolean
  readonly notetaker?: { readonly canRecordAnyway: boolean }
}

/** All that the recorder knows. Its parts change it in place and then call `emit`. */
export type RecorderModel = {
  /** Somebody is signed in. */
  active: boolean
  engine: 'not-started' | 'starting' | 'running' | 'stopped'
  session: RecordingAttempt | null
  failure: Failure | null
  signedOutDuring: 'kept' | 'stopped' | null
  workspaceQuestion: { readonly workspaces: readonly Workspace[]; readonly waiting: Map<string, RecordRequest> } | null
  readonly missing: Set<RecorderPermission>
  /** The calls whose title may still come, with the functions that cancel their timers. */
  readonly titleWaits: Map<string, () => void>
  readonly calls: ReturnType<typeof createReportedCalls>
  readonly strays: ReturnType<typeof createStrayRecordings>
  readonly live: ReturnType<typeof createLiveCall>
}

/** What the recorder's parts share. */
export type RecorderContext = {
  readonly model: RecorderModel
  readonly sdk: RecordingEngine
  readonly log: Log
  readonly now: () => Date
  readonly schedule: StartTimer
  readonly startsOnItsOwn: (call: CallToRecord) => boolean
  /** Pushes the state, if it changed. */
  readonly emit: () => void
}

/** The state that everybody else sees. The first rule that holds wins. */
export function deriveState(model: RecorderModel, startsOnItsOwn: (call: CallToRecord) => boolean): RecorderState {
  const { session, failure, workspaceQuestion, signedOutDuring } = model
  if (session?.startedAt) return recordingState(model, session, session.startedAt)
  if (!model.active) return { status: 'off', signedOutDuring }
  if (model.engine === 'stopped') return { status: 'unavailable' }
  if (model.engine !== 'running') return { status: 'starting' }
  if (model.missing.size > 0) {
    return { status: 'needs-permission', missing: RECORDER_PERMISSIONS.filter((name) => model.missing.has(name)) }
  }
  if (session) return { status: 'preparing', meeting: session.meeting }
  if (workspaceQuestion) return { status: 'needs-workspace', workspaces: workspaceQuestion.workspaces }
  const waiting = nextWaitingCall(model)
  if (
    waiting &&
    !startsOnItsOwn(waiting) &&
    (waiting.meeting.title !== null || !model.titleWaits.has(waiting.meeting.id))
  ) {
    return { status: 'call-detected', meeting: waiting.meeting, noticedAt: new Date(waiting.noticedAt).toISOString() }
  }
  return failure ? failureState(model, failure) : { status: 'idle' }
}

function recordingState(model: RecorderModel, attempt: RecordingAttempt, startedAt: string): RecorderState {
  const { meeting, stopping, paused, byHand, stopsAt, notice } = attempt
  return {
    status: 'recording',
    meeting,
    startedAt,
    live: model.live.get() !== null,
    stopping,
    paused,
    byHand,
    stopsAt,
    notice,
    lost: lostMedia(attempt),
    signedOut: model.signedOutDuring === 'kept',
  }
}

function lostMedia({ paused, stopping, byHand, notCapturing }: RecordingAttempt) {
  if (paused || stopping) return null
  if (notCapturing.has('audio')) return 'sound'
  return notCapturing.has('video') && !byHand ? 'picture' : null
}

function failureState(model: RecorderModel, { meeting, message, skipped, retry, notetaker }: Failure): RecorderState {
  const canRecord = retry === true && model.calls.get(meeting.id) !== undefined
  if (skipped) return { status: 'skipped', meeting, message, canRecord, notetaker: notetaker ?? null }
  return { status: 'failed', meeting, message, canRecord }
}

/** Guards every start, so that there is never more than one recording. */
export function canStart({ active, engine, session, missing, strays }: RecorderModel): boolean {
  return active && engine === 'running' && !session && missing.size === 0 && !strays.isAnyRunning()
}

export function nextWaitingCall(model: RecorderModel): ReportedCall | undefined {
  return canStart(model) ? model.calls.firstWaiting() : undefined
}

/** Whatever still waits for the attempt finds that it is no longer the current one, and drops out. */
export function endAttempt(model: RecorderModel) {
  for (const cancel of Object.values(model.session?.timers ?? {})) cancel()
  model.session = null
  model.live.update({ type: 'reset', live: null })
}
