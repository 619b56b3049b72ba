import { type ZodType, z } from 'zod'
import { applyOwnChanges } from '../../../bridge/apply-own-changes'
import { cleanStatusName, type StatusChange, type StatusEntry } from '../../../bridge/tasks/task-bulk'
import { STATUS_COLOR_HEX } from '../../../bridge/tasks/task-colors'
import type { Refused } from '../../backend/api/api-answer'
import { askRoute, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, missingRoute } from '../../backend/api/refusals'
import { toStatus } from '../records/task-records'
import { type SentStatus, sentStatusSchema, textOrNull } from '../records/task-replies'
import { sentenceOf } from '../task-refusals'
import { tasksPath } from '../tasks-path'

const STATUS_KEY_MAX = 40
const STATUS_REFUSALS = new Set(['column_gone', 'name_taken', 'last_status', 'invalid_status', 'invalid_body'])
const COLUMN_GONE = { status: 'not-saved', code: 'column_gone', message: null } as const

const columnsSchema = z.object({ columns: sentStatusSchema.array() })
const removedSchema = columnsSchema.extend({
  moved: z.number(),
  movedTo: textOrNull,
  movedIds: z.string().array(),
})
const inUseSchema = z.object({ affected: z.object({ key: z.string(), count: z.number() }).array() })

const ordersSchema = z.object({
  spaces: z
    .object({
      folders: z
        .object({ lists: z.object({ id: z.string(), statuses: z.object({ key: z.string() }).array() }).array() })
        .array(),
    })
    .array(),
})

type ColumnsChange = Extract<StatusChange, { columns: unknown }>

export function createStatusChanges(requests: Requests) {
  return {
    /** The page names the workspace in which the change was begun, since it may have had to wait. */
    changeStatuses: async (listId: string, change: StatusChange, workspaceId?: string) =>
      statusChangesOf(requests.bound(workspaceId))(listId, change),
  }
}

function statusChangesOf(requests: Requests) {
  const put = <Reply>(listId: string, body: object, reply: ZodType<Reply>) =>
    askRoute(requests, {
      route: 'tasks-statuses',
      request: { method: 'PUT', path: tasksPath('lists', listId, 'statuses'), body },
      reply,
      refused: mapActionRefusal(requests, statusesRefusal),
    })

  /** The keys of the list's statuses in their order of now. Null for a list to which the person can't add tasks. */
  async function readOrder(listId: string) {
    const answer = await askRoute(requests, {
      route: 'tasks-addable-lists',
      request: { method: 'GET', path: tasksPath('addable-lists') },
      reply: ordersSchema,
      refused: mapActionRefusal(requests, missingRoute),
    })
    if (answer.status === 'not-available') return { status: 'ok', order: null } as const
    if (answer.status !== 'ok') return nothingChanged(answer)
    const lists = answer.reply.spaces.flatMap(({ folders }) => folders.flatMap(({ lists }) => lists))
    const statuses = lists.find(({ id }) => id === listId)?.statuses
    return { status: 'ok', order: statuses?.map(({ key }) => key) ?? null } as const
  }

  /**
   * Pages know neither stored colours nor categories. Saving the order first answers both, as they stand now. It is the
   * order that the list has already, so that nothing changes if the person gives up when asked about the tasks.
   */
  async function saveColumns(listId: string, { columns: entries, shown, reassign }: ColumnsChange) {
    const kept = entries.flatMap(({ key }) => key ?? [])
    const standing = kept.length > 0 ? await readOrder(listId) : null
    if (standing && standing.status !== 'ok') return standing
    const ordered = standing ? await put(listId, { order: standing.order ?? shown ?? kept }, columnsSchema) : null
    if (ordered && ordered.status !== 'ok') return nothingChanged(ordered)
    const columns = columnsToStore(entries, ordered?.reply.columns ?? [], shown)
    if (!columns) return COLUMN_GONE
    const saved = await put(listId, { columns, ...(reassign && { reassign }) }, unreadReply)
    return saved.status === 'ok' ? ({ status: 'ok', columns: columns.map(toStatus) } as const) : saved
  }

  async function removeColumn(listId: string, change: StatusChange) {
    const answer = await put(listId, change, removedSchema)
    if (answer.status !== 'ok') return answer
    const { columns, moved: count, movedTo: to, movedIds: taskIds } = answer.reply
    return { status: 'ok', columns: columns.map(toStatus), moved: { count, to, taskIds } } as const
  }

  return async function changeStatuses(listId: string, change: StatusChange) {
    if ('columns' in change) return saveColumns(listId, change)
    if ('remove' in change) return removeColumn(listId, change)
    const answer = await put(listId, withStoredColor(change), columnsSchema)
    return answer.status === 'ok' ? ({ status: 'ok', columns: answer.reply.columns.map(toStatus) } as const) : answer
  }
}

