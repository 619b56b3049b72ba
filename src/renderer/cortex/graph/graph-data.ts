import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { plainName } from '../../shared/search-text'
import { CLIENTS_KEY, isClient, railRows } from '../tree/tree-nodes'

export const WORKSPACE_ID = '#workspace'
const TONE_COUNT = 10
const FIND_LIMIT = 6

/** A group is any place below a space: a folder, a client, a pane, a client's calls. */
export type GraphNodeKind = 'workspace' | 'space' | 'group' | 'document'

export type GraphNode = {
  readonly id: string
  readonly kind: GraphNodeKind
  readonly name: string
  /** The colour of its space. */
  readonly tone: number | null
  readonly parent: string | null
  readonly children: readonly string[]
  /** Null for the workspace and for the node that gathers the clients. */
  readonly row: CortexTreeNode | null
  readonly documentCount: number
}
export type GraphLink = { readonly source: string; readonly target: string }
export type GraphCounts = { readonly spaces: number; readonly groups: number; readonly documents: number }

/** A tree: the workspace comes first, and every other node after its parent. */
export type GraphData = {
  readonly nodes: readonly GraphNode[]
  readonly links: readonly GraphLink[]
  readonly counts: GraphCounts
}
export type GraphIndex = ReadonlyMap<string, GraphNode>
export type GraphFilter = { readonly groups: boolean; readonly documents: boolean }

type Rows = readonly CortexTreeNode[]
type GrowingNode = Omit<GraphNode, 'children' | 'documentCount'> & { children: string[]; documentCount: number }

export function cortexGraphData(tree: Rows, workspaceName: string, clientsName: string): GraphData {
  const nodes = new Map<string, GrowingNode>()

  function add(
    parent: GrowingNode | null,
    fields: Pick<GraphNode, 'id' | 'kind' | 'name' | 'tone' | 'row'>,
    rows: Rows,
  ) {
    const node: GrowingNode = { ...fields, parent: parent?.id ?? null, children: [], documentCount: 0 }
    nodes.set(node.id, node)
    for (const row of rows) {
      if (row.kind === 'sublink' || row.opens === 'link' || nodes.has(row.key)) continue
      const kind = row.kind === 'document' ? 'document' : 'group'
      add(node, { id: row.key, kind, name: row.name, tone: node.tone, row }, kind === 'group' ? row.children : [])
    }
    if (parent) {
      parent.children.push(node.id)
      parent.documentCount += node.kind === 'document' ? 1 : node.documentCount
    }
    return node
  }

  const workspace = add(null, { id: WORKSPACE_ID, kind: 'workspace', name: workspaceName, tone: null, row: null }, [])
  function addSpace(id: string, name: string, row: CortexTreeNode | null, rows: Rows) {
    add(workspace, { id, kind: 'space', name, tone: workspace.children.length % TONE_COUNT, row }, rows)
  }
  const { company, clients, spaces } = railRows(tree)
  if (company) addSpace(company.key, company.name, company, company.children)
  if (clients.length > 0) addSpace(CLIENTS_KEY, clientsName, null, clients)
  for (const space of spaces) {
    const ownRows = space.children.filter((row) => !isClient(row))
    addSpace(space.key, space.name, space, ownRows)
  }

  const all = [...nodes.values()]
  return {
    nodes: all,
    links: all.flatMap(({ id, parent }) => (parent === null ? [] : { source: parent, target: id })),
    counts: {
      spaces: workspace.children.length,
      groups: all.filter(holdsDocuments).length,
      documents: workspace.documentCount,
    },
  }
}

export const indexGraph = ({ nodes }: GraphData): GraphIndex => new Map(nodes.map((node) => [node.id, node]))

/** Folders and clients do. Panes and calls are groups that don't. */
export const holdsDocuments = ({ kind, row }: GraphNode) => kind === 'group' && row?.opens === 'container'

export const childrenOf = (index: GraphIndex, node: GraphNode) => node.children.flatMap((id) => index.get(id) ?? [])

/** The nodes above this one, from the workspace down. */
export function pathOf(index: GraphIndex, node: GraphNode): GraphNode[] {
  const parent = index.get(node.parent ?? '')
  return parent ? [...pathOf(index, parent), parent] : []
}

export function findInGraph({ nodes }: GraphData, query: string, limit = FIND_LIMIT): GraphNode[] {
  const needle = plainName(query.trim())
  const found: GraphNode[] = []
  for (const node of needle === '' ? [] : nodes) {
    if (found.length >= limit) break
    if (node.kind !== 'workspace' && plainName(node.name).includes(needle)) found.push(node)
  }
  return found
}

/** What is lit around a node: the node itself first, then its way to the centre and all that it holds. */
export function focusOf(index: GraphIndex, id: string | null): ReadonlySet<string> | null {
  const node = index.get(id ?? '')
  if (!node) return null
  const lit = new Set([node, ...pathOf(index, node)].map((each) => each.id))
  function lightBelow(parent: GraphNode) {
    for (const child of childrenOf(index, parent)) {
      lit.add(child.id)
      lightBelow(child)
    }
  }
  lightBelow(node)
  return lit
}

/** Documents are hidden with the folders, or they would float without a link. */
export function isShown({ kind }: GraphNode, filter: GraphFilter): boolean {
  if (kind === 'document') return filter.groups && filter.documents
  return kind !== 'group' || filter.groups
}
