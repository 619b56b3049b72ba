/*
 * Validates the arguments of the calls for saved views, filters and timeline versions. Each tuple
 * follows the order of the method's parameters, so a change to a signature has to be repeated
 * here.
 */
import { z } from 'zod'
import { SAVED_FILTER_VIEWS, storedListViewSchema } from '../../../bridge/tasks/saved-views'
import { taskNarrowingSchema } from '../../../bridge/tasks/task-narrowing'
import { TIMELINE_DAYS_MAX } from '../../../bridge/tasks/task-view'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { taskDaysSchema } from '../records/task-days'
import { scopeArgument as scope } from '../views/view-arguments'

const view = z.enum(SAVED_FILTER_VIEWS)
/**
 * Serves filters and timeline versions alike. It limits only the length, so an empty name passes.
 */
const name = z.string().max(200)

/**
 * `satisfies` checks the names against the `tasks` calls and still keeps the exact type of each
 * tuple.
 */
export const SAVED_ARGUMENTS = {
  savedListView: z.tuple([scope]),
  saveListView: z.tuple([scope, storedListViewSchema, z.string().nullable()]),
  savedFilters: z.tuple([scope, view]),
  saveFilter: z.tuple([scope, z.object({ name, view, filters: taskNarrowingSchema.shape.filters })]),
  timelineVersions: z.tuple([scope, taskDaysSchema(TIMELINE_DAYS_MAX).nullable()]),
  nameTimelineVersion: z.tuple([scope, id, name]),
  restoreTimelineVersion: z.tuple([scope, id, z.int()]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
