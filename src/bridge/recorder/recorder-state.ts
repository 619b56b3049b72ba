import type { Workspace } from '../account/workspace-choice'

export const RECORDER_PERMISSIONS = ['accessibility', 'screen-capture', 'microphone'] as const
export type RecorderPermission = (typeof RECORDER_PERMISSIONS)[number]

export type RecorderMeeting = {
  readonly id: string
  /** Null until the call's title is known. */
  readonly title: string | null
  readonly app: 'zoom' | 'meet' | 'teams' | 'slack' | null
}

/** The state of call detection and recording on this computer. Times are ISO strings. */
export type RecorderState =
  /** Wins over every other state, even while nobody is signed in. */
  | {
      readonly status: 'recording'
      readonly meeting: RecorderMeeting
      readonly startedAt: string
      /** A live transcript arrives while it runs. */
      readonly live: boolean
      readonly stopping: boolean
      readonly paused: boolean
      readonly byHand: boolean
      /** When a recording by hand ends unless the person keeps it; null while nobody was asked. */
      readonly stopsAt: string | null
      /** The outcome of the notice to the participants, as the engine reports it. */
      readonly notice: string | null
      readonly lost: 'sound' | 'picture' | null
      /** The sign-in was lost and the recording went on. */
      readonly signedOut: boolean
    }
  /** Nobody is signed in. Says what a recording did that ran at the time. */
  | { readonly status: 'off'; readonly signedOutDuring: 'kept' | 'stopped' | null }
  | { readonly status: 'starting' | 'idle' }
  /**
   * `unavailable`: given up until the app starts again. `unsupported`: this computer can't record. `not-configured`: the
   * build has no recording service.
   */
  | { readonly status: 'unavailable' | 'unsupported' | 'not-configured' }
  | { readonly status: 'needs-permission'; readonly missing: readonly RecorderPermission[] }
  | { readonly status: 'preparing'; readonly meeting: RecorderMeeting }
  | { readonly status: 'needs-workspace'; readonly workspaces: readonly Workspace[] }
  /** A call that waits for the person's decision. */
  | { readonly status: 'call-detected'; readonly meeting: RecorderMeeting; readonly noticedAt: string }
  /** Not recorded, and nothing is wrong. */
  | {
      readonly status: 'skipped'
      readonly meeting: RecorderMeeting
      readonly message: string
      readonly canRecord: boolean
      /** Another notetaker records this call already. */
      readonly notetaker: { readonly canRecordAnyway: boolean } | null
    }
  | {
      readonly status: 'failed'
      readonly meeting: RecorderMeeting
      readonly message: string
      readonly canRecord: boolean
    }

export type RecordingState = Extract<RecorderState, { status: 'recording' }>

/** A recording runs or is about to: ending the app now would lose it. */
export function busyRecording({ status }: { readonly status: string }): boolean {
  return status === 'recording' || status === 'preparing'
}

const OFFER_STATUSES = ['call-detected', 'preparing', 'skipped', 'failed', 'needs-workspace'] as const
/** A state that has a card in the small windows. */
export type OfferState = Extract<RecorderState, { status: (typeof OFFER_STATUSES)[number] }>

export function isOfferState(state: { readonly status: string }): state is OfferState {
  return OFFER_STATUSES.some((status) => status === state.status)
}

/** The recording asks whether to go on, and neither the pill nor the notch has room for the question. */
export function mustAnswerInFullWindow({ stopsAt }: RecordingState): boolean {
  return stopsAt !== null
}
