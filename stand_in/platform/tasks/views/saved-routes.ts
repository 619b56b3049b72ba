/*
 * Keeps one saved list view and any number of saved filters for each list, folder or space, in the
 * platform's state. Each route first finds its place through `inScope`, which asks for the member
 * role on writes but not on reads. Request bodies are checked against a schema before anything is
 * stored.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import {
  SAVED_FILTER_VIEWS,
  storedListViewSchema,
  TASK_SAVED_FILTER_NAME_MAX,
} from '../../../../src/bridge/tasks/saved-views'
import { type Answer, json, type ProductRequest, type ProductRoute, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { TASKS, withPlace } from '../task-access'
import type { Place } from '../task-model'

/**
 * The name is trimmed before its length is checked, so one of only spaces is refused.
 */
const filterSchema = z.object({
  name: z.string().trim().min(1).max(TASK_SAVED_FILTER_NAME_MAX),
  type: z.enum(SAVED_FILTER_VIEWS),
  filters: z.record(z.string(), z.string()),
})
type SavedFilter = z.infer<typeof filterSchema> & { readonly id: string; readonly place: Place }

/**
 * Places are matched by object identity, both in the map and in the filter list, so a lookup must
 * yield the same `Place` object each time. `lastSavedAt` is shared by all places.
 */
const savedStore = defineStore(() => ({
  views: new Map<Place, { readonly view: unknown; readonly updatedAt: string }>(),
  filters: [] as SavedFilter[],
  lastSavedAt: 0,
}))

/** A place's saved list view and its saved filters. Everybody who sees the place shares them. */
export function savedRoutes(state: PlatformState): ProductRoute[] {
  function inScope(request: ProductRequest, needs: 'member' | undefined, answer: (place: Place) => Answer) {
    // A `listId` wins over a `folderId`, and without either the request is read as being for a
    // space.
    const kind = (['list', 'folder'] as const).find((candidate) => request.query.has(`${candidate}Id`)) ?? 'space'
    return withPlace(state, request, { kind, id: request.query.get(`${kind}Id`), needs }, answer)
  }
  // A place with no saved view answers with nulls, not with an error.
  const viewJson = (place: Place) => json(savedStore(state).views.get(place) ?? { view: null, updatedAt: null })

  return [
    { method: 'GET', path: `${TASKS}/saved-view`, answer: (request) => inScope(request, undefined, viewJson) },
    {
      method: 'PUT',
      path: `${TASKS}/saved-view`,
      answer: withBody(z.object({ view: storedListViewSchema }), (request) =>
        inScope(request, 'member', (place) => {
          const saved = savedStore(state)
          // If the clock still reads 1000 after a save at 1000, the next save is stamped 1001.
          saved.lastSavedAt = Math.max(state.now(), saved.lastSavedAt + 1) // Two saves never share a stamp.
          saved.views.set(place, { view: request.body.view, updatedAt: new Date(saved.lastSavedAt).toISOString() })
          return viewJson(place)
        }),
      ),
    },
    {
      method: 'GET',
      path: `${TASKS}/saved-filters`,
      answer: (request) =>
        inScope(request, undefined, (place) => {
          const type = request.query.get('type')
          // A request without a type gets an empty list, because no stored filter has null as its
          // type.
          const filters = savedStore(state).filters.filter((saved) => saved.place === place && saved.type === type)
          return json({ savedFilters: filters.map(filterJson) })
        }),
    },
    {
      method: 'POST',
      path: `${TASKS}/saved-filters`,
      answer: withBody(filterSchema, (request) =>
        inScope(request, 'member', (place) => {
          // The id and the place come after the body, so a request can't set them.
          const filter = { ...request.body, id: randomUUID(), place }
          savedStore(state).filters.push(filter)
          return json({ savedFilter: filterJson(filter) }, 201)
        }),
      ),
    },
  ]
}

/**
 * Leaves out `place`, which is the whole stored object and not meant for the answer.
 */
function filterJson({ id, name, filters }: SavedFilter) {
  return { id, name, filters }
}
