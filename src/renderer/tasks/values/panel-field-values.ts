// How the panel shows, checks and keeps the value of a custom field.

import { counted } from '../../../bridge/counted'
import type { TaskPerson } from '../../../bridge/tasks/task'
import type { FieldWrite, PanelField } from '../../../bridge/tasks/task-fields'
import { shortDay } from '../../shared/tasks/days'
import { moneyText } from './field-text'

const FIELD_VALUE_COPY = {
  yes: 'Yes',
  notANumber: 'Enter a number.',
  atLeast: (min: number) => `Must be at least ${min}.`,
  atMost: (max: number) => `Must be at most ${max}.`,
  wholeNumber: 'Must be a whole number.',
  decimals: (count: number) => `Use at most ${counted(count, 'decimal place')}.`,
}

/** Stricter than `Number`, which also reads "0x10". */
const DECIMAL = /^[+-]?(?:\d+\.?|\d*\.(\d+))(?:e[+-]?\d+)?$/i

export type NumberField = Extract<PanelField, { type: 'number' | 'money' }>

/** The field as it is once this value was saved. */
export function fieldAfterSave(field: PanelField, written: FieldWrite): PanelField {
  const text = typeof written === 'string' && written !== '' ? written : null
  const record = typeof written === 'object' ? written : null
  const items = record && 'length' in record ? [...record] : []
  switch (field.type) {
    case 'labels':
      return { ...field, value: items.filter((item) => typeof item === 'string') }
    case 'files':
      return { ...field, value: items.filter((item) => typeof item === 'object') }
    case 'date':
      return { ...field, value: text?.slice(0, 10) ?? null }
    case 'number':
      return { ...field, value: typeof written === 'number' ? written : null }
    case 'checkbox':
      return { ...field, value: written === true }
    case 'money':
      return { ...field, value: record && 'amount' in record ? record.amount : null }
    case 'url':
      return { ...field, value: record && 'url' in record ? { url: record.url, label: record.label ?? null } : null }
    default:
      return { ...field, value: text }
  }
}

/** Null when there is nothing to show. */
export function fieldShown(field: PanelField, people: readonly TaskPerson[]): string | null {
  if (field.value === null) return null
  switch (field.type) {
    case 'dropdown':
      return field.options.find(({ value }) => value === field.value)?.label ?? null
    case 'labels':
      return field.value.map((one) => field.options.find(({ value }) => value === one)?.label ?? one).join(', ') || null
    case 'date':
      return shortDay(field.value)
    case 'checkbox':
      return field.value ? FIELD_VALUE_COPY.yes : null
    case 'money':
      return moneyText(field.value, field.currency)
    case 'url':
      return field.value.label ?? field.value.url
    case 'person':
      return people.find(({ id }) => id === field.value)?.name ?? null
    case 'files':
      return field.value.map(({ name }) => name).join(', ') || null
    default:
      return String(field.value)
  }
}

/** An empty text clears the field. */
export function readNumber(typed: string, field: NumberField): { value: number | null } | { error: string } {
  const text = typed.trim()
  if (text === '') return { value: null }
  const match = DECIMAL.exec(text)
  const value = Number(text)
  if (!match || !Number.isFinite(value)) return { error: FIELD_VALUE_COPY.notANumber }
  if (field.type === 'money') return { value }

  const { min, max, precision } = field
  if (min !== null && value < min) return { error: FIELD_VALUE_COPY.atLeast(min) }
  if (max !== null && value > max) return { error: FIELD_VALUE_COPY.atMost(max) }
  const [, decimals = ''] = match
  if (decimals.length <= precision) return { value }
  return { error: precision === 0 ? FIELD_VALUE_COPY.wholeNumber : FIELD_VALUE_COPY.decimals(precision) }
}
