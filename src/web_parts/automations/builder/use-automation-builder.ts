// The state of the builder, and what it asks of the server: saving, a draft, and the Tags field.
import { useEffect, useRef, useState } from 'react'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { type BegunWork, beginWork } from '../../../renderer/shared/unsent/begin-work'
import { holdUntilSent } from '../../../renderer/shared/unsent/unsent-work'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useLatest } from '../../../renderer/shared/use-latest'
import { useToast } from '../../kit/overlays/toasts'
import { type AsyncRead, useAsync } from '../../runtime/query/use-async'
import { useActionRows } from '../actions/use-action-rows'
import type { Choice } from '../catalogue/automation-fields'
import {
  type AutomationAgent,
  createAutomation,
  createTagsFieldForScope,
  fetchDateFields,
  fetchStatuses,
  fetchTagsFieldStatus,
  generateAutomationDraft,
  isOutcomeOpen,
  listAutomations,
  messageOf,
  type TagsFieldStatus,
  updateAutomation,
} from '../recipe/automation-requests'
import { generatedActionStep, generatedTriggerStep, withTriggerField } from '../recipe/builder-steps'
import { type AutomationLocation, type AutomationRecipe, type AutomationRule, conditionsOf } from '../recipe/recipe'
import { blockReasonOf, draftOf, isSame, PROMPT_MAX, type RuleDraft, readCondition, recipeOf } from './rule-draft'
import { useSourcedOptions } from './use-sourced-options'

const CHANGED_MEANWHILE =
  'Someone else changed this automation in the meantime. Save it again to replace their version.'
const STATUSES_RETRY_MS = 2000
const TAGS_TAKEN = 'Some lists already use “Tags” for another field — rename it and retry'

/** What the person has written, as far as it isn't saved. */
export type WrittenRule = RuleDraft & { readonly prompt: string; readonly isSaving: boolean }

export type BuilderOptions = {
  readonly location: AutomationLocation
  readonly agents: readonly AutomationAgent[] | undefined
  readonly agentsFailed: boolean
  /** The rule to edit, or null for a new one. */
  readonly rule: AutomationRule | null
  /** What the builder begins with in place of the rule. */
  readonly written: WrittenRule | undefined
  /** Called with what closing would lose, or null, and with the rule that the next save changes. */
  readonly onWritten: (rule: AutomationRule | null, written: WrittenRule | null) => void
  readonly onClose: () => void
  readonly onSaved: () => void
}

export function useAutomationBuilder(options: BuilderOptions) {
  const { location, rule, written, onWritten, agents, agentsFailed } = options
  const stored = rule?.recipe ?? null
  const [first] = useState(() => written ?? draftOf(rule))
  const [trigger, setTrigger] = useState(first.trigger)
  const [conditions, setConditions] = useState(first.conditions)
  const actionRows = useActionRows(() => first.actions)
  const { actions } = actionRows
  const [name, setName] = useState(first.name)
  const [prompt, setPrompt] = useState(written?.prompt ?? '')

  const dateFields = useAsync(() => fetchDateFields(location), {
    enabled: trigger?.key === 'date_custom_field_arrives',
  })
  // Asks until there is an answer: without it, the rule that was begun couldn't name a status.
  const statuses: AsyncRead<readonly Choice[]> = useAsync(async () => statuses.data ?? fetchStatuses(location), {
    pollInterval: STATUSES_RETRY_MS,
  })
  const sourced = useSourcedOptions({ agents, agentsFailed, dateFields, statuses: statuses.data })
  const tagsField = useTagsField(
    location,
    actions.some(({ key }) => key === 'update_tags'),
  )

  const draft = { trigger, conditions, actions, name, prompt }
  const latest = useLatest(draft)
  const [opened] = useState(written ? null : draft)
  const setsNewTags = actions.some((action) => action.key === 'update_tags' && !stored?.actions.includes(action))
  const blockReason = blockReasonOf(draft, sourced, tagsField.isMissing && setsNewTags)

  const { saved, save, saving } = useSave(options, latest, blockReason === null)
  const isChanged = opened === null || !isSameDraft(draft, opened) || prompt.trim() !== ''
  useEffect(() => onWritten(saved, isChanged ? { ...draft, isSaving: saving } : null))

  function replaceRecipe(recipe: AutomationRecipe) {
    setTrigger(generatedTriggerStep(recipe.trigger))
    setConditions(conditionsOf(recipe).map(readCondition))
    actionRows.replaceAll(recipe.actions.map(generatedActionStep))
  }

  function setTriggerField(key: string, text: string) {
    if (!trigger) return
    const isDateField = trigger.key === 'date_custom_field_arrives' && key === 'field'
    const fieldName = dateFields.data?.find(({ id }) => id === text)?.name ?? ''
    setTrigger(withTriggerField(trigger, { [key]: text, ...(isDateField && { fieldName }) }))
  }

  return {
    ...{
      trigger,
      setTrigger,
      setTriggerField,
      conditions,
      setConditions,
      actionRows,
      name,
      setName,
      prompt,
      setPrompt,
    },
    ...{ sourced, dateFields, tagsField, blockReason },
    /** Whether closing would lose something. */
    isChanged,
    ...{ save, saving },
    ...useGenerate(location, prompt, latest, replaceRecipe),
  }
}

