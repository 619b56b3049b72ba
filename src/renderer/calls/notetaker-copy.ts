import type { RecorderLiveState } from '../../bridge/calls/call-values'

/** The notetaker's status labels, shared by a call's card and its page. */
export const RECORDER_LIVE_LINES: { readonly [State in RecorderLiveState]?: string } = {
  joining: 'Notetaker is joining…',
  waiting: 'Waiting to be let in',
  recording: 'Recording',
  paused: 'Recording paused',
  processing: 'Writing notes…',
}

type JoinFailure =
  'not_admitted' | 'removed' | 'meeting_not_started' | 'meeting_ended' | 'meeting_not_found' | 'sign_in_required'

/** Why the notetaker never got in, short enough for a card. A newer server may send other reasons. */
export const JOIN_FAILURE_LINES: Partial<Record<string, string>> = {
  not_admitted: 'Notetaker kept out',
  removed: 'Notetaker sent out',
  meeting_not_started: 'Never started',
  meeting_ended: 'Notetaker too late',
  meeting_not_found: 'Wrong meeting link',
  sign_in_required: 'Signed-in guests only',
} satisfies Record<JoinFailure, string>

/** The same reasons, worded to follow "The notetaker didn't get in". */
export const JOIN_FAILURE_REASONS: Partial<Record<string, string>> = {
  not_admitted: 'nobody let it in',
  removed: 'it was asked to leave',
  meeting_not_started: 'the meeting never started',
  meeting_ended: 'the meeting was over',
  meeting_not_found: "the meeting's link didn't work",
  sign_in_required: 'the meeting is open to signed-in guests only',
} satisfies Record<JoinFailure, string>
