/*
 * Turns the choice of a recorder into the recorder and recording devices that the app uses.
 * `engineFor` comes first and gives an engine or null; its result goes into `recorderFor` together
 * with the choice. With an engine, `recorderFor` also picks where upload tokens come from, once
 * for the recorder's lifetime. Without one it returns inert forms, so callers get the same two
 * objects either way.
 */
import { givenTitle } from '../../bridge/recorder/call-name'
import { asksForSoundOnly, type SoundOnlyAvailability } from '../../bridge/settings/settings-state'
import type { VemraClient } from '../backend/api/create-vemra-client'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { QuitHooks } from '../backend/quit-hooks'
import type { WorkspaceChoiceStore } from '../backend/workspace/create-workspace-choice'
import type { RecorderChoice, SdkChoice } from './choose-recorder'
import { createInertRecorder } from './create-inert-recorder'
import {
  createRecordingDevices,
  createUnavailableRecordingDevices,
  type RecordingDevices,
} from './create-recording-devices'
import { createVemraUploads } from './create-vemra-uploads'
import { createEventCapture } from './engine/create-event-capture'
import { createRecallSdk } from './engine/create-recall-sdk'
import { createSimulatedSdk } from './engine/create-simulated-sdk'
import type { RecordingEngine } from './engine/recording-engine'
import { loadSdkModule } from './engine/sdk-module'
import { WORKSPACES } from './engine/simulated-data'
import { createRecorder, type Recorder } from './machine/create-recorder'
import type { CallToRecord, GetUploadToken } from './upload-answer'

export type ChosenEngine = {
  readonly choice: RecorderChoice
  readonly sdk: RecordingEngine | null
  readonly soundOnly: SoundOnlyAvailability
}

type RecorderDeps = QuitHooks & {
  /** Null when the app was built without an API address. */
  readonly vemra: Pick<VemraClient, 'send'> | null
  readonly workspace: WorkspaceChoiceStore
  readonly settings: { readonly get: () => { readonly recordVideo: boolean } }
  /** Aborts when the person signs out. */
  readonly signal: () => AbortSignal
  readonly devicesFile: string | null
  readonly log: Log
}
type SetUp = { readonly recorder: Recorder; readonly devices: RecordingDevices }

/** The engine of a choice. Null for an inert choice, and when the SDK can't be loaded. */
export async function engineFor(choice: RecorderChoice, platform: string, log: Log): Promise<RecordingEngine | null> {
  switch (choice.kind) {
    case 'inert':
      if (choice.status === 'not-configured') log.warn('recorder.not_configured', { expected: ['VEMRA_RECORDER_URL'] })
      return null
    case 'simulated':
      log.warn('recorder.simulated', { uploadsFromVemra: choice.uploadsFromVemra })
      return createSimulatedSdk(choice)
    case 'recall':
      // A failed load is logged and becomes null, so it costs the person recording but not the
      // rest of the app.
      return loadSdkEngine(choice, platform, log).catch((error) => {
        log.error('recorder.engine_load_failed', { error: errorMessage(error) })
        return null
      })
  }
}

/** Builds the recorder and the recording devices over the engine, or their inert forms without one. */
export function recorderFor({ choice, sdk, soundOnly: availability }: ChosenEngine, deps: RecorderDeps): SetUp {
  const { vemra, workspace, settings, signal, devicesFile, onShutdown, onStayOpen, log } = deps
  if (!sdk) {
    // The engine can be missing although the choice isn't inert, namely when the SDK didn't load.
    // Such a choice has no status of its own.
    const status = choice.kind === 'inert' ? choice.status : 'unavailable'
    return { recorder: createInertRecorder(status), devices: createUnavailableRecordingDevices() }
  }
  // A function, so that the setting is read anew when it is needed and a change needs no new
  // recorder.
  const soundOnly = () => asksForSoundOnly(settings.get(), availability)

  // The probe's token goes before all else. A simulated engine makes up its tokens unless it was
  // told to take them from Vemra, in which case it falls through to the same uploads as the real
  // SDK.
  function chooseUploads(): GetUploadToken {
    if (choice.kind === 'recall' && choice.probe) return oneTimeUploadToken(choice.probe.uploadToken)
    if (choice.kind === 'simulated' && !choice.uploadsFromVemra) {
      return createSimulatedUploads(workspace, { askForWorkspace: choice.askForWorkspace, soundOnly, log })
    }
    return createVemraUploads({ vemra, workspace, soundOnly, signal, log })
  }

  // One number sets both waits: 5000 means five seconds until the question and five more to answer
  // it. With null neither option is passed, and `createRecorder` keeps its own values.
  const checkInMs = choice.kind === 'simulated' ? choice.byHandCheckInMs : null
  const devices = createRecordingDevices({ sdk, filePath: devicesFile, log })
  const recorder = createRecorder({
    sdk,
    getUploadToken: chooseUploads(),
    log,
    onShutdown,
    onStayOpen,
    workspace,
    startsOnItsOwn,
    devices,
    ...(checkInMs !== null && { byHandCheckInMs: checkInMs, byHandAnswerMs: checkInMs }),
  })
  return { recorder, devices }
}

/** A call that somebody named was scheduled, and is recorded without asking. */
function startsOnItsOwn({ meeting }: CallToRecord): boolean {
  // `Review` starts by itself, while `Zoom Meeting` has to wait for the person.
  return givenTitle(meeting) !== null
}

function createSimulatedUploads(
  workspace: WorkspaceChoiceStore,
  { askForWorkspace, soundOnly, log }: { askForWorkspace: boolean; soundOnly: () => boolean; log: Log },
): GetUploadToken {
  return async () => {
    // Checked at every request, so asking again after a workspace was chosen gets a token. The
    // list is copied to keep the shared `WORKSPACES` out of the receiver's hands.
    if (askForWorkspace && !workspace.get()) return { ok: false, chooseFrom: [...WORKSPACES] }
    const asked = soundOnly()
    log.info('recorder.upload_created', { simulated: true, soundOnlyAsked: asked, soundOnly: asked })
    return { ok: true, token: 'simulated', soundOnly: asked }
  }
}

function loadSdkEngine({ config, probe }: SdkChoice, platform: string, log: Log) {
  if (probe) log.warn('recorder.probe', { captureDir: probe.captureDir })
  return createRecallSdk({
    apiUrl: config.apiUrl,
    liveTranscript: true, // Every upload is created asking for one, and the SDK sends it only for those.
    platform,
    log,
    // Passed as a function, which leaves it to `createRecallSdk` when to load the module.
    load: () => loadSdkModule(config.moduleName),
    onRawEvent: probe ? createEventCapture({ dir: probe.captureDir, log, now: () => new Date() }) : undefined,
  })
}

/**
 * The first request gets the token and any later one a refusal with `retry: false`, also when the
 * first recording never started. Nothing is awaited between the check and the change of `isUsed`,
 * so two requests at the same time can't both get it.
 */
function oneTimeUploadToken(token: string): GetUploadToken {
  let isUsed = false
  return async () => {
    if (isUsed) return { ok: false, message: "The probe's upload token is used up.", retry: false }
    isUsed = true
    return { ok: true, token, soundOnly: false }
  }
}
