// How the values of a stored condition are found. Rules that were written at different times hold them under
// different names.
import type { StepParams } from './recipe'

const VALUE = ['value', 'values']
const USER = ['user', 'userId', 'users', 'userIds', ...VALUE]

/** By condition and slot. A slot is a field of the condition, or the "agent" of an assignee. */
const ALIASES: Readonly<Record<string, Readonly<Record<string, readonly string[]>>>> = {
  assignee: { user: USER, agent: ['agent', 'agentId', 'agents', 'agentIds'] },
  follower: { user: USER },
  current_date_is: { date: ['date', 'value'] },
  custom_field: { field: ['field', 'fieldId', 'fieldDefinitionId'], value: VALUE },
  due_date: { date: ['date', 'value'] },
  start_date: { date: ['date', 'value'] },
  priority: { priority: ['priority', 'priorities', ...VALUE] },
  status: { status: ['status', 'statuses', ...VALUE] },
  tag: { tag: ['tag', 'tags', ...VALUE] },
  task_name_contains: { value: ['value', 'text'] },
  tasks_or_subtasks_are: { kind: ['kind', 'value'] },
  time_estimate: { estimate: ['estimate', 'timeEstimate'] },
}

/** Words that fill a picker, and name nothing. */
const PLACEHOLDER_VALUES: ReadonlySet<string> = new Set([
  '',
  'any_user',
  'select',
  'select a tag',
  'select a field',
  'select a user',
])

const DURATION_UNIT_MS: Readonly<Record<string, number>> = {
  ...unit(1_000, 's', 'sec', 'secs', 'second', 'seconds'),
  ...unit(60_000, 'm', 'min', 'mins', 'minute', 'minutes'),
  ...unit(3_600_000, 'h', 'hr', 'hrs', 'hour', 'hours'),
  ...unit(86_400_000, 'd', 'day', 'days'),
  ...unit(604_800_000, 'w', 'week', 'weeks'),
}

/** The names under which a slot's value may be stored, the usual one first. */
export function conditionParamAliases(key: string, slot: string): readonly string[] {
  const slots = Object.hasOwn(ALIASES, key) ? ALIASES[key] : undefined
  return slots && Object.hasOwn(slots, slot) ? (slots[slot] ?? [slot]) : [slot]
}

export const isConditionPlaceholderValue = (text: string) => PLACEHOLDER_VALUES.has(text.trim().toLowerCase())

/** The texts of the first name that has any which say something. */
export function readValues(params: StepParams, names: readonly string[]): readonly string[] {
  for (const name of names) {
    const usable = textsOf(params[name]).filter((text) => !isConditionPlaceholderValue(text))
    if (usable.length > 0) return usable
  }
  return []
}

/** The same for a text that people type: "select" is one that a task's name can hold. */
export function readTyped(params: StepParams, names: readonly string[]): string | undefined {
  return names.flatMap((name) => textsOf(params[name])).find((text) => text !== '')
}

function textsOf(value: unknown): readonly string[] {
  const all: readonly unknown[] = Array.isArray(value) ? value : [value]
  return all.flatMap((text) => (typeof text === 'string' ? [text.trim()] : []))
}

/** A number is in milliseconds. A text is like "1h 30m". */
export function readDurationMs(value: unknown): number | null {
  if (typeof value === 'number') return wholeMs(value)
  if (typeof value !== 'string') return null
  const text = value.trim().toLowerCase()
  const part = /\s*(\d+(?:\.\d+)?)\s*([a-z]+)/y
  let total = 0
  let read = 0
  while (read < text.length) {
    const [, count, word = ''] = part.exec(text) ?? []
    const ms = Object.hasOwn(DURATION_UNIT_MS, word) ? DURATION_UNIT_MS[word] : undefined
    if (!ms) return null
    total += Number(count) * ms
    read = part.lastIndex
  }
  return text === '' ? null : wholeMs(total)
}

const wholeMs = (ms: number) => (Number.isSafeInteger(ms) && ms >= 0 ? ms : null)

function unit(ms: number, ...words: string[]) {
  return Object.fromEntries(words.map((word) => [word, ms]))
}
