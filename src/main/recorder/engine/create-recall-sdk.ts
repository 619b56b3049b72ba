/*
 * Adapts the recording SDK to the `RecordingEngine` contract. The module is loaded once, and the
 * first `start` registers listeners that translate SDK events into engine events before the SDK is
 * initialised. Real-time events pass through the transcript reader first, and exits are sorted
 * into crashes and orderly stops. Requests go the other way, straight to the SDK. The restart
 * budget and the flags belong to the created engine and outlast a shutdown.
 */
import { z } from 'zod'
import {
  RECORDER_PERMISSIONS,
  type RecorderMeeting,
  type RecorderPermission,
} from '../../../bridge/recorder/recorder-state'
import { AUDIO_DIRECTIONS } from '../../../bridge/recorder/recording-devices-state'
import type { Log } from '../../backend/logger'
import { appNamed } from './app-named'
import { createLiveTranscriptReader } from './create-live-transcript-reader'
import type { EngineEvent, RecordingEngine } from './recording-engine'
import { SDK_EVENTS, type SdkEvents, type SdkModule, type SdkWindow } from './sdk-module'

/** How many crashes in one run the SDK recovers from by itself. */
const RECALL_RESTARTS = 3

/**
 * Device records arrive as `unknown`, so each is checked against this before it is passed on.
 */
const audioDeviceSchema = z.object({ id: z.string(), name: z.string(), direction: z.enum(AUDIO_DIRECTIONS) })

type Deps = {
  readonly apiUrl: string
  readonly liveTranscript: boolean
  readonly platform: string
  readonly log: Log
  readonly load: () => Promise<SdkModule>
  /** Hears every event as the SDK sent it. */
  readonly onRawEvent?: (event: string, payload: unknown) => void
}

