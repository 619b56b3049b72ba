/*
 * Answers with the tree of spaces, folders and lists that a caller may see, and creates and
 * changes those places. Each handler that sets a name first asks `isNameTaken`, which looks among
 * the active places with the same parent. The name rules, the rename and the answer format are
 * exported, because the archive and move routes must keep to the same ones. The tree is built from
 * the top down, and each level leaves out what the caller has no access to.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { PLACE_KINDS, STRUCTURE_NAME_MAX, spaceLetter, TASK_ROLES } from '../../../../src/bridge/tasks/space-tree'
import { type Answer, type Caller, json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { canSee, isActive, NOT_ALLOWED, roleIn, TASKS, visibleLists, withPlace } from '../task-access'
import {
  addFolder,
  addList,
  addSpace,
  type Folder,
  folderlessOf,
  type Place,
  type Space,
  type WorkspaceTasks,
} from '../task-model'
import { taskStore } from '../task-store'

export const NAME_TAKEN = refuse(409, 'name_taken')
/**
 * Trimmed before it is measured, so a name of nothing but spaces is refused.
 */
export const placeName = z.string().trim().min(1).max(STRUCTURE_NAME_MAX)

const text = z.string().nullable()
const spaceBody = z.object({
  name: placeName,
  color: text.default(null),
  icon: text.default(null),
  defaultMemberRole: z.enum(TASK_ROLES).default('member'),
  isPrivate: z.boolean().default(false),
})
const folderBody = z.object({ name: placeName, spaceId: z.string(), color: text.default(null) })
/**
 * `agencyClientId` is the id of a folder and wins over `spaceId` when both are sent.
 */
const listBody = z.object({ name: placeName, spaceId: z.string().optional(), agencyClientId: z.string().optional() })
/**
 * A field that is left out stays as it is, while null for color or icon is stored as the new
 * value.
 */
const changeBody = z.object({ name: placeName, color: text, icon: text }).partial()

