import type { AuthState } from '../../../bridge/account/auth-state'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import type { AuthService } from '../../backend/auth/auth-service'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { StateSource } from '../../backend/state-source'

const SIGN_IN_NEEDS_PERSON: readonly AuthState['status'][] = ['signed-out', 'mfa-required']
const RECORDER_NEEDS_PERSON: readonly RecorderState['status'][] = ['needs-permission', 'needs-workspace']
const RECORDER_SETTLING: readonly RecorderState['status'][] = ['off', 'starting']

type Deps = {
  readonly auth: Pick<AuthService, 'getState' | 'onStateChanged'>
  readonly recorder: StateSource<RecorderState>
  readonly openWindow: () => void
  readonly log: Log
}

/** After a start in the background: opens the main window, at most once, if the app can't work without the person. */
export function openWindowIfNeeded({ auth, recorder, openWindow, log }: Deps): () => void {
  const stops = [auth.onStateChanged(followAuth), recorder.onStateChanged(followRecorder)]
  let isFinished = false
  let isRecorderSettled = false
  /** Null until it is known: a start without a connection says nothing of the sign-in. */
  let signIn: AuthState['status'] | null = null

  function finish(status?: string) {
    if (isFinished) return
    isFinished = true
    for (const stop of stops) stop()
    if (!status) return
    log.info('login_attention.window_opened', { status })
    openWindow()
  }

  function followAuth({ status }: AuthState) {
    signIn = status === 'offline' ? null : status
    if (SIGN_IN_NEEDS_PERSON.includes(status)) finish(status)
    else finishIfSettled()
  }

  function finishIfSettled() {
    if (signIn !== null && (isRecorderSettled || signIn !== 'signed-in')) finish()
  }

  function followRecorder({ status }: RecorderState) {
    isRecorderSettled = !RECORDER_SETTLING.includes(status)
    if (RECORDER_NEEDS_PERSON.includes(status)) finish(status)
    else finishIfSettled()
  }

  // A computer that can't record has settled from the start, and must not hide that nobody is signed in.
  auth
    .getState()
    .then(followAuth, (error) => log.error('login_attention.auth_state_failed', { error: errorMessage(error) }))
  followRecorder(recorder.getState())
  return () => finish()
}
