import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react'
import { useWorkspaces, type WorkspacesView, workspaceToRead } from '../workspace/use-workspaces'
import { createKeptRegistry, type KeptStore } from './create-kept-registry'

export type KeptPages = {
  readonly workspaces: WorkspacesView
  /** The person's own store or slot of this kind. An area names its maker once, outside its components. */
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

/** What screens have read stays at hand for one person and one workspace. Another person starts with nothing. */
export function KeptPagesProvider({ userId, children }: { userId: string; children: ReactNode }) {
  return <PersonsPages key={userId}>{children}</PersonsPages>
}

function PersonsPages({ children }: { children: ReactNode }) {
  const workspaces = useWorkspaces()
  const workspace = workspaceToRead(workspaces)
  const [registry] = useState(createKeptRegistry)
  // Before the effects of the screens inside, which read for this workspace.
  useLayoutEffect(() => {
    if (workspace !== null) registry.keepOnly(workspace)
  }, [registry, workspace])
  return <KeptPagesContext value={{ workspaces, of: registry.of }}>{children}</KeptPagesContext>
}
