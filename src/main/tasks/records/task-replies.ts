/*
 * Describes what the server sends for tasks, lists and filters, and derives the types that the
 * mappers take. Parsing fills in defaults, so later code meets null or false where the server left
 * certain values out. Some unknown values fall back to a harmless one, but a missing required
 * field fails its whole object. Dates and custom fields pass unchecked and are judged when the row
 * is built.
 */
import { z } from 'zod'
import { personName } from '../../../bridge/account/person-name'
import { readableList } from '../../../bridge/readable-list'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { FILTER_FIELD_TYPES, FILTER_UNITS, filterConditionSchema } from '../../../bridge/tasks/task-filter'

/** A text that the server may leave out. */
export const textOrNull = z.string().nullable().default(null)

/**
 * `category` is any text, not an enum, so that a new one still parses. `toStatus` then falls back
 * to the key.
 */
export const sentStatusSchema = z.object({
  key: z.string(),
  label: z.string(),
  color: textOrNull,
  category: z.string().nullish(),
})

/**
 * `dueDate` and `startDate` are unknown on purpose: a stricter type here would reject the whole
 * task for one bad date, before `toTask` could replace it with null.
 */
export const sentTaskSchema = z.object({
  id: z.string(),
  key: z.string(),
  title: z.string(),
  listId: textOrNull,
  parentId: textOrNull,
  status: sentStatusSchema,
  // What only a newer server knows costs the row that one thing, not the view its rows.
  priority: z.enum(TASK_PRIORITIES).catch('none'),
  canDelete: z.boolean(),
  canEdit: z.boolean(),
  assignee: z
    .object({
      type: z.enum(['user', 'agent']).catch('user'),
      id: z.string(),
      name: personName,
      avatarUrl: z.string().nullish(),
    })
    .nullish(),
  dueDate: z.unknown().optional(),
  startDate: z.unknown().optional(),
  estimateMs: z.number().nullable().default(null),
  subtasks: z.object({ count: z.number(), done: z.number() }).nullish(),
  pictures: z.object({ total: z.number(), images: z.object({ id: z.string(), url: z.string() }).array() }).nullish(),
  position: z.number(),
  customFields: z.record(z.string(), z.unknown()).nullish(),
  milestone: z.boolean().default(false),
  timelineColor: textOrNull,
})

export const savedTaskSchema = z.object({ task: sentTaskSchema })

/**
 * Nothing here catches a failure, so one task that doesn't parse fails the whole record.
 */
export const sentSubtasksSchema = z.record(z.string(), sentTaskSchema.array())

/**
 * `statuses` may be empty but not missing. A list counts as open to new tasks unless the server
 * says otherwise.
 */
export const sentListSchema = z.object({
  id: z.string(),
  name: z.string(),
  folderId: textOrNull,
  folderName: textOrNull,
  statuses: sentStatusSchema.array(),
  canAdd: z.boolean().default(true),
})

/**
 * An unknown priority becomes null, which keeps the option and drops only its priority.
 */
const sentOptionSchema = z.object({
  value: z.string(),
  label: z.string(),
  swatch: z.string().nullish(),
  priority: z.enum(TASK_PRIORITIES).nullish().catch(null),
})

/**
 * The loose object keeps keys that aren't named here, and `toListFilter` passes them on with the
 * field.
 */
export const sentFilterSchema = z.object({
  offered: z.boolean(),
  conditions: filterConditionSchema.array(),
  // A newer server may offer a type of field that this app can't filter by.
  fields: readableList(
    z.looseObject({
      key: z.string(),
      label: z.string(),
      type: z.enum(FILTER_FIELD_TYPES),
      unit: z.enum(FILTER_UNITS).optional(),
      options: sentOptionSchema.array().optional(),
    }),
  ),
})

/**
 * These are the types after parsing: `color` is a text or null, never undefined, although the
 * server may omit it.
 */
export type SentStatus = z.infer<typeof sentStatusSchema>
export type SentTask = z.infer<typeof sentTaskSchema>
export type SentList = z.infer<typeof sentListSchema>
export type SentOption = z.infer<typeof sentOptionSchema>
export type SentFilter = z.infer<typeof sentFilterSchema>
