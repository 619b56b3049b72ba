/*
 * Reads and sets the rule by which a task repeats, and lists, adds and removes its shares. The
 * changes are sent through `requests.bound(workspaceId)`, so that they belong to the workspace in
 * which they were begun, while the list of shares is read through `requests` as it stands. Sharing
 * and unsharing have one reply schema and one set of refusal sentences in common, and setRepeat
 * has its own.
 */
import { z } from 'zod'
import type { TaskShareChange, TaskShareEntry } from '../../../bridge/tasks/task-connections'
import { type RepeatRule, repeatRuleSchema } from '../../../bridge/tasks/task-detail'
import type { ApiRequest, Refused } from '../../backend/api/api-answer'
import { askFields } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal } from '../../backend/api/refusals'
import { textOrNull } from '../records/task-replies'
import { missingIssue } from '../task-refusals'
import { tasksPath } from '../tasks-path'

export const SHARE_CHANGING_ROUTES = ['tasks-repeat', 'tasks-share', 'tasks-unshare']

/**
 * From refusal code to the sentence that the person reads. A new code needs an entry here, or
 * notShared treats it as it would a missing task.
 */
const NOT_SHARED = new Map([
  ['already_shared', 'This task is already shared with them.'],
  ['invalid_email', 'That isn’t an email address.'],
  ['invalid_user', 'That person isn’t in this workspace any more.'],
  ['invalid_list', 'That list isn’t there any more, or isn’t shared with you.'],
  ['share_not_found', 'That share was already removed.'],
  ['sharing_disabled', 'This workspace doesn’t allow sharing tasks outside it.'],
])

/**
 * A missing rule and a null one both come out as `rule: null`, which means that the task doesn't
 * repeat.
 */
const repeatSchema = z
  .object({ recurrenceRule: repeatRuleSchema.nullish() })
  .transform(({ recurrenceRule }) => ({ rule: recurrenceRule ?? null }))
const shareSchema = z.object({
  id: z.string(),
  sharedWithListId: textOrNull,
  sharedWithUserId: textOrNull,
  sharedWithEmail: textOrNull,
  displayName: textOrNull,
})
const sharesSchema = z
  .object({ shares: shareSchema.array() })
  .transform(({ shares }) => ({ data: shares.map(toEntry) }))
/**
 * The catch keeps an accepted change from failing over its reply: `{}` or a reply of another shape
 * gives publicLink null, for not known, while true and false pass through.
 */
const sharedSchema = z
  .object({ isPublicReadable: z.boolean().nullable() })
  .catch({ isPublicReadable: null })
  .transform(({ isPublicReadable }) => ({ publicLink: isPublicReadable }))

/** How a task repeats, and who else may read it. `workspaceId` names the workspace in which a change was begun. */
export function createTaskShare(requests: Requests) {
  const write = (route: string, request: ApiRequest, workspaceId?: string) =>
    askFields(requests.bound(workspaceId), {
      route,
      request,
      reply: sharedSchema,
      refused: mapActionRefusal(requests, notShared),
    })

  return {
    /** Null stops the repeat. */
    setRepeat: async (taskId: string, rule: RepeatRule | null, workspaceId?: string) =>
      askFields(requests.bound(workspaceId), {
        route: 'tasks-repeat',
        request: { method: 'PUT', path: tasksPath(taskId, 'recurrence'), body: { recurrenceRule: rule } },
        reply: repeatSchema,
        refused: mapActionRefusal(requests, missingIssue),
      }),

    shares: async (taskId: string) =>
      askFields(requests, {
        route: 'tasks-shares',
        request: { method: 'GET', path: tasksPath(taskId, 'shares') },
        reply: sharesSchema,
        refused: mapWorkspaceRefusal(requests, missingIssue),
      }),
    // The change is the request body as it stands, so its key alone tells the server whether a
    // person, an email address or a list is meant.
    share: async (taskId: string, change: TaskShareChange, workspaceId?: string) =>
      write('tasks-share', { method: 'POST', path: tasksPath(taskId, 'shares'), body: change }, workspaceId),
    unshare: async (taskId: string, shareId: string, workspaceId?: string) =>
      write('tasks-unshare', { method: 'DELETE', path: tasksPath(taskId, 'shares'), body: { shareId } }, workspaceId),
  }
}

/**
 * The order decides the kind: a list id wins over a user id, and what has neither counts as an
 * email share. A list gets no name here, only its id, so the caller has to find the name.
 */
function toEntry({ id, displayName, ...share }: z.infer<typeof shareSchema>): TaskShareEntry {
  if (share.sharedWithListId) return { id, kind: 'list', name: null, listId: share.sharedWithListId }
  // A person without a display name goes by the email address, and by null if that is missing too.
  if (share.sharedWithUserId) return { id, kind: 'person', name: displayName ?? share.sharedWithEmail, listId: null }
  return { id, kind: 'email', name: share.sharedWithEmail, listId: null }
}

/**
 * Only codes in NOT_SHARED give 'not-shared'. A refusal with no code is looked up as '', finds
 * nothing and goes to missingIssue.
 */
function notShared(refused: Refused) {
  const message = NOT_SHARED.get(refused.code ?? '')
  return message === undefined ? missingIssue(refused) : ({ status: 'not-shared', message } as const)
}
