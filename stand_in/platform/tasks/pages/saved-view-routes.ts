/*
 * Keeps the saved views of each person, by space, in a map that lives as long as the platform
 * state. Listing and creating go through withPlace, as their path names the space. The other
 * routes know only the id of the view, so withView searches the arrays of the caller. Both ways
 * hand out the stored arrays and views themselves, and the routes change those directly.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { SAVED_VIEW_TYPES, TASK_SAVED_FILTER_NAME_MAX } from '../../../../src/bridge/tasks/saved-views'
import { PEOPLE } from '../../company/people'
import { stableId } from '../../company/stable-id'
import { type Answer, type Caller, empty, json, type ProductRoute, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { NOT_FOUND, TASKS, withPlace } from '../task-access'

/**
 * Trimmed before it is measured, so a name of spaces alone is refused.
 */
const nameSchema = z.string().trim().min(1).max(TASK_SAVED_FILTER_NAME_MAX)
const settingsSchema = z
  .object({
    filters: z.record(z.string(), z.union([z.string(), z.string().array()])),
    sort: z.unknown(),
    columns: z.string().array(),
  })
  .partial()
const newViewSchema = settingsSchema.extend({ name: nameSchema, viewType: z.enum(SAVED_VIEW_TYPES) })
/**
 * `viewType` is not among the fields, so a change can't turn a view into another type. The outer
 * partial makes the name optional too.
 */
const changeSchema = settingsSchema.extend({ name: nameSchema }).partial()

type SavedView = z.infer<typeof newViewSchema> & { readonly id: string; pinned: boolean }

/** By person and space. */
const savedViews = defineStore(() => new Map<string, SavedView[]>())

/** Saved views belong to the person who made them. */
export function savedViewRoutes(state: PlatformState): ProductRoute[] {
  const keyOf = ({ person }: Caller, spaceId: string) => `${person.id}/${spaceId}`

  function viewsOf(caller: Caller, space: { readonly id: string; readonly name: string }): SavedView[] {
    const key = keyOf(caller, space.id)
    // The starting view is made only while there is no entry. Once somebody deletes it, the empty
    // array remains and it doesn't return.
    const views = savedViews(state).get(key) ?? (space.name === 'Projects' ? [lateTasksView(space.id)] : [])
    // Stored on the first read as well, since a later push or withView must meet this same array.
    savedViews(state).set(key, views)
    return views
  }

  /** Somebody else's view is not found. */
  function withView(caller: Caller, id: string | undefined, answer: (view: SavedView, views: SavedView[]) => Answer) {
    // The slash in the prefix keeps ids apart that begin alike: `p1/` doesn't match the key
    // `p12/s`.
    for (const [key, views] of savedViews(state)) {
      const view = key.startsWith(`${caller.person.id}/`) && views.find((candidate) => candidate.id === id)
      if (view) return answer(view, views)
    }
    return NOT_FOUND
  }

  return [
    {
      method: 'GET',
      path: `${TASKS}/spaces/:id/views`,
      // Pinned views come first. The sort is stable and works on a copy, so within each group the
      // order of creation holds and the stored array stays as it was.
      answer: (request) =>
        withPlace(state, request, { kind: 'space', id: request.params.id }, (space) =>
          json({ views: viewsOf(request, space).toSorted((one, other) => Number(other.pinned) - Number(one.pinned)) }),
        ),
    },
    {
      method: 'POST',
      path: `${TASKS}/spaces/:id/views`,
      answer: withBody(newViewSchema, (request) =>
        withPlace(state, request, { kind: 'space', id: request.params.id }, (space) => {
          const view = { ...request.body, id: randomUUID(), pinned: false }
          viewsOf(request, space).push(view)
          return json({ view }, 201)
        }),
      ),
    },
    {
      method: 'PATCH',
      path: `${TASKS}/saved-views/:id`,
      answer: withBody(changeSchema, (request) =>
        withView(request, request.params.id, (view) => json({ view: Object.assign(view, request.body) })),
      ),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/saved-views/:id`,
      answer: (request) =>
        withView(request, request.params.id, (view, views) => {
          // Must cut from the stored array; a filtered copy would leave the view in place.
          views.splice(views.indexOf(view), 1)
          return empty(204)
        }),
    },
    {
      method: 'POST',
      path: `${TASKS}/saved-views/:id/duplicate`,
      answer: (request) =>
        withView(request, request.params.id, (view, views) => {
          // The copy is shallow and shares its filters with the original. A PATCH puts a new
          // object in their place, so changing one view leaves the other alone.
          const copy = { ...view, id: randomUUID(), name: `${view.name} copy`, pinned: false }
          views.push(copy)
          return json({ view: copy }, 201)
        }),
    },
    {
      method: 'POST',
      path: `${TASKS}/saved-views/:id/pin`,
      answer: (request) =>
        withView(request, request.params.id, (view) => {
          view.pinned = true
          return json({ view })
        }),
    },
  ]
}

/**
 * The id is built from the space alone, so two people's starting views are told apart by the
 * person in the key and not by their id.
 */
function lateTasksView(spaceId: string): SavedView {
  const { idris } = PEOPLE
  const name = `Late with ${idris.name.split(' ')[0]}`
  const filters = { assignee: [`user:${idris.id}`], due: 'overdue' }
  return { id: stableId('saved-view', spaceId), name, viewType: 'board', filters, pinned: false }
}
