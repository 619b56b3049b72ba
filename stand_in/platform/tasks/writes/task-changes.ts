// Every write of a task goes through here, which records it for the history and for undo.
import { randomUUID } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import type { Caller } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import type { Change, Field, StoredTask, TaskValues } from '../task-model'

const FIELD_NAMES: Readonly<Record<Exclude<keyof TaskValues, 'fields'>, string>> = {
  title: 'Name',
  description: 'Description',
  status: 'Status',
  priority: 'Priority',
  assignee: 'Assignee',
  dueDay: 'Due date',
  startDay: 'Start date',
  estimateMs: 'Estimate',
  timelineColor: 'Colour',
}

type OnTaskChanged = (caller: Caller, task: StoredTask, change: Change) => void

/** What else happens when somebody changes a task. Not after an undo, nor after what an automation did. */
export const taskChangeListeners = defineStore(() => new Set<OnTaskChanged>())

/** Sets values that were checked. Null when the task had them all already. */
export function changeTask(
  state: PlatformState,
  caller: Caller,
  task: StoredTask,
  values: TaskValues,
  undoes: string | null = null,
): Change | null {
  const change = setValues(state, caller, task, values, { undoes })
  if (change && !undoes) for (const listener of taskChangeListeners(state)) listener(caller, task, change)
  return change
}

/** `given` says who or what made the change, if it wasn't the caller. */
export function setValues(
  state: PlatformState,
  caller: Caller,
  task: StoredTask,
  values: TaskValues,
  given: Partial<Change>,
): Change | null {
  const present = valuesOf(task, values)
  const after: TaskValues = Object.fromEntries(
    keysOf(values).flatMap((key) => (isDeepStrictEqual(present[key], values[key]) ? [] : [[key, values[key]]])),
  )
  if (keysOf(after).length === 0) return null
  const before = valuesOf(task, after)
  Object.assign(task, after, { fields: { ...task.fields, ...after.fields } })

  const [was, is] = [describe(state, task, before), describe(state, task, after)]
  const joined = (texts: readonly (string | null)[]) => texts.filter(Boolean).join(', ') || null
  const text = { field: [...is.keys()].join(', '), before: joined([...was.values()]), after: joined([...is.values()]) }
  return recordChange(state, caller, task, { text, values: { before, after }, ...given })
}

/** Called directly for what can't be undone. */
export function recordChange(
  state: PlatformState,
  caller: Caller,
  task: StoredTask,
  given: Pick<Change, 'text'> & Partial<Change>,
): Change {
  const change: Change = {
    id: randomUUID(),
    at: state.now(),
    actorName: caller.person.name,
    origin: 'desktop',
    values: null,
    undoes: null,
    ...given,
  }
  task.changes.push(change)
  return change
}

/** What the task has now for everything that `named` names. */
export function valuesOf(task: StoredTask, named: TaskValues): TaskValues {
  const fields = Object.fromEntries(Object.keys(named.fields ?? {}).map((id) => [id, task.fields[id] ?? null]))
  return Object.fromEntries(keysOf(named).map((key) => [key, key === 'fields' ? fields : task[key]]))
}

export function hasValues(task: StoredTask, values: TaskValues): boolean {
  return isDeepStrictEqual(valuesOf(task, values), values)
}

/** The code that refuses an undo of this change, or null. */
export function whyNotUndoable(task: StoredTask, { id, values }: Change) {
  if (!values) return 'not_undoable'
  if (task.changes.some(({ undoes }) => undoes === id)) return 'already_undone'
  return hasValues(task, values.after) ? null : 'changed_since'
}

/** "1h 30m". */
export function durationText(durationMs: number): string {
  const minutes = Math.round(durationMs / 60_000)
  const parts = [`${Math.floor(minutes / 60)}h`, `${minutes % 60}m`].filter((part) => !part.startsWith('0'))
  return parts.join(' ') || '0m'
}

function keysOf(values: TaskValues) {
  return Object.keys(values) as (keyof TaskValues)[] // A `TaskValues` is only ever built from these keys.
}

/** Each value as text, by its field's name. */
function describe({ company }: PlatformState, { list }: StoredTask, values: TaskValues) {
  const assignees = [...company.people, company.manager, ...company.agents]
  const nameOf = (id: unknown) => assignees.find((one) => one.id === id)?.name
  const texts = new Map<string, string | null>()
  for (const key of keysOf(values)) {
    if (key === 'fields') continue
    const readable = {
      ...values,
      status: list.statuses.find((status) => status.key === values.status)?.label,
      assignee: nameOf(values.assignee?.id),
      priority: values.priority && capitalized(values.priority),
      estimateMs: values.estimateMs ? durationText(values.estimateMs) : null,
    }
    texts.set(FIELD_NAMES[key], readable[key] || null)
  }
  for (const field of list.fields) {
    const value = values.fields?.[field.id]
    if (value !== undefined) texts.set(field.name, nameOf(value) ?? fieldText(field, value))
  }
  return texts
}

export const capitalized = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

function fieldText(field: Field, value: unknown): string | null {
  if (value === null) return null
  if (Array.isArray(value)) return value.map((item) => fieldText(field, item)).join(', ')
  if (typeof value === 'object') return 'name' in value ? String(value.name) : String(Object.values(value)[0])
  return field.config.options?.find((option) => option.value === value)?.label ?? String(value)
}
