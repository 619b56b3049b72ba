// What each trigger, condition and action asks for. A recipe keeps every value under its field's key.
import { WEEKDAY_NAMES } from '../../../bridge/tasks/rule-text'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { PRIORITY_LABELS } from '../../../renderer/shared/tasks/priority-labels'

/**
 * `value` is what a recipe stores and `label` is what the person reads. A label can be reworded
 * freely, but a changed value no longer matches the recipes that hold the old one.
 */
export type Choice = { readonly value: string; readonly label: string }

/** Lists that the builder fills while it runs. */
export type OptionsSource =
  'triggerAgents' | 'dispatchableAgents' | 'assignableAgents' | 'scopeDateFields' | 'scopeStatuses'

/**
 * One input of the builder. A field can carry both `options` and `optionsSource`: the fixed
 * choices then stand first, as "Any status" does before the statuses of the place.
 */
export type CatalogField = {
  /**
   * Must be unique within its list, since two fields with one key would share a value.
   * `visibleWhen` also refers to other fields by this key.
   */
  readonly key: string
  readonly label: string
  readonly required?: boolean
  /** Without it, the value is typed. */
  readonly control?: 'select'
  /**
   * For typed values. It narrows the input to a time or a date, as with `at` and `starts` of the
   * `every` trigger.
   */
  readonly type?: 'time' | 'date'
  readonly options?: readonly Choice[]
  /** Its choices follow those of `options`. */
  readonly optionsSource?: OptionsSource
  readonly placeholder?: string
  readonly defaultValue?: string
  /** The default leaves everything open. */
  readonly unconstrainedDefault?: boolean
  /** Shows only while another field holds one of these values. */
  readonly visibleWhen?: { readonly key: string; readonly equals: readonly string[] }
}
/**
 * Keyed by plain strings, so the type checker does not notice a kind that has no entry. A kind
 * that asks for nothing therefore has an empty list here, which differs from a lookup that finds
 * nothing.
 */
export type FieldTable = Readonly<Record<string, readonly CatalogField[]>>

const choice = (value: string, label: string): Choice => ({ value, label })

const USERS = [choice('any_user', 'Any user')]
/**
 * The same array under a wider type, so that `includes` can be asked about a string that is not
 * yet known to be a priority.
 */
export const PRIORITY_VALUES: readonly string[] = TASK_PRIORITIES
/**
 * Keeps the order of `TASK_PRIORITIES`, so a priority added there turns up in the triggers,
 * conditions and actions that offer this list.
 */
const PRIORITIES = TASK_PRIORITIES.map((priority) => choice(priority, PRIORITY_LABELS[priority]))
const ANY = [choice('any', 'Any value')]
const DATE_RELATIONS = [choice('before', 'Before'), choice('after', 'After')]
const EVERY_CADENCES = [choice('daily', 'Every day'), choice('weekly', 'Every week'), choice('monthly', 'Every month')]
/** By number, where Sunday is 0. The week begins on Monday. */
export const EVERY_WEEKDAYS = [1, 2, 3, 4, 5, 6, 0].map((day) => choice(String(day), WEEKDAY_NAMES[day] ?? ''))
/** Every month has these days. */
export const EVERY_MONTHDAYS = Array.from({ length: 28 }, (_, at) => choice(String(at + 1), String(at + 1)))
const PROPERTIES = [choice('all', 'All properties')]
const LISTS = [choice('select', 'Select a list')]
const OPERATORS = [choice('is_any_of', 'Is'), choice('is_not', 'Is not')]
const TASK_KINDS = [choice('task', 'Task'), choice('subtask', 'Subtask')]

/**
 * This and `REQUIRED` are spread into fields and set different keys, so a field can take both: the
 * approver must have a value, and its default still limits nothing.
 */
const OPEN = { unconstrainedDefault: true }
const REQUIRED = { required: true }

/**
 * Leaves out `key` and `label`, because the helpers below spread the extras last and they would
 * otherwise overwrite those two.
 */
type More = Partial<Omit<CatalogField, 'key' | 'label'>>
/**
 * Sets no `control`, which is what makes the value a typed one.
 */
const typed = (key: string, label: string, more: More = {}): CatalogField => ({ key, label, ...more })
/**
 * The extras come last and win over what the helper sets. Without `defaultValue` the field starts
 * with no choice made, as the cadence of the `every` trigger does.
 */
const select = (
  key: string,
  label: string,
  options: readonly Choice[],
  defaultValue?: string,
  more: More = {},
): CatalogField => ({ key, label, control: 'select', options, defaultValue, ...more })
/**
 * A select whose choices all come from the running builder. It is required unless the extras say
 * otherwise, since `more` is spread after `REQUIRED`.
 */
