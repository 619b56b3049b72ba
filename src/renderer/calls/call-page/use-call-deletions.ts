import { createContext, useLayoutEffect, useRef, useState } from 'react'
import { DELETE_RECORDING_COPY, deleteRecording, OUTCOME_MESSAGE } from './delete-recording'

/** The calls area's state, and its callbacks for a finished deletion. */
export type DeletionWiring = {
  readonly workspaceId: () => string | null
  readonly onCallChanged: () => void
  /** Whether the call's page is the one shown now. */
  readonly isOpen: (callId: string) => boolean
  readonly onDeletedWhileOpen: (callId: string) => void
  readonly onAnswerAfterLeaving: (text: string, tone: 'status' | 'alert') => void
  readonly onGoneAfterLeaving: (callId: string) => void
}
export type CallDeletions = ReturnType<typeof useCallDeletions>

/** Provides the area's deletions to the call pages that it opens. */
export const CallDeletionsContext = createContext<CallDeletions | null>(null)

/** Call deletions. They continue after the call page closes, and then report to the calls area. */
export function useCallDeletions(wiring: DeletionWiring) {
  const [deleting, setDeleting] = useState<ReadonlySet<string>>(new Set())
  const [pageMessages, setPageMessages] = useState<ReadonlyMap<string, string>>(new Map())
  const inFlight = useRef(new Set<string>())
  const wired = useRef(wiring)
  useLayoutEffect(() => {
    wired.current = wiring
  })

  function mark(callId: string, isDeleting: boolean) {
    if (isDeleting) inFlight.current.add(callId)
    else inFlight.current.delete(callId)
    setDeleting(new Set(inFlight.current))
  }

  function setPageMessage(callId: string, text: string | null) {
    setPageMessages((shown) => {
      if (text === null && !shown.has(callId)) return shown
      const next = new Map(shown)
      if (text === null) next.delete(callId)
      else next.set(callId, text)
      return next
    })
  }

  async function run(callId: string) {
    mark(callId, true)
    setPageMessage(callId, null)
    const workspace = wired.current.workspaceId()
    const workspaceIsSame = () => wired.current.workspaceId() === workspace
    const outcome = await deleteRecording(callId, workspaceIsSame)
    mark(callId, false)

    const area = wired.current
    if (outcome !== 'failed') area.onCallChanged()
    if (!workspaceIsSame()) return
    const isOpen = area.isOpen(callId)
    if (!isOpen && (outcome === 'deleted' || outcome === 'not-found')) area.onGoneAfterLeaving(callId)
    if (outcome !== 'deleted') {
      if (isOpen) setPageMessage(callId, OUTCOME_MESSAGE[outcome])
      else area.onAnswerAfterLeaving(OUTCOME_MESSAGE[outcome], 'alert')
    } else if (isOpen) area.onDeletedWhileOpen(callId)
    else area.onAnswerAfterLeaving(DELETE_RECORDING_COPY.deleted, 'status')
  }

  return {
    deleting,
    /** The message that a call page shows about its last deletion. */
    pageMessages,
    start(callId: string) {
      if (!inFlight.current.has(callId)) void run(callId)
    },
    clearPageMessage: (callId: string) => setPageMessage(callId, null),
  }
}
