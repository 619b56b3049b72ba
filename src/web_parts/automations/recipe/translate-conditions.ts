// A recipe's conditions in the form in which the server evaluates them. A rule with one that can't be translated fails
// all its runs, so the builder and the activity name the first such condition.
import { z } from 'zod'
import { isUuid } from '../../../bridge/is-uuid'
import { isStatusKeyShape } from '../../field-cells/status-vocabulary'
import { CONDITION_OPTIONS, optionOf } from '../catalogue/automation-catalog'
import { CONDITION_FIELDS, PRIORITY_VALUES } from '../catalogue/automation-fields'
import {
  conditionParamAliases,
  isConditionPlaceholderValue,
  readDurationMs,
  readTyped,
  readValues,
} from './condition-values'
import { isRecord, type StepParams } from './recipe'

/**
 * An empty list is refused, because a condition on no values names nothing to match.
 */
const texts = z.string().array().min(1)
const day = z.iso.date()

/**
 * Used twice by translateOne: to recognise an entry that is already in the server's form, and to
 * check what buildCondition has put together. `type` picks the shape, and each shape fixes its own
 * `op`.
 */
export const automationConditionSchema = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('assignee'),
    op: z.literal('is_any_of'),
    values: z
      .union([
        z.object({ kind: z.literal('user'), userId: z.string() }),
        z.object({ kind: z.literal('agent'), agentId: z.string() }),
      ])
      .array()
      .min(1),
  }),
  z.object({ type: z.literal('current_date'), op: z.enum(['before', 'after']), date: day }),
  z.object({
    type: z.literal('custom_field'),
    op: z.literal('is_equal_to'),
    fieldDefinitionId: z.guid(),
    value: z.union([z.string(), z.string().array()]),
  }),
  z.object({ type: z.enum(['due_date', 'start_date']), op: z.literal('is_on'), date: day }),
  z.object({ type: z.enum(['follower', 'status', 'tag']), op: z.literal('is_any_of'), values: texts }),
  z.object({ type: z.literal('priority'), op: z.literal('is_equal_to'), value: z.enum(PRIORITY_VALUES) }),
  z.object({ type: z.literal('task_name'), op: z.literal('contains'), value: z.string() }),
  z.object({ type: z.literal('task_or_subtask'), op: z.literal('is'), value: z.enum(['task', 'subtask']) }),
  z.object({ type: z.literal('time_estimate'), op: z.literal('is_equal_to'), ms: z.int().min(0) }),
])
export type AutomationCondition = z.infer<typeof automationConditionSchema>

/** The builder's names of the three whose types are called otherwise. */
const KEY_BY_TYPE: Readonly<Partial<Record<AutomationCondition['type'], string>>> = {
  current_date: 'current_date_is',
  task_name: 'task_name_contains',
  task_or_subtask: 'tasks_or_subtasks_are',
}

/** Values that were once offered, and what replaced them. */
const PRIORITY_ALIASES: Readonly<Record<string, string>> = { normal: 'medium', critical: 'urgent' }

const CATALOG_KEYS: ReadonlySet<string> = new Set(CONDITION_OPTIONS.map(({ key }) => key))
/**
 * Stands for a condition whose fields include no operator. Any operator stored with such a
 * condition is then refused as unknown.
 */
const NO_OPERATOR: readonly string[] = []
/**
 * Maps each condition to the operators its own picker offers, so a change to the catalogue's
 * fields also changes what translateOne accepts.
 */
const CATALOG_OPERATORS_BY_KEY = new Map(
  Object.entries(CONDITION_FIELDS).map(([key, fields]) => {
    const operators = fields.find((field) => field.key === 'operator')?.options?.map(({ value }) => value)
    return [key, operators ?? NO_OPERATOR]
  }),
)

type Reason =
  | 'not_a_condition_list'
  | 'unknown_condition_shape'
  | 'unknown_condition_key'
  | 'unknown_operator'
  | 'unresolved_selection'
  | 'invalid_value'
  | 'unsupported_multi_value'
  | 'invalid_translation'
