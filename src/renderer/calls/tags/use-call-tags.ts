/*
 * Reads the workspace's tags and turns the outcome into a view to draw, with one `reload` shared
 * by the caller, the end of an older batch and the hook for changed calls.
 */
import { useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import { useRead } from '../../shared/reads/use-read'
import { useWorkspaces, workspaceToRead } from '../../shared/workspace/use-workspaces'
import { REJECTED, type Rejected } from '../../shared/writes/settle'
import { useRereadCalls } from '../call-changes'
import { refusedView } from '../library/reads/refused-view'
import { useOlderBatchEnd } from './older-batches'

type Answer = Awaited<ReturnType<DesktopApi['callTags']['list']>> | Rejected

/** While a read is out, and after it failed, the last table stays on screen. A refusal takes it away. */
const KEEPS_TABLE = new Set(['loading', 'rejected', 'unavailable', 'not-provisioned'])

/** The workspace's tags, with their counts. */
export function useCallTags() {
  const workspaces = useWorkspaces()
  const { state, retry: reload } = useRead<Answer>({
    key: 'tags',
    read: () => vemra.callTags.list(),
    rejected: REJECTED,
    logName: 'call_tags.list_failed',
  })
  useOlderBatchEnd(workspaceToRead(workspaces), reload)
  useRereadCalls(reload)

  const [held, setHeld] = useState<Extract<Answer, { status: 'ok' }> | null>(null)
  // Any other status gives null, which empties `held` too, so a refused table can't come back
  // during the next load.
  const read = state.status === 'ok' ? state : KEEPS_TABLE.has(state.status) ? held : null
  // Set while rendering: React renders again at once, and by then both are equal, so it doesn't
  // loop.
  if (read !== held) setHeld(read)

  const pending = state.status === 'loading'
  // A load over a kept table stays `ready` and shows up just in `pending`.
  const view = read
    ? ({ status: 'ready', read, pending } as const)
    : ({ status: pending ? 'loading' : refusedView(state.status, workspaces) } as const)
  return { view, reload }
}
