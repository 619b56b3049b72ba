/*
 * Sends the changes to the tree of spaces, folders and lists, and reads the archived spaces. The
 * methods prepare a body, `create`, `change` and `place` add the path, route and reply schema that
 * go with the kind of place, and `write` sends the request and logs it if it worked. Removing and
 * restoring call `write` directly, since their replies differ. The mapping of refusals is chosen
 * per call, because moves and list restores have conflicts of their own.
 */
import { type ZodType, z } from 'zod'
import type { ServiceAnswer } from '../../../bridge/service-answer'
import {
  type ArchivedSpace,
  type NewFolder,
  type NewList,
  type NewSpace,
  type PlaceTarget,
  spaceLetter,
  type TreePosition,
} from '../../../bridge/tasks/space-tree'
import { SWATCH_HEX, type TaskSwatch } from '../../../bridge/tasks/task-colors'
import type { ApiRequest } from '../../backend/api/api-answer'
import { askFields, askRoute, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, type RefusalMapping } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import { textOrNull } from '../records/task-replies'
import { pathOf, tasksPath } from '../tasks-path'
import { conflicts, structureRefused } from './structure-refused'

/**
 * `Write` takes its `route` from this list, so a name that isn't here doesn't compile. That
 * includes names put together from a kind or an action, such as `tasks-list-create`.
 */
export const STRUCTURE_CHANGING_ROUTES = [
  'tasks-tree-reorder',
  'tasks-tree-move',
  'tasks-space-create',
  'tasks-folder-create',
  'tasks-list-create',
  'tasks-rename',
  'tasks-list-icon',
  'tasks-space-icon',
  'tasks-recolor',
  'tasks-remove',
  'tasks-space-restore',
  'tasks-list-restore',
] as const

/**
 * Takes the first ten characters if they look like a day: '2026-03-02T09:00:00Z' gives
 * '2026-03-02'. It checks for digits, not for a day that exists.
 */
const LEADING_DAY = /^\d{4}-\d{2}-\d{2}/

// The API calls a folder a client, and wraps each kind of place in its own way.
const withId = z.object({ id: z.string() })
/**
 * Unwraps each reply down to the bare `id`, so `create` can return the same shape for every kind.
 */
const PLACE_REPLIES = {
  space: z.object({ space: withId }).transform(({ space }) => space),
  folder: z.object({ client: withId }).transform(({ client }) => client),
  list: withId,
}
const archivedSchema = z.object({
  spaces: z.object({ id: z.string(), name: z.string(), archivedAt: textOrNull }).array(),
})

type Write<Reply> = {
  readonly route: (typeof STRUCTURE_CHANGING_ROUTES)[number]
  readonly request: ApiRequest
  readonly reply: ZodType<Reply>
  /** Logged when it worked. */
  readonly event: string
}

