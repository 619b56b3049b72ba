/*
 * Reduces the answers to a call list request to the few states a view has to draw. Only the ready
 * state carries a page, so callers must check the status first.
 */
import type { CallListAnswer, CallListPage } from '../../../../bridge/calls/call-list'

export type CallsListState =
  | { readonly status: 'ready'; readonly page: CallListPage }
  | { readonly status: 'loading' | 'failed' | 'needs-workspace' | 'hidden' }

/** Maps a response to the list's state. "rejected" means that the bridge call itself failed. */
export function viewOf(
  answer: CallListAnswer | { readonly status: 'rejected' },
  canPickWorkspace: boolean,
): CallsListState {
  switch (answer.status) {
    case 'ok':
      return { status: 'ready', page: answer.page }
    case 'needs-workspace':
    case 'forbidden':
    case 'workspace-archived':
      return { status: canPickWorkspace ? 'needs-workspace' : 'failed' }
    case 'calls-off':
    case 'not-configured':
    case 'signed-out':
      return { status: 'hidden' }
    // Takes in a rejected bridge call, an unavailable platform and any status not listed above.
    default:
      return { status: 'failed' }
  }
}
