// A rule as it stands in the builder, and the recipe that it is saved as.
import { ACTION_OPTIONS, stepLabel, TRIGGER_OPTIONS } from '../catalogue/automation-catalog'
import { ACTION_FIELDS, TRIGGER_FIELDS } from '../catalogue/automation-fields'
import {
  agentActionBlockReason,
  firstActionProblem,
  missingFieldReason,
  statusBlockReason,
  triggerParamsBlockReason,
} from '../recipe/block-reasons'
import {
  actionValues,
  type ConditionStep,
  conditionPayload,
  newCondition,
  storedCondition,
  storedTrigger,
  type TriggerDraft,
  triggerPayload,
} from '../recipe/builder-steps'
import {
  type AutomationRecipe,
  type AutomationRule,
  type AutomationStep,
  conditionsOf,
  isRecord,
  type SourcedOptions,
} from '../recipe/recipe'
import { isScheduledTriggerKey } from '../recipe/scheduled-triggers'
import { firstConditionProblem } from '../recipe/translate-conditions'

export const NAME_MAX = 120
export const PROMPT_MAX = 4000

/** A condition of the rule. It is stored as it came until somebody changes it. */
export type ConditionRow = {
  readonly id: string
  /** Undefined for one that was added here. */
  readonly stored: unknown
  /** Null for one that can't be edited here, only kept or removed. */
  readonly step: ConditionStep | null
  readonly isEdited: boolean
}

export type RuleDraft = {
  readonly trigger: TriggerDraft | null
  readonly conditions: readonly ConditionRow[]
  readonly actions: readonly AutomationStep[]
  readonly name: string
}

export const addedCondition = (key: string): ConditionRow => ({
  id: crypto.randomUUID(),
  stored: undefined,
  step: newCondition(key),
  isEdited: true,
})

export const readCondition = (stored: unknown): ConditionRow => ({
  id: crypto.randomUUID(),
  stored,
  step: storedCondition(stored),
  isEdited: false,
})

function conditionOf({ stored, step, isEdited }: ConditionRow): unknown {
  if (!step || !isEdited) return stored
  return { ...(isRecord(stored) ? stored : null), ...conditionPayload(step) }
}

export function draftOf(rule: AutomationRule | null): RuleDraft {
  const recipe = rule?.recipe
  const name = rule?.name ?? ''
  if (!recipe) return { trigger: null, conditions: [], actions: [], name }
  const { trigger, actions } = recipe
  return { trigger: storedTrigger(trigger), conditions: conditionsOf(recipe).map(readCondition), actions, name }
}

/** `before` is the recipe of an edited rule. What it holds beside its steps is kept. */
export function recipeOf(
  trigger: TriggerDraft,
  { conditions, actions }: Pick<RuleDraft, 'conditions' | 'actions'>,
  before: AutomationRecipe | null,
): AutomationRecipe {
  const { conditions: _, ...unconditional } = before ?? {}
  return {
    ...(conditions.length > 0 ? before : unconditional),
    trigger: triggerPayload(trigger),
    ...(conditions.length > 0 && { conditions: conditions.map(conditionOf) }),
    actions,
  }
}

export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** The first thing that keeps the rule from being saved, from top to bottom. */
export function blockReasonOf(draft: RuleDraft, sourced: SourcedOptions, isTagsFieldMissing: boolean): string | null {
  const { trigger, conditions, actions, name } = draft
  if (!trigger) return 'Choose what starts the automation'
  const tests = conditions.flatMap(({ step }) => (step ? conditionPayload(step) : []))
  return (
    triggerBlockReason(trigger) ??
    conditionBlockReason(conditions) ??
    actionsBlockReason(actions, sourced) ??
    (trigger.isSaved ? null : statusBlockReason([trigger, ...tests, ...actions], sourced)) ??
    (isTagsFieldMissing ? 'Create the Tags field first' : null) ??
    (name.trim().length > NAME_MAX ? `Shorten the name to ${NAME_MAX} characters` : null)
  )
}

/** A stored trigger that nobody touched is saved as it was, so it needs nothing. A schedule is written anew. */
function triggerBlockReason({ key, params, isSaved, changed }: TriggerDraft): string | null {
  if (isSaved && changed.length === 0 && !isScheduledTriggerKey(key)) return null
  return triggerParamsBlockReason(key, params) ?? missingFieldReason({ key, params }, TRIGGER_FIELDS, TRIGGER_OPTIONS)
}

function conditionBlockReason(conditions: readonly ConditionRow[]): string | null {
  const problem = firstConditionProblem(conditions.map(conditionOf))
  if (!problem) return null
  const { label, fix } = problem
  return label ? `${fix} for the ${label} condition` : "Remove the condition that can't be read"
}

function actionsBlockReason(actions: readonly AutomationStep[], sourced: SourcedOptions): string | null {
  if (actions.length === 0) return 'Choose what the automation does'
  const shown = actions.map((action) => ({ key: action.key, params: actionValues(action) }))
  const blank = shown.map((action) => missingFieldReason(action, ACTION_FIELDS, ACTION_OPTIONS)).find(Boolean)
  if (blank) return blank
  const unnamed = firstActionProblem(shown)
  return (
    agentActionBlockReason(actions, sourced) ??
    (unnamed && `${unnamed.fix} for ${stepLabel(ACTION_OPTIONS, unnamed.key)}`)
  )
}