/** The tree, and creating and changing its places. Whoever creates a place leads it. */
export function placeRoutes(state: PlatformState): ProductRoute[] {
  // A function and not a constant, so each place gets its own id and its own `members` map.
  const newPlace = ({ person }: Caller) => ({ id: randomUUID(), members: new Map([[person.id, 'lead' as const]]) })

  return [
    {
      method: 'GET',
      path: `${TASKS}/tree`,
      answer(caller) {
        const store = taskStore(state, caller.workspace)
        const spaces = store.spaces.filter((space) => canSee(caller, space, store))
        return json({ spaces: spaces.map((space) => spaceJson(caller, store, space)), listIcons: true })
      },
    },
    {
      method: 'POST',
      path: `${TASKS}/spaces`,
      answer: withBody(spaceBody, ({ body: { defaultMemberRole, ...body }, ...caller }) => {
        // A space has no parent whose role could be checked, so the role in the workspace decides.
        if (caller.role !== 'owner' && caller.role !== 'admin') return NOT_ALLOWED
        const store = taskStore(state, caller.workspace)
        if (isNameTaken(store, null, body.name)) return NAME_TAKEN
        return placeAnswer(addSpace(store, { ...newPlace(caller), ...body, defaultRole: defaultMemberRole }), 201)
      }),
    },
    {
      method: 'POST',
      path: `${TASKS}/folders`,
      answer: withBody(folderBody, ({ body: { spaceId, ...body }, ...caller }) =>
        withPlace(state, caller, { kind: 'space', id: spaceId, needs: 'member' }, (space, store) => {
          if (isNameTaken(store, space, body.name)) return NAME_TAKEN
          return placeAnswer(addFolder(store, { ...newPlace(caller), ...body, space }), 201)
        }),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/lists`,
      answer: withBody(listBody, ({ body: { name, spaceId, agencyClientId }, ...caller }) => {
        const kind = agencyClientId ? 'folder' : 'space'
        return withPlace(state, caller, { kind, id: agencyClientId ?? spaceId, needs: 'member' }, (parent, store) => {
          // Every list hangs in a folder, even one created right in a space. Names are therefore
          // compared within that folder.
          const folder = parent.kind === 'folder' ? parent : folderlessOf(store, parent)
          if (isNameTaken(store, folder, name)) return NAME_TAKEN
          return placeAnswer(addList(store, { ...newPlace(caller), name, folder }), 201)
        })
      }),
    },
    ...PLACE_KINDS.map(
      (kind): ProductRoute => ({
        method: 'PATCH',
        path: `${TASKS}/${kind}s/:id`,
        answer: withBody(changeBody, ({ body: { name, color, icon }, params: { id }, ...caller }) =>
          withPlace(state, caller, { kind, id, needs: kind === 'space' ? 'lead' : 'member' }, (place, store) => {
            // Checked before anything is written. The place itself is excepted, so changing "hall"
            // to "Hall" works.
            if (name !== undefined && isNameTaken(store, parentOf(place), name, place)) return NAME_TAKEN
            // Runs before the icon is set, so an icon sent in the same request wins over the one
            // that follows the name.
            if (name !== undefined) rename(place, name)
            if (color !== undefined) place.color = color
            // For a folder the icon is ignored and the request still succeeds.
            if (icon !== undefined && place.kind !== 'folder') place.icon = icon
            return placeAnswer(place)
          }),
        ),
      }),
    ),
  ]
}

/** The API calls a folder a client, and wraps each kind of place in its own way. */
export function placeAnswer({ kind, id, name }: Place, status = 200): Answer {
  const place = { id, name }
  // Builds all three forms and picks one by `kind`: a folder comes out as `{ client: { id, name }
  // }`, a list as the bare place.
  return json({ space: { space: place }, folder: { client: place }, list: place }[kind], status)
}

/** Among the active children of `parent`, or the active spaces, whatever the case. */
export function isNameTaken(store: WorkspaceTasks, parent: Place | null, name: string, except?: Place): boolean {
  // All kinds can be searched together because the parent sorts them out: null fits spaces alone,
  // a space fits its folders, and a folder its lists. Archived places don't count, so their names
  // can be used again.
  return [...store.spaces, ...store.folders, ...store.lists].some(
    (place) =>
      place !== except &&
      parentOf(place) === parent &&
      isActive(place) &&
      place.name.toLowerCase() === name.toLowerCase(),
  )
}

/** A new space stores its initial as its icon, so such an icon follows the name. */
export function rename(place: Place, name: string) {
  // Compares with the old name, so it must run before the name is replaced. "Rooms" with the icon
  // "R" becomes "Halls" with "H", while a chosen icon stays.
  if (place.kind === 'space' && place.icon === spaceLetter(place.name)) place.icon = spaceLetter(name)
  place.name = name
}

function parentOf(place: Place): Place | null {
  if (place.kind === 'list') return place.folder
  return place.kind === 'folder' ? place.space : null
}

function spaceJson(caller: Caller, store: WorkspaceTasks, space: Space) {
  const { id, name, color, icon } = space
  const folders = store.folders.filter((folder) => folder.space === space && isActive(folder))
  // A space can be visible to a caller who has no role in it, and then says 'viewer'. Folders for
  // which `folderJson` gives null drop out through the empty array.
  return {
    ...{ id, name, color, icon },
    role: roleIn(caller, space) ?? 'viewer',
    folders: folders.flatMap((folder) => folderJson(caller, store, folder) ?? []),
  }
}

function folderJson(caller: Caller, store: WorkspaceTasks, folder: Folder) {
  // Worked out before the role, because visible lists can bring in a folder that the caller has no
  // role in.
  const lists = visibleLists(caller, store, folder).map(({ id, name, color, icon }) => ({ id, name, color, icon }))
  const { id, name, color, folderless } = folder
  const role = roleIn(caller, folder)
  if (role !== null) return { id, name, color, folderless, role, lists }
  // Such a folder appears just to hold its lists: its name is blanked and color and role are
  // missing. With no visible list either, it is left out of the tree.
  return lists.length > 0 ? { id, name: '', folderless, parentHidden: !folderless, lists } : null
}
