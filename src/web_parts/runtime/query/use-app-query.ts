/*
 * Binds React Query to the workspace scope in context, so each hook here works on that workspace's
 * client instead of one the caller picks. Reads and prefetches check the key against the
 * workspace, then look up its family's timing rule, then call the library; the family's times
 * overwrite the caller's. Mutations and the cache handle share the same scope but take no family
 * rule.
 */
import {
  type FetchQueryOptions,
  type QueryFunction,
  type UseMutationOptions,
  type UseQueryOptions,
  useMutation,
  useQuery,
} from '@tanstack/react-query'
import { useCallback, useMemo } from 'react'
import { type AppQueryCache, createAppQueryCache } from './create-app-query-cache'
import { familyRuleFor } from './query-families'
import { assertKeyInWorkspace, type WorkspaceKey } from './query-keys'
import { useOptionalWorkspaceQueryScope, useWorkspaceQueryScope } from './workspace-query-provider'

/** The key's family decides these, never the caller. */
type FamilyOption = 'staleTime' | 'gcTime' | 'refetchOnWindowFocus'

/**
 * Leaving these options out makes passing one a type error, and the hook also writes its own
 * values after the spread.
 */
type AppQueryOptions<Answer, Data> = Omit<UseQueryOptions<Answer, Error, Data, WorkspaceKey>, FamilyOption> & {
  /** While this is true, a return to the window doesn't read again. */
  readonly holdOnTabReturn?: () => boolean
}
type PrefetchOptions<Answer> = Omit<
  FetchQueryOptions<Answer, Error, Answer, WorkspaceKey>,
  FamilyOption | 'queryKey' | 'queryFn'
>

/** A read whose answer is kept in the workspace's cache. */
export function useAppQuery<Answer, Data = Answer>({ holdOnTabReturn, ...options }: AppQueryOptions<Answer, Data>) {
  const { client, workspaceId } = useWorkspaceQueryScope('useAppQuery')
  // Checked in render, before the key reaches the client.
  assertKeyInWorkspace(options.queryKey, workspaceId)
  const { freshFor, keepFor, tabReturn } = familyRuleFor(options.queryKey, 'useAppQuery')
  return useQuery(
    {
      ...options,
      staleTime: freshFor,
      gcTime: keepFor,
      // True only allows the read: the library still skips an answer younger than `freshFor`. A
      // query in error stays as it is on return.
      refetchOnWindowFocus: ({ state }) => tabReturn !== 'never' && state.status !== 'error' && !holdOnTabReturn?.(),
    },
    client,
  )
}

/** Gives a function that fills the cache ahead of a read. */
export function useAppPrefetch() {
  const { client, workspaceId } = useWorkspaceQueryScope('useAppPrefetch')
  return useCallback(
    <Answer>(key: WorkspaceKey, queryFn: QueryFunction<Answer, WorkspaceKey>, options?: PrefetchOptions<Answer>) => {
      assertKeyInWorkspace(key, workspaceId)
      const { freshFor, keepFor } = familyRuleFor(key, 'useAppPrefetch')
      // `prefetchQuery` swallows a failed read, so the promise doesn't reject for it.
      return client.prefetchQuery({ ...options, queryKey: key, queryFn, staleTime: freshFor, gcTime: keepFor })
    },
    [client, workspaceId],
  )
}

export function useAppMutation<Answer, Variables = void, Context = unknown>(
  options: UseMutationOptions<Answer, Error, Variables, Context>,
) {
  const { client, workspaceId } = useWorkspaceQueryScope('useAppMutation')
  // A mutation without a key has nothing to check.
  if (options.mutationKey) assertKeyInWorkspace(options.mutationKey, workspaceId)
  return useMutation(options, client)
}

export function useAppQueryCache(): AppQueryCache {
  const { client, workspaceId } = useWorkspaceQueryScope('useAppQueryCache')
  return useMemo(() => createAppQueryCache(client, workspaceId), [client, workspaceId])
}

/** For code that also runs where there is no cache. */
export function useOptionalAppQueryCache(): AppQueryCache | null {
  const scope = useOptionalWorkspaceQueryScope()
  // The provider memoizes its scope, so the handle stays the same between renders; without a
  // provider this gives null instead of throwing.
  return useMemo(() => scope && createAppQueryCache(scope.client, scope.workspaceId), [scope])
}
