import type { PlaceTarget, SpaceTree, TreeFolder, TreeList, TreeSpace } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'

/** A place with what is above it in the tree. `folder` is only ever one that shows as a row. */
export type PlacedScope = {
  readonly space: TreeSpace
  readonly folder: TreeFolder | null
  readonly list: TreeList | null
}

/** Null for a place that is gone, or isn't shared with the person. */
export function placeOf(spaces: SpaceTree, scope: TaskScope | null): PlacedScope | null {
  const space = spaces.find(({ id }) => id === scope?.spaceId)
  if (!scope || !space) return null
  if (scope.listId !== null) {
    for (const folder of space.folders) {
      const list = folder.lists.find(({ id }) => id === scope.listId)
      if (list) return { space, folder: folder.row ? folder : null, list }
    }
    return null
  }
  if (scope.folderId === null) return { space, folder: null, list: null }
  const folder = space.folders.find(({ id, row }) => row && id === scope.folderId)
  return folder ? { space, folder, list: null } : null
}

/** In whichever space the list is. */
export function placeOfList(spaces: SpaceTree, listId: string | null): PlacedScope | null {
  if (listId === null) return null
  return spaces.flatMap(({ id }) => placeOf(spaces, listScope(id, listId)) ?? [])[0] ?? null
}

/** The place itself: the list, else the folder, else the space. */
export function ownPlace({ space, folder, list }: PlacedScope): PlaceTarget & { readonly name: string } {
  if (list) return { kind: 'list', id: list.id, name: list.name }
  return folder
    ? { kind: 'folder', id: folder.id, name: folder.name }
    : { kind: 'space', id: space.id, name: space.name }
}

export const spaceScope = (spaceId: string): TaskScope => ({ spaceId, folderId: null, listId: null })
export const folderScope = (spaceId: string, folderId: string): TaskScope => ({ spaceId, folderId, listId: null })
/** It names no folder, so it stays good when the list moves to another. */
export const listScope = (spaceId: string, listId: string): TaskScope => ({ spaceId, folderId: null, listId })

export function scopeOf({ space, folder, list }: PlacedScope): TaskScope {
  if (list) return listScope(space.id, list.id)
  return folder ? folderScope(space.id, folder.id) : spaceScope(space.id)
}

export function scopeKey({ spaceId, folderId, listId }: TaskScope): string {
  return [spaceId, listId === null ? folderId : null, listId].join('/')
}

/**
 * The place to show for the stored one. A folder or list that was moved to another space is followed there. When even
 * the space is unknown, as after a change of workspace, it is the first space.
 */
export function shownScope(spaces: SpaceTree, stored: TaskScope | null): TaskScope | null {
  const [first] = spaces
  if (!first) return null
  if (!stored) return spaceScope(first.id)
  if (placeOf(spaces, stored)) return stored
  const isSpace = stored.folderId === null && stored.listId === null
  const moved = isSpace ? null : spaces.find(({ id }) => placeOf(spaces, { ...stored, spaceId: id }))
  if (moved) return { ...stored, spaceId: moved.id }
  return spaces.some(({ id }) => id === stored.spaceId) ? stored : spaceScope(first.id)
}
