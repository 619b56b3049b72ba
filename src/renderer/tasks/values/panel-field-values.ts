// How the panel shows, checks and keeps the value of a custom field.

import { applyOwnChanges } from '../../../bridge/apply-own-changes'
import { numberRefusal, typedNumber, typedNumberRefusal } from '../../../bridge/tasks/field-numbers'
import type { TaskPerson } from '../../../bridge/tasks/task'
import type { FieldFile, FieldWrite, PanelField } from '../../../bridge/tasks/task-fields'
import { shortDay } from '../../shared/tasks/days'
import { moneyText } from '../../shared/tasks/money-text'

const YES = 'Yes'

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

/** Whether the value has parts that others may change meanwhile: labels, files, or a link with its label. */
export function holdsSeveral(value: FieldWrite): boolean {
  return typeof value === 'object' && value !== null && !('amount' in value)
}

/** What to save, so that only the person's own change reaches the stored value. */
export function ownFieldChange(opened: PanelField, edited: FieldWrite, stored: PanelField): FieldWrite {
  if (stored.type !== opened.type) return edited
  const wanted = fieldAfterSave(opened, edited)
  const value: unknown = applyOwnChanges<unknown>(opened.value, wanted.value, stored.value, partId)
  const merged = { ...stored, value } as PanelField // Made of three values of the same type.
  switch (merged.type) {
    case 'labels': // The server refuses them all for one whose option was deleted.
      return merged.value.filter((one) => merged.options.some((option) => option.value === one))
    case 'files':
      return merged.value
    case 'url':
      return merged.value && { url: merged.value.url, ...(merged.value.label && { label: merged.value.label }) }
    default:
      return edited
  }
}

/** A label is its own text. A file's address may be signed anew for each read. */
function partId(part: unknown): string | null {
  if (typeof part === 'string') return part
  const { name, url }: Partial<FieldFile> = Object(part)
  return name !== undefined && url !== undefined ? `${name} ${url.split('?', 1)[0]}` : null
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
      return field.value ? YES : null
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
  if (typed.trim() === '') return { value: null }
  const value = typedNumber(typed)
  if (value === null) return { error: typedNumberRefusal(typed) }
  if (field.type === 'money') return { value }
  // The places that were typed count, so "3.10" has two. A point may also part thousands.
  const typedDecimals = Number(typed) === value ? /\.(\d+)/.exec(typed)?.[1]?.length : undefined
  const error = numberRefusal(value, field, typedDecimals)
  return error ? { error } : { value }
}
