/*
 * Turns the task records that were sent into the one shape that the workload uses, and answers
 * whether such a task is closed or late. Most fields fall back to a neutral value when they can't
 * be read, so one odd field doesn't cost the task. The rules at the end rely on the status
 * category and due date as the schema has settled them.
 */
import { z } from 'zod'
import { personName } from '../../../../bridge/account/person-name'
import { readableList } from '../../../../bridge/readable-list'
import { TASK_PRIORITIES } from '../../../../bridge/tasks/task'
import { inferStatusCategory } from '../../../field-cells/status-vocabulary'
import { dueDay } from '../../../field-cells/task-due-cell'
import { DEFAULT_ISSUE_PRIORITY } from '../../../kit/task-edits'
import type { SentRecord } from '../../sent-records'

const text = z.string()
/**
 * A missing field, or one of the wrong type, reads as null.
 */
const textOrNone = text.nullable().catch(null)
/**
 * Also stands in for an assignee that can't be read, such as one of an unknown kind, so the task
 * still shows under nobody.
 */
const UNASSIGNED = { kind: 'unassigned', id: null, label: '', role: null } as const

/**
 * Only a human's label goes through `personName`; an agent's stays as it was sent.
 */
const assigneeSchema = z
  .object({
    kind: z.enum(['human', 'agent', 'unassigned']),
    id: textOrNone,
    label: text.catch(''),
    role: textOrNone,
  })
  .transform((one) => (one.kind === 'human' ? { ...one, label: personName.parse(one.label) } : one))
export type WorkloadAssignee = Readonly<z.infer<typeof assigneeSchema>>

/**
 * `id`, `title` and `status` have no fallback, so a record without one of them fails. A due date
 * in which `dueDay` finds no day becomes null. The category is inferred from the status key only
 * if the one sent is missing or unknown.
 */
const workloadTaskSchema = z
  .object({
    id: text,
    title: text,
    /** A status key of its list. */
    status: text,
    statusCategory: z.enum(['open', 'active', 'done', 'cancelled']).nullable().catch(null),
    priority: z.enum(TASK_PRIORITIES).catch(DEFAULT_ISSUE_PRIORITY),
    assignee: assigneeSchema.catch(UNASSIGNED),
    plannedStartAt: textOrNone,
    /** Begins with the due day, in UTC. */
    dueDate: textOrNone.transform((iso) => (dueDay(iso) ? iso : null)),
    timeEstimateMs: z.number().nonnegative().nullable().catch(null),
    listId: text.catch(''),
    listName: text.catch(''),
    /** Those of the folder that its list lies in. */
    clientName: textOrNone,
    clientColor: z
      .string()
      .regex(/^#[0-9a-f]{6}$/i)
      .nullable()
      .catch(null),
    folderId: textOrNone,
  })
  .transform((task) => ({ ...task, statusCategory: task.statusCategory ?? inferStatusCategory(task.status) }))
/** A task as the workload reads it. */
export type WorkloadTask = Readonly<z.infer<typeof workloadTaskSchema>>

const tasksSchema = readableList(workloadTaskSchema)
export const workloadTasksOf = (sent: readonly SentRecord[]): readonly WorkloadTask[] => tasksSchema.parse(sent)

/**
 * Cancelled counts as closed too, so neither kind is late or carried over to the current week.
 */
export const isClosed = ({ statusCategory }: WorkloadTask) =>
  statusCategory === 'done' || statusCategory === 'cancelled'

/** Late is an open task that was due before `lateDayYmd`. */
export const isLateTask = (task: WorkloadTask, lateDayYmd: string) =>
  task.dueDate !== null && task.dueDate.slice(0, 10) < lateDayYmd && !isClosed(task)
