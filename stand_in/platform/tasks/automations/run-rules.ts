// Runs the simplest rules: without conditions, when a status or a priority changes, with three kinds of actions.
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { TASK_PRIORITIES } from '../../../../src/bridge/tasks/task'
import type { Caller } from '../../route'
import type { PlatformState } from '../../state'
import { extrasStore } from '../conversation/task-extras'
import type { Change, Place, StoredTask, TaskValues } from '../task-model'
import { capitalized, setValues } from '../writes/task-changes'
import { refusalOf } from '../writes/task-rules'
import type { Rule, Run } from './automation-model'
import { automationStore } from './automation-store'

/**
 * Names the field of a change that each trigger watches.
 */
const TRIGGER_FIELDS = { status_changed: 'status', priority_changed: 'priority' } as const
/**
 * A missing `from` or `to` counts as no restriction.
 */
const value = z.string().default('any')

/**
 * Describes the recipes that can run here. Conditions may be absent, null or an empty list; a
 * single one makes the recipe fail to parse, so that a rule never runs with its condition ignored.
 */
const simpleRecipeSchema = z.object({
  trigger: z.object({
    key: z.enum(['status_changed', 'priority_changed']),
    params: z.object({ from: value, to: value }).default({ from: 'any', to: 'any' }),
  }),
  conditions: z.unknown().array().max(0).nullish(),
  actions: z
    .discriminatedUnion('key', [
      z.object({ key: z.literal('update_status'), params: z.object({ status: z.string() }) }),
      z.object({ key: z.literal('update_priority'), params: z.object({ priority: z.enum(TASK_PRIORITIES) }) }),
      z.object({ key: z.literal('add_comment'), params: z.object({ comment: z.string().min(1) }) }),
    ])
    .array()
    .min(1),
})
type SimpleRecipe = z.infer<typeof simpleRecipeSchema>

/** What the actions do sets off no other rule. */
export function runRules(state: PlatformState, caller: Caller, task: StoredTask, change: Change) {
  const { rules, runs } = automationStore(state)
  for (const rule of rules) {
    if (!rule.enabled || !covers(rule.place, task.list)) continue
    // A recipe that doesn't fit gives undefined and is passed over without leaving a run.
    const recipe = simpleRecipeSchema.safeParse(rule.recipe).data
    // `unshift` keeps the runs newest first. If one change sets off two rules, the second works on
    // the task as the first left it, but is still matched against the original change.
    if (recipe && isSetOffBy(recipe, change)) runs.unshift(run(state, caller, task, change, rule, recipe))
  }
}

/**
 * Climbs from `inner` through its folder to its space and compares objects, not ids. A space
 * covers its lists, a list doesn't cover its space, and a place covers itself.
 */
export function covers(place: Place, inner: Place): boolean {
  if (place === inner) return true
  if (inner.kind === 'list') return covers(place, inner.folder)
  return inner.kind === 'folder' && covers(place, inner.space)
}

function isSetOffBy({ trigger }: SimpleRecipe, { values }: Change): boolean {
  const field = TRIGGER_FIELDS[trigger.key]
  const { from, to } = trigger.params
  const [before, after] = [values?.before[field], values?.after[field]]
  // `after` is undefined when the change didn't touch the field, so a new title sets off nothing,
  // even with `any` on both sides.
  return after !== undefined && (from === 'any' || from === before) && (to === 'any' || to === after)
}

function run(
  state: PlatformState,
  caller: Caller,
  task: StoredTask,
  { values }: Change,
  { id: ruleId, name }: Rule,
  { trigger, actions }: SimpleRecipe,
): Run {
  const field = TRIGGER_FIELDS[trigger.key]
  const about = { id: randomUUID(), ruleId, startedAt: state.now(), list: task.list, task }
  const label = name ?? 'Automation'
  // Changes carry the rule's name as their actor, not the name of the caller whose change set it
  // off.
  const setBy = (params: TaskValues) =>
    setValues(state, caller, task, params, { origin: 'automation', actorName: label })

  // All field changes are checked before the first is made. A rule that lowers the priority and
  // then sets a status that is refused thus fails whole, with the priority untouched and no
  // comment added.
  const changes = actions.flatMap((action) => (action.key === 'add_comment' ? [] : [action.params]))
  if (changes.some((params) => refusalOf(state, caller, task, params))) {
    return { ...about, outcome: 'Failed', error: 'invalid_status' }
  }
  // The actions run in the order of the recipe, and `map` keeps their effects in that order for
  // the run.
  const effects = actions.map((action) => {
    if (action.key === 'add_comment') {
      const createdAt = new Date(state.now()).toISOString()
      const comment = { id: randomUUID(), body: action.params.comment, createdAt, originKind: 'automation' as const }
      extrasStore(state).of(task).comments.push(comment)
      return { label: 'Comment' }
    }
    setBy(action.params)
    return action.key === 'update_status'
      ? { label: 'Status', to: nameOf(task, 'status', action.params.status) }
      : { label: 'Priority', to: nameOf(task, 'priority', action.params.priority) }
  })
  // Taken from the change rather than the task, which the actions may have altered by now. If
  // `done` set off a rule that sets `in_progress`, the trigger still reports the move to `done`.
  const [from, to] = [values?.before[field], values?.after[field]].map((text) => nameOf(task, field, text ?? ''))
  return { ...about, outcome: 'Succeeded', details: { trigger: { kind: trigger.key, from, to }, effects } }
}

/**
 * Statuses have a label per list. A priority, or a status key that the list doesn't have, is shown
 * as its own text, capitalized.
 */
function nameOf({ list }: StoredTask, field: 'status' | 'priority', text: string): string {
  const status = field === 'status' && list.statuses.find(({ key }) => key === text)
  return status ? status.label : capitalized(text)
}
