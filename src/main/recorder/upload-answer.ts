import type { Workspace } from '../../bridge/account/workspace-choice'
import type { RecorderMeeting } from '../../bridge/recorder/recorder-state'

export type CallToRecord = {
  readonly meeting: RecorderMeeting
  readonly link: string | null
  /** The engine's own word for the meeting app. */
  readonly platform: string | null
}

export type UploadRefusal =
  /** The person must pick a workspace first. */
  | { readonly ok: false; readonly chooseFrom: readonly Workspace[] }
  /** The message that says who records the call already. */
  | { readonly ok: false; readonly recordedElsewhere: string }
  | { readonly ok: false; readonly notetakerRecording: { readonly canRecordAnyway: boolean }; readonly message: string }
  /** `retry`: asking again may help. */
  | { readonly ok: false; readonly message: string; readonly retry: boolean }

export type UploadAnswer = { readonly ok: true; readonly token: string; readonly soundOnly: boolean } | UploadRefusal

/** Asked before every recording. A token is good for that one call. */
export type GetUploadToken = (call: CallToRecord, options?: { readonly recordAnyway: true }) => Promise<UploadAnswer>