/**
 * `detail` depends on the reason: the empty slot for `unresolved_selection`, the offending value
 * for `invalid_value`. copyFor relies on the slot.
 */
type BuildError = { readonly reason: Reason; readonly detail?: string }
type TranslationError = BuildError & { readonly key: string | null }
/**
 * The schema has no negative operators, so 'is_not' is carried beside the condition in `negate`.
 */
type Translated = { readonly condition: unknown; readonly negate: boolean }

/**
 * Either all conditions are given or none. `index` is the place in the stored list, or -1 when
 * what is stored isn't a list.
 */
export type ConditionTranslation =
  | { readonly ok: true; readonly conditions: readonly Translated[] }
  | { readonly ok: false; readonly errors: readonly (TranslationError & { readonly index: number })[] }

export function translateAutomationConditions(conditions: unknown): ConditionTranslation {
  // A rule without conditions is valid and translates to an empty list.
  if (conditions === undefined || conditions === null) return { ok: true, conditions: [] }
  if (!Array.isArray(conditions)) {
    return { ok: false, errors: [{ index: -1, key: null, reason: 'not_a_condition_list' }] }
  }
  const translated = conditions.map(translateOne)
  // A failure is told from a success by its `reason`, a property that Translated must therefore
  // not gain. All failures are collected in stored order, which firstConditionProblem depends on.
  const errors = translated.flatMap((one, index) => ('reason' in one ? [{ index, ...one }] : []))
  if (errors.length > 0) return { ok: false, errors }
  return { ok: true, conditions: translated.flatMap((one) => ('reason' in one ? [] : [one])) }
}

export function translateOne(entry: unknown): Translated | TranslationError {
  // Comes first because an entry in the server's form has a `type` and needs no `key`, so the next
  // check would turn it away. It is passed on as it is, without negation.
  if (automationConditionSchema.safeParse(entry).success) return { condition: entry, negate: false }
  if (!isRecord(entry) || typeof entry.key !== 'string') return { key: null, reason: 'unknown_condition_shape' }
  const { key } = entry
  if (!CATALOG_KEYS.has(key)) return { key, reason: 'unknown_condition_key' }

  // Missing params count as empty, so the user hears which choice is lacking and not that the
  // shape is unknown.
  const params = isRecord(entry.params) ? entry.params : {}
  const { operator } = params
  const isOffered = CATALOG_OPERATORS_BY_KEY.get(key)?.some((offered) => offered === operator)
  // A missing operator is accepted and means no negation. One that is present must be among those
  // offered for this key.
  if (operator !== undefined && !isOffered) return { key, reason: 'unknown_operator', detail: String(operator) }

  const built = buildCondition(key, params)
  if ('reason' in built) return { key, ...built }
  // buildCondition copies some values unchecked, such as dates, so a date that doesn't exist is
  // caught here and becomes `invalid_translation`.
  const checked = automationConditionSchema.safeParse(built)
  if (checked.success) return { condition: built, negate: operator === 'is_not' }
  return { key, reason: 'invalid_translation', detail: checked.error.issues[0]?.message }
}