type Latest = { readonly current: Omit<WrittenRule, 'isSaving'> }

function isSameDraft(one: RuleDraft, other: RuleDraft): boolean {
  const { trigger, conditions, actions, name } = one
  return (
    trigger === other.trigger && conditions === other.conditions && actions === other.actions && name === other.name
  )
}

function useSave({ location, rule, onWritten, onClose, onSaved }: BuilderOptions, latest: Latest, isValid: boolean) {
  const { showToast } = useToast()
  const isMounted = useIsMounted()
  const isSaving = useRef(false)
  const [saving, setSaving] = useState(false)
  /** What the next save changes. A first save whose builder stays open has made a rule. */
  const [saved, setSaved] = useState(rule)
  const known = useRef<AutomationRecipe | null>(null)

  async function save() {
    const sent = latest.current
    if (!isValid || !sent.trigger || isSaving.current) return
    const own = { name: sent.name.trim() || null, recipe: recipeOf(sent.trigger, sent, saved?.recipe ?? null) }
    if (saved?.name === own.name && isSame(saved.recipe, own.recipe)) return onClose()
    isSaving.current = true
    setSaving(true)
    const begun = beginWork()
    const ruleId = saved?.id ?? null
    try {
      const answer = await holdUntilSent(writeRule(location, saved, own, begun, known))
      showToast({ message: ruleId ? 'Automation updated' : 'Automation created', tone: 'success' })
      onSaved()
      // What was changed since then isn't saved yet, and stays on screen.
      if (!answer || isSameDraft(latest.current, sent)) return onClose()
      // The builder still shows its own rule: what others changed isn't in it, and the next save must not undo it.
      const next = { ...answer, ...own }
      setSaved(next)
      // For a builder that is gone by now, so that it goes on with this rule and makes no second one.
      onWritten(next, { ...latest.current, isSaving: false })
    } catch (error) {
      if (begun.isOver()) return
      const message = messageOf(error)
      showToast({ message: isMounted.current ? message : withSubject(message, own.name), tone: 'error' })
      if (!isMounted.current) onWritten(saved, { ...latest.current, isSaving: false })
      // The list reads what is stored now. After another failure it may not be able to, and would be lost.
      if (message === CHANGED_MEANWHILE || isOutcomeOpen(error)) onSaved()
    } finally {
      isSaving.current = false
      setSaving(false)
    }
  }
  return { saved, save, saving }
}

type OwnRule = { readonly name: string | null; readonly recipe: AutomationRecipe }

/**
 * Sends only what the person changed. A recipe that somebody else has stored since they began is replaced only once
 * they were told. `known` holds that recipe, or their own as the server stored it.
 */
