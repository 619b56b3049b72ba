// A rule as a sentence: "When Status changed then Update priority and Add comment".
import type { Tone } from '../../../renderer/shared/controls/tone-class'
import {
  ACTION_OPTIONS,
  type CatalogOption,
  CONDITION_OPTIONS,
  optionOf,
  stepLabel,
  TRIGGER_OPTIONS,
} from '../catalogue/automation-catalog'
import { type AutomationRecipe, type AutomationRule, conditionsOf } from './recipe'
import { conditionKeyOf } from './translate-conditions'

export type RecipeKeys = {
  readonly triggerKey: string
  readonly conditionKeys?: readonly string[]
  readonly actionKeys: readonly string[]
}
type Part = { readonly word: string; readonly label: string; readonly tone: Tone }

export function recipeKeys(recipe: AutomationRecipe): RecipeKeys {
  return {
    triggerKey: recipe.trigger.key,
    conditionKeys: conditionsOf(recipe).map(conditionKeyOf),
    actionKeys: recipe.actions.map(({ key }) => key),
  }
}

/** Each step with the word before it. A step that involves an agent has the agents' tone. */
export function sentenceParts({ triggerKey, conditionKeys = [], actionKeys }: RecipeKeys): readonly Part[] {
  const part = (word: string, options: readonly CatalogOption[], key: string, tone: Tone): Part => ({
    word,
    label: stepLabel(options, key),
    tone: optionOf(options, key)?.badge ? 'purple' : tone,
  })
  return [
    part('When', TRIGGER_OPTIONS, triggerKey, 'blue'),
    ...conditionKeys.map((key) => part('and if', CONDITION_OPTIONS, key, 'gray')),
    ...actionKeys.map((key, at) => part(at === 0 ? 'then' : 'and', ACTION_OPTIONS, key, 'green')),
  ]
}

/** The name by which a rule is announced. One without a name is called by what it does. */
export function ruleAccessibleName({ name, recipe }: AutomationRule): string {
  if (name?.trim()) return name
  if (!recipe) return 'Unnamed automation'
  return sentenceParts(recipeKeys(recipe))
    .map(({ word, label }) => `${word} ${label}`)
    .join(' ')
}
