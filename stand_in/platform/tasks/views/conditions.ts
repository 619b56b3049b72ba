// Filters the list and the board. Conditions apply to top-level tasks, and all of them must hold.
import { TASK_PRIORITIES } from '../../../../src/bridge/tasks/task'
import {
  type FilterCondition,
  type FilterField,
  filterConditionSchema,
  TASK_FILTER_LIMITS,
  TASK_FILTER_NONE,
  TASK_FILTER_TYPE_OPS,
} from '../../../../src/bridge/tasks/task-filter'
import { DAY_MS } from '../../../../src/bridge/time/time-units'
import { type Answer, refuse } from '../../route'
import type { PlatformState } from '../../state'
import { localDay } from '../local-day'
import { peopleOf } from '../task-access'
import { type Field, type StoredTask, statusOf } from '../task-model'
import type { ViewScope } from './view-scope'

/**
 * A list of conditions over the limit fails to parse, so the request is refused and the list isn't
 * cut short.
 */
const conditionsSchema = filterConditionSchema.array().max(TASK_FILTER_LIMITS.conditions)

type Option = { readonly value: string; readonly label: string; readonly swatch?: string; readonly priority?: string }
/** `read` isn't sent: JSON leaves functions out. */
type OfferedField = Omit<FilterField, 'options'> & {
  readonly options?: readonly Option[]
  readonly read: (task: StoredTask) => unknown
}

/** Its `tasksOf` gives only the tasks that match. */
export type FilteredScope = ViewScope & { readonly filter: object }

/**
 * Wraps a view so that it gets a scope whose `tasksOf` is already filtered. Paging, totals and
 * columns that the view builds from `tasksOf` therefore count only matching tasks.
 */
export function withConditions(state: PlatformState, answer: (scope: FilteredScope) => Answer) {
  return (scope: ViewScope): Answer => {
    const fields = offeredFields(state, scope)
    const conditions = readConditions(scope.request.query.get('conditions'))
    // Each valid condition turns into one test. An unknown field, or an operator that the field's
    // type doesn't allow, turns into none, so the lengths differ below and the whole request is
    // refused. Without that comparison, a bad condition would be dropped silently and the view
    // would show too many tasks.
    const tests = conditions?.flatMap((condition) => {
      const field = fields.find(({ key }) => key === condition.field)
      const isAllowed = field && TASK_FILTER_TYPE_OPS[field.type].some((op) => op === condition.op)
      return isAllowed ? [(task: StoredTask) => holds(condition, field.read(task), task, state.now())] : []
    })
    if (!tests || tests.length !== conditions?.length) return refuse(400, 'invalid_conditions')
    return answer({
      ...scope,
      // Without conditions `every` is true for each task, so nothing is filtered out.
      tasksOf: (list) => scope.tasksOf(list).filter((task) => tests.every((test) => test(task))),
      filter: { offered: true, conditions, fields },
    })
  }
}

/**
 * A missing parameter means no conditions, while broken JSON or a wrong shape gives null, which
 * the caller turns into a 400.
 */
function readConditions(text: string | null): FilterCondition[] | null {
  try {
    return conditionsSchema.parse(JSON.parse(text ?? '[]'))
  } catch {
    return null
  }
}

function offeredFields(state: PlatformState, { request, place, lists, writer }: ViewScope): OfferedField[] {
  // Lists can share a status key. The map keeps one option for each key, with the label and color
  // of the last list that has it.
  const statuses = new Map(lists.flatMap((list) => list.statuses.map((status) => [status.key, status])))
  const statusOptions = [...statuses.values()].map(({ key, label, color }) => ({ value: key, label, swatch: color }))
  const people = peopleOf(state, request.workspace, place).map(({ userId, name }) => ({ value: userId, label: name }))
  const { manager } = state.company
  const agents = [manager, ...state.company.agents].map(({ id, name }) => ({ value: id, label: name }))
  const priorities = TASK_PRIORITIES.map((priority) => ({
    value: priority,
    label: priority === 'none' ? 'No priority' : priority.charAt(0).toUpperCase() + priority.slice(1),
    priority,
  }))
  // `TASK_FILTER_NONE` is offered as an ordinary option. `holds` puts the same value in place of a
  // missing assignee, which is how "Unassigned" matches.
  const assignees = [{ value: TASK_FILTER_NONE, label: 'Unassigned' }, ...people, ...agents]

  // A done task counts as 100 whatever its subtasks say. Otherwise it is the share of done
  // subtasks, rounded down: 2 of 3 gives 66. The `Math.max` keeps a task without subtasks at 0
  // instead of dividing by zero.
  function progressOf(task: StoredTask): number {
    const isDone = (some: StoredTask) => statusOf(some).category === 'done'
    const subtasks = writer.subtasksOf(task)
    return isDone(task) ? 100 : Math.floor((subtasks.filter(isDone).length * 100) / Math.max(1, subtasks.length))
  }

  // biome-ignore format: one field per line
  return [
    { key: 'title', label: 'Task name', type: 'text', read: (task) => task.title },
    { key: 'status', label: 'Status', type: 'enum', options: statusOptions, read: (task) => task.status },
    { key: 'assignee', label: 'Assignee', type: 'enum', options: assignees, read: (task) => task.assignee?.id },
    { key: 'priority', label: 'Priority', type: 'enum', options: priorities, read: (task) => task.priority },
    { key: 'due', label: 'Due date', type: 'date', read: (task) => task.dueDay },
    { key: 'start', label: 'Start date', type: 'date', read: (task) => task.startDay },
    { key: 'estimate', label: 'Estimate', type: 'number', unit: 'hours', read: (task) => task.estimateMs },
    { key: 'progress', label: 'Progress', type: 'number', unit: 'percent', read: progressOf },
    { key: 'image', label: 'Image', type: 'presence', read: (task) => task.pictureIds },
    ...(place.kind === 'list' ? place.fields.map((field) => customField(field, people)) : []),
  ]
}