/** The failure of a request that comes before the change itself: even without an answer, nothing was changed. */
function nothingChanged<Failure extends { readonly status: string }>(failure: Failure) {
  if (failure.status !== 'unavailable') return failure
  return { ...failure, mayBeDone: undefined }
}

/** `position` counts from 1. */
export function newStatusKey(name: string, position: number, taken: ReadonlySet<string>): string {
  const cleaned = name
    .trim()
    .toLowerCase()
    .replace(/\s+/g, '_')
    .replace(/[^a-z0-9_-]/g, '')
    .slice(0, STATUS_KEY_MAX)
  const base = cleaned || `status_${position}`
  let key = base
  for (let count = 2; taken.has(key); count++) {
    const suffix = `-${count}`
    key = base.slice(0, STATUS_KEY_MAX - suffix.length) + suffix
  }
  return key
}

const keysOf = (columns: readonly SentStatus[]): readonly string[] => columns.map(({ key }) => key)

/** Null when an entry names a status that was removed meanwhile. */
function columnsToStore(
  entries: readonly StatusEntry[],
  standing: readonly SentStatus[],
  shown = keysOf(standing),
): SentStatus[] | null {
  const taken = new Set(keysOf(standing))
  const columns: SentStatus[] = []
  for (const [index, { key, color, ...entry }] of entries.entries()) {
    const column = standing.find((candidate) => candidate.key === key)
    const label = entry.label === null ? (column?.label ?? '') : cleanStatusName(entry.label)
    if (key === null) {
      const newKey = newStatusKey(label, index + 1, taken)
      taken.add(newKey)
      columns.push({ key: newKey, label, color: STATUS_COLOR_HEX[color ?? 'default'] })
      continue
    }
    if (!column) return null
    const { category } = column
    columns.push({ key, label, color: color ? STATUS_COLOR_HEX[color] : column.color, ...(category && { category }) })
  }
  // Statuses that others have added since stay, behind their neighbours.
  const order = applyOwnChanges(shown, keysOf(columns), keysOf(standing))
  return order.flatMap((key) => [...columns, ...standing].find((column) => column.key === key) ?? [])
}

function withStoredColor(change: StatusChange): object {
  if ('add' in change) return { add: { ...change.add, color: STATUS_COLOR_HEX[change.add.color] } }
  if (!('update' in change)) return change
  const { color, ...update } = change.update
  return { update: { ...update, ...(color && { color: STATUS_COLOR_HEX[color] }) } }
}

function statusesRefusal(refused: Refused) {
  const { status, code } = refused
  const inUse = status === 409 && code === 'status_in_use' ? inUseSchema.safeParse(refused.body).data : undefined
  if (inUse) return { status: 'in-use', affected: inUse.affected } as const
  if (code === null || !STATUS_REFUSALS.has(code)) return missingRoute(refused)
  return { status: 'not-saved', code, message: sentenceOf(refused) } as const
}
