import { useEffect, useRef } from 'react'
import type { Workspace } from '../../bridge/account/workspace-choice'
import { toastsFromHere } from '../shared/overlays/toast-list'
import { useKeptPages } from '../shared/reads/kept-pages'

const closed = (name: string) => `“${name}” was closed, or you were removed from it.`

/** Nobody can un-choose a workspace. When the choice goes, the platform shows another one, which must not pass for it. */
export function useClosedWorkspaceNote() {
  const workspaces = useKeptPages()?.workspaces
  const chosen = workspaces?.status === 'ready' ? workspaces.chosen : undefined
  const before = useRef<Workspace | null>(null)
  useEffect(() => {
    if (chosen === undefined) return
    if (before.current && !chosen) toastsFromHere().showToast({ message: closed(before.current.name), tone: 'error' })
    before.current = chosen
  }, [chosen])
}
