/*
 * Zod schemas for the arguments of the calls on a task's comments, reactions, pin and attachments,
 * in parameter order.
 */
import { z } from 'zod'
import { COMMENT_PICTURE_FILE } from '../../../bridge/tasks/task-conversation'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { begunIn } from '../writes/write-arguments'

const body = z.string().min(1)

/**
 * addCommentPicture keeps only `bytes` of its object, so a type claimed beside them goes no
 * further. The null that pinComment allows stands in place of a comment id.
 */
export const CONVERSATION_ARGUMENTS = {
  conversation: z.tuple([id]),
  addComment: z.tuple([id, body, id.nullable(), begunIn]),
  editComment: z.tuple([id, id, body]),
  deleteComment: z.tuple([id, id]),
  react: z.tuple([id, id, z.string().min(1).max(32), z.boolean(), begunIn]),
  pinComment: z.tuple([id, id.nullable()]),
  addCommentPicture: z.tuple([id, z.object({ bytes: z.instanceof(Uint8Array) })]),
  commentPicture: z.tuple([id, z.string().regex(COMMENT_PICTURE_FILE)]),

  attachments: z.tuple([id]),
  attachFile: z.tuple([id]),
  attachLink: z.tuple([id, z.string()]),
  openAttachment: z.tuple([id, id]),
  deleteAttachment: z.tuple([id, id]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
