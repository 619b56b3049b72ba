import type { PlaceKind, TaskRole } from '../../../src/bridge/tasks/space-tree'
import type { Workspace } from '../company/create-company'
import { type Answer, type Caller, refuse } from '../route'
import type { PlatformState } from '../state'
import type { List, Place, StoredTask, WorkspaceTasks } from './task-model'
import { taskStore } from './task-store'

export const TASKS = '/api/desktop/tasks'

const RANK: Readonly<Record<TaskRole, number>> = { viewer: 1, member: 2, lead: 3 }

/** Also for what exists but is hidden from the caller: a 403 on a read would make the app drop the workspace. */
export const NOT_FOUND = refuse(404, 'not_found')
/** What the routes of a task's history, conversation, files and connections say instead. */
export const ISSUE_NOT_FOUND = refuse(404, 'issue_not_found')
export const NOT_ALLOWED = refuse(403, 'not_allowed')

export type PlaceOf<Kind extends PlaceKind> = Extract<Place, { kind: Kind }>

/**
 * The caller's role in a place, or null. The nearest place that they were added to decides. A closed folder and a
 * private space let nobody else in; any other space is led by the workspace's owners and admins, and gives its
 * members its default role.
 */
export function roleIn(caller: Caller, place: Place): TaskRole | null {
  const own = place.members.get(caller.person.id)
  if (own) return own
  if (place.kind === 'list') return roleIn(caller, place.folder)
  if (place.kind === 'folder') return place.isClosed ? null : roleIn(caller, place.space)
  if (place.isPrivate || caller.role === 'guest') return null
  return caller.role === 'member' ? place.defaultRole : 'lead'
}

export function hasRole(caller: Caller, place: Place, least: TaskRole): boolean {
  const role = roleIn(caller, place)
  return role !== null && RANK[role] >= RANK[least]
}

/** Neither it nor anything above it is archived or deleted. */
export function isActive(place: Place): boolean {
  if (place.kind === 'list') return !place.isArchived && isActive(place.folder)
  return place.kind === 'folder' ? !place.isDeleted && isActive(place.space) : place.archivedAt === null
}

/** A space also shows to somebody who was only added to something in it. */
export function canSee(caller: Caller, place: Place, store: WorkspaceTasks): boolean {
  if (!isActive(place) || (place.kind === 'folder' && place.folderless)) return false
  if (roleIn(caller, place) !== null) return true
  if (place.kind !== 'space') return false
  const inside = [
    ...store.folders.filter(({ space }) => space === place),
    ...store.lists.filter(({ folder }) => folder.space === place),
  ]
  return inside.some((child) => canSee(caller, child, store))
}

/** In the tree's order. */
export function visibleLists(caller: Caller, store: WorkspaceTasks, within: Place): List[] {
  if (within.kind === 'list') return [within]
  const folders = within.kind === 'folder' ? [within] : store.folders.filter(({ space }) => space === within)
  return folders.flatMap((folder) =>
    store.lists.filter((list) => list.folder === folder && canSee(caller, list, store)),
  )
}

export function findPlace<Kind extends PlaceKind>(store: WorkspaceTasks, kind: Kind, id: string | null | undefined) {
  const places: readonly Place[] = store[`${kind}s`]
  return places.find((place): place is PlaceOf<Kind> => place.id === id)
}

/** Runs `answer` on a place that the caller can see and has at least this role in, or refuses. */
export function withPlace<Kind extends PlaceKind>(
  state: PlatformState,
  caller: Caller,
  { kind, id, needs }: { kind: Kind; id: string | null | undefined; needs?: TaskRole },
  answer: (place: PlaceOf<Kind>, store: WorkspaceTasks) => Answer,
): Answer {
  const store = taskStore(state, caller.workspace)
  const place = findPlace(store, kind, id)
  if (!place || !canSee(caller, place, store)) return NOT_FOUND
  return needs && !hasRole(caller, place, needs) ? NOT_ALLOWED : answer(place, store)
}

/** Runs `answer` on a task in a list that the caller can see and has at least this role in, or refuses. */
export function withTask(
  state: PlatformState,
  caller: Caller,
  { id = '', needs, missing = NOT_FOUND }: { id: string | undefined; needs?: TaskRole; missing?: Answer },
  answer: (task: StoredTask, store: WorkspaceTasks) => Answer,
): Answer {
  const store = taskStore(state, caller.workspace)
  const task = store.tasks.get(id)
  if (!task || !canSee(caller, task.list, store)) return missing
  return needs && !hasRole(caller, task.list, needs) ? NOT_ALLOWED : answer(task, store)
}

/** Those who can see the place, and so can be given its tasks. */
export function peopleOf(state: PlatformState, workspace: Workspace, place: Place) {
  const store = taskStore(state, workspace)
  return workspacePeople(state, workspace)
    .filter((caller) => canSee(caller, place, store))
    .map(({ person }) => ({ userId: person.id, name: person.name }))
}

/** Everybody in the workspace, each as the caller that they would be. */
export function workspacePeople({ company }: PlatformState, workspace: Workspace): Caller[] {
  return company.people.flatMap((person) =>
    company
      .membershipsOf(person)
      .filter((membership) => membership.workspace.id === workspace.id)
      .map((membership) => ({ ...membership, person })),
  )
}
