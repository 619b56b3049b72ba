/*
 * Builds the automations that a platform starts with: ten rules, then six past runs that refer to
 * them. Places, tasks and the agent are looked up by name in the seeded task store and company, so
 * renaming one there changes what comes out here. A rule without its place is dropped, and so are
 * all runs if the hall has no tasks. The times count back from the start of the platform.
 */
import { HOUR_MS } from '../../../../src/bridge/time/time-units'
import { stableId } from '../../company/stable-id'
import type { PlatformState } from '../../state'
import { localDay } from '../local-day'
import type { Place } from '../task-model'
import { taskStore } from '../task-store'
import type { Automations, Rule, Run } from './automation-model'

type Step = { readonly key: string; readonly params?: object }
/**
 * Without a second argument the step still has `params`, as an empty object. The trigger of
 * "Priority notes" is written by hand to have none at all.
 */
const step = (key: string, params: object = {}): Step => ({ key, params })

/**
 * One rule in each form that stored rules have. Those that the local platform can run are off, so that the seeded tasks
 * change only when somebody asks for it.
 */
export function seedAutomations(state: PlatformState): Automations {
  const { spaces, folders, lists, tasks } = taskStore(state)
  // The order matters where names coincide: `find` takes a space before a folder, and a folder
  // before a list.
  const places: readonly Place[] = [...spaces, ...folders, ...lists]
  // Undefined if the company has no such agent; the rule that uses it is seeded all the same.
  const survey = state.company.agents.find(({ name }) => name === 'Survey')?.id

  // biome-ignore format: one rule per line or two
  const rules: readonly (readonly [place: string, name: string | null, recipe: object, isOff?: 'off'])[] = [
    ['Main hall', 'Deadline rule', { trigger: step('date_is_before_after', { amount: '2', relation: 'before', dateField: 'due_date' }), actions: [step('update_priority', { priority: 'urgent' })] }],
    ['Main hall', 'Monday check', { trigger: step('every', { repeat: 'Every week on Monday', at: '9:00 am', starts: localDay(state.startedAt, 7) }), actions: [step('create_task', { name: 'Walk through the hall', list: '' })] }],
    ['Main hall', 'Before a site visit', { trigger: step('date_custom_field_arrives', { field: 'Site visit' }), actions: [step('add_comment', { comment: 'The site visit is today.' })] }],
    ['Main hall', null, { trigger: step('status_changed', { from: 'any', to: 'needs_revision' }), conditions: [step('priority', { operator: 'is_any_of', priority: 'urgent' }), { type: 'status', op: 'is_any_of', values: ['needs_revision', 'in_progress'] }], actions: [step('add_comment', { comment: 'Please look at this today.' }), step('update_status', { status: 'in_progress' })] }],
    ['Main hall', 'Echo reports', { trigger: step('tag_added', { tags: ['Echo', 'Balcony'] }), conditions: [step('assignee', { operator: 'is_not', users: [stableId('person', 'one'), stableId('person', 'two')] })], actions: [step('update_tags', { values: ['', ' Acoustics '] }), step('send_text_message', { to: 'site' })] }],
    ['Main hall', 'Priority notes', { trigger: { key: 'priority_changed' }, actions: [step('add_comment', { comment: 'The priority has changed.' })] }, 'off'],
    ['Main hall', 'Review nudge', { trigger: step('comment_added'), conditions: [step('status', { operator: 'is_any_of', status: 'any' })], actions: [step('update_priority', { priority: 'high' })] }],
    ['Harbour Hall', 'Survey new work', { trigger: step('task_created', { sources: 'all' }), actions: [step('dispatch_agent', { agentId: survey })] }],
    ['Projects', 'Finished subtasks', { trigger: step('all_immediate_subtasks_resolved'), actions: [step('update_status', { status: 'done' })] }],
    ['Guest rooms', 'Tag new rooms', { trigger: step('task_created', { sources: 'all' }), actions: [step('update_tags', { tags: 'Room' })] }],
  ]
  // The position sets the age: the first rule was updated 5 hours before the start, the second 35,
  // and the tenth 275.
  const seeded = rules.flatMap(([placeName, name, recipe, isOff], at): Rule[] => {
    const place = places.find((candidate) => candidate.name === placeName)
    const updatedAt = state.startedAt - (5 + 30 * at) * HOUR_MS
    // The position is part of the id because seven rules share the place "Main hall". Putting a
    // rule in the middle therefore changes the ids and ages of those after it.
    const id = stableId('automation', `${placeName}/${at}`)
    // `place` is the store's own object, which the identity tests in `covers` and `withRule`
    // depend on.
    return place ? [{ id, place, name, enabled: !isOff, recipe: { ...recipe }, updatedAt }] : []
  })

  // Works by name, so the rule without one can't have seeded runs.
  const ruleId = (name: string) => seeded.find((rule) => rule.name === name)?.id ?? ''
  // Subtasks are left out, so the runs are about top-level tasks.
  const hallTasks = [...tasks.values()].filter(({ list, parentId }) => list.name === 'Main hall' && !parentId)
  // biome-ignore format: one run per line
  const runs: readonly (Pick<Run, 'ruleId' | 'outcome'> & Partial<Run>)[] = [
    { ruleId: ruleId('Deadline rule'), outcome: 'Succeeded', details: { effects: [{ label: 'Priority', to: 'Urgent' }] } },
    { ruleId: ruleId('Review nudge'), outcome: 'Failed', error: 'invalid_conditions' },
    { ruleId: ruleId('Echo reports'), outcome: 'Failed', error: 'tags_field_not_found' },
    { ruleId: ruleId('Priority notes'), outcome: 'Skipped', skipReason: 'loop_guard' },
    { ruleId: ruleId('Echo reports'), outcome: 'Skipped', skipReason: 'condition_not_met' },
    { ruleId: ruleId('Priority notes'), outcome: 'Succeeded', details: { trigger: { kind: 'priority_changed', from: 'Medium', to: 'High' }, effects: [{ label: 'Comment' }] } },
  ]
  return {
    rules: seeded,
    runs: runs.flatMap((run, at): Run[] => {
      // With fewer tasks than runs, the tasks are used again from the first. With none, the
      // remainder is NaN, the lookup gives undefined and the run is skipped.
      const task = hallTasks[at % hallTasks.length]
      if (!task) return []
      // The runs lie 1, 8, 29, 64, 113 and 176 hours back. The growing distance keeps them newest
      // first, as `Automations` requires, so a new run belongs where its age fits.
      const startedAt = state.startedAt - (1 + at * at * 7) * HOUR_MS
      return [{ ...run, id: stableId('automation-run', String(at)), startedAt, list: task.list, task }]
    }),
  }
}
