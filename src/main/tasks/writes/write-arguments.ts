/*
 * Describes, as Zod schemas, the argument lists that the task writes accept, one tuple for each
 * write in `WRITE_ARGUMENTS`. Small pieces such as the title, the day and the id are shared by the
 * larger schemas, so a limit changed in one reaches each write built from it. Two habits of Zod
 * shape the results: a plain object drops keys it doesn't name, and a union gives the first option
 * that fits, so the order of the options matters.
 */
import { z } from 'zod'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { bulkPatchSchema, TASK_BULK_MAX } from '../../../bridge/tasks/task-bulk'
import { TASK_TITLE_MAX } from '../../../bridge/tasks/task-change'
import { STATUS_COLOR_HEX, type StatusColor } from '../../../bridge/tasks/task-colors'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { taskPositionSchema } from './create-task-bulk'

const title = z.string().min(1).max(TASK_TITLE_MAX)
const day = z.iso.date()
const priority = z.enum(TASK_PRIORITIES)
const anchor = { beforeId: id.optional(), afterId: id.optional() }
/**
 * An empty list is refused, as is one longer than `TASK_BULK_MAX`.
 */
const bulkOf = <Item extends z.ZodType>(item: Item) => item.array().min(1).max(TASK_BULK_MAX)

/**
 * The title is added after `partial()`, which keeps it required: a title alone passes, a status
 * alone doesn't.
 */
export const newSubtaskArgument = z
  .object({ status: id, priority, assigneeId: id, startDay: day, dueDay: day })
  .partial()
  .extend({ title })

const fieldWrite = z.union([
  z.string(),
  z.number(),
  z.boolean(),
  z.null(),
  z.string().array(),
  z.object({ name: z.string(), url: z.string() }).array(),
  z.object({ amount: z.number() }),
  z.object({ url: z.string(), label: z.string().optional() }),
])

/**
 * A missing key and a null are different here. `{}` passes and `estimateMs: null` stays in the
 * result, while `estimateMs: 0` is refused because the number must be positive.
 */
const change = z
  .object({
    title,
    status: id,
    priority,
    assigneeId: id.nullable(),
    assigneeAgentId: id.nullable(),
    dueDay: day.nullable(),
    startDay: day.nullable(),
    description: z.string(),
    estimateMs: z.int().positive().nullable(),
    fields: z.record(id, fieldWrite),
    timelineColor: id.nullable(),
  })
  .partial()

const bulkUpdate = z.object({
  updates: bulkOf(z.object({ id, patch: bulkPatchSchema, expected: bulkPatchSchema.optional() })),
  undo: z.boolean().optional(),
})

const bulkMove = z.union([
  z.object({ ids: bulkOf(id), target: z.object({ listId: id, status: id }).partial(), ...anchor }),
  z.object({ restore: bulkOf(taskPositionSchema.extend({ id })) }),
])

/**
 * The flat form has no status, which the other form requires, and it names its neighbours
 * differently.
 */
const reorder = z.union([
  z.object({ listId: id, placement: z.literal('flat'), aboveId: id.optional(), belowId: id.optional() }),
  z.object({ listId: id, status: id, ...anchor }),
])

const label = z.string().min(1).max(200)
/**
 * `Object.hasOwn` refuses inherited names such as "toString", which a plain lookup would find.
 */
const color = z.custom<StatusColor>((name) => typeof name === 'string' && Object.hasOwn(STATUS_COLOR_HEX, name))
/**
 * One kind of change passes at a time: `{ order, add }` with valid parts comes out as `{ order }`.
 */
const statusChange = z.union([
  z.object({
    columns: z.object({ key: id.nullable(), label: label.nullable(), color: color.nullable() }).array(),
    shown: id.array().optional(),
    reassign: z.record(id, id).optional(),
  }),
  z.object({ order: id.array() }),
  z.object({ add: z.object({ label, color }) }),
  z.object({ update: z.object({ key: id, label: label.optional(), color: color.optional() }) }),
  z.object({ remove: z.object({ key: id, moveTo: id.optional() }) }),
])

/** The workspace of a change that waited in the page. Somebody with one workspace has the empty text for it. */
export const begunIn = z.string().max(200).optional()
/**
 * The second argument must be given, if only as null, whereas `begunIn` may be left out.
 */
const deleteArguments = z.tuple([id, z.string().max(200).nullable()])

export const WRITE_ARGUMENTS = {
  listPeople: z.tuple([id]),
  create: z.tuple([newSubtaskArgument.extend({ listId: id, isMilestone: z.boolean().optional() }), begunIn]),
  update: z.tuple([id, change, begunIn]),
  place: z.tuple([id, z.union([z.object({ beforeId: id }), z.object({ afterId: id })]), begunIn]),
  undo: z.tuple([id, id]),
  // Somebody with one workspace has the empty text for it.
  deleteTask: deleteArguments,
  deferDelete: deleteArguments,
  cancelDelete: z.tuple([id]),

  bulkUpdate: z.tuple([bulkUpdate]),
  bulkMove: z.tuple([bulkMove]),
  reorder: z.tuple([id, reorder]),
  changeStatuses: z.tuple([id, statusChange, begunIn]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
