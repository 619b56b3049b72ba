// What a run did, or why it didn't, in one line.
import type { AutomationRun } from '../recipe/automation-requests'
import type { AutomationRule } from '../recipe/recipe'
import { unreadableConditionReason } from '../recipe/translate-conditions'

type Details = NonNullable<AutomationRun['details']>
type DetailTrigger = NonNullable<Details['trigger']>
type DetailEffect = Details['effects'][number]

/**
 * British English puts no comma before "and": three parts read "a, b and c". An empty list gives
 * an empty string, which runDetailLine relies on.
 */
const AND = new Intl.ListFormat('en-GB')
/**
 * Serves both a failure without a code and one whose code has no words here.
 */
const NOT_FINISHED = "The automation couldn't finish this run"

/**
 * A reason that isn't listed is shown as it came, so 'quiet_hours' reads "quiet_hours".
 */
const SKIP_REASONS: Readonly<Record<string, string>> = {
  condition_not_met: 'Conditions were not met',
  loop_guard: 'Stopped to prevent an automation loop',
}

/**
 * Codes that need the rule to be put into words, and those that start with "missing_", are handled
 * in humanizeError instead.
 */
const ERRORS: Readonly<Record<string, string>> = {
  issue_has_no_list: "Task isn't on a list",
  issue_not_found: 'The task no longer exists',
  list_not_found: 'The destination list no longer exists',
  list_required: 'No destination list was set',
  folder_required: 'This action needs the task to be in a folder',
  agent_not_found: 'The agent no longer exists',
  agent_not_dispatchable: "The agent can't be dispatched",
  invalid_status: "That status isn't valid for this list",
  subtree_acl: "The task is outside this automation's scope",
  invalid_relative_date: "The date setting isn't valid",
  automation_run_in_progress: 'Another run for this task is already in progress',
}

/** With a value, and without one. */
const TRIGGERS: Readonly<Record<string, readonly [(value: string) => string, string]>> = {
  label_added: [(value) => `Added tag "${value}"`, 'Added a tag'],
  label_removed: [(value) => `Removed tag "${value}"`, 'Removed a tag'],
  assignee_added: [(value) => `Assigned ${value}`, 'Assigned someone'],
  assignee_removed: [(value) => `Unassigned ${value}`, 'Unassigned someone'],
  name_changed: [(value) => `Renamed to "${value}"`, 'Renamed'],
  due_changed: [(value) => `Due date set to ${value}`, 'Due date cleared'],
  start_changed: [(value) => `Start date set to ${value}`, 'Start date cleared'],
  linked: [(value) => `Linked ${value}`, 'Linked a task'],
  unblocked: [(value) => `Cleared waiting on ${value}`, 'Cleared a blocker'],
  moved: [(value) => `Moved to ${value}`, 'Moved to another list'],
  subtasks_resolved: only('All subtasks done'),
  description_changed: only('Description edited'),
  comment_added: only('Comment added'),
  agent_finished: only('Agent finished'),
  agent_needs_review: only('Agent needs review'),
  agent_blocked: only('Agent blocked'),
  created: only('Task created'),
}

/**
 * Keyed by the effect's label. Phrases start in lower case because they may follow "then";
 * runDetailLine raises the first letter when they open the line. Other labels read "set … to …".
 */
const EFFECTS: Readonly<Record<string, (to: string) => string>> = {
  Name: (to) => `renamed to "${to}"`,
  Comment: () => 'added a comment',
  Created: (to) => `created "${to}"`,
  Subtask: (to) => `created subtask "${to}"`,
  'Created list': (to) => `created list "${to}"`,
  Duplicated: () => 'duplicated the task',
  Deleted: (to) => `deleted ${to}`,
  Slack: () => 'sent a Slack message',
  Link: (to) => `linked ${to}`,
  // The count comes as text, hence the comparison with '1': "added 1 follower", "added 2
  // followers".
  Followers: (to) => `added ${to} follower${to === '1' ? '' : 's'}`,
}

/**
 * The outcome decides first, so the details of a failed or skipped run are never used. Any other
 * outcome is told by its details. Null means there is nothing to say.
 */
