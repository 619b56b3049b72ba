/*
 * Changes the order of folders and lists, and their parent. The order is simply that of the
 * `folders` and `lists` arrays in the store, where the children of all parents are mixed and only
 * their relative order counts. A reorder is a move to the present parent, so both end in the same
 * helper. It checks the name, then the position, and sets the parent last, so a refused request
 * changes nothing.
 */
import { z } from 'zod'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { TASKS, withPlace } from '../task-access'
import type { Folder, List, Space, WorkspaceTasks } from '../task-model'
import { isNameTaken, NAME_TAKEN } from './place-routes'

/** The neighbour that the request names has gone elsewhere. */
const COLLISION = refuse(409, 'sort_order_collision')

/**
 * `beforeId` names the sibling to land in front of, `afterId` the one to land behind. With both,
 * `beforeId` counts.
 */
const positionBody = z.object({ beforeId: z.string().optional(), afterId: z.string().optional() })
type Position = z.infer<typeof positionBody>

/** Reordering folders and lists, and moving them to another parent. */
export function moveRoutes(state: PlatformState): ProductRoute[] {
  // A move checks two places: the one being moved, then the new parent. Moving a folder takes a
  // lead of it, reordering it just a member.
  return [
    {
      method: 'POST',
      path: `${TASKS}/folders/:id/reorder`,
      answer: withBody(positionBody, ({ body, params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'folder', id, needs: 'member' }, (folder, store) =>
          moveFolder(store, folder, folder.space, body),
        ),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/folders/:id/move`,
      answer: withBody(positionBody.extend({ spaceId: z.string() }), ({ body, params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'folder', id, needs: 'lead' }, (folder, store) =>
          withPlace(state, caller, { kind: 'space', id: body.spaceId, needs: 'member' }, (space) =>
            moveFolder(store, folder, space, body),
          ),
        ),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/lists/:id/reorder`,
      answer: withBody(positionBody, ({ body, params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id, needs: 'member' }, (list, store) =>
          moveList(store, list, list.folder, body),
        ),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/lists/:id/move`,
      answer: withBody(positionBody.extend({ agencyClientId: z.string() }), ({ body, params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id, needs: 'member' }, (list, store) =>
          withPlace(state, caller, { kind: 'folder', id: body.agencyClientId, needs: 'member' }, (folder) =>
            moveList(store, list, folder, body),
          ),
        ),
      ),
    },
  ]
}

function moveFolder(store: WorkspaceTasks, folder: Folder, space: Space, position: Position) {
  // Passes the folder itself as the exception, or a reorder would clash with its own name.
  if (isNameTaken(store, space, folder.name, folder)) return NAME_TAKEN
  // Siblings are looked up in the target space, which the folder may not belong to yet.
  if (!reposition(store.folders, folder, position, (other) => other.space === space)) return COLLISION
  folder.space = space
  return json({ id: folder.id })
}

function moveList(store: WorkspaceTasks, list: List, folder: Folder, position: Position) {
  if (isNameTaken(store, folder, list.name, list)) return NAME_TAKEN
  if (!reposition(store.lists, list, position, (other) => other.folder === folder)) return COLLISION
  // Set only after `reposition` succeeded, so a collision leaves the list in its old folder.
  list.folder = folder
  return json({ id: list.id })
}

/** Puts `moved` beside the named sibling, or last when none is named. False when there is no such sibling. */
function reposition<Item extends Folder | List>(
  items: Item[],
  moved: Item,
  { beforeId, afterId }: Position,
  isSibling: (other: Item) => boolean,
): boolean {
  const neighbourId = beforeId ?? afterId
  // The moved item can't be its own neighbour, so naming it counts as a collision.
  const neighbour = items.find((other) => other.id === neighbourId && other !== moved && isSibling(other))
  if (neighbourId !== undefined && !neighbour) return false
  // `moved` must be in `items`: for an index of -1, `splice` would take out the last item.
  items.splice(items.indexOf(moved), 1)
  // The neighbour's index is read after the removal, which may have shifted it. Moving A behind C
  // in [A, B, C] leaves [B, C], finds C at 1 and inserts at 2, giving [B, C, A].
  items.splice(neighbour ? items.indexOf(neighbour) + (beforeId ? 0 : 1) : items.length, 0, moved)
  return true
}
