// What a rule can be made of: its triggers, conditions and actions. Stored rules name them by these keys.
import {
  ArrowRight,
  Ban,
  Bell,
  Bot,
  Boxes,
  Calendar,
  CalendarClock,
  CalendarRange,
  CheckCheck,
  CircleDot,
  CirclePlus,
  Copy,
  Flag,
  Hash,
  Hourglass,
  Link,
  ListChecks,
  ListPlus,
  ListTree,
  type LucideIcon,
  MessageSquare,
  PencilLine,
  RefreshCw,
  Repeat,
  SquarePen,
  Tag,
  Timer,
  Trash2,
  Type,
  UserMinus,
  UserPlus,
  Users,
} from 'lucide-react'

/**
 * One row of the trigger, action or condition table. A row that can't be chosen stays in its
 * table, so a stored rule that uses its key still finds its label.
 */
export type CatalogOption = {
  /** Unique in its table. */
  readonly key: string
  readonly label: string
  /** The heading under which it is offered. */
  readonly group: string
  readonly icon: LucideIcon
  /** Marks a step that involves an agent. */
  readonly badge?: 'AGENT'
  /** Offered, but it can't be chosen. */
  readonly disabled?: boolean
  /**
   * Goes with `disabled`, and tells the person why the row can't be chosen.
   */
  readonly disabledReason?: string
  /**
   * Among the rows here, only the one that deletes a task sets it.
   */
  readonly danger?: boolean
}

/**
 * `as const` keeps the badge as the literal 'AGENT'. Without it the type would widen to string,
 * and the rows that spread this object would no longer fit CatalogOption.
 */
const AGENTS = { group: 'Agents', badge: 'AGENT' } as const
/**
 * Triggers and actions both spread this one, so the heading reads the same in either table.
 */
const MOVES = { group: 'Add or move' }
const COMMUNICATION = { group: 'Communication' }
/**
 * Used by triggers alone. Actions have their own heading in CREATE, so a change of wording here
 * doesn't reach them.
 */
const COMPLETE = { group: 'Create and complete' }
const DATE = { group: 'Date and time' }
const MANAGEMENT = { group: 'Task management' }
const CREATE = { group: 'Create and delete' }
/**
 * The heading for actions. Triggers use DATE, whose wording differs slightly, so the two aren't
 * interchangeable.
 */
const DATES = { group: 'Dates and time' }

// biome-ignore format: one row per line
export const TRIGGER_OPTIONS: readonly CatalogOption[] = [
  { key: 'agent_finishes', label: 'An agent finishes', icon: Bot, ...AGENTS },
  { key: 'agent_needs_review', label: 'An agent needs review', icon: Bot, ...AGENTS },
  { key: 'agent_is_blocked', label: 'An agent is blocked', icon: Bot, ...AGENTS },
  { key: 'moved_here', label: 'Existing task or subtask moved here', icon: ArrowRight, ...MOVES },
  { key: 'comment_added', label: 'Comment added', icon: MessageSquare, ...COMMUNICATION },
  { key: 'all_immediate_subtasks_resolved', label: 'All immediate subtasks resolved', icon: ListChecks, ...COMPLETE },
  { key: 'task_created', label: 'Task or subtask created', icon: CirclePlus, ...COMPLETE },
  { key: 'date_custom_field_arrives', label: 'Date custom field arrives', icon: CalendarClock, ...DATE },
  { key: 'date_is_before_after', label: 'Date is before/after', icon: CalendarRange, ...DATE },
  { key: 'due_date_arrives', label: 'Due date arrives', icon: CalendarClock, ...DATE },
  { key: 'due_date_changed', label: 'Due date changed', icon: Calendar, ...DATE },
  { key: 'every', label: 'Every…', icon: Repeat, ...DATE },
  { key: 'start_date_arrives', label: 'Start date arrives', icon: Calendar, ...DATE },
  { key: 'start_date_changed', label: 'Start date changed', icon: Calendar, ...DATE },
  { key: 'assignee_added', label: 'Assignee added', icon: UserPlus, ...MANAGEMENT },
  { key: 'assignee_removed', label: 'Assignee removed', icon: UserMinus, ...MANAGEMENT },
  { key: 'custom_field_changed', label: 'Custom field changed', icon: SquarePen, ...MANAGEMENT },
  { key: 'priority_changed', label: 'Priority changed', icon: Flag, ...MANAGEMENT },
  { key: 'status_changed', label: 'Status changed', icon: CircleDot, ...MANAGEMENT },
  { key: 'tag_added', label: 'Tag added', icon: Tag, ...MANAGEMENT },
  { key: 'tag_removed', label: 'Tag removed', icon: Tag, ...MANAGEMENT },
  { key: 'linked', label: 'Task or subtask linked', icon: Link, ...MANAGEMENT },
  { key: 'name_changes', label: 'Task or subtask name changes', icon: Type, ...MANAGEMENT },
  { key: 'unblocked', label: 'Task or subtask unblocked', icon: Ban, ...MANAGEMENT },
  { key: 'task_or_subtask_updated', label: 'Task or subtask updated', icon: RefreshCw, group: 'Task or subtask updated' },
  { key: 'time_tracked', label: 'Time tracked', icon: Timer, disabled: true, disabledReason: 'Coming soon — native timer', ...DATE },
]