/**
 * Maps a list's own field to one of the filter types, which decides the operators that
 * `withConditions` accepts for it. The `field:` prefix keeps its key apart from the built-in ones,
 * and a type without a case is filtered as text.
 */
function customField({ id, name, type, config }: Field, people: readonly Option[]): OfferedField {
  const field = { key: `field:${id}`, label: name, read: (task: StoredTask) => task.fields[id] }
  switch (type) {
    case 'dropdown':
    case 'labels': {
      const options = config.options?.map(({ value, label, color }) => ({ value, label, swatch: color }))
      return { ...field, type: 'enum', options }
    }
    case 'person':
      return { ...field, type: 'enum', options: [{ value: TASK_FILTER_NONE, label: 'Nobody' }, ...people] }
    case 'number':
    case 'money':
      return { ...field, type: 'number' }
    case 'date':
    case 'checkbox':
      return { ...field, type }
    case 'files':
      return { ...field, type: 'presence' }
    default:
      return { ...field, type: 'text' }
  }
}

/**
 * Works out the result of each operator and then picks the one asked for, so every line in the
 * table must cope with any kind of stored value. An operator that isn't in the table matches
 * nothing.
 */
function holds({ op, value: wanted }: FilterCondition, stored: unknown, task: StoredTask, now: number): boolean {
  // A single value and an array are both brought to a flat list without empty entries. 0 and false
  // stay in, so an estimate of 0 counts as set.
  const values = [stored].flat().filter((value) => value !== undefined && value !== null && value !== '')
  // Only `any_of`, `none_of`, `set` and `not_set` look at all the values. The other operators see
  // just the first.
  const [value] = values
  // A link with a label is stored as a record.
  const text = typeof value === 'object' ? Object.values(value ?? {}).join(' ') : String(value ?? '')
  // Days are compared as text, which works because year, month and day come in that order with
  // fixed widths. The cut drops a time that follows the day.
  const day = text.slice(0, 10)
  const contains = text.toLowerCase().includes(String(wanted).trim().toLowerCase())
  // One shared value is enough: labels a and b match a wanted list of b and c. A task with no
  // value is tested as `TASK_FILTER_NONE`, so `none_of` keeps it unless that option was picked.
  const isAnyOf =
    Array.isArray(wanted) && (values.length > 0 ? values : [TASK_FILTER_NONE]).some((one) => wanted.includes(one))

  // A task without a day would sort before any date, so `before` and `is` rule it out themselves.
  // `after` and `on` need no such check for a real date.
  const results: Readonly<Record<string, boolean>> = {
    set: values.length > 0,
    not_set: values.length === 0,
    checked: value === true,
    unchecked: value !== true,
    any_of: isAnyOf,
    none_of: !isAnyOf,
    contains,
    not_contains: !contains,
    eq: value === wanted,
    gt: typeof value === 'number' && value > Number(wanted),
    lt: typeof value === 'number' && value < Number(wanted),
    on: day === wanted,
    before: day !== '' && day < String(wanted),
    after: day > String(wanted),
    is: op === 'is' && day !== '' && isInPreset(day, wanted, task, localDay(now)),
  }
  return results[op] ?? false
}

/** Weeks run from Monday to Sunday. A closed task is never overdue. */
export function isInPreset(day: string, preset: unknown, task: StoredTask, today: string): boolean {
  // `getUTCDay` starts at Sunday with 0, so the shift makes Monday 0 and Sunday 6.
  const daysSinceMonday = (new Date(today).getUTCDay() + 6) % 7
  // Places `day` relative to this week's Monday. If today is a Wednesday, the coming Sunday gives
  // 4 + 2 = 6 and is in the week, while the Monday after it gives 7 and is out.
  const daysFromMonday = (Date.parse(day) - Date.parse(today)) / DAY_MS + daysSinceMonday
  switch (preset) {
    case 'today':
      return day === today
    case 'overdue':
      return day < today && ['open', 'active'].includes(statusOf(task).category)
    case 'this_week':
      return daysFromMonday >= 0 && daysFromMonday < 7
    default:
      // Year and month are compared together, so the same month of another year doesn't match. An
      // unknown preset gives false.
      return preset === 'this_month' && day.slice(0, 7) === today.slice(0, 7)
  }
}
