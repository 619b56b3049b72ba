import { isUuid } from '../is-uuid'
import { textAfter } from './link-text'

export const PAGE_LINK_HREF_PREFIX = 'page:'
/** A page's name is never stored in a text: not every reader of the text may see the page. */
export const PAGE_LINK_LABEL = 'Linked page'
export const PAGE_LINK_KINDS = ['cortex', 'space-brief', 'folder-brief', 'list-brief'] as const

export type PageLinkKind = (typeof PAGE_LINK_KINDS)[number]
/** `id` is in lower case. */
export type PageLinkTarget = { readonly kind: PageLinkKind; readonly id: string }

export function pageLinkTarget(kind: unknown, id: unknown): PageLinkTarget | null {
  const knownKind = PAGE_LINK_KINDS.find((known) => known === kind)
  return knownKind && isUuid(id) ? { kind: knownKind, id: id.toLowerCase() } : null
}

/** `[Linked page](page:<kind>/<id>)` */
export function pageLinkMarkdown({ kind, id }: PageLinkTarget): string {
  return `[${PAGE_LINK_LABEL}](${PAGE_LINK_HREF_PREFIX}${kind}/${id.toLowerCase()})`
}

export function pageLinkTargetFromHref(href: unknown): PageLinkTarget | null {
  const [kind, id, ...more] = textAfter(PAGE_LINK_HREF_PREFIX, href)?.split('/') ?? []
  return more.length === 0 ? pageLinkTarget(kind, id) : null
}

/** Also true for a malformed page link, which is shown as its label and never as a link. */
export function isPageLinkHref(href: unknown): boolean {
  return typeof href === 'string' && href.trimStart().toLowerCase().startsWith(PAGE_LINK_HREF_PREFIX)
}
