/*
 * Answers requests about automation rules: reading, creating, changing, copying, deleting and
 * drafting them, and reading their past runs. Building the routes also hooks `runRules` onto task
 * changes, which is how stored rules come to act. Requests that name a place go through `placeOf`,
 * and those that name a rule go through `withRule`, which applies the same access test to the
 * rule's own place. Handlers edit the arrays and objects of the automation store directly, and the
 * JSON helpers turn place objects into ids on the way out.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import {
  type Answer,
  type Caller,
  empty,
  json,
  type ProductRequest,
  type ProductRoute,
  refuse,
  withBody,
} from '../../route'
import type { PlatformState } from '../../state'
import { canSee, findPlace, hasRole, NOT_ALLOWED, NOT_FOUND, TASKS, visibleLists } from '../task-access'
import { type List, type Place, spaceOf } from '../task-model'
import { taskStore } from '../task-store'
import { taskChangeListeners } from '../writes/task-changes'
import type { Rule, Run } from './automation-model'
import { automationStore } from './automation-store'
import { DRAFT_REFUSED, draftFor } from './draft-recipes'
import { covers, runRules } from './run-rules'

const RULES = `${TASKS}/task-automations`
const TIME_ZONE = 'Europe/Copenhagen'
const RUNS_MAX = 50
const TAGS = 'tags'

/**
 * The keys are optional because a request names its place by whichever id fits.
 */
const placeSchema = z.object({ listId: z.string(), folderId: z.string(), spaceId: z.string() }).partial()
const ruleSchema = placeSchema.extend({
  name: z.string().max(120).nullable().default(null),
  recipe: z.record(z.string(), z.unknown()),
  enabled: z.boolean().default(true),
})
/**
 * Written apart from `ruleSchema` because defaults would do harm here: a change of `enabled` alone
 * would also reset the name to null.
 */
const changeSchema = placeSchema.extend({
  name: z.string().max(120).nullable().optional(),
  recipe: z.record(z.string(), z.unknown()).optional(),
  enabled: z.boolean().optional(),
})
const draftSchema = z.object({
  prompt: z.string(),
  location: z.object({ type: z.enum(['list', 'folder', 'space']), id: z.string() }),
})