/** The recording SDK as a `RecordingEngine`. Rejects when the SDK can't be loaded. */
export async function createRecallSdk(deps: Deps): Promise<RecordingEngine> {
  const { apiUrl, liveTranscript, platform, log, load, onRawEvent } = deps
  const sdk = await load()
  const transcripts = createLiveTranscriptReader()
  let hasLoggedUnreadable = false
  // Counts down over the engine's whole life: neither `start` nor `shutdown` refills it.
  let restartsLeft = RECALL_RESTARTS
  let isListening = false
  let isShuttingDown = false

  // Must run once per engine. The listeners are never removed, so a second run would send each
  // event twice. They also keep the `send` of the first start, which is why a later start needs
  // the same handler.
  function listen(send: (event: EngineEvent) => void) {
    isListening = true
    if (onRawEvent) for (const name of SDK_EVENTS) sdk.addEventListener(name, (payload) => onRawEvent(name, payload))
    for (const type of ['meeting-detected', 'meeting-updated'] as const) {
      sdk.addEventListener(type, ({ window }) => send({ type, meeting: toMeeting(window), ...whereHeld(window) }))
    }
    for (const type of ['meeting-closed', 'recording-started'] as const) {
      sdk.addEventListener(type, ({ window }) => send({ type, meetingId: window.id }))
    }
    // Forgetting the transcript memory here keeps a later recording in the same window from
    // continuing a line left open by this one.
    sdk.addEventListener('recording-ended', ({ window }) => {
      transcripts.end(window.id)
      send({ type: 'recording-ended', meetingId: window.id })
    })
    sdk.addEventListener('realtime-event', (payload) => {
      // With live transcripts off, the payload is not even parsed.
      const line = liveTranscript && readLine(payload)
      if (line) send({ type: 'transcript', meetingId: payload.window.id, line })
    })
    sdk.addEventListener('permission-status', ({ permission, granted }) => {
      if (isRecorderPermission(permission)) send({ type: 'permission', permission, granted })
    })
    sdk.addEventListener('compliance-message-status', ({ window, status }) =>
      send({ type: 'notice', meetingId: window.id, status: status === 'timeout' ? 'not-sent' : status }),
    )
    sdk.addEventListener('media-capture-status', ({ window, type, capturing }) =>
      send({ type: 'media', meetingId: window.id, media: type, capturing }),
    )
    // Logged and not sent on: the engine's events have no kind for a lost transcript provider.
    sdk.addEventListener('provider-error', ({ provider }) => log.error('recorder.live_transcript_lost', { provider }))
    // An error may come without a window, and then it belongs to no meeting and carries a null id.
    sdk.addEventListener('error', ({ window, message }) =>
      send({ type: 'error', meetingId: window?.id ?? null, message }),
    )
    sdk.addEventListener('shutdown', (exit) => send(eventForExit(exit)))
  }

  function readLine({ window, event, data }: SdkEvents['realtime-event']) {
    const reading = transcripts.read(window.id, event, data)
    if (reading.kind === 'unreadable' && !hasLoggedUnreadable) {
      hasLoggedUnreadable = true // Several arrive each second, all with the same fault.
      log.error('recorder.live_transcript_unreadable', { event, fieldPath: reading.fieldPath })
    }
    // Ignored and unreadable events both end as null, so the listener sends nothing for them.
    return reading.kind === 'line' ? reading.line : null
  }

  // Decides whether an exit is a crash and spends one restart if it is. Code 1 without a signal is
  // a crash; code null with SIGTERM is not. With three restarts, crashes one to three give
  // "restarting", and the fourth falls through to "stopped" like an orderly exit.
  function eventForExit({ code, signal }: SdkEvents['shutdown']): EngineEvent {
    const isCrash = !isShuttingDown && code !== 0 && signal !== 'SIGINT' && signal !== 'SIGTERM'
    if (isCrash && restartsLeft > 0) {
      restartsLeft -= 1
      log.warn('recorder.engine_crashed', { code, signal, restartsLeft })
      return { type: 'restarting' }
    }
    log.warn('recorder.engine_shutdown', { code, signal })
    return { type: 'stopped' }
  }

  return {
    liveTranscript,
    inCallAgent: false,
    picksDevices: platform === 'win32', // Listing and setting devices fail on macOS.
    async start(send) {
      // Listeners go in before `init`, so events sent during start-up, such as permission states,
      // are heard.
      if (!isListening) listen(send)
      // Without this reset, a crash after a shutdown and a new start would pass for an orderly
      // exit.
      isShuttingDown = false
      // The list is copied because `init` takes a mutable array.
      await sdk.init({ apiUrl, acquirePermissionsOnStartup: [...RECORDER_PERMISSIONS] })
    },
    // `void` drops the SDK's answer, as the contract promises no value. A rejection still reaches
    // the caller.
    startRecording: async (windowId, uploadToken) => void (await sdk.startRecording({ windowId, uploadToken })),
    stopRecording: async (windowId) => void (await sdk.stopRecording({ windowId })),
    pauseRecording: async (windowId) => void (await sdk.pauseRecording({ windowId })),
    resumeRecording: async (windowId) => void (await sdk.resumeRecording({ windowId })),
    prepareByHandRecording: async () => sdk.prepareDesktopAudioRecording(),
    async listAudioDevices() {
      const records = await sdk.listDevices()
      // A record that fails the schema has no `data` and becomes an empty list, which `flatMap`
      // removes. Three records with one unreadable give two devices and a count of 1.
      const devices = records.flatMap((record) => audioDeviceSchema.safeParse(record).data ?? [])
      const count = records.length - devices.length
      if (count > 0) log.warn('recorder.devices_unreadable_skipped', { count })
      return devices
    },
    setAudioDevice: async (deviceId, direction) => void (await sdk.setDesktopAudioDevice(deviceId, direction)),
    requestPermission: async (permission) => void (await sdk.requestPermission(permission)),
    async shutdown() {
      // Set before the call, since the exit event may arrive while it is still awaited.
      isShuttingDown = true
      await sdk.shutdown()
    },
  }
}

/**
 * A missing or blank title becomes null, and " Review " becomes "Review".
 */
function toMeeting({ id, title, platform }: SdkWindow): RecorderMeeting {
  return { id, title: title?.trim() || null, app: platform ? appNamed(platform) : null }
}

/**
 * Spreading an empty or missing value adds no key, so `link` and `platform` are absent from the
 * event and never null.
 */
function whereHeld({ link, platform }: SdkWindow) {
  return { ...(link && { link }), ...(platform && { platform }) }
}

function isRecorderPermission(name: string): name is RecorderPermission {
  return RECORDER_PERMISSIONS.some((permission) => permission === name)
}
