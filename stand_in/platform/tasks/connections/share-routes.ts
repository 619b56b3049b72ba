/*
 * Keeps a task's repeat rule and its shares, both of them in the task's extras. A share names one
 * target: a person, an email address or a list. Adding or removing one answers whether the task is
 * now publicly readable, worked out afresh from the shares that are left, so there is no separate
 * flag to keep in step. Reading needs only read access to the task; the other routes need the
 * right to change it.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { repeatRuleSchema } from '../../../../src/bridge/tasks/task-detail'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import type { Share, TaskExtras } from '../conversation/extras-model'
import { withExtras } from '../conversation/task-extras'
import { findPlace, TASKS, workspacePeople } from '../task-access'

const SHARES = `${TASKS}/:id/shares`

/**
 * The first form that fits wins, and zod strips the keys it doesn't name, so a share has exactly
 * one target even if the body sends two. With both a user and an email, only the user is kept.
 * Addresses are lowercased here, which lets a plain comparison find duplicates.
 */
const shareSchema = z.union([
  z.object({ sharedWithUserId: z.string() }),
  z.object({ sharedWithEmail: z.string().toLowerCase() }),
  z.object({ sharedWithListId: z.string() }),
])

/**
 * Relies on a share having one target, and gives that one whichever field it is in.
 */
const targetOf = (share: Omit<Share, 'id'>) => share.sharedWithUserId ?? share.sharedWithEmail ?? share.sharedWithListId

/** Somebody without an account reads the task through its public link, so an address turns that on. */
const shared = ({ shares }: TaskExtras) => json({ isPublicReadable: shares.some((share) => share.sharedWithEmail) })

/** A task's repeat rule and its shares. A rule shows on the calendar but creates no tasks, and a share opens no list. */
export function shareRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'PUT',
      path: `${TASKS}/:id/recurrence`,
      answer: withBody(z.object({ recurrenceRule: repeatRuleSchema.nullable() }), (request) =>
        withExtras(state, request, 'change', (extras) => {
          // Null takes the rule away.
          extras.repeat = request.body.recurrenceRule
          return json(request.body)
        }),
      ),
    },
    {
      method: 'GET',
      path: SHARES,
      answer: (request) =>
        withExtras(state, request, 'read', ({ shares }) => {
          // Only a share with a person gets a name. For an address or a list the id is undefined,
          // nobody matches, and displayName is undefined.
          const nameOf = (userId?: string) => state.company.people.find(({ id }) => id === userId)?.name
          return json({ shares: shares.map((share) => ({ ...share, displayName: nameOf(share.sharedWithUserId) })) })
        }),
    },
    {
      method: 'POST',
      path: SHARES,
      answer: withBody(shareSchema, (request) =>
        withExtras(state, request, 'change', (extras, _, store) => {
          const share: Share = { ...request.body, id: randomUUID() }
          const { sharedWithUserId: userId, sharedWithEmail: email, sharedWithListId: listId } = share
          const people = workspacePeople(state, request.workspace)
          // Of the three checks at most one applies, as only one target is set. They all come
          // before the push, so a refused share leaves nothing behind.
          if (userId && !people.some(({ person }) => person.id === userId)) return refuse(400, 'invalid_user')
          if (email && !z.email().safeParse(email).success) return refuse(400, 'invalid_email')
          if (listId && !findPlace(store, 'list', listId)) return refuse(400, 'invalid_list')
          if (extras.shares.some((other) => targetOf(other) === targetOf(share))) return refuse(409, 'already_shared')
          extras.shares.push(share)
          return shared(extras)
        }),
      ),
    },
    {
      method: 'DELETE',
      path: SHARES,
      answer: withBody(z.object({ shareId: z.string() }), (request) =>
        withExtras(state, request, 'change', (extras) => {
          const index = extras.shares.findIndex(({ id }) => id === request.body.shareId)
          if (index < 0) return refuse(404, 'share_not_found')
          extras.shares.splice(index, 1)
          // Removing the last share with an address turns isPublicReadable back to false.
          return shared(extras)
        }),
      ),
    },
  ]
}