/** What it gives isn't checked yet. */
function buildCondition(key: string, params: StepParams): object | BuildError {
  // Gathers the values of a slot under all the param names that conditionParamAliases gives for
  // it.
  const all = (slot: string) => readValues(params, conditionParamAliases(key, slot))
  // translateOne has already refused keys outside the catalogue. A new catalogue key needs its own
  // case, or it is built as a time estimate.
  switch (key) {
    case 'assignee': {
      // Users and agents are separate slots that share one list, so either kind alone is enough.
      const users = all('user').map((userId) => ({ kind: 'user', userId }))
      const agents = all('agent').map((agentId) => ({ kind: 'agent', agentId }))
      const values = [...users, ...agents]
      return values.length > 0 ? { type: 'assignee', op: 'is_any_of', values } : unresolved('assignee')
    }
    case 'current_date_is': {
      // Takes the first value of each slot and ignores further ones.
      const [[date], [relation]] = [all('date'), all('relation')]
      if (!date) return unresolved('date')
      if (!relation) return unresolved('relation')
      if (relation !== 'before' && relation !== 'after') return invalid(`relation ${relation}`)
      return { type: 'current_date', op: relation, date }
    }
    case 'custom_field': {
      const [fieldDefinitionId] = all('field')
      if (!isUuid(fieldDefinitionId)) return unresolved('field')
      // `values` is read when `value` is null or undefined, but not when it is ''. An empty text
      // therefore counts as no value, even beside a filled `values`.
      const value = params.value ?? params.values
      if (value === undefined || value === null || value === '') return unresolved('value')
      return { type: 'custom_field', op: 'is_equal_to', fieldDefinitionId, value }
    }
    case 'due_date':
    case 'start_date': {
      const [date] = all('date')
      // The key doubles as the type here, since both are spelled alike in the two forms.
      return date ? { type: key, op: 'is_on', date } : unresolved('date')
    }
    case 'follower': {
      const values = all('user')
      return values.length > 0 ? { type: 'follower', op: 'is_any_of', values } : unresolved('follower')
    }
    case 'priority': {
      // Old names are replaced before the check, so a stored 'normal' passes as 'medium'.
      const [value, ...others] = all('priority').map((priority) => renamedPriority(priority) ?? priority)
      if (!value) return unresolved('priority')
      // The server's form holds a single priority. Several are reported and not cut down to the
      // first, which would change what the rule matches.
      if (others.length > 0) return { reason: 'unsupported_multi_value', detail: [value, ...others].join(',') }
      return PRIORITY_VALUES.includes(value) ? { type: 'priority', op: 'is_equal_to', value } : invalid(value)
    }
    case 'status': {
      const values = all('status')
      // 'any' counts as nothing chosen, even when other statuses stand beside it.
      if (values.length === 0 || values.includes('any')) return unresolved('status')
      // The first key of the wrong shape fails the whole condition and is named in the detail.
      const odd = values.find((value) => !isStatusKeyShape(value))
      return odd === undefined ? { type: 'status', op: 'is_any_of', values } : invalid(odd)
    }
    case 'tag': {
      const values = all('tag')
      return values.length > 0 ? { type: 'tag', op: 'is_any_of', values } : unresolved('tag')
    }
    case 'task_name_contains': {
      const value = readTyped(params, conditionParamAliases(key, 'value'))
      return value ? { type: 'task_name', op: 'contains', value } : unresolved('value')
    }
    case 'tasks_or_subtasks_are': {
      const [value] = all('kind')
      if (!value) return unresolved('kind')
      return value === 'task' || value === 'subtask' ? { type: 'task_or_subtask', op: 'is', value } : invalid(value)
    }
    default:
      return buildEstimate(params)
  }
}

function buildEstimate(params: StepParams): object | BuildError {
  const isPlaceholder = (value: unknown) => typeof value === 'string' && isConditionPlaceholderValue(value)
  const named = conditionParamAliases('time_estimate', 'estimate').map((name) => params[name])
  const chosen = named.find((value) => value !== undefined && value !== null && !isPlaceholder(value))
  // Falls back to the plain param names when no alias holds a real choice. A placeholder found
  // there stays in `raw`, so that it can be reported as unresolved below and not as an invalid
  // value.
  const raw = [chosen, params.ms, params.estimate, params.value].find((value) => value !== undefined)
  const ms = readDurationMs(raw)
  // Compared with null because an estimate of 0 is valid.
  if (ms !== null) return { type: 'time_estimate', op: 'is_equal_to', ms }
  return raw === undefined || isPlaceholder(raw) ? unresolved('estimate') : invalid(String(raw))
}

const unresolved = (slot: string): BuildError => ({ reason: 'unresolved_selection', detail: slot })
const invalid = (value: string): BuildError => ({ reason: 'invalid_value', detail: value })

/** Undefined for a priority that has no newer name. */
export function renamedPriority(value: string): string | undefined {
  // Looks at own keys, so a stored value such as 'constructor' gives undefined and not an
  // inherited function.
  return Object.hasOwn(PRIORITY_ALIASES, value) ? PRIORITY_ALIASES[value] : undefined
}

