/*
 * Reads and changes which lists a task is in, which tasks it is linked to and who follows it, by
 * requests to the tasks API. Reads of one task go through `read`, which checks the reply against a
 * schema and hands it on under `data`. Changes go through `write`, which leaves the reply unread,
 * so the new state has to be fetched by another read. Refusals become statuses: for a change, the
 * known codes give 'not-linked' with a sentence, and the rest are treated as a missing task would
 * be.
 */
import { type ZodType, z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import { readableList } from '../../../bridge/readable-list'
import type { LinkKind, MembershipsByTask, TaskFollower, TaskLink } from '../../../bridge/tasks/task-connections'
import type { ApiRequest, Refused } from '../../backend/api/api-answer'
import { askFields, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal } from '../../backend/api/refusals'
import { textOrNull } from '../records/task-replies'
import { missingFeature, missingIssue, sentenceOf } from '../task-refusals'
import { tasksPath } from '../tasks-path'

/**
 * `as const` turns the names into a union of literals, and `write` takes its route from that
 * union, so a change under a name not listed here doesn't compile.
 */
export const CONNECTION_CHANGING_ROUTES = [
  'tasks-list-add',
  'tasks-list-remove',
  'tasks-link-add',
  'tasks-link-remove',
  'tasks-follow',
  'tasks-unfollow',
] as const

/**
 * Refusal codes that say why a change wasn't possible although the task itself may be there. A
 * code left out of this set goes to missingIssue instead.
 */
const NOT_LINKED = new Set([
  'invalid_list',
  'home_list',
  'already_in_list',
  'self_link',
  'already_linked',
  'link_cycle',
  'link_not_found',
  'target_not_found',
  'invalid_follower',
])
/**
 * Shown when sentenceOf finds no sentence in the refusal.
 */
const NOT_LINKED_FALLBACK = 'Vemra didn’t take that change.'

const named = z.object({ id: z.string(), name: z.string() })
const listsSchema = z.object({
  home: orNull(z.object({ listId: z.string(), listName: z.string(), spaceName: z.string(), folderName: textOrNull })),
  others: z.object({ listId: z.string(), name: z.string() }).array(),
})
/**
 * `row` tells whether a folder gets a line of its own: it needs a name, and neither flag may be
 * set. A missing or null flag counts as false. A folder named 'Plans' with parentHidden true gets
 * row false but keeps its `lists`, so they can still be offered.
 */
const pickerFolderSchema = z
  .object({
    id: textOrNull,
    name: textOrNull,
    parentHidden: z.boolean().nullish(),
    syntheticFolderless: z.boolean().nullish(),
    lists: named.array(),
  })
  .transform(({ parentHidden, syntheticFolderless, ...folder }) => ({
    ...folder,
    row: !parentHidden && !syntheticFolderless && Boolean(folder.name),
  }))
const pickerSchema = z
  .object({ spaces: named.extend({ folders: pickerFolderSchema.array() }).array() })
  .transform(({ spaces }) => spaces)
const membershipsSchema = z
  .object({ listsByTaskId: z.record(z.string(), z.object({ name: z.string(), isHome: z.boolean() }).array()) })
  .transform(({ listsByTaskId }): { byTask: MembershipsByTask } => ({ byTask: listsByTaskId }))
/**
 * `other` becomes null when the reply leaves it out, so a link without its other task still parses
 * and can still be removed by its id.
 */
const linkSchema = z.object({
  id: z.string(),
  linkType: z.string(),
  sourceIssueId: z.string(),
  other: z.object({ id: z.string(), key: z.string(), title: z.string() }).nullable().default(null),
})
const linksSchema = z.object({ links: readableList(linkSchema) })
const followersSchema = z
  .object({ followers: readableList(z.object({ userId: z.string(), displayName: z.string() })) })
  .transform(({ followers }): TaskFollower[] =>
    followers.map(({ userId, displayName }) => ({ userId, name: displayName })),
  )

/** A task's further lists, its links to other tasks and its followers. A page reads a section again after a write. */
export function createTaskConnections(requests: Requests) {
  // Wrapping the parsed reply in `data` gives each read the same outer shape, whether the schema
  // yields a list or an object.
  const read = <Data>(route: string, path: string, reply: ZodType<Data>) =>
    askFields(requests, {
      route,
      request: { method: 'GET', path },
      reply: reply.transform((data) => ({ data })),
      refused: mapWorkspaceRefusal(requests, missingIssue),
    })
  const write = (route: (typeof CONNECTION_CHANGING_ROUTES)[number], request: ApiRequest) =>
    askFields(requests, { route, request, reply: unreadReply, refused: mapActionRefusal(requests, notLinked) })

  return {
    taskLists: async (taskId: string) => read('tasks-lists', tasksPath(taskId, 'lists'), listsSchema),
    listPicker: async (taskId: string) => read('tasks-list-picker', tasksPath(taskId, 'lists', 'picker'), pickerSchema),
    addToList: async (taskId: string, listId: string) =>
      write('tasks-list-add', { method: 'POST', path: tasksPath(taskId, 'lists'), body: { listId } }),
    removeFromList: async (taskId: string, listId: string) =>
      write('tasks-list-remove', { method: 'DELETE', path: tasksPath(taskId, 'lists'), body: { listId } }),

    // One request for many tasks: ['a', 'b'] is sent as ids 'a,b'. The path names no single task,
    // so a refusal goes to missingFeature rather than missingIssue.
    listMemberships: (taskIds: readonly string[]) =>
      askFields(requests, {
        route: 'tasks-list-memberships',
        request: { method: 'GET', path: tasksPath('list-memberships'), query: { ids: taskIds.join(',') } },
        reply: membershipsSchema,
        refused: mapWorkspaceRefusal(requests, missingFeature),
      }),

    // The schema is built anew for each call, because the kind of a link depends on the task from
    // which it is seen.
    async links(taskId: string) {
      const reply = linksSchema.transform(({ links }) => links.map((link) => toLink(link, taskId)))
      return read('tasks-links', tasksPath(taskId, 'links'), reply)
    },
    /** The API has no "blocked by": it is the other task's "blocks". */
    async addLink(taskId: string, otherId: string, kind: LinkKind) {
      // For addLink('A', 'B', 'blocked-by') the source is B and the target A, so the request goes
      // to B's links and says that B blocks A. Swapping only one of the two would link a task to
      // itself.
      const [sourceId, targetIssueId] = kind === 'blocked-by' ? [otherId, taskId] : [taskId, otherId]
      const body = { targetIssueId, linkType: kind === 'related' ? kind : 'blocks' }
      return write('tasks-link-add', { method: 'POST', path: tasksPath(sourceId, 'links'), body })
    },
    // The link id is part of the path here, while lists and followers are removed by an id in the
    // body of the DELETE.
    removeLink: async (taskId: string, linkId: string) =>
      write('tasks-link-remove', { method: 'DELETE', path: tasksPath(taskId, 'links', linkId) }),

    followers: async (taskId: string) => read('tasks-followers', tasksPath(taskId, 'followers'), followersSchema),
    follow: async (taskId: string, userId: string) =>
      write('tasks-follow', { method: 'POST', path: tasksPath(taskId, 'followers'), body: { userId } }),
    unfollow: async (taskId: string, userId: string) =>
      write('tasks-unfollow', { method: 'DELETE', path: tasksPath(taskId, 'followers'), body: { userId } }),
  }
}

/**
 * The reverse of addLink's mapping: a stored 'blocks' reads as 'blocks' on its source task and as
 * 'blocked-by' on its target. Any linkType but 'related' is taken as blocking.
 */
function toLink({ id, linkType, sourceIssueId, other }: z.infer<typeof linkSchema>, taskId: string): TaskLink {
  if (linkType === 'related') return { id, kind: 'related', other }
  // Ids are compared without regard to case, so 'AB1' and 'ab1' are the same task. With a plain
  // comparison such a task would show its own 'blocks' as 'blocked-by'.
  return { id, kind: sourceIssueId.toLowerCase() === taskId.toLowerCase() ? 'blocks' : 'blocked-by', other }
}

/**
 * A refusal without a code is looked up as '', which isn't in the set, and so goes to
 * missingIssue.
 */
function notLinked(refused: Refused) {
  if (!NOT_LINKED.has(refused.code ?? '')) return missingIssue(refused)
  return { status: 'not-linked', message: sentenceOf(refused) ?? NOT_LINKED_FALLBACK } as const
}
