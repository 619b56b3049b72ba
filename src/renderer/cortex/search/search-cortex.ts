/*
 * Searches the loaded tree by name and splits the matches into folders and documents, each with
 * the trail of its ancestors. One walk both fills the capped lists and counts the totals, so a
 * caller can tell how many it isn't showing.
 */
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { plainName } from '../../shared/search-text'
import { trailText, walkTree } from '../tree/tree-nodes'

const SEARCH_LIMITS = { folders: 12, documents: 20 }
/**
 * A node of another kind counts as a document, also a memory or a sublink.
 */
const FOLDER_KINDS: ReadonlySet<CortexTreeNode['kind']> = new Set(['scope', 'folder', 'drive-folder'])

type CortexSearchHit = { readonly node: CortexTreeNode; readonly trail: string }

type CortexSearchResults = {
  readonly folders: readonly CortexSearchHit[]
  readonly documents: readonly CortexSearchHit[]
  /** The totals count every match, also those beyond the limits. */
  readonly folderTotal: number
  readonly documentTotal: number
}

/** Finds nodes by a part of their name, in the tree's order. Case is ignored, accents are not. */
export function searchCortex(
  nodes: readonly CortexTreeNode[],
  query: string,
  limits = SEARCH_LIMITS,
): CortexSearchResults {
  const needle = plainName(query.trim())
  const hits: Record<keyof typeof limits, CortexSearchHit[]> = { folders: [], documents: [] }
  const totals = { folders: 0, documents: 0 }
  const matched = new Set<string>()

  // Every name includes the empty string, so a blank query must walk nothing.
  walkTree(needle === '' ? [] : nodes, (node, ancestors) => {
    // A node that stands in two places counts once, with the trail of the first.
    if (!plainName(node.name).includes(needle) || matched.has(node.key)) return
    matched.add(node.key)
    const group = FOLDER_KINDS.has(node.kind) ? 'folders' : 'documents'
    totals[group] += 1
    if (hits[group].length < limits[group]) hits[group].push({ node, trail: trailText(ancestors) })
  })
  return { ...hits, folderTotal: totals.folders, documentTotal: totals.documents }
}
