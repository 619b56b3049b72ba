// Dragging a folder or a list onto another row of the tree.

import type { TreePosition } from '../../../bridge/tasks/space-tree'
import { beginUndoableChange } from '../../shared/undo-offers'
import { type Answer, structureFailure, structureThrew } from '../structure/use-structure-run'
import { canEdit, type TreeItem } from './tree-model'

/** `place` null leaves the position to the server. */
export type TreeDrop =
  | { readonly kind: 'reorder'; readonly entity: 'Folder' | 'List'; readonly id: string; readonly place: TreePosition }
  | { readonly kind: 'move-folder'; readonly id: string; readonly spaceId: string; readonly place: TreePosition | null }
  | { readonly kind: 'move-list'; readonly id: string; readonly folderId: string; readonly place: TreePosition | null }

export function draggable(item: TreeItem): boolean {
  return item.kind === 'list' || (item.kind === 'folder' && canEdit(item.folder.role))
}

/** Null when that drop isn't allowed. A list only moves into folders, never out to the level of a space. */
export function dropOf(dragged: TreeItem, over: TreeItem): TreeDrop | null {
  if (dragged.kind === 'folder') {
    const { id } = dragged.folder
    const spaceId = over.space.id
    const isSameSpace = spaceId === dragged.space.id
    if (over.kind === 'space') return isSameSpace ? null : { kind: 'move-folder', id, spaceId, place: null }
    if (over.kind === 'list' || over.folder.id === id) return null
    const place = nextTo(over.space.folders, id, over.folder.id)
    return isSameSpace ? { kind: 'reorder', entity: 'Folder', id, place } : { kind: 'move-folder', id, spaceId, place }
  }

  if (dragged.kind !== 'list' || over.kind === 'space') return null
  const { id } = dragged.list
  if (over.kind === 'folder') {
    return over.folder.id === dragged.home.id ? null : { kind: 'move-list', id, folderId: over.folder.id, place: null }
  }
  if (over.list.id === id) return null
  const place = nextTo(over.home.lists, id, over.list.id)
  if (over.home.id === dragged.home.id) return { kind: 'reorder', entity: 'List', id, place }
  return over.folder && { kind: 'move-list', id, folderId: over.folder.id, place }
}

/** The dragged row takes the target's place: it goes after it when it comes from above among the same siblings. */
function nextTo(siblings: readonly { readonly id: string }[], draggedId: string, targetId: string): TreePosition {
  const first = siblings.find(({ id }) => id === draggedId || id === targetId)
  return first?.id === draggedId ? { afterId: targetId } : { beforeId: targetId }
}

/** Gives null when it was done, else the message that says why not. It never throws. */
export async function sendDrop(drop: TreeDrop): Promise<string | null> {
  beginUndoableChange()
  const answer = await requestOf(drop).catch(structureThrew('tasks.move_failed'))
  return answer?.status === 'ok' ? null : moveFailure(answer, drop)
}

function requestOf(drop: TreeDrop) {
  switch (drop.kind) {
    case 'reorder':
      return vemra.tasks.reorderInTree({ kind: drop.entity === 'Folder' ? 'folder' : 'list', id: drop.id }, drop.place)
    case 'move-folder':
      return vemra.tasks.moveFolder(drop.id, drop.spaceId, drop.place)
    case 'move-list':
      return vemra.tasks.moveList(drop.id, drop.folderId, drop.place)
  }
}

function moveFailure(answer: Answer | null, drop: TreeDrop): string {
  if (drop.kind === 'reorder') return structureFailure(answer, drop.entity, 'reorder')
  return structureFailure(answer, drop.kind === 'move-folder' ? 'Folder' : 'List', 'move')
}