export function runDetail(run: AutomationRun, rule: AutomationRule | null): string | null {
  const { outcome, error, skipReason, details } = run
  if (outcome === 'Failed') return error ? humanizeError(error, rule) : NOT_FINISHED
  if (outcome === 'Skipped') return skipReason ? (own(SKIP_REASONS, skipReason) ?? skipReason) : null
  return runDetailLine(details)
}

/**
 * Joins what started the run and what it did. With a trigger and no effects the trigger stands
 * alone; with neither, the result is null.
 */
function runDetailLine(details: Details | null | undefined): string | null {
  if (!details) return null
  const { trigger, effects } = details
  const clause = AND.format(effects.map(effectSentence))
  if (trigger) return clause ? `${triggerSentence(trigger)} · then ${clause}` : triggerSentence(trigger)
  return clause ? clause.charAt(0).toUpperCase() + clause.slice(1) : null
}

/**
 * Status and priority need the new value to say more than "changed". From "To do" to "Done" reads
 * "Status To do → Done", without the old value "Status set to Done", and with the old value alone
 * "Status changed".
 */
function triggerSentence({ kind, value, from, to, field }: DetailTrigger): string {
  if (kind === 'status_changed' || kind === 'priority_changed') {
    const what = kind === 'status_changed' ? 'Status' : 'Priority'
    if (!to) return `${what} changed`
    return from ? `${what} ${from} → ${to}` : `${what} set to ${to}`
  }
  if (kind === 'field_changed') {
    if (!field) return 'A field changed'
    return value ? `${field} set to ${value}` : `${field} changed`
  }
  // An unknown kind still gets a sentence, whether it has a value or not.
  const [withValue, without] = own(TRIGGERS, kind) ?? only('Something changed')
  return value ? withValue(value) : without
}

/**
 * A label without its own phrase is taken as a field: Priority with "Low" gives "set Priority to
 * Low". A missing value becomes an empty string.
 */
function effectSentence({ label, to }: DetailEffect): string {
  return own(EFFECTS, label)?.(to ?? '') ?? `set ${label} to ${to ?? ''}`
}

/**
 * The two codes that depend on the rule come before the table. The rule may be null, and then the
 * tag error names no tag.
 */
function humanizeError(code: string, rule: AutomationRule | null): string {
  if (code === 'tags_field_not_found') {
    const tag = firstTagValue(rule)
    const what = tag ? `Couldn't add tag "${tag}"` : "Couldn't set tags"
    return `${what} · the Tags field isn't available`
  }
  if (code === 'invalid_conditions') return unreadableConditionReason(rule?.recipe?.conditions)
  // The table goes first, so a "missing_" code could be given its own words there.
  // 'missing_comment' has none and gets the general sentence.
  return own(ERRORS, code) ?? (code.startsWith('missing_') ? 'A required setting is missing' : NOT_FINISHED)
}

/** The first tag that the rule's first "Update tags" sets. */
function firstTagValue(rule: AutomationRule | null): string | null {
  const params = rule?.recipe?.actions.find(({ key }) => key === 'update_tags')?.params
  // The first of these names that holds something wins, even if it is an empty list; the later
  // names are then not tried.
  const present = ['value', 'values', 'tagValues', 'tags']
    .map((name) => params?.[name])
    .find((value) => value !== undefined && value !== null)
  // A single value is wrapped, so one tag and a list of tags take the same path. If nothing was
  // found, the list holds undefined, which the string check below drops.
  const tags: readonly unknown[] = Array.isArray(present) ? present : [present]
  return tags.flatMap((tag) => (typeof tag === 'string' && tag.trim() ? [tag.trim()] : []))[0] ?? null
}

/**
 * Makes a pair for a sentence that has no use for a value: both halves give the same text. As a
 * function declaration it is hoisted, so TRIGGERS can call it further up.
 */
function only(sentence: string) {
  return [() => sentence, sentence] as const
}

/**
 * The keys come from the run's data. Reading the table directly would find inherited names such as
 * 'constructor' and return something that isn't an entry.
 */
function own<Value>(table: Readonly<Record<string, Value>>, key: string): Value | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined
}
