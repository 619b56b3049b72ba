import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react'
import { setWorkWorkspace, startWorkSession } from '../unsent/begin-work'
import { useWorkspaces, type WorkspacesView, workspaceToRead } from '../workspace/use-workspaces'
import { createKeptRegistry, type KeptStore } from './create-kept-registry'

export type KeptPages = {
  readonly userId: string
  readonly workspaces: WorkspacesView
  /** The person's store or slot for this factory. Define the factory once, at module level. */
  readonly of: ReturnType<typeof createKeptRegistry>['of']
}

const KeptPagesContext = createContext<KeptPages | null>(null)

/** Null outside the signed-in window. */
export const useKeptPages = () => useContext(KeptPagesContext)

/** The person's store or slot made by `make`, with the workspace to read for. Spread it into `useKeptRead`. */
export function useKeptStore<Store extends KeptStore>(make: () => Store) {
  const kept = useKeptPages()
  return { store: kept?.of(make) ?? null, workspace: kept && workspaceToRead(kept.workspaces) }
}

/** Caches what screens have read, for one person and one workspace. Another person starts with an empty cache. */
export function KeptPagesProvider({ userId, children }: { userId: string; children: ReactNode }) {
  return (
    <KeptPagesScope key={userId} userId={userId}>
      {children}
    </KeptPagesScope>
  )
}

function KeptPagesScope({ userId, children }: { userId: string; children: ReactNode }) {
  const workspaces = useWorkspaces()
  const workspace = workspaceToRead(workspaces)
  const [registry] = useState(createKeptRegistry)
  const chosen = workspaces.status === 'ready' ? workspaces.chosen : null
  useLayoutEffect(startWorkSession, [])
  useLayoutEffect(() => setWorkWorkspace(chosen), [chosen])
  // Before the effects of the screens inside, which read for this workspace.
  useLayoutEffect(() => {
    if (workspace !== null) registry.keepOnly(workspace)
  }, [registry, workspace])
  return <KeptPagesContext value={{ userId, workspaces, of: registry.of }}>{children}</KeptPagesContext>
}
