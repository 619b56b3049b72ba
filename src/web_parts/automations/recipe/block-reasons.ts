// Why a rule can't be saved yet. Each gives the first reason, or null.
import { ACTION_OPTIONS, type CatalogOption, optionOf } from '../catalogue/automation-catalog'
import {
  ACTION_FIELDS,
  ANY_PRIORITY,
  EVERY_MONTHDAYS,
  EVERY_WEEKDAYS,
  type FieldTable,
  type OptionsSource,
  visibleFields,
} from '../catalogue/automation-fields'
import { isConditionPlaceholderValue } from './condition-values'
import { type AutomationStep, isRecord, type SourcedOptions, type TextParams } from './recipe'
import {
  everyPayload,
  isCalendarDay,
  isScheduledTriggerKey,
  scheduledRuleUnreadableReason,
  triggerPayloadParams,
} from './scheduled-triggers'

/**
 * Shown when an agent list is empty and came without a reason of its own for being unavailable.
 */
export const NOTHING_TO_CHOOSE = 'Nothing to choose from yet'
const SCHEDULE_INCOMPLETE_REASON = 'Finish the schedule of this trigger'
const SAME_PRIORITY = 'Choose two different priorities'

/** The actions that name an agent, with the list that it must be in. */
const AGENT_ACTION_SOURCES = new Map<string, OptionsSource>(
  Object.entries(ACTION_FIELDS).flatMap(([key, fields]) => {
    // The map is derived from the field table, so an action gets the agent check as soon as its
    // agentId field names an options source. Without a source the action stays out of the map and
    // passes unchecked.
    const source = fields.find((field) => field.key === 'agentId')?.optionsSource
    return source ? [[key, source]] : []
  }),
)

/** What an action's params must name, besides agents. */
const ENTITY_SLOTS: Readonly<Record<string, readonly { readonly slot: string; readonly fix: string }[]>> = {
  move_to_list: [{ slot: 'listId', fix: 'Choose the list to move to' }],
  add_relationship: [{ slot: 'taskId', fix: 'Choose the other task' }],
  update_custom_field: [{ slot: 'field', fix: 'Choose the custom field' }],
  update_followers: [{ slot: 'people', fix: 'Choose the followers' }],
  update_assignees: [{ slot: 'people', fix: 'Choose the assignees' }],
}

/**
 * Runs from the specific to the general: first the checks that can name the one field to mend,
 * then the reader of scheduled rules. Triggers that aren't scheduled leave after the priority
 * check, so nothing below applies to them.
 */
export function triggerParamsBlockReason(key: string, draft: TextParams): string | null {
  // From one to the same: such a rule would never run.
  const { from = ANY_PRIORITY, to } = draft
  // An absent "from" counts as any priority, so a rule that is open on both sides passes, while
  // "high" to "high" is refused.
  if (key === 'priority_changed' && from !== ANY_PRIORITY && from === to) return SAME_PRIORITY
  if (!isScheduledTriggerKey(key)) return null
  const { weekday, monthday, starts = '', field = '', amount = '' } = draft
  const isOffered = (options: typeof EVERY_WEEKDAYS, value?: string) => options.some((option) => option.value === value)
  if (key === 'every') {
    const { cadence, hour } = everyPayload(draft)
    if (!cadence) return 'Choose how often this repeats'
    if (cadence === 'weekly' && !isOffered(EVERY_WEEKDAYS, weekday)) return 'Choose the day of the week this repeats on'
    if (cadence === 'monthly' && !isOffered(EVERY_MONTHDAYS, monthday)) {
      return 'Choose the day of the month this repeats on'
    }
    // Compared with undefined, not tested for truth, so a falsy hour would still count as chosen.
    if (hour === undefined) return 'Choose a time of day for this schedule'
    // A start date is optional: blank text passes, and only text that was entered must be a real
    // day.
    if (starts.trim() && !isCalendarDay(starts.trim())) return 'Choose a start date that exists'
  }
  if (key === 'date_custom_field_arrives' && !field.trim()) return 'Choose the date field this watches'
  // Digits only, after trimming: " 7 " passes, while "", "-3" and "1.5" are refused.
  if (key === 'date_is_before_after' && !/^\d+$/.test(amount.trim())) {
    return 'Enter the offset as a whole number of days'
  }
  // Checks the payload built from the draft, not the draft itself. The reader's own reason is
  // replaced by the general sentence, and its null passes through as null.
  return scheduledRuleUnreadableReason(key, triggerPayloadParams(key, draft)) && SCHEDULE_INCOMPLETE_REASON
}

