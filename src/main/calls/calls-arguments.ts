/*
 * Holds the schemas for what the methods of the calls services accept, one tuple for each method
 * with its arguments in order. Each table is checked against the type of its service by satisfies,
 * which keeps the exact type of each schema. They judge form, such as ids, ranges and missing
 * values, and not whether a call or a tag exists.
 */
import { z } from 'zod'
import { ASK_QUESTION_MAX_LENGTH } from '../../bridge/answers/stream-piece'
import { analyzerFilters } from '../../bridge/calls/call-analyzer'
import { pauseStart } from '../../bridge/calls/call-record'
import { olderCursor } from '../../bridge/calls/call-tags'
import { type ArgumentSchemas, idArgument as id } from '../backend/argument-schemas'

const filter = z.string().nullish()
/**
 * Only tab is limited to fixed values. The filters take any string, null or nothing.
 */
const listQuery = z.object({
  tab: z.enum(['my', 'team']).optional(),
  capture: filter,
  month: filter,
  tag: filter,
  client: filter,
  cursor: filter,
})

/**
 * Null and a missing argument differ: setClient takes null in place of a client id, but refuses a
 * call without a second argument. addMembers needs 1 to 1,000 ids, so an empty list is refused.
 */
export const CALLS_ARGUMENTS = {
  list: z.tuple([listQuery.optional()]),
  get: z.tuple([id]),
  getMediaUrl: z.tuple([id]),
  deleteCall: z.tuple([id]),

  recordCall: z.tuple([z.object({ meetingUrl: z.string(), title: z.string().optional() })]),
  recordCallTitle: z.tuple([z.string()]),
  botLive: z.tuple([id, z.number().nullable()]),
  pauseBot: z.tuple([id]),
  resumeBot: z.tuple([id, pauseStart]),
  stopBot: z.tuple([id]),

  approveItem: z.tuple([id]),
  rejectItem: z.tuple([id]),
  pushTodos: z.tuple([id, id]),

  setTag: z.tuple([id, id.nullable(), z.string().optional()]),
  setClient: z.tuple([id, id.nullable()]),

  members: z.tuple([id]),
  addableMembers: z.tuple([id]),
  addMembers: z.tuple([id, id.array().min(1).max(1_000)]),
  removeMember: z.tuple([id, id]),
  setSharedWithTeam: z.tuple([id, z.boolean()]),
} satisfies ArgumentSchemas<'calls'>

/** Empty and overlong texts pass: the platform refuses them with a reason, while a throw would leave the outcome open. */
const typedText = z.string()
/**
 * Spread into both create and update, so a change here reaches both.
 */
const tagDraft = { name: typedText, description: typedText }
const callInPlaylist = z.object({ playlistId: id, callId: id })

export const CALL_TAGS_ARGUMENTS = {
  create: z.tuple([z.object({ ...tagDraft, alsoLookAtOlderCalls: z.boolean() })]),
  update: z.tuple([z.object({ ...tagDraft, tagId: id })]),
  remove: z.tuple([id]),
  tagOlderCalls: z.tuple([z.object({ after: olderCursor.nullable() })]),
} satisfies ArgumentSchemas<'callTags'>

/**
 * An empty itemIds list passes, and so do repeated ids.
 */
export const PLAYLISTS_ARGUMENTS = {
  create: z.tuple([z.object({ name: typedText, callId: id.optional() })]),
  get: z.tuple([id]),
  rename: z.tuple([z.object({ playlistId: id, name: typedText })]),
  remove: z.tuple([id]),
  setOrder: z.tuple([z.object({ playlistId: id, itemIds: id.array() })]),
  addCall: z.tuple([callInPlaylist]),
  removeCall: z.tuple([callInPlaylist]),
} satisfies ArgumentSchemas<'playlists'>

export const CALL_ANALYZER_ARGUMENTS = {
  get: z.tuple([z.object({ viewId: id, filters: analyzerFilters })]),
} satisfies ArgumentSchemas<'callAnalyzer'>

/**
 * Unlike the typed texts above, an empty or overlong question is refused here. Length counts
 * UTF-16 units, so one emoji may count as two.
 */
export const ASK_ARGUMENTS = {
  getThread: z.tuple([id]),
  start: z.tuple([id, id, z.string().min(1).max(ASK_QUESTION_MAX_LENGTH)]),
  cancel: z.tuple([id]),
} satisfies ArgumentSchemas<'ask'>
