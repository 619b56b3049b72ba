import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react'
import { useWorkspaces, type WorkspacesView, workspaceToRead } from '../workspace/use-workspaces'
import { createKeptShelf } from './create-kept-shelf'

export type KeptPages = {
  readonly workspaces: WorkspacesView
  /** The person's own store or slot of this kind. An area names its maker once, outside its components. */
  readonly of: ReturnType<typeof createKeptShelf>['of']
}

const KeptPagesContext = createContext<KeptPages | null>(null)

/** Null outside the signed-in window. */
export const useKeptPages = () => useContext(KeptPagesContext)

/** What screens have read stays at hand for one person and one workspace. Another person starts with nothing. */
export function KeptPagesProvider({ userId, children }: { userId: string; children: ReactNode }) {
  return <PersonsPages key={userId}>{children}</PersonsPages>
}

function PersonsPages({ children }: { children: ReactNode }) {
  const workspaces = useWorkspaces()
  const workspace = workspaceToRead(workspaces)
  const [shelf] = useState(createKeptShelf)
  // Before the effects of the screens inside, which read for this workspace.
  useLayoutEffect(() => {
    if (workspace !== null) shelf.keepOnly(workspace)
  }, [shelf, workspace])
  return <KeptPagesContext value={{ workspaces, of: shelf.of }}>{children}</KeptPagesContext>
}