/**
 * `fix` is an instruction, and `cause` a clause that unreadableConditionReason puts at the end of
 * its sentence.
 */
type Copy = { readonly fix: string; readonly cause: string }

/**
 * The keys are the slot names that buildCondition and buildEstimate pass to `unresolved`. A slot
 * without an entry gets UNRESOLVED_FALLBACK.
 */
const UNRESOLVED_COPY: Readonly<Record<string, Copy>> = {
  assignee: { fix: 'Choose who it is assigned to', cause: 'it names no assignee' },
  date: { fix: 'Choose a date', cause: 'it has no date' },
  relation: { fix: 'Choose before or after', cause: "it doesn't say before or after" },
  field: { fix: 'Choose a field', cause: 'it names no field' },
  value: { fix: 'Enter a value', cause: 'it has no value' },
  follower: { fix: 'Choose a follower', cause: 'it names no follower' },
  priority: { fix: 'Choose a priority', cause: 'it names no priority' },
  status: { fix: 'Choose a status', cause: 'it names no status' },
  tag: { fix: 'Choose a tag', cause: 'it names no tag' },
  kind: { fix: 'Choose task or subtask', cause: "it doesn't say task or subtask" },
  estimate: { fix: 'Choose a time', cause: 'it has no time' },
}
const UNRESOLVED_FALLBACK: Copy = { fix: 'Finish it', cause: "it isn't finished" }
const UNREADABLE: Copy = { fix: 'Remove it and add it again', cause: "it isn't in a form that rules can use" }

function copyFor({ reason, detail = '' }: BuildError): Copy {
  switch (reason) {
    case 'unresolved_selection':
      return (Object.hasOwn(UNRESOLVED_COPY, detail) && UNRESOLVED_COPY[detail]) || UNRESOLVED_FALLBACK
    case 'unknown_operator':
      return { fix: 'Choose a valid operator', cause: "its operator isn't one this condition offers" }
    case 'invalid_value':
      return { fix: 'Re-pick a valid value', cause: "its value isn't one this condition accepts" }
    case 'unsupported_multi_value':
      return { fix: 'Keep just one value', cause: 'it holds more than one value' }
    // Covers an unknown shape or key, a failed final check and a value that isn't a list: cases
    // where no single choice can be named.
    default:
      return UNREADABLE
  }
}

/** `label` is null for a condition that has no name here. */
export type ConditionProblem = Copy & { readonly label: string | null }

export function firstConditionProblem(conditions: unknown): ConditionProblem | null {
  const translation = translateAutomationConditions(conditions)
  // Reports one problem at a time, the earliest in the list. Once it is solved, the next one comes
  // up.
  const first = translation.ok ? undefined : translation.errors[0]
  return first ? { label: optionOf(CONDITION_OPTIONS, first.key ?? '')?.label ?? null, ...copyFor(first) } : null
}

const CONDITION_UNREADABLE = "Couldn't read one of this rule's conditions"

/** Says why the runs of a rule fail. */
export function unreadableConditionReason(conditions: unknown): string {
  const problem = firstConditionProblem(conditions)
  // Conditions that translate have no problem to name, so just the general sentence is given.
  if (!problem) return CONDITION_UNREADABLE
  const { label, cause } = problem
  return label ? `The ${label} condition can’t be read · ${cause}` : `${CONDITION_UNREADABLE} · ${cause}`
}

/** The catalogue's key of a stored condition, in either form. Empty when it has none. */
export function conditionKeyOf(entry: unknown): string {
  const evaluated = automationConditionSchema.safeParse(entry).data
  // A stored `task_name` gives 'task_name_contains', while `priority` isn't in the map and gives
  // its own type. The entry needn't be complete for the other form: its key is returned even if
  // its params can't be translated.
  if (evaluated) return KEY_BY_TYPE[evaluated.type] ?? evaluated.type
  return isRecord(entry) && typeof entry.key === 'string' ? entry.key : ''
}
