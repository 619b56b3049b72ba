import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { filtersFromParams, type TaskNarrowing } from '../../../bridge/tasks/task-narrowing'
import {
  sentFilterSchema,
  sentListSchema,
  sentStatusSchema,
  sentSubtasksSchema,
  sentTaskSchema,
  textOrNull,
} from '../records/task-replies'

const tasks = sentTaskSchema.array()

/** The server names the filters that it applied as they travel in a query. */
const narrowing = z
  .object({ filters: z.record(z.string(), z.string()), q: z.string().default(''), viewId: textOrNull })
  .nullish()
  .transform((sent): TaskNarrowing | null => (sent ? { ...sent, filters: filtersFromParams(sent.filters) } : null))

export const placeReplySchema = z.object({
  scope: z.object({ spaceId: z.string(), folderId: textOrNull, listId: textOrNull }),
  lists: sentListSchema.array(),
  members: readableList(z.object({ userId: z.string(), name: z.string() })),
})

export const daysReplySchema = placeReplySchema.extend({
  window: z.object({ from: z.string(), to: z.string(), today: z.string() }),
  tasks,
  unscheduled: z.object({ total: z.number(), tasks }),
})

export const listPageSchema = z.object({
  tasks,
  nextCursor: textOrNull,
  subtasksByParentId: sentSubtasksSchema.nullish(),
})

export const listReplySchema = placeReplySchema.extend({
  sections: listPageSchema
    .extend({ list: sentListSchema, categoryTotals: z.record(z.string(), z.number()).nullish() })
    .array(),
  fields: readableList(z.looseObject({ id: z.string(), name: z.string() })),
  filter: sentFilterSchema,
})

export const boardReplySchema = placeReplySchema.extend({
  columns: z.object({ status: sentStatusSchema, total: z.number(), tasks }).array(),
  /** By status key on the board of one list, by list id on any other. Null means no more, as in every `nextCursor`. */
  nextCursors: z
    .record(z.string(), textOrNull)
    .transform((sent) =>
      Object.fromEntries(Object.entries(sent).filter((entry): entry is [string, string] => entry[1] !== null)),
    ),
  filter: sentFilterSchema,
  narrowing,
})

export const boardPagesSchema = z.object({
  pages: z.object({ listId: z.string(), tasks, nextCursor: textOrNull }).array(),
})

export const timelineReplySchema = daysReplySchema.extend({
  totalBars: z.number().nullable().default(null),
  dependencies: readableList(z.object({ fromId: z.string(), toId: z.string() })),
})

export const calendarReplySchema = daysReplySchema.extend({
  occurrences: z
    .object({
      id: z.string(),
      sourceTaskId: z.string(),
      title: z.string(),
      dueDate: z.unknown().optional(),
      listId: textOrNull,
      priority: z.enum(TASK_PRIORITIES).catch('none'),
    })
    .array(),
  narrowing,
})
