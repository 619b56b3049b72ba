/*
 * Reads the person's open tasks and marks single ones done or open again. A read makes one request
 * and then builds the entries side by side, with projects from the row reader, pictures from one
 * shared collector and the status from the columns that came with the task. A due day, project,
 * status or priority that can't be made out becomes null and doesn't fail the list. Both changes
 * go through one write that has its own refusals.
 */
import { z } from 'zod'
import type { InboxRefusal } from '../../bridge/inbox/inbox-answers'
import { inboxCalendarDay } from '../../bridge/inbox/inbox-calendar-day'
import {
  INBOX_PRIORITIES,
  type InboxTaskEntry,
  type InboxTaskList,
  type InboxTaskResult,
} from '../../bridge/inbox/inbox-tasks'
import { orNull } from '../../bridge/or-null'
import { HOUSE_TONES, STATUS_COLOR_HEX, type StatusTone } from '../../bridge/tasks/task-colors'
import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { collectAvatars } from './collect-avatars'
import { assigneeSchema, type RowReader } from './create-row-reader'
import { fieldOf, INBOX_PATH, isLostWorkspace, optionalText, readInbox, writeInbox } from './inbox-requests'

const TASKS_PATH = `${INBOX_PATH}/tasks`
const ROUTE = 'inbox-tasks'

/**
 * `taskStatus` looks a colour up in lower case, so a key is only found if it is in lower case too.
 * Should a colour stand in both groups, the later entry wins, as in any `Map`.
 */
const TONE_OF_COLOUR = new Map<string, StatusTone>([
  // The statuses that every list starts with, which look the same everywhere.
  ['#71717a', HOUSE_TONES.open],
  ['#f59e0b', HOUSE_TONES.in_progress],
  ['#dc2626', HOUSE_TONES.needs_revision],
  ['#10b981', HOUSE_TONES.done],
  ['#ef4444', HOUSE_TONES.cancelled],
  // The colours that the status editor offers.
  [STATUS_COLOR_HEX.brown, 'amber'],
  [STATUS_COLOR_HEX.orange, 'amber'],
  [STATUS_COLOR_HEX.yellow, 'green'],
  [STATUS_COLOR_HEX.green, 'green'],
  [STATUS_COLOR_HEX.blue, 'blue'],
  [STATUS_COLOR_HEX.purple, 'purple'],
  [STATUS_COLOR_HEX.pink, 'red'],
  [STATUS_COLOR_HEX.red, 'red'],
])

const columnSchema = z.object({ key: z.string(), label: z.string(), color: optionalText })
/**
 * Columns are left unchecked here and parsed one by one in `taskStatus`, so that a malformed one
 * doesn't cost the whole list.
 */
const statusColumns = z.unknown().array().nullish()
const taskSchema = z.object({
  id: z.string().min(1),
  title: z.string(),
  spaceName: z.string(),
  listId: optionalText,
  listName: optionalText,
  projectId: optionalText,
  assignee: assigneeSchema.nullish(),
  /** The day's midnight in UTC. */
  dueDate: optionalText,
  status: optionalText,
  priority: optionalText,
  statusColumns,
  edit: orNull(z.object({ statusColumns })),
})
const tasksSchema = z.object({
  tasks: taskSchema.array(),
  totalCount: z.int().nonnegative(),
  truncated: z.boolean(),
  projects: z.unknown().array().nullish(),
})

type Deps = {
  readonly requests: Requests
  readonly photos: PeoplePhotos
  readonly reader: RowReader
  readonly log: Log
}

/** The person's own open tasks. */
export function createInboxTasks({ requests, photos, reader, log }: Deps) {
  // The verb is part of both the route name and the path, so a new verb needs an endpoint of the
  // same name.
  const change = async (verb: 'done' | 'reopen', id: string): Promise<InboxTaskResult> =>
    writeInbox(requests, `inbox-task-${verb}`, `${TASKS_PATH}/${pathSegment(id)}/${verb}`, taskRefusal)

  // Cuts the day out of the text without going through a `Date`: `2025-03-02T00:00:00.000Z`
  // becomes `2025-03-02`. Converted to local time, that midnight would fall on 1 March anywhere
  // west of UTC. A missing date gives null quietly, an unreadable one gives null and a warning.
  function dueDayOf(dueDate: string | null): string | null {
    const day = inboxCalendarDay(dueDate?.slice(0, 10) ?? null)
    if (dueDate !== null && day === null) log.warn('inbox.task_due_unreadable', { route: ROUTE })
    return day
  }

  return {
    markTaskDone: (taskId: string) => change('done', taskId),
    reopenTask: (taskId: string) => change('reopen', taskId),

    async tasks(): Promise<{ readonly status: 'ok'; readonly tasks: InboxTaskList } | InboxRefusal> {
      const answer = await readInbox(requests, ROUTE, { path: TASKS_PATH }, tasksSchema)
      if (answer.status !== 'ok') return answer
      const { tasks, totalCount, truncated, projects } = answer.reply
      const projectsById = new Map(reader.projects(projects).map(({ id, name }) => [id, { id, name }]))
      // One collector for the whole answer, so that tasks with the same assignee share one entry
      // in `avatars`.
      const { avatars, keyOf } = collectAvatars()

      // `Promise.all` below keeps the order of the reply, whichever picture arrives first. The
      // assignee has three forms: left out when the reply has no such field, null when the reply
      // says null, and otherwise a name with a picture key.
      const entries = tasks.map(async (task): Promise<InboxTaskEntry> => {
        const { id, title, spaceName, listId, assignee } = task
        const avatarKey = await keyOf(photos, assignee?.avatarUrl)
        return {
          ...{ id, title, spaceName },
          list: listId ? { id: listId, name: task.listName ?? '' } : null,
          project: projectsById.get(task.projectId ?? '') ?? null,
          ...(assignee !== undefined && { assignee: assignee && { name: assignee.name, avatarKey } }),
          dueDay: dueDayOf(task.dueDate),
          canEdit: task.edit !== null,
          status: taskStatus(task),
          priority: INBOX_PRIORITIES.find((priority) => priority === task.priority) ?? null,
        }
      })
      return { status: 'ok', tasks: { tasks: await Promise.all(entries), avatars, totalCount, truncated } }
    },
  }
}

/**
 * The task's own columns come first, and those under `edit` serve when the former are missing or
 * empty. With `statusColumns` empty, status `open` and an `edit` column of key `open`, label
 * `Open` and colour `#71717A`, the result is the label `Open` with the tone `HOUSE_TONES.open`.
 */
function taskStatus({ status, statusColumns, edit }: z.infer<typeof taskSchema>): InboxTaskEntry['status'] {
  const entries = (statusColumns?.length ? statusColumns : edit?.statusColumns) ?? []
  const column = entries.map((entry) => columnSchema.safeParse(entry).data).find((one) => one?.key === status)
  // A column with no colour, or one that the map doesn't have, is gray. Without a matching column
  // there is no label to show, hence null.
  return column ? { label: column.label, tone: TONE_OF_COLOUR.get(column.color?.toLowerCase() ?? '') ?? 'gray' } : null
}

/**
 * Null leaves a refusal to `writeInbox`, as it isn't special to tasks.
 */
function taskRefusal(refused: Refused): InboxTaskResult | null {
  const { code } = refused
  if (code === 'no_done_status' || code === 'no_open_status') {
    return { status: 'conflict', code, message: fieldOf(refused, 'message') }
  }
  // Answered here, a view-only task doesn't cost the workspace choice.
  return code === 'forbidden' && !isLostWorkspace(refused) ? { status: 'forbidden' } : null
}