/** The rules of lists, folders and spaces. Who may not change a place doesn't find its rules. */
export function automationRoutes(state: PlatformState): ProductRoute[] {
  // This happens once per call, with a new function, so building the routes twice for one state
  // would run the rules twice per change.
  taskChangeListeners(state).add((caller, task, change) => runRules(state, caller, task, change))

  // The narrowest id wins: with both `listId` and `spaceId`, only the list is looked up. Null
  // stands alike for a place that doesn't exist, one the caller can't see and one where the caller
  // is no member, so answers don't tell these apart.
  function placeOf(caller: Caller, { listId, folderId, spaceId }: z.infer<typeof placeSchema>): Place | null {
    const store = taskStore(state, caller.workspace)
    const place = listId
      ? findPlace(store, 'list', listId)
      : folderId
        ? findPlace(store, 'folder', folderId)
        : findPlace(store, 'space', spaceId)
    return place && canSee(caller, place, store) && hasRole(caller, place, 'member') ? place : null
  }

  // The whole query goes in as ids; `placeOf` picks out the three it knows and ignores others such
  // as `limit`.
  const read = (path: string, answer: (place: Place, request: ProductRequest) => object): ProductRoute => ({
    method: 'GET',
    path: RULES + path,
    answer(request) {
      const place = placeOf(request, Object.fromEntries(request.query))
      return place ? json(answer(place, request)) : NOT_FOUND
    },
  })

  // The rule's place is turned into ids and looked up again as the caller. Only if that yields the
  // very same object does the rule count as found, so a place the caller can't reach hides its
  // rules too.
  function withRule(request: ProductRequest, answer: (rule: Rule, rules: Rule[]) => Answer): Answer {
    const { rules } = automationStore(state)
    const rule = rules.find(({ id }) => id === request.params.id)
    const isOwn = rule && placeOf(request, placeIds(rule.place)) === rule.place
    return isOwn ? answer(rule, rules) : NOT_FOUND
  }
  // The rule is shown from its own place, so `inherited` is false here.
  const changed = (rule: Rule, status = 200) => json({ automation: ruleJson(rule, rule.place) }, status)

  const listsOf = (caller: Caller, place: Place) => visibleLists(caller, taskStore(state, caller.workspace), place)

  // Asked for a list, the first route also returns the rules of its folder and space. The sort
  // gives 0 to the place's own rules and 1 to inherited ones; it is stable, so both groups keep
  // their stored order.
  return [
    read('', (place) => ({
      automations: automationStore(state)
        .rules.filter((rule) => covers(rule.place, place))
        .toSorted((one, other) => Number(one.place !== place) - Number(other.place !== place))
        .map((rule) => ruleJson(rule, place)),
    })),
    read('/runs', (place, request) => {
      // Without a limit the answer has up to 50 runs; without an outcome it has runs of all
      // outcomes.
      const [outcome, limit] = [request.query.get('outcome'), Number(request.query.get('limit') ?? RUNS_MAX)]
      const store = taskStore(state, request.workspace)
      // The test runs downwards here, unlike the one for rules: a space shows the runs in its
      // lists. A run also needs a list that the caller can see, since access to the space need not
      // reach that far.
      const runs = automationStore(state).runs.filter(
        (run) =>
          covers(place, run.list) && canSee(request, run.list, store) && (outcome === null || run.outcome === outcome),
      )
      // The cut comes after the filter and keeps the newest, because the store holds runs newest
      // first.
      return { runs: runs.slice(0, limit).map(runJson) }
    }),
    read('/date-fields', (place, request) => {
      const lists = listsOf(request, place)
      const fields = lists.flatMap((list) => list.fields.filter(({ type }) => type === 'date'))
      return { totalLists: lists.length, fields: fields.map(({ id, name }) => ({ id, name })) }
    }),
    read('/tags-field', (place, request) => tagsFieldJson(listsOf(request, place))),
    {
      method: 'POST',
      path: `${RULES}/tags-field`,
      answer: withBody(placeSchema, ({ body, ...caller }) => {
        const place = placeOf(caller, body)
        if (!place) return NOT_ALLOWED
        const lists = listsOf(caller, place)
        for (const list of lists) {
          // The name alone decides here, whatever the type, so that no list gets two fields of
          // that name. `tagsFieldJson` also asks for the type `labels`, so a list with a text
          // field called "tags" gets nothing and still counts as missing.
          const isTaken = list.fields.some(({ name }) => name.toLowerCase() === TAGS)
          if (!isTaken) list.fields.push({ id: randomUUID(), name: 'Tags', type: 'labels', config: { options: [] } })
        }
        return json(tagsFieldJson(lists))
      }),
    },
    { method: 'GET', path: `${RULES}/context`, answer: (caller) => json(contextJson(state, caller)) },
    {
      method: 'POST',
      path: `${RULES}/draft`,
      answer: withBody(draftSchema, ({ body: { prompt, location }, ...caller }) => {
        // The type becomes the key: `folder` with an id turns into `folderId`, as `placeOf`
        // expects.
        if (!placeOf(caller, { [`${location.type}Id`]: location.id })) return NOT_ALLOWED
        const recipe = draftFor(prompt)
        return recipe ? json({ recipe }) : refuse(422, 'no_draft', { message: DRAFT_REFUSED })
      }),
    },

    {
      method: 'POST',
      path: RULES,
      answer: withBody(ruleSchema, ({ body, ...caller }) => {
        const place = placeOf(caller, body)
        if (!place) return NOT_ALLOWED
        const { name, recipe, enabled } = body
        // The recipe is stored as sent, without a check of its content. `runRules` passes over
        // those it can't read.
        const rule: Rule = { id: randomUUID(), place, name, recipe, enabled, updatedAt: state.now() }
        automationStore(state).rules.push(rule)
        return changed(rule, 201)
      }),
    },
    {
      method: 'PATCH',
      path: `${RULES}/:id`,
      answer: withBody(changeSchema, (request) =>
        withRule(request, (rule) => {
          // The ids are taken out so that `Object.assign` doesn't write them onto the rule. An
          // absent key leaves the old value, while a name of null clears it.
          const { listId, folderId, spaceId, ...change } = request.body
          const isMove = listId ?? folderId ?? spaceId
          // `withRule` has checked the old place; a move needs the same rights in the new one.
          const place = isMove ? placeOf(request, request.body) : rule.place
          if (!place) return NOT_ALLOWED
          return changed(Object.assign(rule, change, { place, updatedAt: state.now() }))
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${RULES}/:id`,
      answer: (request) =>
        withRule(request, (rule, rules) => {
          // `rules` is the store's own array, so it must be changed in place; a filtered copy
          // would leave the store as it was.
          rules.splice(rules.indexOf(rule), 1)
          return empty(204)
        }),
    },
    {
      method: 'POST',
      path: `${RULES}/:id/duplicate`,
      answer: (request) =>
        withRule(request, (rule, rules) => {
          // The copy starts switched off, so that a change doesn't set off the same actions twice.
          // It shares the recipe object with the original, which works because a PATCH replaces a
          // recipe whole and doesn't edit it.
          const copy: Rule = { ...rule, id: randomUUID(), enabled: false, updatedAt: state.now() }
          rules.splice(rules.indexOf(rule) + 1, 0, copy)
          return changed(copy, 201)
        }),
    },
  ]
}

/** The place, and those around it. The holder of a space's own lists is no place of its own. */
function placeIds(place: Place) {
  // For a list directly in a space, `folder` is the folderless holder, and the result has just
  // `spaceId` and `listId`.
  const folder = place.kind === 'list' ? place.folder : place.kind === 'folder' ? place : null
  return {
    spaceId: spaceOf(place).id,
    ...(folder && !folder.folderless && { folderId: folder.id }),
    ...(place.kind === 'list' && { listId: place.id }),
  }
}

function ruleJson({ place, updatedAt, ...rule }: Rule, shown: Place) {
  // The nulls come first and are overwritten where an id exists, so the answer has all three keys.
  const ids = { listId: null, folderId: null, ...placeIds(place) }
  return { ...rule, ...ids, inherited: place !== shown, updatedAt: new Date(updatedAt).toISOString() }
}

/**
 * `list` is taken out because it is a whole object of the store. The task's `listId` comes from
 * where the run took place, which may differ from where the task is now.
 */
function runJson({ list, task, startedAt, ...run }: Run) {
  return {
    ...run,
    startedAt: new Date(startedAt).toISOString(),
    task: task && { id: task.id, title: task.title, listId: list.id, spaceId: spaceOf(list).id },
  }
}

function tagsFieldJson(lists: readonly List[]) {
  const hasField = ({ fields }: List) =>
    fields.some(({ name, type }) => name.toLowerCase() === TAGS && type === 'labels')
  const missingLists = lists.filter((list) => !hasField(list)).length
  return { totalLists: lists.length, missingLists, blocking: missingLists > 0 }
}

/** The places that the caller may give rules to, in the tree's order, with the spaces that lead there. */
function contextJson(state: PlatformState, caller: Caller) {
  const store = taskStore(state, caller.workspace)
  // The same test as in `placeOf`, so that the places offered here are accepted when a rule is
  // created.
  const mayChange = (place: Place) => canSee(caller, place, store) && hasRole(caller, place, 'member')
  const placeJson = (place: Place) => ({ ...placeIds(place), kind: `${place.kind}Id`, id: place.id, label: place.name })
  const destinations = store.spaces.flatMap((space) => {
    const inside = [...store.folders, ...store.lists].filter((place) => spaceOf(place) === space && mayChange(place))
    // Somebody who is a member of one list only still gets its space, marked `navigationOnly`, as
    // the way to that list. A space with nothing to change in it is left out.
    if (!mayChange(space) && inside.length === 0) return []
    return [{ ...placeJson(space), navigationOnly: !mayChange(space) }, ...inside.map(placeJson)]
  })
  const agents = caller.role === 'guest' ? [] : state.company.agents
  return { timezone: TIME_ZONE, destinations, agents: agents.map(({ id, name }) => ({ id, name })) }
}
