/*
 * Serves links between pages: searching for a page to link, resolving the names of linked pages
 * and creating a page beside the current one. All three start from the caller's linkable pages,
 * which include closed ones, and each handles `canOpen` in its own way. Search and creation share
 * the same choice of folder, so the search can tell beforehand whether a new page would be
 * accepted.
 */
import { z } from 'zod'
import { PAGE_LINK_KINDS } from '../../../src/bridge/markdown/page-links'
import { cortexStore } from '../cortex/cortex-store'
import { canAddTo, canWrite } from '../cortex/create-library'
import type { Domain } from '../domain'
import { type Caller, json, type ProductRequest, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { type LinkablePage, linkablePages } from './linkable-pages'

const PAGE_LINKS = '/api/desktop/doc-page-links'
const MAX_FOUND = 20

const target = z.strictObject({ kind: z.enum(PAGE_LINK_KINDS), id: z.string() })
const namesBody = z.strictObject({ targets: target.array().min(1).max(200) })
const newPageBody = z.strictObject({
  title: z.string().trim().min(1).max(200),
  nextTo: z.string().optional(),
  nextToSlug: z.string().optional(),
})

type Posted<Schema> = ProductRequest & { readonly body: z.infer<Schema> }

/** Links between pages: the search of the mention menu, the names of linked pages, and a new page. */
export const pageLinksDomain = {
  productRoutes: (state) => [
    { method: 'GET', path: `${PAGE_LINKS}/search`, answer: (request) => search(state, request) },
    { method: 'POST', path: PAGE_LINKS, answer: withBody(namesBody, (request) => names(state, request)) },
    {
      method: 'POST',
      path: `${PAGE_LINKS}/new-page`,
      answer: withBody(newPageBody, (request) => newPage(state, request)),
    },
  ],
} satisfies Domain

/** The most recently edited first. */
function search(state: PlatformState, request: ProductRequest) {
  const { query } = request
  const open = linkablePages(state, request).filter(({ canOpen }) => canOpen)
  const current = findPage(open, query.get('exclude'), query.get('excludeSlug'))
  const starts = wordsOf(query.get('q') ?? '')
  // Each typed word must begin some word of the name, in any order: "lob wa" finds "Ward, lobby".
  // An empty query matches every open page. Briefs without an edit time have an empty string there
  // and sort last.
  const pages = open
    .filter((page) => page !== current)
    .filter(({ name }) => starts.every((start) => wordsOf(name).some((word) => word.startsWith(start))))
    .sort((a, b) => b.editedAt.localeCompare(a.editedAt))
    .slice(0, MAX_FOUND)
    .map(({ kind, id, name, location }) => ({ kind, id, name, location }))
  const { reason } = folderNextTo(state, request, current)
  return json({ pages, newPage: reason ? { available: false, reason } : { available: true } })
}

function names(state: PlatformState, request: Posted<typeof namesBody>) {
  const pages = new Map(linkablePages(state, request).map((page) => [keyOf(page), page]))
  const keys = request.body.targets.map(keyOf)
  // Repeated targets fall together into one key.
  return json({ names: Object.fromEntries(keys.map((key) => [key, nameOf(pages.get(key))])) })
}

function nameOf(page: LinkablePage | undefined) {
  if (!page) return { state: 'deleted' }
  // A closed page gives away neither its name nor its address, just that it is unavailable.
  return page.canOpen ? { state: 'ok', name: page.name, href: page.href } : { state: 'unavailable' }
}

function newPage(state: PlatformState, request: Posted<typeof newPageBody>) {
  const { title, nextTo, nextToSlug } = request.body
  // Searches closed pages as well, but `folderNextTo` turns those down with `no_place`, the same
  // reason as for a page that isn't found.
  const { folderId, reason } = folderNextTo(state, request, findPage(linkablePages(state, request), nextTo, nextToSlug))
  if (!folderId) return refuse(403, 'new_page_refused', { reason })
  const library = cortexStore(state).libraryOf(request.workspace)
  const { id } = library.addDocument({ title, markdown: '', folderId, source: { kind: 'manual' } })
  return json({ page: { kind: 'cortex', id } }, 201)
}

/** Where a new page would go, or why none can be made. */
function folderNextTo(state: PlatformState, caller: Caller, page: LinkablePage | undefined) {
  if (!canWrite(caller)) return { reason: 'forbidden' }
  if (!page?.canOpen) return { reason: 'no_place' }
  const folder = cortexStore(state).libraryOf(caller.workspace).folderFor(caller, page.folderId)
  // A result holds either a folder id or a reason, and the callers branch on which one is present.
  return folder && canAddTo(caller, folder) ? { folderId: folder.id } : { reason: 'forbidden' }
}

function findPage(pages: readonly LinkablePage[], key?: string | null, slug?: string | null) {
  // A key such as "cortex/12" takes precedence, and the slug is then ignored. With neither,
  // nothing matches.
  return pages.find((page) => (key ? keyOf(page) === key : slug && page.slug === slug))
}

function keyOf({ kind, id }: z.infer<typeof target>): string {
  return `${kind}/${id}`
}

function wordsOf(text: string): string[] {
  // NFKD splits an accented letter into its base and a mark, and the mark is then removed. "Café
  // Q&A" gives cafe, q and a, so it's found without typing the accent.
  const plain = text.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase()
  return plain.match(/[\p{L}\p{N}]+/gu) ?? []
}