const sourced = (key: string, label: string, optionsSource: OptionsSource, more: More = {}): CatalogField => ({
  key,
  label,
  control: 'select',
  optionsSource,
  ...REQUIRED,
  ...more,
})
/**
 * Unlike a `sourced` field this one is optional and has a fixed first choice. A `status_changed`
 * rule that is left as it starts thus goes from any status to any status.
 */
const anyStatus = (key: string, label: string) =>
  select(key, label, [choice('any', 'Any status')], 'any', { ...OPEN, optionsSource: 'scopeStatuses' })

/**
 * Has no `required` key, so the one that `sourced` sets survives the spread and an agent must
 * still be picked.
 */
const AGENT = { placeholder: 'Select an agent', defaultValue: '' }
/**
 * One array that three triggers share. A change here reaches all of them.
 */
const TRIGGER_AGENT = [sourced('agentId', 'Agent', 'triggerAgents', AGENT)]
const CHANGED_USER = [select('userId', 'User', USERS, 'any_user', OPEN)]
const TAGS = [typed('tags', 'Tag(s)')]
/** Leaves one side open. It is never stored: a rule that is open there has no such param. */
export const ANY_PRIORITY = 'any'
/**
 * Adds the open choice for the two sides of a priority change. The action and the condition use
 * `PRIORITIES` without it, as they need a real priority.
 */
const CHANGED_PRIORITIES = [choice(ANY_PRIORITY, 'Any priority'), ...PRIORITIES]
/**
 * An open side has no stored value to find in the list, so the placeholder repeats the words of
 * the open choice. `unconstrainedDefault` is absent because both sides start at `medium`, which
 * does limit the rule.
 */
const OPEN_SIDE = { placeholder: 'Any priority' }

export const TRIGGER_FIELDS: FieldTable = {
  agent_finishes: TRIGGER_AGENT,
  agent_needs_review: TRIGGER_AGENT,
  agent_is_blocked: TRIGGER_AGENT,
  status_changed: [anyStatus('from', 'From'), anyStatus('to', 'To')],
  task_created: [select('sources', 'Source(s)', [choice('all', '10 sources selected')], 'all', OPEN)],
  assignee_added: CHANGED_USER,
  assignee_removed: CHANGED_USER,
  custom_field_changed: [
    select('field', 'Field', [choice('creative_folders', 'Creative Folders')], 'creative_folders', REQUIRED),
    select('from', 'From', ANY, 'any', OPEN),
    select('to', 'To', ANY, 'any', OPEN),
  ],
  priority_changed: [
    select('from', 'From', CHANGED_PRIORITIES, 'medium', OPEN_SIDE),
    select('to', 'To', CHANGED_PRIORITIES, 'medium', OPEN_SIDE),
  ],
  tag_added: TAGS,
  tag_removed: TAGS,
  date_custom_field_arrives: [sourced('field', 'Date field', 'scopeDateFields')],
  date_is_before_after: [
    typed('amount', 'Amount', REQUIRED),
    select('relation', 'Before or after', DATE_RELATIONS, 'before', REQUIRED),
    select(
      'dateField',
      'Date field',
      [choice('start_date', 'The start date'), choice('due_date', 'The due date')],
      'start_date',
      REQUIRED,
    ),
  ],
  every: [
    select('cadence', 'Repeat', EVERY_CADENCES, undefined, REQUIRED),
    select('weekday', 'Day of week', EVERY_WEEKDAYS, undefined, {
      ...REQUIRED,
      visibleWhen: { key: 'cadence', equals: ['weekly'] },
    }),
    select('monthday', 'Day of month', EVERY_MONTHDAYS, undefined, {
      ...REQUIRED,
      visibleWhen: { key: 'cadence', equals: ['monthly'] },
    }),
    typed('at', 'At', { ...REQUIRED, type: 'time', placeholder: '04:00' }),
    typed('starts', 'Starts', { type: 'date' }),
  ],
  task_or_subtask_updated: [select('properties', 'Properties', PROPERTIES, 'all', OPEN)],
  moved_here: [],
  comment_added: [],
  all_immediate_subtasks_resolved: [],
  due_date_arrives: [],
  due_date_changed: [],
  start_date_arrives: [],
  start_date_changed: [],
  linked: [],
  name_changes: [],
  unblocked: [],
}

/**
 * Shared by `create_list`, `create_subtask`, `create_task` and `update_task_name`, so all four
 * keep the name under the same key.
 */
