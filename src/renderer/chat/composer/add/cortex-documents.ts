import type { CortexTreeNode } from '../../../../bridge/cortex/cortex-tree'

/** `place` names the folders that lead to it. It is empty at the top level. */
export type PickableDocument = { readonly slug: string; readonly title: string; readonly place: string }
export type DocumentPick = { readonly title: string; readonly link: string }

type TreeNode = Pick<CortexTreeNode, 'name' | 'opens' | 'slug'> & { readonly children: readonly TreeNode[] }

/** In the tree's order. A document that is filed twice is listed at its first place. */
export function cortexDocumentsIn(nodes: readonly TreeNode[]): PickableDocument[] {
  const found = new Map<string, PickableDocument>()
  function walk(level: readonly TreeNode[], trail: readonly string[]) {
    for (const { name, opens, slug, children } of level) {
      if (opens !== 'document' || slug === null) walk(children, [...trail, name])
      else if (!found.has(slug)) found.set(slug, { slug, title: name, place: trail.join(' › ') })
    }
  }
  walk(nodes, [])
  return [...found.values()]
}

/** Those whose title and place hold every typed word, in any order. */
export function matchingDocuments(documents: readonly PickableDocument[], typed: string): PickableDocument[] {
  const words = typed.toLowerCase().split(/\s+/)
  return documents.filter(({ title, place }) => {
    const text = `${title} ${place}`.toLowerCase()
    return words.every((word) => text.includes(word))
  })
}

/** Whether documents' addresses can be built from this one. */
export const linksCortex = (cortexLink: string | null) => cortexDocumentLink(cortexLink, '') !== null

/** A document's page in the web app. The query stays, since it may name the workspace. */
export function cortexDocumentLink(cortexLink: string | null, slug: string): string | null {
  if (cortexLink === null || !URL.canParse(cortexLink)) return null
  const url = new URL(cortexLink)
  if (!/^https?:$/.test(url.protocol) || !/\/cortex\/?$/.test(url.pathname)) return null
  url.pathname = `${url.pathname.replace(/\/$/, '')}/${encodeURIComponent(slug)}`
  return url.href
}
