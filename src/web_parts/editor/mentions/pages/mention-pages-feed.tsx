/*
 * Links the pages store to the server: it takes the settled query out, runs the search and puts
 * the answer back. It draws nothing.
 */
import { useEffect, useSyncExternalStore } from 'react'
import type { PageLinkTarget } from '../../../../bridge/markdown/page-links'
import { useOptionalWorkspaceQueryScope, useWorkspaceId } from '../../../runtime/query/workspace-query-provider'
import { pageLinkKey } from '../../names/page-link-names-store'
import type { MentionPagesStore } from './mention-pages-store'
import { useNewPageOffer } from './use-new-page-offer'
import { usePageSearch } from './use-page-search'

type Props = {
  readonly pages: MentionPagesStore
  /** The page being written: left out of the search, and the neighbour of a new page. */
  readonly exclude?: PageLinkTarget
  readonly excludeSlug?: string
}

/** Searches the store's settled query, and publishes the answer with the offer of a new page. */
export function MentionPagesFeed(props: Props) {
  const { pages } = props
  const query = useSyncExternalStore(pages.subscribe, pages.settledQuery)
  const canRead = useOptionalWorkspaceQueryScope() !== null
  useEffect(() => {
    // Without a workspace no search can run. A failure published for this query lets the menu say
    // so instead of searching on.
    if (query !== null && !canRead) pages.publish({ status: 'failed', query })
  }, [query, canRead, pages])
  // A component of its own, so that its hooks run only with a query and a workspace.
  return query !== null && canRead ? <SearchFeed {...props} query={query} /> : null
}

function SearchFeed({ pages, exclude, excludeSlug, query }: Props & { readonly query: string }) {
  // A string compares by value, so the scope's `current` stays equal from render to render, such
  // as "excludeSlug=notes".
  const current = new URLSearchParams({
    ...(exclude && { exclude: pageLinkKey(exclude) }),
    ...(excludeSlug && { excludeSlug }),
  }).toString()
  const scope = { workspaceId: useWorkspaceId(), current, opens: useSyncExternalStore(pages.subscribe, pages.opened) }
  const { data, error } = usePageSearch(scope, query)
  const newPage = useNewPageOffer({ ...scope, writtenIn: exclude && exclude.kind !== 'cortex' ? 'brief' : 'page' })

  useEffect(() => {
    // Data goes before an error, so pages already found stay. A change in `newPage` publishes them
    // again with the new offer.
    if (data) pages.publish({ status: 'ready', query, pages: data.pages, newPage })
    else if (error) pages.publish({ status: 'failed', query })
  }, [data, error, newPage, pages, query])
  return null
}
