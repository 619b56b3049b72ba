// How the views show and sort a task's value of a custom field.
import type { TaskFieldValue, TaskPerson } from '../../../bridge/tasks/task'
import type { ListField } from '../../../bridge/tasks/task-fields'
import { leadingDay, shortDay } from '../../shared/tasks/days'
import { moneyText } from '../../shared/tasks/money-text'

type Value = TaskFieldValue | undefined
type People = readonly TaskPerson[]

/** Null when there is nothing to show, as for a value of the wrong kind. A checkbox has a mark instead. */
export function fieldText(value: Value, field: ListField | null, people: People): string | null {
  // Splitting the value by its kind first lets a case below give null for a kind that it can't
  // show, such as the text "12" in a money field.
  const text = typeof value === 'string' ? value : null
  const number = typeof value === 'number' ? value : null
  if (!field) return text ?? number?.toString() ?? null
  const labelOf = (chosen: string | null) => field.options.find((option) => option.value === chosen)?.label
  switch (field.type) {
    case 'dropdown':
      return labelOf(text) ?? null
    case 'labels':
      // A single text counts as a list of one. Values without an option drop out, and if none is
      // left, the empty text becomes null.
      return (typeof value === 'object' ? value : [text]).flatMap((one) => labelOf(one) ?? []).join(', ') || null
    case 'money':
      return number === null ? null : moneyText(number, field.currency ?? 'USD')
    case 'number':
      return number?.toString() ?? null
    case 'date':
      return text && leadingDay(text) && shortDay(text)
    case 'person':
      return people.find(({ id }) => id === text)?.name ?? null
    case 'checkbox':
    case 'files':
      return null
    default:
      return text
  }
}

/** Null for no value. */
export function fieldSortValue(value: Value, field: ListField | null, people: People): number | string | null {
  // Only a checked box has a sort value; an unchecked one counts as having none.
  if (field?.type === 'checkbox') return value === true ? 0 : null
  if (typeof value === 'number' && (!field || field.type === 'number' || field.type === 'money')) return value
  if (field?.type === 'date' && typeof value === 'string') {
    // "2026-03-07T00:00:00Z" becomes 20260307, which sorts by time, where the shown "Mar 7" would
    // sort by the month's name.
    const day = leadingDay(value)
    return day === null ? null : Number(day.replaceAll('-', ''))
  }
  const text = fieldText(value, field, people)?.trim()
  // Blank text has to leave here, because `Number('')` is 0 and would sort as a real value.
  if (!text) return null
  // Text that reads as a number sorts as one, so " 42 " gives 42. One column can therefore hold
  // both numbers and texts.
  return Number.isFinite(Number(text)) ? Number(text) : text
}