/**
 * Goes through the actions in order and stops at the first whose agent isn't offered by the list
 * its key maps to. An id that was stored earlier but has since left the list blocks just like a
 * missing one.
 */
export function agentActionBlockReason(actions: readonly AutomationStep[], sourced: SourcedOptions): string | null {
  for (const { key, params } of actions) {
    const source = AGENT_ACTION_SOURCES.get(key)
    if (!source) continue
    // A source that hasn't been supplied counts as an empty list, so the action blocks instead of
    // slipping through.
    const { options = [], unavailableReason } = sourced[source] ?? {}
    const agentId = typeof params?.agentId === 'string' ? params.agentId.trim() : ''
    if (agentId && options.some(({ value }) => value === agentId)) continue
    // Comes before the request to select an agent, since nobody can select from an empty list.
    if (options.length === 0) return unavailableReason ?? NOTHING_TO_CHOOSE
    const label = optionOf(ACTION_OPTIONS, key)?.label
    return label ? `Select an agent for the ${label} action` : 'Select an agent'
  }
  return null
}

/** A draft may name a status that the place lacks, and would never run. */
export function statusBlockReason(steps: readonly AutomationStep[], { scopeStatuses }: SourcedOptions): string | null {
  if (!scopeStatuses?.options.length) return null // They couldn't be read.
  const known = new Set<unknown>(['any', ...scopeStatuses.options.map(({ value }) => value)])
  // A status change puts both its sides to the test, so a missing "from" or "to" arrives as
  // undefined and blocks. Other steps count only if they have a status, and a list is flattened:
  // ["done", "sent"] is checked as two statuses.
  const named = steps.flatMap(({ key, params = {} }) =>
    key === 'status_changed' ? [params.from, params.to] : (params.status ?? []),
  )
  return named.every((status) => known.has(status)) ? null : 'Choose a status that exists here'
}

/** The first action that must name something, and doesn't. */
export function firstActionProblem(actions: readonly unknown[]): { readonly key: string; readonly fix: string } | null {
  for (const action of actions) {
    // Entries may be anything, so those that aren't readable steps are passed over, not reported.
    // The own-property test keeps a key such as "toString" from finding an inherited member of the
    // table.
    if (!isRecord(action) || typeof action.key !== 'string' || !Object.hasOwn(ENTITY_SLOTS, action.key)) continue
    const params = isRecord(action.params) ? action.params : {}
    const missing = ENTITY_SLOTS[action.key]?.find(({ slot }) => !namesEntity(params[slot]))
    if (missing) return { key: action.key, fix: missing.fix }
  }
  return null
}

/**
 * One usable entry is enough: ["select", "u1"] names something, while [], "any_user" and undefined
 * don't. A record counts whatever it holds.
 */
function namesEntity(value: unknown): boolean {
  const all: readonly unknown[] = Array.isArray(value) ? value : [value]
  return all.some((one) => (typeof one === 'string' ? !isConditionPlaceholderValue(one) : isRecord(one)))
}

/** The first required field that shows and is blank. */
export function missingFieldReason(
  { key, params = {} }: AutomationStep,
  fields: FieldTable,
  catalogue: readonly CatalogOption[],
): string | null {
  // Only visible fields are asked for, so a required field that the current params hide can't
  // block saving.
  const missing = visibleFields(fields[key] ?? [], params).find((field) => field.required && isBlank(params[field.key]))
  if (!missing) return null
  const verb = missing.control === 'select' ? 'Choose' : 'Enter'
  return `${verb} the ${missing.label} for ${optionOf(catalogue, key)?.label ?? 'this step'}`
}

/**
 * Zero and false count as filled in. A list is blank only when it has no entries, so [""] passes.
 */
function isBlank(value: unknown): boolean {
  if (typeof value === 'string') return value.trim() === ''
  return value === undefined || value === null || (Array.isArray(value) && value.length === 0)
}
