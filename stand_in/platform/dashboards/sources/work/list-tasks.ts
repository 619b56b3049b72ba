/*
 * Turns the tasks of one List into two views of the same rows: a plain dataset for display, and
 * `listTasks`, which holds the task ids and raw field values behind it. Both are built from one
 * array of `TaskColumn`, which pairs each dataset column with its origin in the task and with the
 * function that reads its cell. Fixed columns come first, then those of the List's own fields.
 * Access is checked before any task is read.
 */
import { HOUR_MS } from '../../../../../src/bridge/time/time-units'
import type {
  DatasetCell,
  DatasetColumn,
  ListTaskColumn,
} from '../../../../../src/web_parts/board/data/datasets/tabular-dataset'
import { canSee, findPlace, hasRole } from '../../../tasks/task-access'
import { byPosition } from '../../../tasks/task-json'
import { type Field, type StoredTask, statusOf } from '../../../tasks/task-model'
import { taskStore } from '../../../tasks/task-store'
import { tasksByList } from '../../../tasks/tasks-by-list'
import { type BoardSource, bound, failed } from '../../board-source'

/**
 * `column` describes the cell for display, `task` says which part of a task it comes from, and
 * `of` reads the value. Keeping the three together means that the dataset and `listTasks` can't
 * disagree about a column's key.
 */
type TaskColumn = {
  readonly column: DatasetColumn
  readonly task: ListTaskColumn
  readonly of: (task: StoredTask) => DatasetCell
}

/** The tasks of the List `list_id`, as rows. Somebody who may not see the List gets none of it. */
export const SOURCE: BoardSource = {
  id: 'list.tasks',
  read({ state, caller, params }) {
    const store = taskStore(state, caller.workspace)
    const list = findPlace(store, 'list', typeof params.list_id === 'string' ? params.list_id : null)
    // A missing List and one that the caller may not see get the same answer, so the answer
    // doesn't tell which of the two it is.
    if (!list || !canSee(caller, list, store)) return failed('This List is gone, or isn’t open to you.')
    const names = new Map(state.company.people.map((person) => [person.id, person.name]))
    // Makes a column of the kind `derived`, with text as its type unless another is given. The
    // title uses it too, but then replaces its kind with `title`.
    const derived = (key: string, label: string, of: TaskColumn['of'], type: DatasetColumn['type'] = 'string') => {
      return { column: { key, label, type }, task: { kind: 'derived' }, of } satisfies TaskColumn
    }
    // The order here is the order of the columns. Cells hold what a reader sees, such as a status
    // label or a person's name, and an assignee who isn't among the company's people gives null.
    // An estimate of null or 0 stays as it is, while one and a half times `HOUR_MS` becomes 1.5.
    const columns: TaskColumn[] = [
      { ...derived('title', 'Task', (task) => task.title), task: { kind: 'title' } },
      withChoices(
        derived('status', 'Status', (task) => statusOf(task).label),
        list.statuses.map(({ label }) => label),
      ),
      derived('assignee', 'Assignee', ({ assignee }) => names.get(assignee?.id ?? '') ?? null),
      derived('start', 'Start', (task) => task.startDay, 'date'),
      derived('due', 'Due', (task) => task.dueDay, 'date'),
      derived('hours', 'Estimated hours', ({ estimateMs }) => estimateMs && estimateMs / HOUR_MS, 'number'),
      ...list.fields.flatMap((field) => fieldColumn(field) ?? []),
    ]
    // Both sets of rows below map over this one sorted array, so the row at an index is the same
    // task in each.
    const tasks = (tasksByList(store, [list]).get(list) ?? []).sort(byPosition)
    return bound({
      dataset: {
        columns: columns.map(({ column }) => column),
        rows: tasks.map((task) => Object.fromEntries(columns.map(({ column, of }) => [column.key, of(task)]))),
      },
      listTasks: {
        canEdit: hasRole(caller, list, 'member'),
        columns: Object.fromEntries(columns.map(({ column, task }) => [column.key, task])),
        rows: tasks.map((task) => {
          // Covers all fields of the List, also those that got no column, and holds raw values
          // where the dataset may show labels. A field that the task has no value for is null.
          const values = list.fields.map((field) => [field.id, task.fields[field.id] ?? null])
          return { id: task.id, values: { title: task.title, ...Object.fromEntries(values) } }
        }),
      },
    })
  },
}

function withChoices(column: TaskColumn, choices: readonly string[]): TaskColumn {
  return { ...column, column: { ...column.column, choices } }
}

/** Fields whose values are no single number, text or day have no column. */
function fieldColumn({ id, name, type, config }: Field): TaskColumn | null {
  const task = { kind: 'field', fieldId: id, name, fieldType: type, config } as const
  const labels = new Map((config.options ?? []).map(({ value, label }) => [value, label]))
  const raw = ({ fields }: StoredTask) => fields[id]
  if (type === 'number' || type === 'money') {
    const money = type === 'money' ? { format: 'currency', currency: config.currency ?? 'EUR' } : {}
    // Text that looks like a number gives null, not a number; a real 0 stays 0.
    const of = (from: StoredTask) => (typeof raw(from) === 'number' ? Number(raw(from)) : null)
    return { column: { key: id, label: name, type: 'number', ...money }, task, of }
  }
  if (type !== 'text' && type !== 'dropdown' && type !== 'date') return null
  const of = (from: StoredTask) => {
    const value = raw(from)
    // A dropdown's value becomes its label, and a value without an option is shown as it is. Empty
    // text becomes null.
    return typeof value === 'string' && value ? (labels.get(value) ?? value) : null
  }
  const choices = type === 'dropdown' ? { choices: [...labels.values()] } : {}
  return { column: { key: id, label: name, type: type === 'date' ? 'date' : 'string', ...choices }, task, of }
}
