import { z } from 'zod'
import { orNull } from '../or-null'
import type { TaskPriority } from './task'
import type { StatusTone } from './task-colors'

export const filterConditionSchema = z.object({
  field: z.string(),
  op: z.string(),
  /** By the field's type. Null for an operator that takes none. */
  value: orNull(z.union([z.string(), z.number(), z.string().array().readonly()])),
  /** Set by the web app. No control here edits it, so it travels unchanged. */
  match: z.string().optional(),
})
export type FilterCondition = Readonly<z.infer<typeof filterConditionSchema>>

export const FILTER_FIELD_TYPES = ['enum', 'date', 'text', 'number', 'presence', 'checkbox'] as const
export const FILTER_UNITS = ['plain', 'hours', 'percent'] as const

export type FilterFieldType = (typeof FILTER_FIELD_TYPES)[number]
/** The value of a number condition is a plain number, milliseconds, or percent points. */
export type FilterUnit = (typeof FILTER_UNITS)[number]

/** The operators that the server takes for each type, in the order of the operator menu. */
export const TASK_FILTER_TYPE_OPS = {
  enum: ['any_of', 'none_of'],
  date: ['is', 'on', 'before', 'after', 'set', 'not_set'],
  text: ['contains', 'not_contains', 'set', 'not_set'],
  number: ['eq', 'gt', 'lt', 'set', 'not_set'],
  presence: ['set', 'not_set'],
  checkbox: ['checked', 'unchecked'],
} as const satisfies Record<FilterFieldType, readonly string[]>
export type FilterOp = (typeof TASK_FILTER_TYPE_OPS)[FilterFieldType][number]

/** The values of the date operator "is". */
export const TASK_DATE_PRESETS = ['today', 'overdue', 'this_week', 'this_month'] as const
export type DatePreset = (typeof TASK_DATE_PRESETS)[number]

/** The option of an enum field that stands for no value. */
export const TASK_FILTER_NONE = 'none'
export const TASK_FILTER_LIMITS = { conditions: 20, values: 50, text: 200 }

const OPS_WITHOUT_VALUE = new Set(['set', 'not_set', 'checked', 'unchecked'])

export type FilterOption = {
  readonly value: string
  readonly label: string
  readonly tone?: StatusTone
  readonly priority?: TaskPriority
}

export type FilterField = {
  readonly key: string
  readonly label: string
  readonly type: FilterFieldType
  readonly unit?: FilterUnit
  readonly options?: readonly FilterOption[]
}

/** What a list or board can be filtered by, and the conditions that the read applied. */
export type TaskFilterOffer = {
  readonly offered: boolean
  readonly conditions: readonly FilterCondition[]
  readonly fields: readonly FilterField[]
}

export function takesNoValue(op: string): boolean {
  return OPS_WITHOUT_VALUE.has(op)
}

export function isPreset(value: unknown): value is DatePreset {
  return TASK_DATE_PRESETS.some((preset) => preset === value)
}
