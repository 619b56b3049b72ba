/*
 * Checks that a rule survives the way from its stored recipe into the builder's draft and back.
 * Stored, new and generated triggers go through `recipeOf`, and the results are compared with what
 * was put in. The last tests ask `blockReasonOf` for the reason that keeps a draft from being
 * saved.
 */
import { expect, test } from 'vitest'
import { createPlatformState } from '../../../../stand_in/platform/state'
import { automationStore } from '../../../../stand_in/platform/tasks/automations/automation-store'
import { generatedTriggerStep, newTrigger, storedTrigger, withTriggerField } from '../recipe/builder-steps'
import { type AutomationRecipe, conditionsOf, recipeSchema } from '../recipe/recipe'
import { isScheduledTriggerKey, scheduledRuleUnreadableReason } from '../recipe/scheduled-triggers'
import { blockReasonOf, readCondition, recipeOf } from './rule-draft'

const state = createPlatformState({ now: Date.now, backendUrl: '', apiUrl: '', folder: '', options: {} })

/**
 * Splits a recipe as a draft needs it: conditions are read into rows, while actions go in as
 * stored.
 */
const steps = (recipe: AutomationRecipe) => ({
  conditions: conditionsOf(recipe).map(readCondition),
  actions: recipe.actions,
})

test.each(automationStore(state).rules)('$name is saved as it was, but for an older schedule', ({ recipe: stored }) => {
  const recipe = recipeSchema.parse(stored)
  const saved = recipeOf(storedTrigger(recipe.trigger), steps(recipe), recipe)
  const { trigger, ...others } = recipe
  // Comparing the JSON texts also checks the order of the keys, which `toEqual` would ignore. The
  // trigger is put back from the recipe here, because it is checked separately below.
  expect(JSON.stringify({ ...saved, trigger })).toBe(JSON.stringify({ trigger, ...others }))
  // `toBe` asks for the very same object, so an untouched trigger must not even be copied. A
  // scheduled one may be rewritten, and only has to be readable afterwards.
  if (!isScheduledTriggerKey(trigger.key)) expect(saved.trigger).toBe(trigger)
  else expect(scheduledRuleUnreadableReason(trigger.key, { ...saved.trigger.params })).toBeNull()
})

test('a rule with conditions keeps what else is stored in it', () => {
  const recipe = recipeSchema.parse({
    ...{ trigger: { key: 'delete' }, conditions: [{ type: 'status' }], actions: [{ key: 'delete' }] },
    runOnce: true,
  })
  // `steps` carries only conditions and actions, so `runOnce` can come only from the recipe given
  // as the third argument.
  expect(recipeOf(storedTrigger(recipe.trigger), steps(recipe), recipe)).toHaveProperty('runOnce', true)
})

test('changing one field of a stored trigger leaves the others as open as they were', () => {
  const recipe: AutomationRecipe = { trigger: { key: 'priority_changed' }, actions: [{ key: 'delete' }] }
  const trigger = withTriggerField(storedTrigger(recipe.trigger), { to: 'urgent' })
  // `from` must stay absent, and not be filled in with a default.
  expect(recipeOf(trigger, steps(recipe), recipe).trigger).toEqual({
    key: 'priority_changed',
    params: { to: 'urgent' },
  })
})

test('a drafted trigger is saved as it was drafted, and a new one can leave a priority open', () => {
  // Null stands for a rule that has no stored recipe.
  const saved = (trigger: Parameters<typeof recipeOf>[0]) =>
    recipeOf(trigger, { conditions: [], actions: [] }, null).trigger
  const tagged = { key: 'tag_added', params: { tags: ['Echo', 'Balcony'] } }
  const raised = { key: 'priority_changed', params: { to: 'urgent' } }
  expect([tagged, raised].map((step) => saved(generatedTriggerStep(step)))).toEqual([tagged, raised])
  // "any" means that the priority is open, so `from` is left out of the saved parameters.
  expect(saved(withTriggerField(newTrigger('priority_changed'), { from: 'any', to: 'urgent' }))).toEqual(raised)

  const dated = { unit: 'day', direction: 'before', anchor: 'start_date' }
  expect(saved(newTrigger('date_is_before_after')).params).toEqual(dated)

  const blocked = (trigger: Parameters<typeof recipeOf>[0]) =>
    blockReasonOf({ trigger, conditions: [], actions: [], name: '' }, {}, false)
  expect(blocked(generatedTriggerStep({ key: 'agent_finishes' }))).toBe('Choose the Agent for An agent finishes')
  // A new trigger fails on its own priorities. The drafted one below has none set and passes that
  // check, so the missing action is the next reason.
  expect(blocked(newTrigger('priority_changed'))).toBe('Choose two different priorities')
  expect(blocked(generatedTriggerStep({ key: 'priority_changed' }))).toBe('Choose what the automation does')
})

test('a draft may name any status while none are known', () => {
  const trigger = generatedTriggerStep({ key: 'status_changed', params: { from: 'any', to: 'done' } })
  const draft = { trigger, conditions: [], actions: [{ key: 'duplicate' }], name: '' }
  // The list of statuses is empty, so "done" can't be found in it, yet the draft isn't blocked.
  expect(blockReasonOf(draft, { scopeStatuses: { options: [] } }, false)).toBeNull()
})
