import type { InvalidateQueryFilters, Query, QueryClient } from '@tanstack/react-query'
import { assertKeyInWorkspace, type WorkspaceKey } from './query-keys'
import { isClientReleased } from './workspace-query-provider'

export type AppQueryCache = ReturnType<typeof createAppQueryCache>

/** Direct access to one workspace's cache. Every operation throws for a key of another workspace. */
export function createAppQueryCache(client: QueryClient, workspaceId: string) {
  function fenced(key: WorkspaceKey): WorkspaceKey {
    assertKeyInWorkspace(key, workspaceId)
    return key
  }
  const queriesUnder = (key: WorkspaceKey) => client.getQueryCache().findAll({ queryKey: fenced(key) })

  return {
    workspaceId,

    /** Code that runs after its web part has unmounted asks this before it touches the cache. */
    isReleased: () => isClientReleased(client),

    getQueryData: <Data>(key: WorkspaceKey) => client.getQueryData<Data>(fenced(key)),

    getQueryState(key: WorkspaceKey) {
      const state = client.getQueryState(fenced(key))
      return state && { dataUpdatedAt: state.dataUpdatedAt, isInvalidated: state.isInvalidated }
    },

    getFetchState(key: WorkspaceKey) {
      const state = client.getQueryState(fenced(key))
      return state && { status: state.status, fetchStatus: state.fetchStatus }
    },

    setQueryData<Data>(key: WorkspaceKey, data: Data, options?: { readonly updatedAt?: number }): void {
      client.setQueryData<Data>(fenced(key), data, options)
    },

    entriesUnder: (key: WorkspaceKey) =>
      queriesUnder(key)
        .filter(({ state }) => state.data !== undefined)
        .map(({ queryKey, state }) => ({ queryKey, data: state.data, dataUpdatedAt: state.dataUpdatedAt })),

    removeQueries: (key: WorkspaceKey) => client.removeQueries({ queryKey: fenced(key) }),

    cancelQueries: (key: WorkspaceKey) => client.cancelQueries({ queryKey: fenced(key) }),

    /** With `refetchType: 'none'` the entries are only marked as stale. */
    invalidateQueries: (key: WorkspaceKey, options?: Pick<InvalidateQueryFilters, 'refetchType'>) =>
      client.invalidateQueries({ queryKey: fenced(key), refetchType: options?.refetchType }),

    /** Trims a group to its `count` newest entries. Entries on screen always stay, and count first. */
    keepOnly(key: WorkspaceKey, count: number): void {
      const queries = queriesUnder(key)
      if (!Number.isInteger(count) || count < 0) {
        throw new Error(`keepOnly: count must be a whole number of zero or more, got ${count} (VEM-8824)`)
      }
      const unshown = queries.filter((query) => query.getObserversCount() === 0)
      const room = Math.max(0, count - (queries.length - unshown.length))
      const newestFirst = unshown.toSorted((a, b) => answeredAt(b) - answeredAt(a))
      for (const query of newestFirst.slice(room)) client.getQueryCache().remove(query)
    },
  }
}

/** An answer that is on its way is the newest of all; an entry that has none and awaits none is the oldest. */
function answeredAt({ state }: Query): number {
  if (state.data !== undefined) return state.dataUpdatedAt
  return state.fetchStatus === 'fetching' ? Number.MAX_SAFE_INTEGER : -1
}
