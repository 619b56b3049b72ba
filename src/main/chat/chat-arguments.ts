/*
 * Describes the arguments that each chat method accepts, as one tuple per method in the order of
 * its parameters. The small schemas at the top are shared between the tuples, so a limit changed
 * there holds for each method that uses it. The closing satisfies ties the table to the 'chat'
 * part of the contract at compile time.
 */
import { z } from 'zod'
import { ASK_QUESTION_MAX_LENGTH } from '../../bridge/answers/stream-piece'
import {
  isAttachableMimeType,
  MAX_ATTACHMENT_BYTES,
  MAX_ATTACHMENTS_PER_MESSAGE,
  resolveAttachmentMimeType,
} from '../../bridge/chat/attachments'
import { cardAnswerSchema } from '../../bridge/chat/card-answer'
import { CHAT_MAX_OTHER_AGENTS } from '../../bridge/chat/chat-thread'
import { MAX_DICTATION_BYTES } from '../../bridge/chat/dictation-limits'
import { REJECT_REASON_MAX_LENGTH } from '../../bridge/chat/proposal-action'
import { type ArgumentSchemas, idArgument as id } from '../backend/argument-schemas'
import { approvalSchema, proposalEditSchema } from './actions/action-requests'

/** It becomes a segment of a path, where "." and ".." would name another route even when encoded. */
const pathId = id.regex(/[^.]/)
/**
 * A thread id needs one character other than a dot: '..' fails and 'a.b' passes.
 */
const threadId = pathId
/**
 * Not used by start, which has to accept an empty text when files come with it.
 */
const message = z.string().min(1).max(ASK_QUESTION_MAX_LENGTH)
/**
 * The type is worked out from the name and the declared type together, so that check sits on the
 * whole object. An empty file is refused.
 */
const file = z
  .object({
    fileName: z.string().min(1).max(1_000),
    mimeType: z.string().max(100),
    bytes: z.instanceof(Uint8Array).refine(({ byteLength }) => byteLength > 0 && byteLength <= MAX_ATTACHMENT_BYTES),
  })
  .refine(({ fileName, mimeType }) => isAttachableMimeType(resolveAttachmentMimeType(fileName, mimeType)))
const workspaceId = z.string().max(200)
const startOptions = z.object({
  agentId: id.optional(),
  modelId: id.optional(),
  workspaceId: workspaceId.optional(),
  files: file.array().max(MAX_ATTACHMENTS_PER_MESSAGE).optional(),
})
/**
 * Only the upper size is checked, so a clip of zero bytes passes. The duration may be null but not
 * negative.
 */
const clip = z.object({
  audio: z.instanceof(Uint8Array).refine(({ byteLength }) => byteLength <= MAX_DICTATION_BYTES),
  mimeType: z.string().max(100),
  durationMs: z.number().nonnegative().nullable(),
})

/**
 * For start, an empty text passes only with at least one file; an empty list of files has length 0
 * and fails like a missing one. Optional entries stand last because a tuple is read by position.
 * Where null is allowed it must be passed explicitly.
 */
export const CHAT_ARGUMENTS = {
  start: z
    .tuple([threadId.nullable(), id, z.string().max(ASK_QUESTION_MAX_LENGTH), startOptions.optional()])
    .refine(([, , text, options]) => text !== '' || Boolean(options?.files?.length)),
  answerCard: z.tuple([threadId, id, message, cardAnswerSchema]),
  handOff: z.tuple([threadId.nullable(), id, message, id, workspaceId.optional()]),
  cancel: z.tuple([id]),

  getThread: z.tuple([threadId]),
  createThread: z.tuple([
    id.nullable(),
    id.array().max(CHAT_MAX_OTHER_AGENTS).optional(),
    id.nullish(),
    workspaceId.optional(),
  ]),
  renameThread: z.tuple([threadId, z.string().max(1_000)]),
  deleteThread: z.tuple([threadId]),

  listAssignees: z.tuple([threadId]),
  chooseDecksFolder: z.tuple([threadId, id, z.string().min(1).max(256)]),
  readAction: z.tuple([threadId, id]),
  approveAction: z.tuple([threadId, id, approvalSchema]),
  rejectAction: z.tuple([threadId, id, z.string().max(REJECT_REASON_MAX_LENGTH).nullable()]),
  editAction: z.tuple([threadId, id, z.int(), proposalEditSchema]),

  listMembers: z.tuple([threadId]),
  listAddable: z.tuple([threadId]),
  addMember: z.tuple([threadId, id]),

  getModel: z.tuple([threadId.nullable()]),
  setModel: z.tuple([threadId, id.nullable()]),
  transcribe: z.tuple([clip]),
  previewAttachment: z.tuple([threadId, pathId]),
  openAttachment: z.tuple([threadId, pathId]),
  slackPhoto: z.tuple([id]),
  slackPeople: z.tuple([id.nullable()]),
  slackChannels: z.tuple([id.nullable()]),
  linkPreview: z.tuple([z.url({ protocol: /^https$/ })]),
} satisfies ArgumentSchemas<'chat'>
