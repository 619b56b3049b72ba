import { z } from 'zod'
import { filterConditionSchema } from '../../../bridge/tasks/task-filter'
import { taskNarrowingSchema } from '../../../bridge/tasks/task-narrowing'
import { CALENDAR_DAYS_MAX, TIMELINE_DAYS_MAX } from '../../../bridge/tasks/task-view'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { taskDaysSchema } from '../records/task-days'

export const scopeArgument = z.object({ spaceId: id, folderId: id.nullable(), listId: id.nullable() })

const cursor = z.string().min(1)
const filtered = scopeArgument.extend({ conditions: filterConditionSchema.array().optional() })
const subtasks = z.literal('expanded').optional()
const narrowing = taskNarrowingSchema.optional()

const viewRequest = z.discriminatedUnion('view', [
  filtered.extend({ view: z.literal('list'), subtasks }),
  filtered.extend({ view: z.literal('board'), narrowing }),
  scopeArgument.extend({ view: z.literal('calendar'), days: taskDaysSchema(CALENDAR_DAYS_MAX).optional(), narrowing }),
  scopeArgument.extend({ view: z.literal('timeline'), days: taskDaysSchema(TIMELINE_DAYS_MAX).optional() }),
])

export const VIEW_ARGUMENTS = {
  view: z.tuple([viewRequest]),
  listMore: z.tuple([filtered.extend({ sectionListId: id, cursor, subtasks })]),
  boardMore: z.tuple([filtered.extend({ status: id, cursors: z.record(id, cursor), narrowing })]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