const NAME = typed('name', 'Name', REQUIRED)
const NEW_TASK = [NAME, typed('list', 'In list')]
const PEOPLE = [select('people', 'People', USERS, 'any_user', OPEN)]
const SET_DATE = [typed('date', 'Set to')]

export const ACTION_FIELDS: FieldTable = {
  dispatch_agent: [sourced('agentId', 'Agent', 'dispatchableAgents', AGENT)],
  assign_to_agent: [sourced('agentId', 'Agent', 'assignableAgents', AGENT)],
  request_human_approval: [select('approver', 'Approver', USERS, 'any_user', { ...REQUIRED, ...OPEN })],
  update_status: [sourced('status', 'Status', 'scopeStatuses', { defaultValue: 'open' })],
  move_to_list: [select('listId', 'List', LISTS, 'select', { ...REQUIRED, ...OPEN })],
  add_comment: [typed('comment', 'Comment', REQUIRED)],
  send_slack_message: [typed('channel', 'Channel', REQUIRED), typed('message', 'Message')],
  create_list: [NAME],
  estimate_time: [typed('estimate', 'Time estimate', REQUIRED)],
  add_relationship: [
    select('relationship', 'Relationship', [choice('blocks', 'Blocks')], 'blocks', REQUIRED),
    select('taskId', 'Task', [choice('select', 'Select a task')], 'select', OPEN),
  ],
  update_custom_field: [
    select('field', 'Field', [choice('select', 'Select a field')], 'select', { ...REQUIRED, ...OPEN }),
    typed('value', 'Value'),
  ],
  update_priority: [select('priority', 'Priority', PRIORITIES, 'urgent', REQUIRED)],
  update_tags: [typed('tags', 'Tag(s)', REQUIRED)],
  update_task_name: [NAME],
  update_followers: PEOPLE,
  update_assignees: PEOPLE,
  create_subtask: NEW_TASK,
  create_task: NEW_TASK,
  update_due_date: SET_DATE,
  update_start_date: SET_DATE,
  delete: [],
  duplicate: [],
}

/**
 * Shared by the conditions that compare with "Is" or "Is not". The stored value behind "Is" is
 * `is_any_of`.
 */
const OPERATOR = select('operator', 'Operator', OPERATORS, 'is_any_of', OPEN)
/**
 * Keeps the key `operator` but has its own single choice, so `is_any_of` and `is_not` are not
 * offered for the start and due dates.
 */
const ON_DATE = [
  select('operator', 'Operator', [choice('is_on', 'Is on')], 'is_on', OPEN),
  typed('date', 'Date', { type: 'date' }),
]
const USER = [OPERATOR, select('user', 'User', USERS, 'any_user', OPEN)]

/**
 * Where `OPEN` is missing, a default is a real limit: a new priority condition starts at `medium`,
 * while a status condition starts at any status.
 */
export const CONDITION_FIELDS: FieldTable = {
  assignee: USER,
  current_date_is: [select('relation', 'Relation', DATE_RELATIONS, 'before'), typed('date', 'Date', { type: 'date' })],
  custom_field: [
    select('field', 'Field', [choice('creative_folders', 'Creative Folders')], 'creative_folders'),
    OPERATOR,
    typed('value', 'Value', REQUIRED),
  ],
  due_date: ON_DATE,
  follower: USER,
  priority: [OPERATOR, select('priority', 'Priority', PRIORITIES, 'medium')],
  start_date: ON_DATE,
  status: [OPERATOR, anyStatus('status', 'Status')],
  tag: [OPERATOR, select('tag', 'Tag', [choice('select', 'Select a tag')], 'select', OPEN)],
  task_name_contains: [typed('value', 'Value', REQUIRED)],
  tasks_or_subtasks_are: [select('kind', 'Kind', TASK_KINDS, 'task')],
  time_estimate: [OPERATOR, select('estimate', 'Time', [choice('2h', '2 hours')], '2h')],
}

/** The fields that show for these values, in table order. */
export function visibleFields(
  fields: readonly CatalogField[],
  values: Readonly<Record<string, unknown>>,
): readonly CatalogField[] {
  // A field without a rule shows. The others need a strictly equal value, with no conversion
  // between types, and a missing value matches none. With cadence `weekly` the `every` trigger
  // shows cadence, weekday, at and starts; with `daily` the weekday goes too. Both day fields are
  // marked as required, so a check for missing values has to look at the visible fields alone.
  // Values of hidden fields stay in `values`, since nothing is cleared here.
  return fields.filter(({ visibleWhen: when }) => !when || when.equals.some((value) => value === values[when.key]))
}
