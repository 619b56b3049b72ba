/*
 * Builds two read-only requests on the `requests` object it is given: a word search within one
 * space, and a query for the change marks of several lists. Both hand `askFields` a route name, a
 * GET request, a reply schema and a mapper for refusals, so the schemas decide what callers get.
 * Search hits are reshaped on the way out, while marks keep the shape sent.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { type FoundTask, TASK_SEARCH_LIMIT } from '../../../bridge/tasks/task-search'
import { askFields } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import { textOrNull } from '../records/task-replies'
import { missingFeature } from '../task-refusals'
import { tasksPath } from '../tasks-path'

const hitSchema = z.object({
  id: z.string(),
  key: z.string(),
  title: z.string(),
  listId: textOrNull,
  parentIssueId: textOrNull,
})
/**
 * List names come in a separate map keyed by task id and are joined on here. With `{ a: 'Plans'
 * }`, the hit `a` gets the `listName` 'Plans'; a hit that the map lacks gets null, as does every
 * hit when the reply has no map.
 */
const foundSchema = z
  .object({ tasks: readableList(hitSchema), listNamesByTaskId: z.record(z.string(), z.string()).default({}) })
  .transform(({ tasks, listNamesByTaskId }) => ({
    tasks: tasks.map(
      ({ parentIssueId, ...hit }): FoundTask => ({
        ...hit,
        listName: listNamesByTaskId[hit.id] ?? null,
        parentId: parentIssueId,
      }),
    ),
  }))
/**
 * A mark may be text or a number, so compare marks for equality, not for order.
 */
const marksSchema = z.object({ marks: z.record(z.string(), z.union([z.string(), z.number()])) })

export function createTaskSearch(requests: Requests) {
  return {
    async searchTasks(spaceId: string, words: string) {
      const query = { q: words, limit: String(TASK_SEARCH_LIMIT) }
      return askFields(requests, {
        route: 'tasks-search',
        request: { method: 'GET', path: tasksPath('spaces', spaceId, 'search'), query },
        reply: foundSchema,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      })
    },

    /** A list's mark differs from an earlier one when anything in the list has changed since. */
    listChanges: (listIds: readonly string[]) =>
      askFields(requests, {
        route: 'tasks-list-changes',
        request: { method: 'GET', path: tasksPath('list-changes'), query: { ids: listIds.join(',') } },
        reply: marksSchema,
        refused: mapWorkspaceRefusal(requests, missingFeature),
      }),
  }
}
