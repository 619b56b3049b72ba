/*
 * Describes the arguments of the listed `tasks` calls, one tuple schema per call with the
 * arguments in order. `satisfies` checks the map against `ArgumentSchemas<'tasks'>` but keeps the
 * exact type of each tuple.
 */
import { z } from 'zod'
import { TIME_NOTE_MAX } from '../../../bridge/tasks/task-detail'
import { FIELD_TYPES } from '../../../bridge/tasks/task-fields'
import { LIST_CHANGES_MAX, TASK_SEARCH_MAX } from '../../../bridge/tasks/task-search'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { begunIn, newSubtaskArgument } from '../writes/write-arguments'

/**
 * Whole milliseconds above zero, so 0 and 1.5 both fail. `editTime` makes it optional, which lets
 * a note change without the duration being restated.
 */
const durationMs = z.int().positive()
const description = z.string().max(TIME_NOTE_MAX).optional()

/**
 * Calls that take a list of ids need at least one, so an empty array fails here.
 */
export const DETAIL_ARGUMENTS = {
  detail: z.tuple([id, begunIn]),
  listSubtasks: z.tuple([id, id.array().min(1)]),
  picture: z.tuple([id, id]),
  addSubtask: z.tuple([id, newSubtaskArgument, begunIn]),
  addTime: z.tuple([id, z.object({ durationMs, startedOn: z.iso.date().optional(), description })]),
  editTime: z.tuple([id, id, z.object({ durationMs: durationMs.optional(), description })]),
  removeTime: z.tuple([id, id]),

  listFields: z.tuple([id]),
  addField: z.tuple([id, z.object({ name: z.string().min(1).max(200), type: z.enum(FIELD_TYPES) })]),

  history: z.tuple([id, id.nullable()]),
  moveTask: z.tuple([id, id]),
  searchTasks: z.tuple([id, z.string().min(1).max(TASK_SEARCH_MAX)]),
  listChanges: z.tuple([id.array().min(1).max(LIST_CHANGES_MAX)]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
