import { useEffect, useEffectEvent } from 'react'
import { queryKeys } from '../../../runtime/query/query-keys'
import { useAppQuery } from '../../../runtime/query/use-app-query'
import { readPages } from './page-requests'

export type PageSearchScope = {
  readonly workspaceId: string
  /** The page being written, as `readPages` takes it. */
  readonly current: string
  /** How often the menu has opened. */
  readonly opens: number
}

/** The answer for one query. A stale one is read again when the menu opens, so that it shows pages made since. */
export function usePageSearch({ workspaceId, current, opens }: PageSearchScope, query: string, enabled = true) {
  const search = useAppQuery({
    queryKey: queryKeys.pageLinks.search(workspaceId, current, query),
    queryFn: ({ signal }) => readPages(workspaceId, query, current, signal),
    enabled,
    // Offline, a paused read would look like a search that never ends.
    networkMode: 'always',
  })

  const refreshIfStale = useEffectEvent(() => {
    if (enabled && search.isStale) void search.refetch({ cancelRefetch: false })
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening.
  useEffect(() => refreshIfStale(), [opens])

  return search
}
