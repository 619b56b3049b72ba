import type { RecorderLiveState } from '../../bridge/calls/call-values'

/** Where the notetaker is, in the same words on a call's card and on its page. */
export const RECORDER_LIVE_LINES: { readonly [State in RecorderLiveState]?: string } = {
  joining: 'Notetaker is joining…',
  waiting: 'Waiting to be let in',
  recording: 'Recording',
  paused: 'Recording paused',
  processing: 'Writing notes…',
}

type JoinFailure =
  'not_admitted' | 'removed' | 'meeting_not_started' | 'meeting_ended' | 'meeting_not_found' | 'sign_in_required'

/** Why the notetaker never got in, as short as a card needs it. A newer server may know other reasons. */
export const JOIN_FAILURE_LINES: Partial<Record<string, string>> = {
  not_admitted: 'Notetaker kept out',
  removed: 'Notetaker sent out',
  meeting_not_started: 'Never started',
  meeting_ended: 'Notetaker too late',
  meeting_not_found: 'Wrong meeting link',
  sign_in_required: 'Signed-in guests only',
} satisfies Record<JoinFailure, string>

/** The same reasons, as the page goes on after "The notetaker didn't get in". */
export const JOIN_FAILURE_REASONS: Partial<Record<string, string>> = {
  not_admitted: 'nobody let it in',
  removed: 'it was asked to leave',
  meeting_not_started: 'the meeting never started',
  meeting_ended: 'the meeting was over',
  meeting_not_found: "the meeting's link didn't work",
  sign_in_required: 'the meeting is open to signed-in guests only',
} satisfies Record<JoinFailure, string>