// biome-ignore format: one row per line
const ACTION_ROWS: readonly CatalogOption[] = [
  { key: 'dispatch_agent', label: 'Dispatch agent', icon: Bot, ...AGENTS },
  { key: 'assign_to_agent', label: 'Assign to an agent', icon: UserPlus, ...AGENTS },
  { key: 'request_human_approval', label: 'Request human approval', icon: CheckCheck, ...AGENTS },
  { key: 'move_to_list', label: 'Move to list', icon: ArrowRight, ...MOVES },
  { key: 'add_to_list', label: 'Add to list', icon: ListPlus, disabled: true, disabledReason: 'Coming soon', ...MOVES },
  { key: 'add_comment', label: 'Add comment', icon: MessageSquare, ...COMMUNICATION },
  { key: 'send_slack_message', label: 'Send Slack message', icon: Hash, ...COMMUNICATION },
  { key: 'update_followers', label: 'Update followers', icon: Bell, ...COMMUNICATION },
  { key: 'create_list', label: 'Create list', icon: ListPlus, ...CREATE },
  { key: 'create_subtask', label: 'Create subtask', icon: ListTree, ...CREATE },
  { key: 'create_task', label: 'Create task', icon: CirclePlus, ...CREATE },
  { key: 'delete', label: 'Delete task or subtask', icon: Trash2, danger: true, ...CREATE },
  { key: 'duplicate', label: 'Duplicate', icon: Copy, ...CREATE },
  { key: 'estimate_time', label: 'Estimate time', icon: Hourglass, ...DATES },
  { key: 'update_due_date', label: 'Update due date', icon: Calendar, ...DATES },
  { key: 'update_start_date', label: 'Update start date', icon: Calendar, ...DATES },
  { key: 'add_relationship', label: 'Add relationship', icon: Link, ...MANAGEMENT },
  { key: 'update_assignees', label: 'Update assignees', icon: UserPlus, ...MANAGEMENT },
  { key: 'update_custom_field', label: 'Update custom field', icon: SquarePen, ...MANAGEMENT },
  { key: 'update_priority', label: 'Update priority', icon: Flag, ...MANAGEMENT },
  { key: 'update_status', label: 'Update status', icon: CircleDot, ...MANAGEMENT },
  { key: 'update_tags', label: 'Update tags', icon: Tag, ...MANAGEMENT },
  { key: 'update_task_name', label: 'Update task name', icon: PencilLine, ...MANAGEMENT },
]

/** Actions that must name something, and have nothing yet to pick it with. */
const MISSING_ACTION_PICKER_NOUN: Readonly<Record<string, string>> = {
  move_to_list: 'list',
  add_relationship: 'task',
  update_custom_field: 'custom field',
  update_followers: 'user',
  update_assignees: 'user',
}
/**
 * True for every key that the table doesn't list, unknown ones included. hasOwn looks at the
 * table's own keys only, so an inherited name such as 'toString' doesn't count as listed.
 */
const hasActionEntityPicker = (key: string) => !Object.hasOwn(MISSING_ACTION_PICKER_NOUN, key)

/**
 * The actions as offered, with those that can't name their target switched off. 'move_to_list'
 * comes out disabled with “Coming soon — this picker cannot name a list yet”. A row that was
 * already disabled keeps its own reason, as 'add_to_list' does. To enable an action once it has a
 * picker, take its key out of MISSING_ACTION_PICKER_NOUN. The fallback 'value' isn't reached,
 * since a row gets that far only if the table has its key.
 */
