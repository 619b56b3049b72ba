/*
 * Talks to the server about page links: one call searches for pages that a text can link to, the
 * other asks for an empty page beside the current one. Both check the HTTP status before they
 * parse the body with a zod schema, so callers get typed data or a thrown error. The search logs
 * its own failures, while `makePage` leaves that to its caller, who can pass the error to
 * `refusalOf`.
 */
import { z } from 'zod'
import { PAGE_LINK_KINDS, type PageLinkTarget } from '../../../../bridge/markdown/page-links'
import { readableList } from '../../../../bridge/readable-list'
import { createLogger } from '../../../runtime/failures/create-logger'
import { isAbortError, RequestFailure } from '../../../runtime/failures/request-failure'
import { isWorkspaceChangedRead, workspaceStampedPath } from '../../../runtime/query/workspace-stamp'
import { webFetch } from '../../../runtime/relay/web-fetch'

const PAGE_LINK_SEARCH_PATH = '/api/doc-page-links/search'
const NEW_PAGE_PATH = '/api/doc-page-links/new-page'

/**
 * Ids come out in lower case, so a page has one spelling whichever case the server used.
 */
const targetSchema = z.object({ kind: z.enum(PAGE_LINK_KINDS), id: z.guid().toLowerCase() })
const foundPageSchema = targetSchema.extend({ name: z.string(), location: z.string() })
const PageLinkSearchWithNewPageSchema = z.object({
  pages: readableList(foundPageSchema),
  newPage: z
    .discriminatedUnion('available', [
      z.object({ available: z.literal(true) }),
      z.object({ available: z.literal(false), reason: z.string() }),
    ])
    .optional(),
})
const NewPageResponseSchema = z.object({ page: targetSchema })
const refusalSchema = z.object({ error: z.literal('new_page_refused'), reason: z.string() })

/** `location` tells where the page lives. */
export type FoundPage = Readonly<z.infer<typeof foundPageSchema>>

const log = createLogger('page-links')

/** `current` names the page being written, as query text: `exclude`, `excludeSlug`, both or neither. */
export async function readPages(workspaceId: string, query: string, current: string, signal: AbortSignal) {
  // `current` is already encoded, so it is joined on as it stands, and the filter drops it when
  // empty. The query `a b` with `exclude=1` gives `q=a+b&exclude=1`.
  const search = [new URLSearchParams({ q: query }).toString(), current].filter(Boolean).join('&')
  try {
    const path = workspaceStampedPath(`${PAGE_LINK_SEARCH_PATH}?${search}`, workspaceId)
    const response = await webFetch(path, { cache: 'no-store', signal })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    return PageLinkSearchWithNewPageSchema.parse(await response.json())
  } catch (error) {
    // A cancelled read or a change of workspace is an ordinary end of a search, so neither is
    // logged, but both are still thrown on.
    if (!isAbortError(error) && !isWorkspaceChangedRead(error)) {
      log.warn('page_links.search_failed', { queryLength: query.length, error: String(error) })
    }
    throw error
  }
}

/** Makes an empty document next to the page being written. */
export async function makePage(title: string, current: string): Promise<PageLinkTarget> {
  const page = new URLSearchParams(current)
  const nextTo = page.get('exclude')
  // `exclude` wins when `current` has both names; `excludeSlug` is read only without it.
  const response = await webFetch(NEW_PAGE_PATH, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(nextTo ? { title, nextTo } : { title, nextToSlug: page.get('excludeSlug') ?? '' }),
  })
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  return NewPageResponseSchema.parse(await response.json()).page
}

/** The reason for which `makePage` was refused, or null for any other failure. */
export function refusalOf(error: unknown): string | null {
  return error instanceof RequestFailure ? (refusalSchema.safeParse(error.body).data?.reason ?? null) : null
}
