import { useState } from 'react'
import type { CallDeletions } from '../use-call-deletions'

export type RecordingDeletion = ReturnType<typeof useDeleteRecording>

/** One call's deletion as its page sees it. The deletion itself belongs to the calls area, and outlives the page. */
export function useDeleteRecording(callId: string, title: string, deletions: CallDeletions) {
  const [asking, setAsking] = useState(false)
  const busy = deletions.deleting.has(callId)
  return {
    asking,
    busy,
    message: deletions.pageMessages.get(callId) ?? null,
    ask() {
      if (busy) return
      deletions.clearPageMessage(callId)
      setAsking(true)
    },
    cancel: () => setAsking(false),
    confirm() {
      setAsking(false)
      deletions.start(callId, title)
    },
  }
}
