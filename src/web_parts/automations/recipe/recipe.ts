// A rule, the place that it belongs to, and the recipe that says what it does.
import { z } from 'zod'
import type { AutomationPlace } from '../../../bridge/tasks/task-web-routes'
import type { Choice, OptionsSource } from '../catalogue/automation-fields'

/** Names one place. Of a rule's own record, which also names what lies around its place, the most specific counts. */
export type AutomationLocation = {
  readonly listId?: string | null
  readonly folderId?: string | null
  readonly spaceId?: string | null
}

export type StepParams = Readonly<Record<string, unknown>>
export type TextParams = Readonly<Record<string, string>>

/** A trigger, a condition or an action. A stored one is kept and sent as it came, with all else that it holds. */
export type AutomationStep = { readonly key: string; readonly params?: StepParams }

export type AutomationRecipe = {
  readonly trigger: AutomationStep
  /** A stored rule may hold anything here. `translate-conditions.ts` tells what can be read. */
  readonly conditions?: unknown
  readonly actions: readonly AutomationStep[]
}

export type SourcedOptions = Readonly<
  Partial<Record<OptionsSource, { readonly options: readonly Choice[]; readonly unavailableReason?: string }>>
>

/** Nobody writes so many. A longer recipe is not shown, and stays as it is. */
const MAX_STEPS = 100

/** Also keeps lists out, which are no records. */
const paramsSchema = z.record(z.string(), z.unknown())
export const isRecord = (value: unknown): value is StepParams => paramsSchema.safeParse(value).success

function isStep(value: unknown): value is AutomationStep {
  return isRecord(value) && typeof value.key === 'string' && (value.params === undefined || isRecord(value.params))
}

function isRecipe(value: unknown): value is AutomationRecipe {
  if (!isRecord(value) || !isStep(value.trigger) || !Array.isArray(value.actions)) return false
  const { conditions, actions } = value
  const count = actions.length + (Array.isArray(conditions) ? conditions.length : 0)
  return count <= MAX_STEPS && actions.every(isStep)
}

/** Hands on the very record, so that what isn't edited is saved back unchanged. */
export const recipeSchema = z.custom<AutomationRecipe>(isRecipe)

const placeId = z
  .guid()
  .nullish()
  .transform((id) => id ?? null)
  .catch(null)

export const automationRuleSchema = z.object({
  id: z.guid(),
  name: z.string().nullable().catch(null),
  enabled: z.boolean(),
  listId: placeId,
  folderId: placeId,
  spaceId: placeId,
  /** It belongs to a place around the one that is shown. */
  inherited: z.boolean().catch(false),
  /** Null for one that this version can't read. */
  recipe: recipeSchema.nullable().catch(null),
  updatedAt: z.string().catch(''),
})
export type AutomationRule = Readonly<z.infer<typeof automationRuleSchema>>

/** The one key that names the place. */
export function onePlaceOf({ listId, folderId, spaceId }: AutomationLocation): AutomationPlace {
  if (listId) return { listId }
  if (folderId) return { folderId }
  if (spaceId) return { spaceId }
  throw new Error('Automation location is missing')
}

export function locationQuery(location: AutomationLocation): string {
  return new URLSearchParams(onePlaceOf(location)).toString()
}

export function draftLocation(location: AutomationLocation): { readonly type: string; readonly id: string } {
  const place = onePlaceOf(location)
  if ('listId' in place) return { type: 'list', id: place.listId }
  return 'folderId' in place ? { type: 'folder', id: place.folderId } : { type: 'space', id: place.spaceId }
}

/** The conditions as a list. Anything else that stands in its place is one condition, which can't be read. */
export function conditionsOf({ conditions }: Pick<AutomationRecipe, 'conditions'>): readonly unknown[] {
  if (conditions === undefined || conditions === null) return []
  return Array.isArray(conditions) ? conditions : [conditions]
}
