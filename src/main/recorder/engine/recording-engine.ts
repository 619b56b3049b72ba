import type { LiveLine, RaisedItem } from '../../../bridge/recorder/live-call'
import type { RecorderMeeting, RecorderPermission } from '../../../bridge/recorder/recorder-state'
import type { AudioDirection, SoundDevice } from '../../../bridge/recorder/recording-devices-state'

export type AudioDevice = SoundDevice & { readonly direction: AudioDirection }

/** What notices calls and records them: the recording SDK behind its adapter, or the simulation. */
export type RecordingEngine = {
  /** It sends "transcript" events while it records. */
  readonly liveTranscript: boolean
  /** It sends "raised" events. */
  readonly inCallAgent: boolean
  readonly picksDevices: boolean
  /** Resolves when the engine is ready. After a `shutdown` it may be called again, with the same handler. */
  readonly start: (onEvent: (event: EngineEvent) => void) => Promise<void>
  /** Resolves when the request is accepted; "recording-started" follows. */
  readonly startRecording: (meetingId: string, uploadToken: string) => Promise<void>
  /** Resolves when the request is accepted; "recording-ended" follows. */
  readonly stopRecording: (meetingId: string) => Promise<void>
  readonly pauseRecording: (meetingId: string) => Promise<void>
  readonly resumeRecording: (meetingId: string) => Promise<void>
  /** Gives the id under which `startRecording` records the computer's sound without a meeting window. */
  readonly prepareByHandRecording: () => Promise<string>
  readonly listAudioDevices: () => Promise<readonly AudioDevice[]>
  /** Null leaves the choice to the system. */
  readonly setAudioDevice: (deviceId: string | null, direction: AudioDirection) => Promise<void>
  readonly requestPermission: (permission: RecorderPermission) => Promise<void>
  /** "stopped" follows. */
  readonly shutdown: () => Promise<void>
}

export type MeetingEvent = {
  readonly type: 'meeting-detected' | 'meeting-updated'
  readonly meeting: RecorderMeeting
  readonly link?: string
  /** The engine's own word for the meeting app. */
  readonly platform?: string
}

export type EngineEvent =
  | MeetingEvent
  | { readonly type: 'meeting-closed' | 'recording-started' | 'recording-ended'; readonly meetingId: string }
  | { readonly type: 'transcript'; readonly meetingId: string; readonly line: LiveLine }
  | { readonly type: 'raised'; readonly meetingId: string; readonly item: RaisedItem }
  /** Whether the people in the call were told that it is recorded: "sent", "not-sent", "cancelled" or another word. */
  | { readonly type: 'notice'; readonly meetingId: string; readonly status: string }
  | {
      readonly type: 'media'
      readonly meetingId: string
      readonly media: 'audio' | 'video'
      readonly capturing: boolean
    }
  | { readonly type: 'permission'; readonly permission: RecorderPermission; readonly granted: boolean }
  | { readonly type: 'error'; readonly meetingId: string | null; readonly message: string }
  /** `restarting`: it crashed and comes back by itself. `stopped`: it is gone for the rest of the run. */
  | { readonly type: 'restarting' | 'stopped' }
