// Steps as the builder edits them. A stored step is sent back as it came, but for what the person has changed.
import { CONDITION_OPTIONS, optionOf } from '../catalogue/automation-catalog'
import {
  ACTION_FIELDS,
  ANY_PRIORITY,
  type CatalogField,
  CONDITION_FIELDS,
  TRIGGER_FIELDS,
} from '../catalogue/automation-fields'
import { conditionParamAliases, isConditionPlaceholderValue } from './condition-values'
import { type AutomationStep, isRecord, type SourcedOptions, type StepParams, type TextParams } from './recipe'
import {
  isScheduledTriggerKey,
  passthrough,
  scheduledTriggerDraftParams,
  triggerPayloadParams,
} from './scheduled-triggers'
import { automationConditionSchema, renamedPriority } from './translate-conditions'

type Fields = readonly CatalogField[] | undefined

export type TriggerDraft = {
  readonly key: string
  /** What its fields show. */
  readonly params: TextParams
  /** As the rule or the draft was read. Null for a trigger that was chosen here. */
  readonly stored: AutomationStep | null
  /** A rule was saved with it, so it may lack what a new one needs. */
  readonly isSaved: boolean
  /** The fields that were changed since. */
  readonly changed: readonly string[]
}

/** The values that fill the fields of a new step. */
function fieldDefaults(fields: Fields): TextParams {
  return Object.fromEntries(
    (fields ?? []).flatMap(({ key, defaultValue }) => (defaultValue === undefined ? [] : [[key, defaultValue]])),
  )
}

function stringParams(params: StepParams): TextParams {
  return Object.fromEntries(
    Object.entries(params).flatMap(([name, value]) => (typeof value === 'string' ? [[name, value]] : [])),
  )
}

/** Replaces values that a field offered once. Gives the same record when there is none. */
function aliasRenamedValues<Params extends StepParams>(fields: Fields, params: Params): Params {
  const renamed = (fields ?? []).flatMap(({ key, options }) => {
    const value = params[key]
    const isOffered = (text: unknown) => options?.some((option) => option.value === text)
    if (!options || typeof value !== 'string' || isOffered(value)) return []
    const current = renamedPriority(value)
    return current && isOffered(current) ? [[key, current] as const] : []
  })
  return renamed.length === 0 ? params : { ...params, ...Object.fromEntries(renamed) }
}

/** A trigger in the builder's form: texts, with every default filled in. */
function normalizeTriggerStep(key: string, stored: StepParams = {}) {
  const fields = TRIGGER_FIELDS[key]
  const params: TextParams = aliasRenamedValues(fields, { ...fieldDefaults(fields), ...stringParams(stored) })
  return { key, params: { ...params, ...scheduledTriggerDraftParams(key, stored) } }
}

export function newTrigger(key: string): TriggerDraft {
  return { ...normalizeTriggerStep(key, fieldDefaults(TRIGGER_FIELDS[key])), stored: null, isSaved: false, changed: [] }
}

/** A draft can hold and leave open all that a stored rule can. */
export function generatedTriggerStep(step: AutomationStep): TriggerDraft {
  return { ...storedTrigger(step), isSaved: false }
}

/** What a stored rule leaves open stays open: a default such as a priority would narrow it. */
export function storedTrigger(stored: AutomationStep): TriggerDraft {
  const { key, params } = normalizeTriggerStep(stored.key, stored.params)
  const narrowing = (isScheduledTriggerKey(key) ? [] : (TRIGGER_FIELDS[key] ?? [])).filter(
    (field) => !field.unconstrainedDefault && stored.params?.[field.key] === undefined,
  )
  const open = new Set(narrowing.map((field) => field.key))
  const shown = Object.fromEntries(Object.entries(params).filter(([name]) => !open.has(name)))
  return { key, params: shown, stored, isSaved: true, changed: [] }
}

export function withTriggerField(trigger: TriggerDraft, values: TextParams): TriggerDraft {
  const changed = [...new Set([...trigger.changed, ...Object.keys(values)])]
  return { ...trigger, params: { ...trigger.params, ...values }, changed }
}

/** What the fields show, with the stored values that are no single text. */
export function triggerValues({ params, stored, changed }: TriggerDraft): StepParams {
  const kept = Object.entries(stored?.params ?? {}).filter(([name]) => !(name in params) && !changed.includes(name))
  return { ...params, ...Object.fromEntries(kept) }
}

/** The trigger to store. A schedule always goes out in the structured form. */
export function triggerPayload({ key, params, stored, changed }: TriggerDraft): AutomationStep {
  if (isScheduledTriggerKey(key)) {
    const others = passthrough(key, stored?.params ?? {})
    return { ...stored, key, params: { ...others, ...triggerPayloadParams(key, params) } }
  }
  if (!stored) return { key, params: withoutOpenSides(key, params) }
  if (changed.length === 0) return stored
  const own = Object.fromEntries(changed.map((name) => [name, params[name] ?? '']))
  return { ...stored, params: withoutOpenSides(key, { ...stored.params, ...own }) }
}

function withoutOpenSides(key: string, params: StepParams): StepParams {
  if (key !== 'priority_changed') return params
  return Object.fromEntries(Object.entries(params).filter(([, value]) => value !== ANY_PRIORITY))
}

export type ConditionStep = {
  readonly key: string
  /** What its fields show. */
  readonly params: TextParams
  /** The stored params, with every later edit, for a condition of a stored rule. */
  readonly persisted?: StepParams
}

