/*
 * Takes places out of use by marking them and keeps them in the store, so that spaces and lists
 * can come back. Each kind has its own mark: a time on a space, a flag on a folder and another
 * flag on a list. The restore routes look the place up and check the caller's role themselves,
 * then make sure the name is still free, because an archived place doesn't reserve its name.
 */
import { z } from 'zod'
import { empty, json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { findPlace, hasRole, isActive, NOT_ALLOWED, NOT_FOUND, TASKS, withPlace } from '../task-access'
import { taskStore } from '../task-store'
import { isNameTaken, NAME_TAKEN, placeAnswer, placeName, rename } from './place-routes'

/** Archiving and restoring spaces and lists, and deleting folders. */
export function archiveRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'DELETE',
      path: `${TASKS}/spaces/:id`,
      answer: ({ params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'space', id, needs: 'lead' }, (space) => {
          space.archivedAt = new Date(state.now()).toISOString()
          return placeAnswer(space)
        }),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/folders/:id`,
      answer: ({ params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'folder', id, needs: 'lead' }, (folder) => {
          // Marks the folder alone. Its lists keep their own state, and restoring one of them is
          // refused while this is set.
          folder.isDeleted = true
          return empty(204)
        }),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/lists/:id`,
      // A member may archive a list, while spaces and folders take a lead.
      answer: ({ params: { id }, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id, needs: 'member' }, (list) => {
          list.isArchived = true
          return empty(204)
        }),
    },
    {
      method: 'GET',
      path: `${TASKS}/spaces/archived`,
      answer(caller) {
        const { spaces } = taskStore(state, caller.workspace)
        // Archived spaces in which the caller has no role are left out.
        const archived = spaces.filter((space) => !isActive(space) && hasRole(caller, space, 'viewer'))
        return json({ spaces: archived.map(({ id, name, archivedAt }) => ({ id, name, archivedAt })) })
      },
    },
    {
      method: 'POST',
      path: `${TASKS}/spaces/:id/restore`,
      answer: withBody(z.object({ name: placeName.optional() }), ({ body, params, ...caller }) => {
        const store = taskStore(state, caller.workspace)
        const space = findPlace(store, 'space', params.id)
        // Missing, active and unseen spaces get the same answer, so a caller without a role can't
        // tell them apart.
        if (!space || isActive(space) || !hasRole(caller, space, 'viewer')) return NOT_FOUND
        if (!hasRole(caller, space, 'lead')) return NOT_ALLOWED
        // A different name can be sent along, which is the way out when another space took the old
        // one meanwhile.
        const name = body.name ?? space.name
        // Has to run while the space is still archived. Once active, it would be found under its
        // own name and refuse itself.
        if (isNameTaken(store, null, name)) return NAME_TAKEN
        rename(space, name)
        space.archivedAt = null
        return placeAnswer(space)
      }),
    },
    {
      method: 'POST',
      path: `${TASKS}/lists/:id/restore`,
      answer({ params, ...caller }) {
        const store = taskStore(state, caller.workspace)
        const list = findPlace(store, 'list', params.id)
        if (!list || !hasRole(caller, list, 'viewer')) return NOT_FOUND
        if (!hasRole(caller, list, 'member')) return NOT_ALLOWED
        if (!list.isArchived) return refuse(409, 'not_archived')
        // Unlike for a space, no new name can be sent here, so a clash ends the request.
        if (list.folder.isDeleted || isNameTaken(store, list.folder, list.name)) return refuse(409, 'changed_meanwhile')
        list.isArchived = false
        return json({ folderArchived: !isActive(list.folder) })
      },
    },
  ]
}
