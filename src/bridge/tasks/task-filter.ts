import { z } from 'zod'
import type { TaskPriority } from './task'
import type { StatusTone } from './task-colors'

export const filterConditionSchema = z.object({
  field: z.string(),
  op: z.string(),
  /** By the field's type. Null for an operator that takes none. */
  value: z.union([z.string(), z.number(), z.string().array().readonly(), z.null()]),
  /** Set by the web app. No control here edits it, so it travels unchanged. */
  match: z.string().optional(),
})
export type FilterCondition = Readonly<z.infer<typeof filterConditionSchema>>

export const FILTER_FIELD_TYPES = ['enum', 'date', 'text', 'number', 'presence', 'checkbox'] as const
export const FILTER_UNITS = ['plain', 'hours', 'percent'] as const

export type FilterOption = {
  readonly value: string
  readonly label: string
  readonly tone?: StatusTone
  readonly priority?: TaskPriority
}

export type FilterField = {
  readonly key: string
  readonly label: string
  readonly type: (typeof FILTER_FIELD_TYPES)[number]
  readonly unit?: (typeof FILTER_UNITS)[number]
  readonly options?: readonly FilterOption[]
}

/** What a list or board can be filtered by, and the conditions that the read applied. */
export type TaskFilterOffer = {
  readonly offered: boolean
  readonly conditions: readonly FilterCondition[]
  readonly fields: readonly FilterField[]
}
