/*
 * Turns parsed server replies into the shapes that the page works with. `toTask` and `toList` both
 * build their statuses through `toStatus`, and `toListFilter` needs lists that are already
 * converted, because its options borrow the tones worked out there. No state is kept between
 * calls. A date that can't be read goes to the caller's callback and leaves the rest of the task
 * intact.
 */
import type { Task, TaskFieldValue, TaskList, TaskPerson, TaskStatus } from '../../../bridge/tasks/task'
import { type StatusTone, statusColorNameFor, swatchOf } from '../../../bridge/tasks/task-colors'
import type { FilterOption, TaskFilterOffer } from '../../../bridge/tasks/task-filter'
import { colorTone, statusTone } from '../../backend/status-tone'
import { calendarDay } from './task-days'
import type { SentFilter, SentList, SentOption, SentStatus, SentTask } from './task-replies'

const KINDS = new Set(['open', 'active', 'done', 'cancelled'])

/**
 * `done` implies `closed`, but a cancelled status is closed without being done.
 */
export function toStatus({ key, label, color, category }: SentStatus): TaskStatus {
  // Without a category, the keys "done" and "cancelled" speak for themselves.
  const kind = category && KINDS.has(category) ? category : key
  return {
    key,
    label,
    tone: statusTone(key, color),
    closed: kind === 'done' || kind === 'cancelled',
    done: kind === 'done',
    color: statusColorNameFor(color),
  }
}

export function toTask(sent: SentTask, onUnreadableDate: () => void): Task {
  // Called once for the due date and once for the start date, so a row with two bad dates reports
  // twice and is still built.
  function dayOf(date: unknown) {
    const day = calendarDay(date)
    if (day !== 'unreadable') return day
    onUnreadableDate()
    return null
  }
  // An id whose value can't be shown is left out rather than kept as null: { a: 0, b: ' ' }
  // becomes { a: 0 }.
  const fields = Object.entries(sent.customFields ?? {}).flatMap(([id, stored]) => {
    const value = fieldValue(stored)
    return value === null ? [] : [[id, value] as const]
  })
  return {
    id: sent.id,
    key: sent.key,
    title: sent.title,
    listId: sent.listId,
    parentId: sent.parentId,
    status: toStatus(sent.status),
    priority: sent.priority,
    canDelete: sent.canDelete,
    canEdit: sent.canEdit,
    assignee: toAssignee(sent.assignee),
    dueDay: dayOf(sent.dueDate),
    startDay: dayOf(sent.startDate),
    estimateMs: sent.estimateMs,
    subtasks: sent.subtasks?.count ? sent.subtasks : null,
    pictureCount: sent.pictures?.total ?? 0,
    picture: null,
    position: sent.position,
    fields: Object.fromEntries(fields),
    milestone: sent.milestone,
    timelineColor: sent.timelineColor,
  }
}

/** Null for what a row can't show or needn't: blank texts, empty lists, records. */
function fieldValue(value: unknown): TaskFieldValue | null {
  // Trimming only serves the test for blankness. The text itself is returned with its outer
  // spaces.
  if (typeof value === 'string') return value.trim() ? value : null
  // NaN and the infinities are dropped, while 0 stays.
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  if (typeof value === 'boolean') return value
  // One item that isn't a text rejects the whole list, so ['a', 1] gives null and not ['a']. The
  // copy below keeps the row from sharing its array with the reply.
  const isTexts = Array.isArray(value) && value.length > 0 && value.every((item) => typeof item === 'string')
  return isTexts ? [...value] : null
}

function toAssignee(sent: SentTask['assignee']): TaskPerson | null {
  if (!sent) return null
  const { id, name } = sent
  // Only an agent gets the `agent` property. The `avatarUrl` of the reply isn't passed on.
  return sent.type === 'agent' ? { id, name, agent: { picture: null } } : { id, name }
}

export function toList({ folderId, folderName, statuses, ...list }: SentList): TaskList {
  return { ...list, folderId: folderId ?? '', folderName: folderName ?? '', statuses: statuses.map(toStatus) }
}

/**
 * The statuses are joined in the order of the lists. Where two lists use the same key, the earlier
 * list sets the tone.
 */
export function toListFilter({ offered, conditions, fields }: SentFilter, lists: readonly TaskList[]): TaskFilterOffer {
  const statuses = lists.flatMap((list) => list.statuses)
  return {
    offered,
    conditions,
    fields: fields.map(({ options, ...field }) => ({
      ...field,
      ...(options && { options: options.map((option) => toOption(option, statuses)) }),
    })),
  }
}

/** An option that stands for a status takes that status's tone, so that it looks the same in the filter and the rows. */
function toOption({ value, label, swatch, priority }: SentOption, statuses: readonly TaskStatus[]): FilterOption {
  // Makes ' IN REVIEW ' equal to 'In review'.
  const plain = (text: string) => text.trim().toLowerCase()
  // A key match in any list wins over a label match, even one in an earlier list, because labels
  // are compared only after no key fits.
  const status =
    statuses.find(({ key }) => key === value) ?? statuses.find((status) => plain(status.label) === plain(label))
  // The swatch decides whether there is a tone at all. An option without one gets none, even if it
  // matches a status.
  return {
    value,
    label,
    ...(swatch && { tone: status?.tone ?? statusTone(value, swatch) }),
    ...(priority && { priority }),
  }
}

/** The tone of a space, folder, list or field option. Null without a colour. */
export function spaceTone(color: string | null): StatusTone | null {
  // `colorTone` is asked only when `swatchOf` has no answer.
  return swatchOf(color) ?? colorTone(color)
}
