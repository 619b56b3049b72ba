/*
 * Zod schemas for the arguments of the task calls on lists, links, followers, repeats and shares,
 * keyed by method name, each tuple in the order of that method's parameters.
 */
import { z } from 'zod'
import { LINK_KINDS, LIST_MEMBERSHIPS_MAX } from '../../../bridge/tasks/task-connections'
import { repeatRuleSchema } from '../../../bridge/tasks/task-detail'
import { type ArgumentSchemas, idArgument as id } from '../../backend/argument-schemas'
import { begunIn } from '../writes/write-arguments'

/**
 * The first form that parses wins and z.object drops other keys, so a change with both a user id
 * and an email keeps only the user id.
 */
const shareChange = z.union([
  z.object({ sharedWithUserId: id }),
  z.object({ sharedWithEmail: z.string().min(1).max(320) }),
  z.object({ sharedWithListId: id }),
])

export const CONNECTION_ARGUMENTS = {
  taskLists: z.tuple([id]),
  listPicker: z.tuple([id]),
  addToList: z.tuple([id, id]),
  removeFromList: z.tuple([id, id]),
  listMemberships: z.tuple([id.array().min(1).max(LIST_MEMBERSHIPS_MAX)]),
  links: z.tuple([id]),
  addLink: z.tuple([id, id, z.enum(LINK_KINDS)]),
  removeLink: z.tuple([id, id]),
  followers: z.tuple([id]),
  follow: z.tuple([id, id]),
  unfollow: z.tuple([id, id]),

  setRepeat: z.tuple([id, repeatRuleSchema.nullable(), begunIn]),
  shares: z.tuple([id]),
  share: z.tuple([id, shareChange, begunIn]),
  unshare: z.tuple([id, id, begunIn]),
} satisfies Partial<ArgumentSchemas<'tasks'>>
