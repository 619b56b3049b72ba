/*
 * Describes the single argument of the dashboards methods that take ids or text; a null id passes
 * only where the method has a meaning for it.
 */
import { z } from 'zod'
import { type ArgumentSchemas, idArgument } from '../backend/argument-schemas'

export const DASHBOARDS_ARGUMENTS: ArgumentSchemas<'dashboards'> = {
  get: z.tuple([z.object({ dashboardId: idArgument, pageId: idArgument.nullable() })]),
  rename: z.tuple([z.object({ dashboardId: idArgument, name: z.string().max(1_000) })]),
  delete: z.tuple([z.object({ dashboardId: idArgument })]),
  openOnWeb: z.tuple([z.object({ dashboardId: idArgument.nullable() })]),
  openLink: z.tuple([z.object({ path: z.string().max(2_000) })]),
}
