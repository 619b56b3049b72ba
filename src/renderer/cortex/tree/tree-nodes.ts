import type { CortexCopyPlace, CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { firstOfEach } from '../../shared/first-of-each'

/** Stands for all clients together. No node has this key. */
export const CLIENTS_KEY = '#clients'
const RECENT_LIMIT = 20

type Nodes = readonly CortexTreeNode[]

export const isClient = ({ kind, scopeKind }: CortexTreeNode) => kind === 'scope' && scopeKind === 'client'

/** Only what has a page of its own in the library can be pinned. */
export const isPinnable = ({ opens }: CortexTreeNode) => opens === 'container' || opens === 'pane'

/** Depth first, each node before its children. `ancestors` runs from the top down. */
export function walkTree(nodes: Nodes, visit: (node: CortexTreeNode, ancestors: Nodes) => void, ancestors: Nodes = []) {
  for (const node of nodes) {
    visit(node, ancestors)
    if (node.children.length > 0) walkTree(node.children, visit, [...ancestors, node])
  }
}

/** From the top down to the first node with this key; empty when there is none. */
export const pathTo = (nodes: Nodes, key: string) => pathToFirst(nodes, (node) => node.key === key)

/** To the document's row in the given place (null for its own folder), or else to any row of it. */
export function pathToDocument(nodes: Nodes, slug: string, copyPlace: CortexCopyPlace | null): CortexTreeNode[] {
  const isRow = (node: CortexTreeNode) => node.opens === 'document' && node.slug === slug
  const place = JSON.stringify(copyPlace)
  const exact = pathToFirst(nodes, (node) => isRow(node) && JSON.stringify(node.copyPlace) === place)
  return exact.length > 0 ? exact : pathToFirst(nodes, isRow)
}

function pathToFirst(nodes: Nodes, matches: (node: CortexTreeNode) => boolean): CortexTreeNode[] {
  for (const node of nodes) {
    if (matches(node)) return [node]
    const below = pathToFirst(node.children, matches)
    if (below.length > 0) return [node, ...below]
  }
  return []
}

export const trailText = (ancestors: Nodes) => ancestors.map(({ name }) => name).join(' / ')

/** The top rows of the column, the home view and the graph. Clients are gathered from the top and from every space. */
export function railRows(nodes: Nodes) {
  const scopes = nodes.filter(({ kind }) => kind === 'scope')
  const everyClient = scopes.flatMap((scope) => (isClient(scope) ? scope : scope.children.filter(isClient)))
  const clients = firstOfEach(everyClient, ({ key }) => key)
  return {
    company: scopes.find(({ scopeKind }) => scopeKind === 'company') ?? null,
    clients,
    clientsCount: clients.reduce((sum, { count }) => sum + (count ?? 0), 0),
    spaces: scopes.filter(({ scopeKind }) => scopeKind === 'space'),
  }
}

/** The nodes of these keys, in the keys' order. A key whose node is missing gives nothing. */
export function nodesOfKeys(candidates: Nodes, keys: readonly string[]): CortexTreeNode[] {
  const byKey = new Map(firstOfEach(candidates, ({ key }) => key).map((node) => [node.key, node]))
  return keys.flatMap((key) => byKey.get(key) ?? [])
}

export function pinnedRows(nodes: Nodes, keys: readonly string[]): CortexTreeNode[] {
  return nodesOfKeys(findAll(nodes, isPinnable), keys)
}

/** Every document once. */
export function documents(nodes: Nodes): CortexTreeNode[] {
  const found = findAll(nodes, ({ opens, slug }) => opens === 'document' && slug !== null)
  return firstOfEach(found, ({ slug }) => slug)
}

export function recentDocuments(everyDocument: Nodes): CortexTreeNode[] {
  return everyDocument
    .map((node) => ({ node, editedAt: Date.parse(node.updatedAt ?? '') }))
    .filter(({ editedAt }) => !Number.isNaN(editedAt))
    .sort((one, other) => other.editedAt - one.editedAt)
    .slice(0, RECENT_LIMIT)
    .map(({ node }) => node)
}

export function paneOf({ kind }: CortexTreeNode): 'memory' | 'brand-kit' | null {
  return kind === 'memory' || kind === 'brand-kit' ? kind : null
}

function findAll(nodes: Nodes, matches: (node: CortexTreeNode) => boolean): CortexTreeNode[] {
  const found: CortexTreeNode[] = []
  walkTree(nodes, (node) => {
    if (matches(node)) found.push(node)
  })
  return found
}
