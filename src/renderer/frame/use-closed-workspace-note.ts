import { useEffect } from 'react'
import { toastsFromHere } from '../shared/overlays/toast-list'
import { useKeptPages } from '../shared/reads/kept-pages'
import { useWindowReturn } from '../shared/reads/use-window-return'
import { WORKSPACE_COPY } from '../shared/workspace/workspace-copy'

const NEXT_COPY = { choose: 'Choose another workspace to go on.' }

/** Says that the chosen workspace was closed: when it happens, and at each start until another one is chosen. */
export function useClosedWorkspaceNote() {
  const workspaces = useKeptPages()?.workspaces
  const choice = workspaces?.status === 'ready' ? workspaces : null
  const lostName = choice?.lost?.name
  const canChoose = Boolean(choice?.options.length)
  // Somebody may have let them in again meanwhile, or into another one.
  useWindowReturn(() => {
    if (!choice?.chosen && !choice?.lost) return // Who has a single workspace never chooses.
    vemra.workspace.readAgain().catch((error) => console.warn('workspace.not_read', error))
  })
  useEffect(() => {
    if (lostName === undefined) return
    const next = canChoose ? NEXT_COPY.choose : WORKSPACE_COPY.signInAgain
    const { showToast, dismissToast } = toastsFromHere()
    const id = showToast({ message: `${WORKSPACE_COPY.closed(lostName)} ${next}`, tone: 'error' })
    return () => dismissToast(id) // They have chosen, or were let in again.
  }, [lostName, canChoose])
}