export const ACTION_OPTIONS: readonly CatalogOption[] = ACTION_ROWS.map((row) =>
  row.disabled || hasActionEntityPicker(row.key)
    ? row
    : { ...row, disabled: true, disabledReason: cannotName(MISSING_ACTION_PICKER_NOUN[row.key] ?? 'value') },
)

/**
 * Supplies wording only. A key that stands here but not in CONDITION_ICONS adds no condition.
 */
const CONDITION_LABELS: Readonly<Record<string, string>> = {
  assignee: 'Assignee',
  current_date_is: 'Current date is',
  custom_field: 'Custom field',
  due_date: 'Due date',
  follower: 'Follower',
  priority: 'Priority',
  start_date: 'Start date',
  status: 'Status',
  tag: 'Tag',
  task_name_contains: 'Task name contains',
  tasks_or_subtasks_are: 'Task or subtask',
  time_estimate: 'Time estimate',
}

/**
 * Decides which conditions exist and in what order they are listed, because the rows are built
 * from its entries. A new condition needs an entry here and a label above.
 */
const CONDITION_ICONS: Readonly<Record<string, LucideIcon>> = {
  assignee: UserPlus,
  current_date_is: Calendar,
  custom_field: SquarePen,
  due_date: Calendar,
  follower: Users,
  priority: Flag,
  start_date: Calendar,
  status: CircleDot,
  tag: Tag,
  task_name_contains: Type,
  tasks_or_subtasks_are: Boxes,
  time_estimate: Hourglass,
}

/**
 * Object.entries keeps the order in which these keys are written. A key without a label would show
 * the bare key instead.
 */
const CONDITION_ROWS: readonly CatalogOption[] = Object.entries(CONDITION_ICONS).map(([key, icon]) => ({
  key,
  label: CONDITION_LABELS[key] ?? key,
  group: 'Task',
  icon,
}))

/**
 * Has to stand before the table below, which reads it while the module loads.
 */
const NO_USER_PICKER = cannotName('user')
/**
 * Holds whole sentences, unlike the table for actions, which holds only nouns. A key listed here
 * switches its condition off.
 */
const MISSING_PICKER_REASON: Readonly<Record<string, string>> = {
  assignee: NO_USER_PICKER,
  follower: NO_USER_PICKER,
  tag: cannotName('tag'),
  custom_field: cannotName('custom field'),
}
const hasConditionEntityPicker = (key: string) => !Object.hasOwn(MISSING_PICKER_REASON, key)

/**
 * The conditions as offered. 'tag' comes out disabled with its sentence from the table, while
 * 'status' isn't listed there and passes through as the same object.
 */
export const CONDITION_OPTIONS: readonly CatalogOption[] = CONDITION_ROWS.map((row) =>
  hasConditionEntityPicker(row.key)
    ? row
    : { ...row, disabled: true, disabledReason: MISSING_PICKER_REASON[row.key] ?? cannotName('value') },
)

/**
 * Finds disabled rows too. The result is undefined for a key that the table lacks, which a stored
 * rule may hold, so callers have to allow for that.
 */
export function optionOf(options: readonly CatalogOption[], key: string): CatalogOption | undefined {
  return options.find((option) => option.key === key)
}

/**
 * Must stay a function declaration. The tables above call it while the module loads, which works
 * only because declarations are hoisted; a const arrow function in this place would throw on
 * import.
 */
function cannotName(noun: string): string {
  // The article is fixed, so the noun has to be one that takes “a”, as “user” and “list” do.
  return `Coming soon — this picker cannot name a ${noun} yet`
}

/**
 * Stands in when nothing readable is left of a key: one that is empty, or made only of
 * underscores, hyphens or spaces.
 */
const UNNAMED_STEP = 'Unknown step'
/**
 * Counted on the raw key, before its separators become spaces. It keeps a very long unknown key
 * from flooding the place where the label is shown.
 */
const LABEL_MAX = 60

/** The label of a step. For one that the catalogue lacks, its key in words. */
export function stepLabel(options: readonly CatalogOption[], key: string): string {
  const known = optionOf(options, key)
  if (known) return known.label
  // Each run of underscores and hyphens becomes one space, and trimming drops those at the ends.
  // '_ping__the-team' becomes 'ping the team', and then 'Ping the team' on the next line.
  const words = key.slice(0, LABEL_MAX).replace(/[_-]+/g, ' ').trim()
  return words === '' ? UNNAMED_STEP : words.charAt(0).toUpperCase() + words.slice(1)
}
