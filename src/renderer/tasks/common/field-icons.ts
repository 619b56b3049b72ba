/*
 * Gives each field type the name of its icon; `satisfies` makes a type without an icon a compile
 * error.
 */
import type { FieldType } from '../../../bridge/tasks/task-fields'
import type { TaskIconName } from './task-icon'

export const FIELD_ICONS = {
  text: 'text',
  long_text: 'longText',
  number: 'number',
  money: 'money',
  dropdown: 'dropdown',
  labels: 'labels',
  date: 'date',
  checkbox: 'checkbox',
  person: 'person',
  url: 'link',
  location: 'location',
  files: 'attach',
} satisfies Record<FieldType, TaskIconName>
