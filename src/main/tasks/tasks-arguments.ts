/*
 * Joins the argument schemas of the service's parts into one table, keyed by operation, and adds
 * the operations that concern the web version and automation. If two parts used the same key, the
 * later spread would win silently.
 */
import { z } from 'zod'
import { PLACE_KINDS } from '../../bridge/tasks/space-tree'
import { type ArgumentSchemas, CHECKED_BY_SERVICE, idArgument as id } from '../backend/argument-schemas'
import { BRIEF_ARGUMENTS } from './briefs/brief-arguments'
import { CONNECTION_ARGUMENTS } from './connections/connection-arguments'
import { CONVERSATION_ARGUMENTS } from './conversation/conversation-arguments'
import { DETAIL_ARGUMENTS } from './detail/detail-arguments'
import { SAVED_ARGUMENTS } from './saved/saved-arguments'
import { STRUCTURE_ARGUMENTS } from './structure/structure-arguments'
import { VIEW_ARGUMENTS } from './views/view-arguments'
import { WRITE_ARGUMENTS } from './writes/write-arguments'

/**
 * `kind` picks the shape: a task needs its own id, while a place needs a view and may leave folder
 * and list null.
 */
const webTarget = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('task'), spaceId: id, listId: id.nullable(), taskId: id }),
  z.object({
    kind: z.enum(PLACE_KINDS),
    spaceId: id,
    folderId: id.nullable(),
    listId: id.nullable(),
    view: z.string().regex(/^[a-z]+$/), // It goes into the address as it is.
  }),
])

/**
 * Without `Partial`, an operation that has no entry fails to compile. The strict objects in
 * `canAutomate` refuse an argument with two ids instead of stripping one.
 */
export const TASKS_ARGUMENTS = {
  ...STRUCTURE_ARGUMENTS,
  ...VIEW_ARGUMENTS,
  ...SAVED_ARGUMENTS,
  ...WRITE_ARGUMENTS,
  ...DETAIL_ARGUMENTS,
  ...CONNECTION_ARGUMENTS,
  ...CONVERSATION_ARGUMENTS,
  ...BRIEF_ARGUMENTS,

  webRequest: CHECKED_BY_SERVICE,
  canAutomate: z.tuple([
    z.union([z.strictObject({ listId: id }), z.strictObject({ folderId: id }), z.strictObject({ spaceId: id })]),
  ]),

  webLink: z.tuple([webTarget]),
  openOnWeb: z.tuple([webTarget]),
} satisfies ArgumentSchemas<'tasks'>
