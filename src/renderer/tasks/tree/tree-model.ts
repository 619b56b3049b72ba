// The spaces tree without its rendering: its rows, what is behind each, and what the keys do.
import type { PlaceTarget, SpaceTree, TreeFolder, TreeList, TreeSpace } from '../../../bridge/tasks/space-tree'
import { ownPlace, type PlacedScope } from '../screen/placed-scope'

/** A row that shows. Spaces, folders and lists share one key space: their ids. */
export type TreeNode = {
  readonly key: string
  readonly depth: 0 | 1 | 2
  readonly parentKey: string | null
  /** It opens and closes, with or without children. */
  readonly parent: boolean
  readonly hasChildren: boolean
  readonly open: boolean
}

/** The place behind a row. Each is also a `PlacedScope`. */
export type TreeItem =
  | { readonly kind: 'space'; readonly space: TreeSpace; readonly folder: null; readonly list: null }
  | { readonly kind: 'folder'; readonly space: TreeSpace; readonly folder: TreeFolder; readonly list: null }
  | {
      readonly kind: 'list'
      readonly space: TreeSpace
      readonly folder: TreeFolder | null
      readonly list: TreeList
      /** What holds the list, whether that shows as a row or not. */
      readonly home: TreeFolder
    }

export type TreeKeyAction = { readonly type: 'focus' | 'toggle' | 'activate'; readonly key: string }

export type SharePlace = { readonly scope: PlaceTarget; readonly name: string; readonly isLead: boolean }

/** Where the server names no role, the app offers the change and the server decides. */
export const canLead = (role: string | null) => role === null || role === 'lead'
export const canEdit = (role: string | null) => canLead(role) || role === 'member'

export function visibleNodes(spaces: SpaceTree, isOpen: (id: string) => boolean): readonly TreeNode[] {
  const nodes: TreeNode[] = []
  function addParent(key: string, parentKey: string | null, hasChildren: boolean): boolean {
    const open = isOpen(key)
    nodes.push({ key, depth: parentKey === null ? 0 : 1, parentKey, parent: true, hasChildren, open })
    return open
  }
  function addLists({ lists }: TreeFolder, parentKey: string, depth: 1 | 2) {
    for (const { id } of lists)
      nodes.push({ key: id, depth, parentKey, parent: false, hasChildren: false, open: false })
  }

  for (const space of spaces) {
    const hasChildren = space.folders.some(({ row, lists }) => row || lists.length > 0)
    if (!addParent(space.id, null, hasChildren)) continue
    for (const folder of space.folders) {
      if (!folder.row) addLists(folder, space.id, 1)
      else if (addParent(folder.id, space.id, folder.lists.length > 0)) addLists(folder, folder.id, 2)
    }
  }
  return nodes
}

/** By id, whether their rows show or not. */
export function treeItems(spaces: SpaceTree): ReadonlyMap<string, TreeItem> {
  const items = new Map<string, TreeItem>()
  for (const space of spaces) {
    items.set(space.id, { kind: 'space', space, folder: null, list: null })
    for (const home of space.folders) {
      const folder = home.row ? home : null
      if (folder) items.set(folder.id, { kind: 'folder', space, folder, list: null })
      for (const list of home.lists) items.set(list.id, { kind: 'list', space, folder, list, home })
    }
  }
  return items
}

/** What a key does on the row `at`. Nothing wraps around. */
export function treeKeyAction(nodes: readonly TreeNode[], at: string, key: string): TreeKeyAction | null {
  const index = nodes.findIndex((node) => node.key === at)
  const node = nodes[index]
  if (!node) return null
  const focus = (target: string | null | undefined): TreeKeyAction | null =>
    target ? { type: 'focus', key: target } : null
  switch (key) {
    case 'ArrowDown':
      return focus(nodes[index + 1]?.key)
    case 'ArrowUp':
      return focus(nodes[index - 1]?.key)
    case 'Home':
      return focus(nodes[0]?.key)
    case 'End':
      return focus(nodes.at(-1)?.key)
    case 'ArrowRight':
      if (!node.hasChildren) return null
      return node.open ? focus(nodes[index + 1]?.key) : { type: 'toggle', key: at }
    case 'ArrowLeft':
      return node.open ? { type: 'toggle', key: at } : focus(node.parentKey)
    case 'Enter':
    case ' ':
      return { type: 'activate', key: at }
    default:
      return null
  }
}

/** The tree's one tab stop. `focusPath` is the row that last had the focus, then its ancestors from the nearest up. */
export function rovingKey(nodes: readonly TreeNode[], focusPath: readonly string[], currentKey: string | null) {
  const isShown = (key: string | null) => nodes.some((node) => node.key === key)
  return [...focusPath, currentKey].find(isShown) ?? nodes[0]?.key ?? null
}

/** The tree doesn't carry the roles in lists, so for a list the server decides. */
export function shareOf(placed: PlacedScope): SharePlace {
  const { kind, id, name } = ownPlace(placed)
  return { scope: { kind, id }, name, isLead: placed.list !== null || canLead((placed.folder ?? placed.space).role) }
}
