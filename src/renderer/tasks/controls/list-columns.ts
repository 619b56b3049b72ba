import type { ListField } from '../../../bridge/tasks/task-fields'
import type { ListViewData } from '../../../bridge/tasks/task-view'
import { FIELD_ICONS } from '../common/field-icons'
import type { TaskIconName } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'

/** The sort field of the task's name, which is the fixed first cell of a row and no column. */
export const TITLE_KEY = 'title'
const FIELD_PREFIX = 'field:'
const FIELD_WIDTH = 140

export type ListColumn = {
  readonly key: string
  readonly label: string
  readonly icon: TaskIconName
  /** In pixels. */
  readonly width: number
  /** Of a custom field, once the list's fields are read. */
  readonly detail: ListField | null
}

const BUILT_IN: readonly Omit<ListColumn, 'detail'>[] = [
  { key: 'status', label: TASKS_COPY.status, icon: 'status', width: 136 },
  { key: 'assignee', label: TASKS_COPY.assignee, icon: 'person', width: 160 },
  { key: 'due', label: TASKS_COPY.dueDate, icon: 'date', width: 136 },
  { key: 'priority', label: TASKS_COPY.priority, icon: 'flag', width: 116 },
  { key: 'image', label: TASKS_COPY.image, icon: 'image', width: 92 },
  { key: 'estimate', label: TASKS_COPY.estimate, icon: 'clock', width: 124 },
  { key: 'start', label: TASKS_COPY.startDate, icon: 'date', width: 140 },
  { key: 'progress', label: TASKS_COPY.progress, icon: 'progress', width: 136 },
]

/** The built-in columns, then one for each custom field. */
export function listColumns(fields: ListViewData['fields'], details: readonly ListField[] = []): ListColumn[] {
  const custom = fields.map(({ id, name }) => {
    const detail = details.find((candidate) => candidate.id === id) ?? null
    return { key: FIELD_PREFIX + id, label: name, icon: fieldIcon(detail?.type), width: FIELD_WIDTH, detail }
  })
  return [...BUILT_IN.map((column) => ({ ...column, detail: null })), ...custom]
}

/** Null for a built-in column. */
export function fieldIdOf(columnKey: string): string | null {
  return columnKey.startsWith(FIELD_PREFIX) ? columnKey.slice(FIELD_PREFIX.length) : null
}

function fieldIcon(type = 'text'): TaskIconName {
  return Object.entries(FIELD_ICONS).find(([known]) => known === type)?.[1] ?? 'text'
}
