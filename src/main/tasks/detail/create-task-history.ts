/*
 * Reads a task's changes page by page and moves a task to another list. Each sent change is
 * reshaped into a `HistoryEntry` while its reply is parsed, so callers get entries ready to show
 * along with the cursor for the next page.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { CHANGE_ORIGINS, type HistoryEntry } from '../../../bridge/tasks/task-detail'
import { askFields } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal } from '../../backend/api/refusals'
import { textOrNull } from '../records/task-replies'
import { missingIssue } from '../task-refusals'
import { tasksPath } from '../tasks-path'

export const HISTORY_CHANGING_ROUTES = ['tasks-move']

/**
 * A missing value, null and a value without text all become null, so `before` and `after` are
 * either text or null.
 */
const valueSchema = z
  .object({ text: textOrNull })
  .nullish()
  .transform((value) => value?.text ?? null)
/**
 * An origin outside `CHANGE_ORIGINS` becomes null and doesn't fail the entry. `canUndo` is false
 * unless the server says otherwise. The transform lifts the name out of `field` and renames
 * `createdAt` to `at`.
 */
const entrySchema = z
  .object({
    id: z.string(),
    field: z.object({ name: z.string() }),
    before: valueSchema,
    after: valueSchema,
    actorName: textOrNull,
    origin: z.enum(CHANGE_ORIGINS).nullable().catch(null),
    createdAt: z.string(),
    isUndo: z.boolean().default(false),
    undoneBy: z.object({ changeId: z.string(), actorName: textOrNull }).nullable().default(null),
    canUndo: z.boolean().default(false),
  })
  .transform(({ field, createdAt, ...entry }): HistoryEntry => ({ ...entry, fieldName: field.name, at: createdAt }))
/**
 * The cursor may arrive as a number or as text. A sent 17 becomes '17', which fits the `before` of
 * the next call. Null means that there is no further page to ask for.
 */
const pageSchema = z.object({
  entries: readableList(entrySchema),
  nextBefore: z.union([z.number().transform(String), textOrNull]).default(null),
})
const movedSchema = z.object({ listId: z.string() })

export function createTaskHistory(requests: Requests) {
  return {
    /** One page of changes, newest first. `before` is the `nextBefore` of the page before. */
    history: async (taskId: string, before: string | null) =>
      askFields(requests, {
        route: 'tasks-history',
        request: { method: 'GET', path: tasksPath(taskId, 'changes'), query: before === null ? {} : { before } },
        reply: pageSchema,
        refused: mapWorkspaceRefusal(requests, missingIssue),
      }),

    // A list that can't take the task gets a status of its own, so it isn't mistaken for a missing
    // task.
    moveTask: async (taskId: string, listId: string) =>
      askFields(requests, {
        route: 'tasks-move',
        request: { method: 'POST', path: tasksPath(taskId, 'move'), body: { listId } },
        reply: movedSchema,
        refused: mapActionRefusal(requests, (refused) =>
          refused.code === 'invalid_list' ? { status: 'invalid-list' } : missingIssue(refused),
        ),
      }),
  }
}