/** Creates, changes, moves, removes and restores spaces, folders and lists. */
export function createStructureWrites({ requests, log }: { readonly requests: Requests; readonly log: Log }) {
  const refused = structureRefused(requests)
  // Both reordering and moving can collide over the sort order, and the caller is then told to try
  // again.
  const moveRefused = structureRefused(requests, conflicts({ sort_order_collision: 'try-again' }))
  const restoreRefused = structureRefused(
    requests,
    conflicts({ not_archived: 'not-archived', changed_meanwhile: 'changed-meanwhile' }),
  )

  // The one way out for every write. A failure is returned as it is and isn't logged here.
  async function write<Reply extends object, Failure extends { readonly status: string }>(
    { event, ...options }: Write<Reply>,
    mapping: RefusalMapping<Failure>,
    workspaceId?: string,
  ) {
    // Without a `workspaceId` the request goes to the current workspace. With one it stays bound
    // to that workspace, whatever is open now.
    const where = workspaceId === undefined ? requests : requests.bound(workspaceId)
    const answer = await askFields(where, { ...options, refused: mapping })
    if (answer.status === 'ok') log.info(event)
    return answer
  }

  // The kind settles three things at once: 'list' posts to the path of `lists`, uses the route
  // `tasks-list-create` and expects the reply of a list. The path relies on the plural being
  // formed with an s.
  function create(kind: PlaceTarget['kind'], body: object, event: string) {
    const request = { method: 'POST', path: tasksPath(`${kind}s`), body } as const
    return write({ route: `tasks-${kind}-create`, request, reply: PLACE_REPLIES[kind], event }, refused)
  }

  // The body holds just the field that changes. The reply is checked against its kind and then
  // emptied, so callers learn only that it worked.
  function change(
    route: Write<never>['route'],
    target: PlaceTarget,
    body: object,
    event: string,
    workspaceId?: string,
  ) {
    const request = { method: 'PATCH', path: pathOf(target), body } as const
    return write({ route, request, reply: checkedOnly(PLACE_REPLIES[target.kind]), event }, refused, workspaceId)
  }

  // Unlike `change`, this expects a plain `id` for every kind, without the wrapper that
  // `PLACE_REPLIES` removes.
  function place(action: 'reorder' | 'move', target: PlaceTarget, body: object, event: string) {
    const request = { method: 'POST', path: pathOf(target, action), body } as const
    return write({ route: `tasks-tree-${action}`, request, reply: checkedOnly(withId), event }, moveRefused)
  }

  return {
    reorderInTree: (target: PlaceTarget<'folder' | 'list'>, position: TreePosition) =>
      place('reorder', target, position, 'tasks.reordered'),
    // A null position spreads to nothing, so the request names the new space and no place within
    // it.
    moveFolder: (id: string, spaceId: string, position: TreePosition | null) =>
      place('move', { kind: 'folder', id }, { spaceId, ...position }, 'tasks.folder_moved'),
    // The folder is sent as `agencyClientId`, since the API calls a folder a client.
    moveList: (id: string, folderId: string, position: TreePosition | null) =>
      place('move', { kind: 'list', id }, { agencyClientId: folderId, ...position }, 'tasks.list_moved'),

    createSpace({ name, swatch, defaultRole, isPrivate }: NewSpace) {
      // Choices that were not made are left out instead of being sent as null or false. A public
      // space with the role `member` and no swatch sends only its name and icon.
      const body = {
        name,
        ...(swatch && { color: SWATCH_HEX[swatch] }),
        icon: spaceLetter(name),
        ...(defaultRole !== 'member' && { defaultMemberRole: defaultRole }),
        ...(isPrivate && { isPrivate }),
      }
      return create('space', body, 'tasks.space_created')
    },
    // `kind` is sent as a fixed value, because the path alone says client or folder only by its
    // name.
    createFolder({ spaceId, name, swatch }: NewFolder) {
      const body = { name, spaceId, kind: 'folder', ...(swatch && { color: SWATCH_HEX[swatch] }) }
      return create('folder', body, 'tasks.folder_created')
    },
    // A list goes either directly into a space or into a folder. With a folder, the space isn't
    // sent at all.
    createList: ({ spaceId, folderId, name }: NewList) =>
      create('list', folderId === null ? { name, spaceId } : { name, agencyClientId: folderId }, 'tasks.list_created'),

    rename: (target: PlaceTarget, name: string) => change('tasks-rename', target, { name }, 'tasks.renamed'),
    // The optional workspace lets the icon reach a list in a workspace other than the current one.
    setListIcon: (id: string, icon: string | null, workspaceId?: string) =>
      change('tasks-list-icon', { kind: 'list', id }, { icon }, 'tasks.list_icon_set', workspaceId),
    setSpaceIcon: (id: string, icon: string | null) =>
      change('tasks-space-icon', { kind: 'space', id }, { icon }, 'tasks.space_icon_set'),
    // Null is sent as null to clear the colour, whereas creating a space without a swatch omits
    // the field.
    recolor: (target: PlaceTarget<'space' | 'folder'>, swatch: TaskSwatch | null) =>
      change('tasks-recolor', target, { color: swatch && SWATCH_HEX[swatch] }, 'tasks.recolored'),

    /** Deletes a folder. A space or list is archived. */
    remove(target: PlaceTarget) {
      const request = { method: 'DELETE', path: pathOf(target) } as const
      // Only for a space does the reply have to contain the `id`. For a folder or list,
      // `unreadReply` is used.
      const reply = target.kind === 'space' ? checkedOnly(PLACE_REPLIES.space) : unreadReply
      const event = target.kind === 'folder' ? 'tasks.folder_deleted' : 'tasks.archived'
      return write({ route: 'tasks-remove', request, reply, event }, refused)
    },
    restoreSpace(id: string, name?: string) {
      // Without a new name the body is an empty object, and the request asks for nothing beyond
      // the restore.
      const body = name === undefined ? {} : { name }
      const request = { method: 'POST', path: pathOf({ kind: 'space', id }, 'restore'), body } as const
      const reply = checkedOnly(PLACE_REPLIES.space)
      return write({ route: 'tasks-space-restore', request, reply, event: 'tasks.space_restored' }, refused)
    },
    /** `workspaceId` is that of the moment in which the list was archived: the offer outlives a change of workspace. */
    restoreList(id: string, workspaceId?: string) {
      const request = { method: 'POST', path: pathOf({ kind: 'list', id }, 'restore') } as const
      // This reply isn't emptied like the others: `folderArchived` reaches the caller and is
      // required.
      const reply = z.object({ folderArchived: z.boolean() })
      return write(
        { route: 'tasks-list-restore', request, reply, event: 'tasks.list_restored' },
        restoreRefused,
        workspaceId,
      )
    },

    async archivedSpaces(): Promise<ServiceAnswer<{ readonly spaces: readonly ArchivedSpace[] }>> {
      const answer = await askRoute(requests, {
        route: 'tasks-archived-spaces',
        request: { method: 'GET', path: tasksPath('spaces', 'archived') },
        reply: archivedSchema,
        refused: mapWorkspaceRefusal(requests, ({ status }) => (status === 404 ? { status: 'not-available' } : null)),
      })
      // Ends in the same answer as the 404 mapped above, so the caller has one case to handle.
      if (answer.status === 'not-found') return { status: 'not-available' }
      if (answer.status !== 'ok') return answer
      // `archivedAt` is replaced by `archivedDay`, which is null if the time is missing or doesn't
      // start with a day.
      const spaces = answer.reply.spaces.map(({ archivedAt, ...space }) => ({
        ...space,
        archivedDay: archivedAt?.match(LEADING_DAY)?.[0] ?? null, // As the server wrote it, in whatever time zone.
      }))
      return { status: 'ok', spaces }
    },
  }
}

/** For a reply that must be readable, but has nothing that the page needs. */
function checkedOnly(reply: ZodType) {
  // The given schema still runs first, so a malformed reply fails as before. Only a good one is
  // replaced by an empty object.
  return reply.transform(() => ({}))
}
