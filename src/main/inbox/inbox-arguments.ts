/*
 * Sets one zod schema for the argument list of each inbox call, keyed by the call's name. Each
 * entry is a tuple, so the number and order of arguments are checked along with their contents.
 * The limits on answers and the names of the views come from the bridge and are not repeated here.
 */
import { z } from 'zod'
import { INBOX_ANSWER_MAX_LENGTH, INBOX_HELD_ANSWER_MAX } from '../../bridge/inbox/inbox-answers'
import { MY_WORK_GLANCE_KEYS, MY_WORK_VIEWS } from '../../bridge/inbox/my-work'
import { type ArgumentSchemas, idArgument } from '../backend/argument-schemas'

/**
 * Null is accepted but a missing key is not, so a `message` must name all its fields.
 */
const shortText = z.string().max(10_000).nullable()
const message = z.object({ to: shortText, subject: shortText, when: shortText, body: z.string().max(1_000_000) })
const oneId = z.tuple([idArgument])

export const INBOX_ARGUMENTS: ArgumentSchemas<'inbox'> = {
  list: z.tuple([
    z.object({ status: z.enum(['pending', 'completed']).optional(), cursor: z.string().max(2_000).nullish() }),
  ]),
  approve: z.tuple([idArgument, message.nullable().optional()]),
  reject: oneId,
  markMentionRead: oneId,
  answerQuestion: z.tuple([
    z.object({ questionId: idArgument, answer: z.string().min(1).max(INBOX_ANSWER_MAX_LENGTH) }),
  ]),
  holdAnswer: z.tuple([z.object({ questionId: idArgument, answer: z.string().max(INBOX_HELD_ANSWER_MAX).nullable() })]),
  markTaskDone: oneId,
  reopenTask: oneId,
  myWork: z.tuple([z.object({ view: z.enum(MY_WORK_VIEWS), filter: z.enum(MY_WORK_GLANCE_KEYS).nullable() })]),
}
