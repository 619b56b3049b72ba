/*
 * Listens to the recorder and shows a system notice when a signed-out recording goes on or was
 * stopped. Each new state is judged against the one before it and against the meeting already told
 * about, so states that repeat the same fact stay silent.
 */
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { SIGN_OUT_COPY } from '../../bridge/recorder/sign-out-copy'
import type { Log } from '../backend/logger'
import type { Recorder } from './machine/create-recorder'

type Notice = { readonly onClick: (listener: () => void) => void; readonly show: () => void }
type Deps = {
  readonly recorder: Pick<Recorder, 'getState' | 'onStateChanged'>
  readonly notices: { readonly isSupported: () => boolean; readonly create: (text: string) => Notice }
  readonly openMainWindow: () => void
  readonly log: Log
}

/** Tells the person what became of a recording when the sign-in ended, even if no window is open. */
export function followSignOutNotices({ recorder, notices, openMainWindow, log }: Deps) {
  let previous = recorder.getState()
  // Outlasts a stop that is being tried: keptMeetingId gives null while stopping, so a comparison
  // with the previous state alone would announce the same recording again after a failed stop. It
  // is cleared once the sign-in is back or the recording is over.
  let toldMeetingId: string | null = null

  recorder.onStateChanged((next) => {
    const text = signOutNotice(previous, next, toldMeetingId)
    previous = next
    if (next.status !== 'recording' || !next.signedOut) toldMeetingId = null
    else if (text) toldMeetingId = next.meeting.id
    if (!text) return
    if (!notices.isSupported()) return log.warn('recorder.sign_out_notice_unsupported')

    const notice = notices.create(text)
    notice.onClick(openMainWindow)
    notice.show()
  })
}

function signOutNotice(previous: RecorderState, next: RecorderState, toldMeetingId: string | null): string | null {
  const keptId = keptMeetingId(next)
  // The comparison with the previous state also covers a recording that was already kept when the
  // listener was added.
  if (keptId !== null) return keptId === toldMeetingId || keptId === keptMeetingId(previous) ? null : SIGN_OUT_COPY.kept
  return wasStopped(next) && !wasStopped(previous) ? SIGN_OUT_COPY.stopped : null
}

function keptMeetingId(state: RecorderState): string | null {
  return state.status === 'recording' && state.signedOut && !state.stopping ? state.meeting.id : null
}

function wasStopped(state: RecorderState): boolean {
  return state.status === 'off' && state.signedOutDuring === 'stopped'
}
