/*
 * Turns the citations of a search into sources and decides where each may lead. classifySourceLink
 * gives back either an address to follow or a tooltip that says why there is none, so a caller has
 * to look at `kind` before it can link.
 */
import { z } from 'zod'

const LINK_TOOLTIPS = { denied: 'You do not have access to this document', unavailable: 'Source link unavailable' }
/** No real site can have it, so an address that resolves to it names no other site. */
const PLACEHOLDER_ORIGIN = 'https://app.invalid'

export const citationSchema = z.object({
  documentSlug: z.string(),
  documentTitle: z.string(),
  sourceKind: z.string(),
  sourceUrl: z.string().nullish(),
})

export type SourceRef = {
  readonly documentId: string
  readonly title: string
  readonly href?: string
  readonly sourceKind: string
  readonly sourceUrl?: string | null
}

export type SourceLink =
  | { readonly kind: 'internal' | 'external'; readonly href: string }
  | { readonly kind: 'unavailable' | 'denied'; readonly tooltip: string }

/**
 * The slug serves as the document id too, so deduplication and the check for denied documents go
 * by slug.
 */
export function citationToSourceRef(citation: z.infer<typeof citationSchema>): SourceRef {
  const { documentSlug, documentTitle, sourceKind, sourceUrl } = citation
  return { documentId: documentSlug, title: documentTitle, href: `/cortex/${documentSlug}`, sourceKind, sourceUrl }
}

/**
 * The first source of a document wins and the order stays: a, b, a gives a, b.
 */
export function dedupeSourcesByDocumentId(sources: readonly SourceRef[]): SourceRef[] {
  return sources.filter((source, index) => sources.findIndex((one) => one.documentId === source.documentId) === index)
}

/**
 * The order matters: denied access comes before any address, and a document's own page before an
 * outside one.
 */
export function classifySourceLink({ href, sourceUrl }: SourceRef, accessDenied = false): SourceLink {
  if (accessDenied) return { kind: 'denied', tooltip: LINK_TOOLTIPS.denied }
  if (href && isCortexDocumentPath(href)) return { kind: 'internal', href }
  // `href` is tried before `sourceUrl`. A relative or malformed address parses to null, fails the
  // test and is passed over, as is any scheme but http and https.
  const external = [href, sourceUrl].find((address) => address && /^https?:$/.test(URL.parse(address)?.protocol ?? ''))
  return external ? { kind: 'external', href: external } : { kind: 'unavailable', tooltip: LINK_TOOLTIPS.unavailable }
}

function isCortexDocumentPath(href: string): boolean {
  // '//example.com/cortex/plan' also starts with a slash, but resolves to another origin, which
  // the next line refuses. Only the path is matched, so '/cortex/plan?x=1#y' still counts.
  const url = href.startsWith('/') ? URL.parse(href, PLACEHOLDER_ORIGIN) : null
  return url?.origin === PLACEHOLDER_ORIGIN && /^\/cortex\/[^/]+\/?$/.test(url.pathname)
}
