/*
 * Describes custom fields in three shapes: a field with one task's value, a field's definition
 * without a value, and a bare value on its way to being saved. In the first, `type` decides the
 * shape of `value` and which settings stand beside it, so code has to check `type` before it reads
 * either. The definition keeps `type` as a plain string, and the bare value carries no type at
 * all.
 */
import type { FieldOption } from './field-config'
import type { NumberRules } from './field-numbers'
import type { StatusTone } from './task-colors'

export const FIELD_TYPES = [
  'text',
  'long_text',
  'number',
  'money',
  'dropdown',
  'labels',
  'date',
  'checkbox',
  'person',
  'url',
  'location',
  'files',
] as const
/**
 * Follows the array, so a new entry there widens this type. `PanelField` doesn't follow: it needs
 * its own member for the new type.
 */
export type FieldType = (typeof FIELD_TYPES)[number]

export const FIELD_NAME_MAX = 60

export type FieldChoice = { readonly value: string; readonly label: string; readonly tone: StatusTone | null }
export type FieldFile = { readonly name: string; readonly url: string }
export type FieldLink = { readonly url: string; readonly label: string | null }

/** A custom field with one task's value. */
export type PanelField = { readonly id: string; readonly name: string } & (
  | { readonly type: 'dropdown'; readonly options: readonly FieldChoice[]; readonly value: string | null }
  | { readonly type: 'labels'; readonly options: readonly FieldChoice[]; readonly value: readonly string[] }
  | { readonly type: 'text' | 'location' | 'long_text'; readonly maxLength: number; readonly value: string | null }
  | { readonly type: 'date'; readonly value: string | null }
  | (NumberRules & {
      readonly type: 'number'
      /** Shown as progress from `min` to `max`. */
      readonly progress: boolean
      /**
       * 0 is a real value here, so test for null and not for falsiness.
       */
      readonly value: number | null
    })
  | { readonly type: 'checkbox'; readonly value: boolean }
  | { readonly type: 'money'; readonly currency: string; readonly value: number | null }
  | { readonly type: 'files'; readonly value: readonly FieldFile[] }
  | { readonly type: 'url'; readonly linear: boolean; readonly value: FieldLink | null }
  | { readonly type: 'person'; readonly value: string | null }
)

/** A custom field as the views know it. `type` may be one that this app doesn't have. */
export type ListField = {
  readonly id: string
  readonly listId: string
  readonly name: string
  /**
   * Being a string, it needs a fallback wherever code branches on the known types.
   */
  readonly type: string
  readonly options: readonly FieldOption[]
  readonly currency: string | null
}

/** A value as it is saved. */
export type FieldWrite =
  | string
  | number
  | boolean
  | null
  | readonly string[]
  | readonly FieldFile[]
  | { readonly amount: number; readonly currency?: string }
  | { readonly url: string; readonly label?: string }
