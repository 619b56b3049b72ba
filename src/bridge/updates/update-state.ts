import type { RecorderState } from '../recorder/recorder-state'

export type ReadyUpdate = {
  readonly status: 'ready'
  readonly version: string
  /** The person closed the card of this version. */
  readonly dismissed: boolean
  /** The last restart didn't install it. */
  readonly installFailed: boolean
}

export type UpdateState =
  /** `unavailable`: this copy has no updater. `failed`: the last check failed or got no answer. */
  | { readonly status: 'unavailable' | 'checking' | 'up-to-date' | 'failed' }
  | { readonly status: 'downloading'; readonly version: string }
  | ReadyUpdate

export type RestartAnswer =
  { readonly status: 'restarting' } | { readonly status: 'refused'; readonly reason: 'not-ready' | 'call' }

/** What a restart would cut short: a recording, or a call that can still be recorded. */
export function updateWaitsFor(recorder: RecorderState): 'recording' | 'call' | null {
  switch (recorder.status) {
    case 'recording':
    case 'preparing':
      return 'recording'
    case 'call-detected':
    case 'needs-workspace':
      return 'call'
    case 'failed':
      return recorder.canRecord ? 'call' : null
    case 'skipped':
      return recorder.canRecord || recorder.notetaker?.canRecordAnyway ? 'call' : null
    default:
      return null
  }
}
