/*
 * Reads one task in full for the panel, loads further subtasks, and saves new subtasks and time
 * entries. A reply passes through `detailSchema`, which marks a part that doesn't fit, and then
 * through `toDetail`, which turns such parts into null and names them in `unread`. On the way the
 * picture addresses are put into `pictureUrls`, the one piece of state here. `picture` looks them
 * up later, so a task's detail has to be read before its pictures can be shown.
 */
import { z } from 'zod'
import { keepNewest } from '../../../bridge/keep-newest'
import { readableList } from '../../../bridge/readable-list'
import type { NewSubtask } from '../../../bridge/tasks/task-change'
import { repeatRuleSchema, type TaskDetail, type TimeEntry } from '../../../bridge/tasks/task-detail'
import type { Refused } from '../../backend/api/api-answer'
import { askFields, askRoute, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import type { TaskPictures } from '../../backend/pictures/create-task-pictures'
import type { TaskRows } from '../records/create-task-rows'
import { toList } from '../records/task-records'
import {
  savedTaskSchema,
  sentListSchema,
  sentSubtasksSchema,
  sentTaskSchema,
  textOrNull,
} from '../records/task-replies'
import { invalidChoice, NOT_AVAILABLE } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import { newTaskBody } from '../writes/write-bodies'
import { sentFieldSchema, toPanelField } from './field-records'

export const DETAIL_CHANGING_ROUTES = ['tasks-subtask-add', 'tasks-time-add', 'tasks-time-edit', 'tasks-time-remove']

/**
 * How many tasks keep their picture addresses. Reading the detail of a 51st task drops the one
 * read longest ago.
 */
export const PICTURE_TASKS_KEPT = 50
/**
 * Used when the server refuses a change to a synced entry without a message of its own.
 */
const SYNCED = 'This entry is synced from another tool. Change it there.'
/**
 * Marks a part that didn't fit, so that `readPart` can tell it from null or a missing part, which
 * are both allowed.
 */
const UNREADABLE = 'unreadable'

/** A part of the detail that doesn't fit is left out, and the rest still shows. The server sends null for its own. */
const part = <Part>(schema: z.ZodType<Part>) =>
  z
    .union([schema, z.literal(UNREADABLE)])
    .nullish()
    .catch(UNREADABLE)

/**
 * `synced` counts as false when the reply doesn't mention it.
 */
const timeEntrySchema: z.ZodType<TimeEntry> = z.object({
  id: z.string(),
  durationMs: z.number(),
  startedAt: textOrNull,
  description: textOrNull,
  userName: textOrNull,
  synced: z.boolean().default(false),
})
/**
 * `task` has no fallback, so a reply without a fitting task fails as a whole. The parts wrapped in
 * `part` fail alone. A repeat rule that can't be read is dropped while its `summary` stays, and a
 * total that isn't a number becomes 0.
 */
const detailSchema = z.object({
  task: sentTaskSchema,
  description: textOrNull,
  list: sentListSchema.nullish(),
  pictures: part(z.object({ id: z.string(), url: z.string() }).array()),
  fields: part(readableList(sentFieldSchema)),
  timeEntries: part(timeEntrySchema.array()),
  totalDurationMs: z.number().catch(0),
  subtasksByParentId: part(sentSubtasksSchema),
  subtasksComplete: z.boolean().default(true),
  recurrence: z.object({ rule: repeatRuleSchema.optional().catch(undefined), summary: z.string() }).nullish(),
  unread: z.string().array().default([]),
})
const subtasksSchema = z.object({ subtasksByParentId: sentSubtasksSchema })
const savedEntrySchema = z.object({ entry: timeEntrySchema })
/**
 * The message must have at least one character, so an empty one gives way to `SYNCED`.
 */
const userMessageSchema = z.object({ userMessage: z.string().min(1) })

type Deps = {
  readonly requests: Requests
  readonly pictures: TaskPictures | null
  readonly rows: TaskRows
  readonly log: Log
}
type NewEntry = { readonly durationMs: number; readonly startedOn?: string; readonly description?: string }
/**
 * A missing `description` leaves the saved one alone, while an empty one clears it.
 */
type EntryChange = { readonly durationMs?: number; readonly description?: string }

/** What the panel reads and saves of one task. Pages name pictures by id: their signed addresses stay here. */
export function createTaskDetail({ requests, pictures, rows, log }: Deps) {
  /** By task id, then picture id. The task that was read longest ago comes first. */
  const pictureUrls = new Map<string, ReadonlyMap<string, string>>()
  // Built once, since adding, editing and removing time share the same refusals.
  const timeRefused = mapActionRefusal(requests, timeRefusal)

  function keepPictures(taskId: string, sent: readonly { id: string; url: string }[]) {
    // Replaces whatever the task had, so a picture that the newest reply no longer names can't be
    // found any more. Should an id come twice, its last address counts.
    const urls = new Map(sent.map(({ id, url }) => [id, url]))
    keepNewest(pictureUrls, taskId, urls, PICTURE_TASKS_KEPT)
  }

  async function toDetail(route: string, reply: z.infer<typeof detailSchema>): Promise<TaskDetail> {
    // Starts with the parts that the server itself couldn't read. Being a set, it names a part
    // once even if that part also fails here.
    const unread = new Set(reply.unread)
    // Null and missing both give null without a warning, because that is how the server says there
    // is nothing. Only the `UNREADABLE` mark is logged and added to `unread`.
    function readPart<Part>(name: string, sent: Part | typeof UNREADABLE | undefined) {
      if (sent !== UNREADABLE) return sent ?? null
      log.warn('tasks.detail_part_unreadable', { route, part: name })
      unread.add(name)
      return null
    }
    // The four parts are read before the result is built, because `subtasksComplete` and `unread`
    // at the end depend on what these calls add to the set.
    const sentPictures = readPart('pictures', reply.pictures)
    const sentFields = readPart('fields', reply.fields)
    const entries = readPart('timeEntries', reply.timeEntries)
    const sentSubtasks = readPart('subtasks', reply.subtasksByParentId)
    // An empty list still replaces the kept addresses, but null leaves those of an earlier read in
    // place. The key is the task's id in the reply.
    if (sentPictures) keepPictures(reply.task.id, sentPictures)

    // One entry for each parent, with its id carried along so that `Object.fromEntries` can put
    // the levels back together. Without subtasks this is empty and the result is `{}`.
    const levels = Object.entries(sentSubtasks ?? {}).map(
      async ([id, sent]) => [id, await rows.rows(route, sent)] as const,
    )
    const [task, subtasks] = await Promise.all([rows.row(route, reply.task), Promise.all(levels)])
    // Values are looked up by field id, so a field without one is passed on as undefined. The
    // `flatMap` below leaves out a field for which `toPanelField` gives nothing.
    const values = reply.task.customFields ?? {}
    // Subtasks that couldn't be read make `subtasksComplete` false even if the server said true,
    // so an empty `subtasks` isn't taken for the full set. `recurrence` is left out when the reply
    // has none, but a sent null is kept.
    return {
      task,
      description: reply.description ?? '',
      list: reply.list ? toList(reply.list) : null,
      pictures: sentPictures?.map(({ id }) => id) ?? null,
      fields: sentFields?.flatMap((sent) => toPanelField(sent, values[sent.id]) ?? []) ?? null,
      time: entries && { entries, totalMs: reply.totalDurationMs },
      subtasks: Object.fromEntries(subtasks),
      subtasksComplete: reply.subtasksComplete && !unread.has('subtasks'),
      ...(reply.recurrence !== undefined && { recurrence: reply.recurrence }),
      unread: [...unread],
    }
  }

  return {
    /** A look after a save goes to the workspace of that save. */
    async detail(taskId: string, workspaceId?: string) {
      const route = 'tasks-detail'
      const answer = await askRoute(requests.bound(workspaceId), {
        route,
        request: { method: 'GET', path: tasksPath(taskId) },
        reply: detailSchema,
        // On an older server this address only changes and deletes a task.
        refused: mapWorkspaceRefusal(requests, (refused) =>
          refused.status === 405 ? NOT_AVAILABLE : missingRoute(refused),
        ),
      })
      // A refusal goes back as it came. `toDetail` runs for an ok answer alone, so a failed read
      // leaves the kept picture addresses alone.
      return answer.status === 'ok' ? ({ status: 'ok', detail: await toDetail(route, answer.reply) } as const) : answer
    },

    async listSubtasks(listId: string, parentIds: readonly string[]) {
      const route = 'tasks-subtasks'
      // The parents go into a single query value: `a` and `b` are sent as `a,b`.
      const query = { parents: parentIds.join(',') }
      const answer = await askRoute(requests, {
        route,
        request: { method: 'GET', path: tasksPath('lists', listId, 'subtasks'), query },
        reply: subtasksSchema,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      })
      if (answer.status !== 'ok') return answer
      return { status: 'ok', subtasks: await rows.subtasksByParent(route, answer.reply.subtasksByParentId) } as const
    },

    /** A data address. Null until the task's detail has been read. */
    async picture(taskId: string, pictureId: string): Promise<string | null> {
      // Looks only at what was kept and asks the server for no address. An unknown task, one
      // pushed out by newer reads, or an unknown picture id gives null.
      const url = pictureUrls.get(taskId)?.get(pictureId)
      return url && pictures ? pictures.get({ id: pictureId, url }) : null
    },

    // The saved task comes back as a row made by the same `rows` as the detail's, so the page can
    // add it to the list as it is. A refused choice is looked for first, and `missingRoute` takes
    // what remains.
    async addSubtask(parentId: string, subtask: NewSubtask, workspaceId?: string) {
      const route = 'tasks-subtask-add'
      const answer = await askRoute(requests.bound(workspaceId), {
        route,
        request: { method: 'POST', path: tasksPath(parentId, 'subtasks'), body: newTaskBody(subtask) },
        reply: savedTaskSchema,
        refused: mapActionRefusal(requests, (refused) => invalidChoice(refused) ?? missingRoute(refused)),
      })
      if (answer.status !== 'ok') return answer
      return { status: 'ok', task: await rows.row(route, answer.reply.task) } as const
    },

    async addTime(taskId: string, { durationMs, startedOn, description }: NewEntry) {
      // An empty day or description isn't sent at all, so a new entry has the key only when there
      // is something in it.
      const body = {
        durationMs,
        ...(startedOn && { startedAt: middayUtc(startedOn) }),
        ...(description && { description }),
      }
      return askFields(requests, {
        route: 'tasks-time-add',
        request: { method: 'POST', path: tasksPath(taskId, 'time-entries'), body },
        reply: savedEntrySchema,
        refused: timeRefused,
      })
    },

    async editTime(taskId: string, entryId: string, { description, ...change }: EntryChange) {
      // Undefined leaves the key out and so keeps the saved text. An empty string is sent as null
      // to clear it, and other text goes as it is.
      const body = { ...change, ...(description !== undefined && { description: description || null }) }
      return askFields(requests, {
        route: 'tasks-time-edit',
        request: { method: 'PATCH', path: tasksPath(taskId, 'time-entries', entryId), body },
        reply: savedEntrySchema,
        refused: timeRefused,
      })
    },

    removeTime: async (taskId: string, entryId: string) =>
      askFields(requests, {
        route: 'tasks-time-remove',
        request: { method: 'DELETE', path: tasksPath(taskId, 'time-entries', entryId) },
        reply: unreadReply,
        refused: timeRefused,
      }),
  }
}

/** Midday, so that the web app shows the same day wherever it is opened. */
function middayUtc(day: string): string {
  // `day` has to be a plain `YYYY-MM-DD`, because it is joined to the time as text.
  return `${day}T12:00:00.000Z`
}

/**
 * Status and code must both match. A 409 with another code, or a 404 that isn't `entry_not_found`,
 * falls through to `missingRoute`.
 */
function timeRefusal(refused: Refused) {
  const { status, code, body } = refused
  if (status === 409 && code === 'synced_entry') {
    // The server's own sentence is preferred. A body that is missing or shaped differently makes
    // `safeParse` fail without throwing, and `SYNCED` steps in.
    return { status: 'synced', message: userMessageSchema.safeParse(body).data?.userMessage ?? SYNCED } as const
  }
  return status === 404 && code === 'entry_not_found' ? ({ status: 'entry-gone' } as const) : missingRoute(refused)
}
