/*
 * Fetches the names of linked pages and hands them to the names store. The feed follows the
 * store's list of batches and mounts one component without output for each; its query posts the
 * batch's keys, and its effect publishes the names that come back. The batch string serves as
 * React key, as part of the query key and as source of the targets, so its format must stay the
 * one that the store writes.
 */
import { useEffect, useSyncExternalStore } from 'react'
import { z } from 'zod'
import { createLogger } from '../../runtime/failures/create-logger'
import { isAbortError, RequestFailure } from '../../runtime/failures/request-failure'
import { queryKeys } from '../../runtime/query/query-keys'
import { useAppQuery } from '../../runtime/query/use-app-query'
import { useOptionalWorkspaceQueryScope, useWorkspaceId } from '../../runtime/query/workspace-query-provider'
import { isWorkspaceChangedRead, workspaceStampedPath } from '../../runtime/query/workspace-stamp'
import { webFetch } from '../../runtime/relay/web-fetch'
import { PageLinkNameSchema, type PageLinkNamesStore } from './page-link-names-store'

const PAGE_LINK_NAMES_PATH = '/api/doc-page-links'
const PageLinkNamesResponseSchema = z.object({ names: z.record(z.string(), PageLinkNameSchema) })

const log = createLogger('page-links')

/** Reads the names that the store's chips want. Without a workspace's cache, the chips keep their plain words. */
export function PageLinkNamesFeed({ names }: { names: PageLinkNamesStore }) {
  const batches = useSyncExternalStore(names.subscribe, names.batches)
  // `NamesBatch` needs a workspace id, so it mounts only within a scope. Until then the batches
  // wait in the store.
  if (!useOptionalWorkspaceQueryScope()) return null
  return batches.map((batch) => <NamesBatch key={batch} batch={batch} names={names} />)
}

function NamesBatch({ batch, names }: { batch: string; names: PageLinkNamesStore }) {
  const workspaceId = useWorkspaceId()
  const { data } = useAppQuery({
    queryKey: queryKeys.pageLinks.names(workspaceId, batch),
    queryFn: ({ signal }) => readNames(workspaceId, batch, signal),
  })
  useEffect(() => {
    // An answer from the query cache passes here too, so a new store can be filled from an earlier
    // read.
    if (data) names.publish(data.names)
  }, [data, names])
  return null
}

async function readNames(workspaceId: string, batch: string, signal: AbortSignal) {
  // Undoes the store's joining: `cortex/1,cortex/2` becomes two targets of kind `cortex`, with ids
  // `1` and `2`.
  const targets = batch.split(',').map((key) => {
    const [kind = '', id = ''] = key.split('/')
    return { kind, id }
  })
  try {
    const response = await webFetch(workspaceStampedPath(PAGE_LINK_NAMES_PATH, workspaceId), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ targets }),
      cache: 'no-store',
      signal,
    })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    return PageLinkNamesResponseSchema.parse(await response.json())
  } catch (error) {
    // Cancelled reads and changes of workspace stay out of the log, but are thrown on so that the
    // query doesn't take them for an answer.
    if (!isAbortError(error) && !isWorkspaceChangedRead(error)) {
      log.warn('page_links.names_read_failed', { count: targets.length, error: String(error) })
    }
    throw error
  }
}
