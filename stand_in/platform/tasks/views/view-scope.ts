/*
 * Turns the place named in a query into everything a view needs to answer: the visible lists,
 * their sorted tasks, a writer and the shared part of the answer. `withScope` wraps a view
 * function as a request handler, and the view runs only once the place was found and belongs to
 * the space asked for.
 */
import type { Answer, ProductRequest } from '../../route'
import type { PlatformState } from '../../state'
import { NOT_FOUND, peopleOf, visibleLists, withPlace } from '../task-access'
import { byPosition, createTaskWriter, listJson, type TaskWriter } from '../task-json'
import { type List, type Place, type StoredTask, spaceOf } from '../task-model'
import { tasksByList } from '../tasks-by-list'

/** The place that a view's query names, as far as the caller can see it. */
export type ViewScope = {
  readonly request: ProductRequest
  readonly place: Place
  readonly lists: readonly List[]
  /** A list's top-level tasks, in order. */
  readonly tasksOf: (list: List) => readonly StoredTask[]
  readonly writer: TaskWriter
  /** What every view's answer begins with. */
  readonly commonJson: () => object
}

export function withScope(state: PlatformState, answer: (scope: ViewScope) => Answer) {
  return (request: ProductRequest): Answer => {
    const { query } = request
    const scope = { spaceId: query.get('spaceId'), folderId: query.get('folderId'), listId: query.get('listId') }
    // The narrowest place wins: with both `listId` and `folderId` in the query, the list is looked
    // up. Without either, it is the space.
    const kind = (['list', 'folder'] as const).find((candidate) => query.has(`${candidate}Id`)) ?? 'space'

    return withPlace(state, request, { kind, id: scope[`${kind}Id`] }, (place, store) => {
      // A list or folder id alone isn't enough. A missing or different `spaceId` gives the same
      // answer as a place that isn't there.
      if (spaceOf(place).id !== scope.spaceId) return NOT_FOUND
      const lists = visibleLists(request, store, place)
      const byList = tasksByList(store, lists)
      for (const tasks of byList.values()) tasks.sort(byPosition)

      return answer({
        request,
        place,
        lists,
        // A list without an entry yields an empty array, so views can loop over all lists without
        // a check.
        tasksOf: (list) => byList.get(list) ?? [],
        writer: createTaskWriter(state, request),
        commonJson: () => ({
          scope,
          lists: lists.map((list) => listJson(request, list)),
          members: peopleOf(state, request.workspace, place),
        }),
      })
    })
  }
}
