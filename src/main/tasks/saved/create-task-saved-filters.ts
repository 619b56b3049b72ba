/*
 * Reads the named filters of a place and saves new ones. Over the wire a filter is a flat record
 * of texts: `filtersToParams` writes it when saving, and the reply schemas turn it back with
 * `filtersFromParams`, so callers deal only with the parsed form. Both calls use the same path and
 * put the scope in the query.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import type { SavedFilter, SavedFilterView } from '../../../bridge/tasks/saved-views'
import { filtersFromParams, filtersToParams, type NarrowingFilters } from '../../../bridge/tasks/task-narrowing'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { askFields } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import { isInvalidBody } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import { scopeQuery } from '../views/view-queries'

/**
 * Holds the name that `saveFilter` passes as its route, so the two have to change together.
 */
export const SAVED_FILTER_CHANGING_ROUTES = ['tasks-saved-filter-save']

const SAVED_FILTERS_PATH = tasksPath('saved-filters')

/**
 * The conversion is part of the schema, so the list and the reply to a save yield filters of the
 * same form.
 */
const savedFilterSchema: z.ZodType<SavedFilter> = z.object({
  id: z.string(),
  name: z.string(),
  filters: z.record(z.string(), z.string()).transform(filtersFromParams),
})
const listSchema = z.object({ savedFilters: readableList(savedFilterSchema) })
/**
 * There is no `readableList` around a single filter: if it can't be read, the reply to the save
 * doesn't parse.
 */
const savedSchema = z.object({ savedFilter: savedFilterSchema })

type NewFilter = { readonly name: string; readonly view: SavedFilterView; readonly filters: NarrowingFilters }

/** The named quick filters of a place's board and calendar. */
export function createTaskSavedFilters(requests: Requests) {
  return {
    // The view travels under the name `type`, in the query here and in the body when saving.
    savedFilters: (scope: TaskScope, view: SavedFilterView) =>
      askFields(requests, {
        route: 'tasks-saved-filters',
        request: { method: 'GET', path: SAVED_FILTERS_PATH, query: { ...scopeQuery(scope), type: view } },
        reply: listSchema,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      }),

    saveFilter(scope: TaskScope, { name, view, filters }: NewFilter) {
      const body = { name, type: view, filters: filtersToParams(filters) }
      // A refusal is first tested for an invalid body, which the caller gets as `invalid`. What
      // remains goes to `missingRoute`.
      return askFields(requests, {
        route: 'tasks-saved-filter-save',
        request: { method: 'POST', path: SAVED_FILTERS_PATH, query: scopeQuery(scope), body },
        reply: savedSchema,
        refused: mapActionRefusal(requests, (refused) =>
          isInvalidBody(refused) ? { status: 'invalid' } : missingRoute(refused),
        ),
      })
    },
  }
}
