/*
 * Keeps the wording and icons for the board's cards, search and settings in one place, as
 * constants and small functions that build labels. Field and column names come from `TASKS_COPY`,
 * so the board calls them the same as the other task views that use it.
 */
import type { TaskIconName } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { CardField } from './board-layout'

export const BOARD_CARD_COPY = {
  listMoveOff: 'Show columns by status to drag cards.',
}

/**
 * For 2 and 5 it gives "2 of 5 subtasks done".
 */
export const subtasksDoneLabel = (done: number, count: number) => `${done} of ${count} subtasks done`

export const BOARD_SEARCH_COPY = {
  label: 'Search this board',
  placeholder: 'Find cards',
  off: 'Searching the board needs a newer version of Vemra.',
}

export const BOARD_SETTINGS_COPY = {
  button: 'Board settings',
  cardFields: 'Card fields',
  starHint: 'Star one to make it stand out.',
  starOn: 'Make it stand out',
  starOff: 'Show this field first.',
  customize: 'Customize cards',
  customizeOff: 'More card settings aren’t in the app yet.',
  columns: 'Columns',
  columnsGroup: 'Board columns',
}

/**
 * `as const` keeps each `value` a literal type, so code can tell `status` from `list` at compile
 * time.
 */
export const COLUMN_OPTIONS = [
  { value: 'status', label: TASKS_COPY.status, name: 'Columns by status' },
  { value: 'list', label: TASKS_COPY.list, name: 'Columns by list' },
] as const

/**
 * The `Record` over `CardField` makes a new field a type error until it has a label here and an
 * icon below.
 */
export const FIELD_LABEL: Readonly<Record<CardField, string>> = {
  priority: TASKS_COPY.priority,
  due: TASKS_COPY.dueDate,
  subtasks: TASKS_COPY.subtasks,
  assignee: TASKS_COPY.assignee,
}
export const FIELD_ICON: Readonly<Record<CardField, TaskIconName>> = {
  priority: 'flag',
  due: 'date',
  subtasks: 'subtask',
  assignee: 'person',
}

/**
 * Both put the field's name in mid-sentence, so the caller decides on its case.
 */
export const pronounceLabel = (field: string) => `Make ${field} stand out`
export const showFieldLabel = (field: string) => `Show ${field}`
