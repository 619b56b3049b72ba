import type { CortexPlace, CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import type { CortexIconName } from '../../shared/icons/cortex-icon'

/** A node that the person may add to. */
export type CortexDestination = { readonly node: CortexTreeNode; readonly place: CortexPlace }

export type DestinationRow = {
  readonly key: string
  readonly name: string
  readonly icon: CortexIconName
  readonly level: number
  /** Null for a row that is shown only because a destination lies below it. */
  readonly destination: CortexDestination | null
  readonly children: readonly DestinationRow[]
}

export type VisibleRow = { readonly row: DestinationRow; readonly parentKey: string | null; readonly open: boolean }

type Rows = readonly DestinationRow[]

/** The tree without the branches that hold no destination. */
export function destinationTree(nodes: readonly CortexTreeNode[], level = 0): DestinationRow[] {
  return nodes.flatMap((node) => {
    const children = destinationTree(node.children, level + 1)
    const destination = destinationOf(node)
    if (!destination && children.length === 0) return []
    return { key: node.key, name: node.name, icon: nodeIcon(node), level, destination, children }
  })
}

/** The keys from a top row down to this key; empty when no row has it. */
export const destinationPath = (tree: Rows, key: string) => rowsDownTo(tree, key).map((row) => row.key)

export const findDestination = (tree: Rows, key: string) => rowsDownTo(tree, key).at(-1)?.destination ?? null

export function visibleRows(tree: Rows, expanded: ReadonlySet<string>, parentKey: string | null = null): VisibleRow[] {
  return tree.flatMap((row) => {
    const open = row.children.length > 0 && expanded.has(row.key)
    return [{ row, parentKey, open }, ...(open ? visibleRows(row.children, expanded, row.key) : [])]
  })
}

/** Where the add dialog starts: the deepest destination on the path that is shown. */
export function addSeed(path: readonly CortexTreeNode[], nodes: readonly CortexTreeNode[]): CortexTreeNode | null {
  return path.findLast(destinationOf) ?? nodes[0] ?? null
}

function destinationOf(node: CortexTreeNode): CortexDestination | null {
  const place = node.canAdd ? placeOf(node) : null
  return place && { node, place }
}

function placeOf({ folderId, kind, scopeKind, agencyClientId }: CortexTreeNode): CortexPlace | null {
  if (folderId) return { folderId }
  if (kind !== 'scope') return null
  if (scopeKind === 'company') return { agencyClientId: null }
  return scopeKind === 'client' && agencyClientId ? { agencyClientId } : null
}

function rowsDownTo(tree: Rows, key: string): DestinationRow[] {
  for (const row of tree) {
    if (row.key === key) return [row]
    const below = rowsDownTo(row.children, key)
    if (below.length > 0) return [row, ...below]
  }
  return []
}
