// The batches of tagging older calls, by workspace. They outlive the tags tab: a batch that is out, or one whose answer
// was lost and that the platform may still be applying, keeps every other run of that workspace from starting.
import { useEffect, useEffectEvent } from 'react'
import { TAG_OLDER_CALLS_LIMIT_MS } from '../../../bridge/calls/call-limits'
import type { OlderCursor } from '../../../bridge/calls/call-tags'
import { createListeners } from '../../../bridge/create-listeners'
import { settle, unanswered } from '../../shared/writes/settle'

const batches = new Map<string, 'out' | 'held'>()
const listeners = createListeners()

export const subscribeOlderBatches = listeners.add

export const olderBatchOf = (workspace: string | null) => (workspace === null ? null : (batches.get(workspace) ?? null))

/** Calls `onEnd` when a batch or a hold of the workspace is over, whichever tab sent it: calls may have new tags then. */
export function useOlderBatchEnd(workspace: string | null, onEnd: () => void) {
  const end = useEffectEvent(onEnd)
  useEffect(() => {
    let before = olderBatchOf(workspace)
    return subscribeOlderBatches(() => {
      const now = olderBatchOf(workspace)
      if (before !== null && now === null) end()
      before = now
    })
  }, [workspace])
}

export async function sendOlderBatch(workspace: string, after: OlderCursor | null) {
  const sentAt = performance.now()
  mark(workspace, 'out')
  const answer = await settle('call_tags.older_batch_failed', vemra.callTags.tagOlderCalls({ after }))
  mark(workspace, unanswered(answer) ? 'held' : null)
  if (unanswered(answer)) setTimeout(() => mark(workspace, null), sentAt + TAG_OLDER_CALLS_LIMIT_MS - performance.now())
  return answer
}

function mark(workspace: string, state: 'out' | 'held' | null) {
  if (state) batches.set(workspace, state)
  else batches.delete(workspace)
  listeners.notify()
}
