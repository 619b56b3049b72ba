import { createContext, useLayoutEffect, useRef, useState } from 'react'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { useIsMounted } from '../../shared/use-is-mounted'
import { deleteRecording, OUTCOME_MESSAGE } from './delete-recording'

/** The calls area's state, and its callbacks for a finished deletion. */
export type DeletionWiring = {
  readonly workspaceId: () => string | null
  readonly onCallChanged: () => void
  /** Whether the call's page is the one shown now. */
  readonly isOpen: (callId: string) => boolean
  readonly onDeletedWhileOpen: (callId: string) => void
  /** The call's page isn't shown any more. */
  readonly onDeleted: (title: string) => void
  readonly onGoneAfterLeaving: (callId: string) => void
}
export type CallDeletions = ReturnType<typeof useCallDeletions>

/** Provides the area's deletions to the call pages that it opens. */
export const CallDeletionsContext = createContext<CallDeletions | null>(null)

/**
 * Call deletions. They continue after the call's page has closed, and after the area was left. A failure shows on the
 * call's page, or else in a note that names the call.
 */
export function useCallDeletions(wiring: DeletionWiring) {
  const [deleting, setDeleting] = useState<ReadonlySet<string>>(new Set())
  const [pageMessages, setPageMessages] = useState<ReadonlyMap<string, string>>(new Map())
  const inFlight = useRef(new Set<string>())
  const wired = useRef(wiring)
  const isMounted = useIsMounted()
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

  async function run(callId: string, title: string) {
    const say = lateNoteFromHere()
    mark(callId, true)
    setPageMessage(callId, null)
    const workspace = wired.current.workspaceId()
    const workspaceIsSame = () => wired.current.workspaceId() === workspace
    const outcome = await deleteRecording(callId, workspaceIsSame)
    mark(callId, false)

    const area = wired.current
    const isHere = isMounted.current && workspaceIsSame()
    const isOpen = isHere && area.isOpen(callId)
    const isGone = outcome === 'deleted' || outcome === 'not-found'
    if (outcome !== 'failed') area.onCallChanged()
    if (isHere && !isOpen && isGone) area.onGoneAfterLeaving(callId)
    if (outcome !== 'deleted') {
      if (isOpen) setPageMessage(callId, OUTCOME_MESSAGE[outcome])
      else say(withSubject(OUTCOME_MESSAGE[outcome], title))
    } else if (isOpen) area.onDeletedWhileOpen(callId)
    else if (isHere) area.onDeleted(title)
  }

  return {
    deleting,
    /** The message that a call page shows about its last deletion. */
    pageMessages,
    start(callId: string, title: string) {
      if (!inFlight.current.has(callId)) void run(callId, title)
    },
    clearPageMessage: (callId: string) => setPageMessage(callId, null),
  }
}
