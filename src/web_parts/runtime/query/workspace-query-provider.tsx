import { focusManager, QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react'
import { subscribeWake } from '../../../renderer/shared/reads/subscribe-wake'

const APP_QUERY_STALE_TIME_MS = 30_000

type Scope = { readonly workspaceId: string; readonly client: QueryClient }
type ProviderProps = { readonly workspaceId: string; readonly children: ReactNode }

const ScopeContext = createContext<Scope | null>(null)
const liveScopeCounts = new WeakMap<QueryClient, number>()
const releasedClients = new WeakSet<QueryClient>()

// The library's own listener waits for the page to become visible, which misses a return from another app.
focusManager.setEventListener((onReturn) => subscribeWake(() => onReturn()))

/**
 * Gives a web part a cache of its own for one workspace. Another workspace remounts the children on an empty cache.
 * Hosts pass the key of `useInboxScope`, since the workspace's id is empty for somebody who has only one.
 */
export function WorkspaceQueryProvider({ workspaceId, children }: ProviderProps) {
  if (typeof workspaceId !== 'string' || workspaceId === '') {
    throw new Error(
      'WorkspaceQueryProvider needs the active workspaceId — the cache is fenced to one workspace (VEM-8729)',
    )
  }
  return (
    <ClientRoot key={workspaceId} workspaceId={workspaceId}>
      {children}
    </ClientRoot>
  )
}

function ClientRoot(props: ProviderProps) {
  const [client] = useState(createAppQueryClient)
  return <WorkspaceQueryScope client={client} {...props} />
}

export function createAppQueryClient(): QueryClient {
  return new QueryClient({
    defaultOptions: {
      queries: {
        staleTime: APP_QUERY_STALE_TIME_MS,
        retry: false,
        refetchOnWindowFocus: false,
        refetchOnReconnect: false,
      },
      mutations: { retry: false },
    },
  })
}

/** The provider for a client that the caller holds. The client is cleared when its last scope unmounts. */
export function WorkspaceQueryScope({ workspaceId, client, children }: Scope & ProviderProps) {
  const scope = useMemo(() => ({ workspaceId, client }), [workspaceId, client])
  useReleaseOnUnmount(client)
  return (
    <ScopeContext value={scope}>
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    </ScopeContext>
  )
}

function useReleaseOnUnmount(client: QueryClient) {
  useEffect(() => {
    liveScopeCounts.set(client, (liveScopeCounts.get(client) ?? 0) + 1)
    releasedClients.delete(client)
    return () => {
      liveScopeCounts.set(client, (liveScopeCounts.get(client) ?? 1) - 1)
      // Deferred, so that a remount within the same task keeps the cache.
      queueMicrotask(() => {
        if (liveScopeCounts.get(client)) return
        liveScopeCounts.delete(client)
        releasedClients.add(client)
        client.clear()
      })
    }
  }, [client])
}

export function isClientReleased(client: QueryClient): boolean {
  return releasedClients.has(client)
}

export function useOptionalWorkspaceQueryScope(): Scope | null {
  return useContext(ScopeContext)
}

export function useWorkspaceQueryScope(hookName: string): Scope {
  const scope = useOptionalWorkspaceQueryScope()
  if (!scope) {
    throw new Error(`${hookName} must be used inside <WorkspaceQueryProvider> (src/lib/query/provider, VEM-8729)`)
  }
  return scope
}

export function useWorkspaceId(): string {
  return useWorkspaceQueryScope('useWorkspaceId').workspaceId
}
