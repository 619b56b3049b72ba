/*
 * Gives one zod tuple per call for the arguments that the brief calls of the `tasks` service take.
 * Kinds, asks and actions must come from the shared lists, while text passes as any string or
 * null.
 */
import { z } from 'zod'
import { BRIEF_ACTIONS, MENTION_ASKS } from '../../../bridge/tasks/brief'
import { keepRequestSchema } from '../../../bridge/tasks/kept-brief'
import { PLACE_KINDS } from '../../../bridge/tasks/space-tree'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'

/**
 * `workspaceId` is optional: without it, `createTaskBriefs` uses its requests unbound.
 */
const place = z.object({ kind: z.enum(PLACE_KINDS), placeId: id, workspaceId: id.optional() })
/** The service checks what these texts hold, because that depends on the action. */
const text = z.string().nullable()

export const BRIEF_ARGUMENTS = {
  brief: z.tuple([place]),
  briefRequest: z.tuple([place.extend({ action: z.enum(BRIEF_ACTIONS), revisionId: id.nullable(), body: text })]),
  briefMention: z.tuple([z.object({ ask: z.enum(MENTION_ASKS), query: text, body: text })]),
  keepBrief: z.tuple([keepRequestSchema]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
