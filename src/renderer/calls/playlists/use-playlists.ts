/*
 * Reads the playlists and turns the newest answer and the last list held into a single view for
 * the screen.
 */
import type { PlaylistSummary } from '../../../bridge/calls/playlist'
import { useWorkspaces } from '../../shared/workspace/use-workspaces'
import { useRereadCalls } from '../call-changes'
import { refusedView } from '../library/reads/refused-view'
import { useHeldRead } from '../use-held-read'

export type PlaylistsView =
  | { readonly status: 'loading' | 'failed' | 'needs-workspace' | 'hidden' }
  | { readonly status: 'ready'; readonly playlists: readonly PlaylistSummary[]; readonly pending: boolean }

/** The workspace's playlists. The last list stays on screen while a newer read is out. */
export function usePlaylists() {
  const workspaces = useWorkspaces()
  const { answer, held, reload } = useHeldRead('playlists.list_failed', () => vemra.playlists.list())
  useRereadCalls(reload)
  const reading = answer.status === 'loading'

  function viewOf(): PlaylistsView {
    // Comes before the look at `held`, so a refused reread takes the old list off the screen.
    // While a read is out this is skipped, and the held list shows with `pending` set.
    if (!reading && answer.status !== 'ok') return { status: refusedView(answer.status, workspaces) }
    return held ? { status: 'ready', playlists: held.answer.playlists, pending: reading } : { status: 'loading' }
  }
  return { view: viewOf(), reload, reading, readsLanded: held?.readsLanded ?? 0 }
}
