/*
 * Picks the sentence that tells a signed-out person what happened to the call being recorded, and
 * shows it if there is one.
 */
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { SIGN_OUT_COPY } from '../../../bridge/recorder/sign-out-copy'
import type { RemoteStateView } from '../reads/use-remote-state'

export function signOutLine(view: RemoteStateView<RecorderState>): string | null {
  // Once the recording is stopping, the line that it was kept is dropped.
  if (view.status === 'recording') return view.signedOut && !view.stopping ? SIGN_OUT_COPY.kept : null
  // Loading and error views end here too, so nothing is said before the state is known.
  if (view.status !== 'off' || !view.signedOutDuring) return null
  return view.signedOutDuring === 'kept' ? SIGN_OUT_COPY.keptEnded : SIGN_OUT_COPY.stopped
}

/** What became of the call that was being recorded when the person was signed out. */
export function SignOutNote({ recorder }: { recorder: RemoteStateView<RecorderState> }) {
  const line = signOutLine(recorder)
  return line && <output className="block rounded-card bg-subtle px-4 py-3 text-secondary">{line}</output>
}