async function writeRule(
  location: AutomationLocation,
  before: AutomationRule | null,
  { name, recipe }: OwnRule,
  begun: BegunWork,
  known: { current: AutomationRecipe | null },
) {
  const { workspaceId } = begun
  const listed = () => listAutomations(location, workspaceId).catch(() => [])
  const hasNewRecipe = !isSame(recipe, before?.recipe)
  if (before && hasNewRecipe) {
    const stored = (await listed()).find(({ id }) => id === before.id)?.recipe
    if (begun.isOver()) throw new Error('Signed out before the automation was saved')
    if (stored && [before.recipe, recipe, known.current].every((one) => !isSame(one, stored))) {
      known.current = stored
      throw new Error(CHANGED_MEANWHILE)
    }
  }
  try {
    const change = { ...(name !== before?.name && { name }), ...(hasNewRecipe && { recipe }) }
    const answer = before
      ? await updateAutomation(before.id, change, workspaceId)
      : await createAutomation(location, name, recipe, workspaceId)
    if (hasNewRecipe && answer) known.current = answer.recipe
    return answer
  } catch (error) {
    if (!isOutcomeOpen(error)) throw error
    const found = (await listed()).find(
      (rule) =>
        !rule.inherited && (!before || rule.id === before.id) && rule.name === name && isSame(rule.recipe, recipe),
    )
    if (found) return found
    throw error
  }
}

function useGenerate(
  location: AutomationLocation,
  prompt: string,
  latest: Latest,
  replaceRecipe: (recipe: AutomationRecipe) => void,
) {
  const isGenerating = useRef(false)
  const [generating, setGenerating] = useState(false)
  const [generationError, setGenerationError] = useState<string | null>(null)
  /** A draft that came after the person had gone on by hand. */
  const [offered, setOffered] = useState<AutomationRecipe | null>(null)

  async function generate() {
    if (prompt.trim() === '' || prompt.length > PROMPT_MAX || isGenerating.current) return
    isGenerating.current = true
    setGenerating(true)
    setGenerationError(null)
    setOffered(null)
    const before = latest.current
    try {
      const recipe = await generateAutomationDraft(location, prompt)
      if (isSameDraft(latest.current, before)) replaceRecipe(recipe)
      else setOffered(recipe)
    } catch (error) {
      setGenerationError(messageOf(error))
    } finally {
      isGenerating.current = false
      setGenerating(false)
    }
  }
  function takeOffered() {
    if (offered) replaceRecipe(offered)
    setOffered(null)
  }
  return { generate, generating, generationError, hasOffer: offered !== null, takeOffered }
}

/** The field that rules set tags in. Nothing is known of it while no action needs it. */
function useTagsField(location: AutomationLocation, isNeeded: boolean) {
  const { showToast } = useToast()
  const { data, error } = useAsync(() => fetchTagsFieldStatus(location), { enabled: isNeeded })
  useEffect(() => {
    if (error) showToast({ message: error.message, tone: 'error' })
  }, [error, showToast])
  const [newer, setNewer] = useState<TagsFieldStatus | null>(null)
  const isCreating = useRef(false)
  const [creating, setCreating] = useState(false)
  const status = newer ?? data

  async function createTagsField() {
    if (isCreating.current) return
    isCreating.current = true
    setCreating(true)
    try {
      await createTagsFieldForScope(location)
      const created = await fetchTagsFieldStatus(location)
      setNewer(created)
      if (created.missingLists > 0) showToast({ message: TAGS_TAKEN, tone: 'error' })
      else showToast({ message: 'Tags field created', tone: 'success' })
    } catch (error) {
      showToast({ message: messageOf(error), tone: 'error' })
      if (isOutcomeOpen(error)) setNewer(await fetchTagsFieldStatus(location).catch(() => status))
    } finally {
      isCreating.current = false
      setCreating(false)
    }
  }
  return { status, isMissing: isNeeded && (status?.blocking ?? false), creating, createTagsField }
}
