/*
 * Puts a node into words: its kind, what it holds, how it opens and where it lies. The functions
 * only read what they are given. Where there is nothing to tell, statsWords and rowCountWords give
 * an empty text and openWords gives null.
 */
import { plural } from '../../../bridge/counted'
import { CORTEX_COPY, countLine } from '../cortex-copy'
import { CLIENTS_KEY, isClient } from '../tree/tree-nodes'
import { childrenOf, type GraphCounts, type GraphIndex, type GraphNode, holdsDocuments, pathOf } from './graph-data'

const OPEN_IN_LIBRARY = 'Open in Library'

export function kindWords({ id, kind, row }: GraphNode): string {
  if (kind === 'workspace') return 'Workspace'
  if (kind === 'document') return 'Document'
  // The node that gathers the clients has no row, so it is known by its id.
  if (kind === 'space') return id === CLIENTS_KEY ? 'Space · every client' : 'Space'
  if (row && isClient(row)) return 'Client'
  if (row?.kind === 'memory') return 'Memory'
  if (row?.kind === 'brand-kit') return 'Brand Kit'
  return row?.opens === 'calls' ? 'Calls' : 'Folder'
}

/** What a node holds. Empty where there is nothing to count. */
export function statsWords(node: GraphNode, index: GraphIndex, counts: GraphCounts): string {
  const { id, kind, row, documentCount } = node
  if (kind === 'workspace') {
    const groups = plural(counts.groups, 'folder or client', 'folders and clients')
    return [plural(counts.spaces, 'space', 'spaces'), groups, countLine(counts.documents)].join(' · ')
  }
  if (kind === 'document') return `A document in ${index.get(node.parent ?? '')?.name}`
  // Must come before the next test, which would leave calls without words. A count of null is
  // unknown and says nothing, while 0 is still told.
  if (row?.opens === 'calls') return row.count === null ? '' : countLine(row.count, 'calls')
  if (kind === 'group' && !holdsDocuments(node)) return ''
  // Only direct children are counted here, but documentCount covers all levels: a folder with 2
  // documents and a subfolder of 3 has 1 folder and 5 documents.
  const places = childrenOf(index, node).filter(holdsDocuments).length
  if (places === 0) return countLine(documentCount)
  return `${countLine(places, id === CLIENTS_KEY ? 'clients' : 'folders')} · ${countLine(documentCount)}`
}

/** The text of the open button; null for a node that can't be opened. */
export function openWords({ kind, row }: GraphNode): string | null {
  if (kind === 'workspace' || kind === 'space') return OPEN_IN_LIBRARY
  if (!row) return null
  if (kind === 'document') return row.slug ? 'Open document' : null
  if (row.opens === 'container') return OPEN_IN_LIBRARY
  return row.opens === 'calls' || row.opens === 'pane' ? `Open ${row.name}` : null
}

export function whereWords(index: GraphIndex, node: GraphNode): string {
  // The node itself is not in its path: Plan gives Tidewell › Company › Handbook. Only the
  // workspace has an empty path.
  const names = pathOf(index, node).map(({ name }) => name)
  return names.length === 0 ? CORTEX_COPY.yourWorkspace : names.join(' › ')
}

export function childrenTitle({ id, kind }: GraphNode): string {
  if (kind === 'workspace') return CORTEX_COPY.spaces
  return id === CLIENTS_KEY ? CORTEX_COPY.clients : CORTEX_COPY.graphInside
}

/** The number at the end of a row. */
export function rowCountWords(node: GraphNode): string {
  if (node.row?.opens === 'calls') return node.row.count?.toLocaleString('en') ?? ''
  return node.kind === 'space' || holdsDocuments(node) ? node.documentCount.toLocaleString('en') : ''
}