export function newCondition(key: string): ConditionStep {
  return { key, params: fieldDefaults(CONDITION_FIELDS[key]) }
}

/** Null for a condition that has no fields here: one in the server's form, one without a known key. */
export function storedCondition(entry: unknown): ConditionStep | null {
  if (automationConditionSchema.safeParse(entry).success || !isRecord(entry)) return null
  const { key, params } = entry
  if (typeof key !== 'string' || !optionOf(CONDITION_OPTIONS, key)) return null
  const persisted = isRecord(params) ? params : {}
  return { key, params: pickerReadableParams(key, CONDITION_FIELDS[key], persisted), persisted }
}

/** The condition to store. */
export function conditionPayload({ key, params, persisted }: ConditionStep) {
  return { key, params: persisted ?? params }
}

/** What the fields show of stored params. */
function pickerReadableParams(key: string, fields: Fields, params: StepParams | undefined): TextParams {
  if (!fields || !params) return {}
  return Object.fromEntries(
    fields.flatMap((field) => {
      for (const name of conditionParamAliases(key, field.key)) {
        const value = params[name]
        if (value === undefined || value === null) continue
        const text = singleText(value)
        if (text !== null && field.options && isConditionPlaceholderValue(text)) continue
        return [[field.key, text !== null && isOfferedBy(field, text) ? text : '']]
      }
      return []
    }),
  )
}

/** Whether the condition holds more than its fields can show. */
export function hasUnshowableParams(step: ConditionStep, sourced: SourcedOptions): boolean {
  const fields = CONDITION_FIELDS[step.key] ?? []
  return Object.entries(conditionPayload(step).params).some(([name, value]) => {
    const field = fields.find(({ key }) => conditionParamAliases(step.key, key).includes(name))
    const text = singleText(value)
    if (!field || text === null || text !== step.params[field.key]) return true
    return field.options ? !isOfferedBy(field, text, sourced) : text.trim() === ''
  })
}

export function withConditionField(step: ConditionStep, field: string, text: string): ConditionStep {
  const { key, persisted } = step
  const names = conditionParamAliases(key, field)
  const without = <Params extends StepParams>(params: Params) =>
    Object.fromEntries(Object.entries(params).filter(([name]) => !names.includes(name)))
  const params: TextParams = { ...stringParams(without(step.params)), [field]: text }
  if (!persisted) return { key, params }
  if (field === 'operator') return { key, params, persisted: { ...persisted, operator: text } }
  return { key, params, persisted: { ...without({ ...step.params, ...persisted }), [field]: text } }
}

/** Where an action's value may stand, in the order in which the server looks. */
const ACTION_ALIASES: Readonly<Record<string, Readonly<Record<string, readonly string[]>>>> = {
  update_tags: { tags: ['value', 'values', 'tagValues', 'tags'] },
}
const actionNames = (key: string, field: string) => ACTION_ALIASES[key]?.[field] ?? [field]

/** Without the defaults that their sources don't offer here. */
export function newAction(key: string, sourced: SourcedOptions): AutomationStep {
  const fields = ACTION_FIELDS[key]?.filter(
    ({ optionsSource, defaultValue }) =>
      !optionsSource || sourced[optionsSource]?.options.some(({ value }) => value === defaultValue),
  )
  return { key, params: fieldDefaults(fields) }
}

/** What a drafted action leaves out gets its default. */
export function generatedActionStep({ key, params }: AutomationStep): AutomationStep {
  return { key, params: aliasRenamedValues(ACTION_FIELDS[key], { ...fieldDefaults(ACTION_FIELDS[key]), ...params }) }
}

/** An action's params under the keys of its fields. They may be no texts: then nothing here can show them. */
export function actionValues({ key, params = {} }: AutomationStep): StepParams {
  const fields = ACTION_FIELDS[key] ?? []
  const found = fields.flatMap((field) => {
    const value = actionNames(key, field.key)
      .map((name) => params[name])
      .find((present) => present !== undefined && present !== null)
    return value === undefined ? [] : [[field.key, singleText(value) ?? value]]
  })
  return aliasRenamedValues(fields, { ...params, ...Object.fromEntries(found) })
}

export function withActionField(step: AutomationStep, field: string, text: string): AutomationStep {
  const names = actionNames(step.key, field)
  const others = Object.entries(step.params ?? {}).filter(([name]) => !names.includes(name))
  return { ...step, params: { ...Object.fromEntries(others), [field]: text } }
}

/** Whether an action holds values that its fields can't show. */
export function hasHiddenValues(step: AutomationStep): boolean {
  const values = actionValues(step)
  return (ACTION_FIELDS[step.key] ?? []).some(({ key }) => {
    const value = values[key]
    return value !== undefined && typeof value !== 'string'
  })
}

/** A text, or the only one of a list. */
function singleText(value: unknown): string | null {
  const only: unknown = Array.isArray(value) && value.length === 1 ? value[0] : value
  return typeof only === 'string' ? only : null
}

/** While a source has no options, every text may be one of them. */
function isOfferedBy({ options, optionsSource }: CatalogField, text: string, sourced: SourcedOptions = {}): boolean {
  const added = optionsSource && (sourced[optionsSource]?.options ?? [])
  return !options || added?.length === 0 || [...options, ...(added ?? [])].some(({ value }) => value === text)
}
