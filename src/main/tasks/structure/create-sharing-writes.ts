/*
 * Reads and changes who may use a space, folder or list, and manages the guests of a list. Member
 * changes all run through `changeMember`, which sends the request, logs success and reduces the
 * reply to a bare `ok`. Guest changes send their own requests, because an invitation and a guest
 * who has joined live under different paths. Replies are reshaped inside the schemas, so the
 * readers return them without further steps. Refusals are mapped according to what the call can
 * run into.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import type { PlaceTarget, ShareGuest, ShareMember, SharePerson, TaskRole } from '../../../bridge/tasks/space-tree'
import type { ApiRequest } from '../../backend/api/api-answer'
import { askFields, askRoute } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import type { Log } from '../../backend/logger'
import { textOrNull } from '../records/task-replies'
import { pathOf } from '../tasks-path'
import { conflicts, structureRefused } from './structure-refused'

export const SHARING_CHANGING_ROUTES = ['tasks-member-change', 'tasks-guest-change'] as const

const OK = { status: 'ok' } as const

const personSchema = z.object({ userId: z.string(), displayName: textOrNull, email: textOrNull, role: textOrNull })
/**
 * `toPerson` leaves the role out, so it is put back here for members. People who could be added
 * come without one.
 */
const membersSchema = z.object({ members: readableList(personSchema) }).transform(({ members }) => ({
  members: members.map((sent): ShareMember => ({ ...toPerson(sent), role: sent.role })),
}))
const addableSchema = z
  .object({ members: readableList(personSchema) })
  .transform(({ members }) => ({ people: members.map(toPerson) }))

/**
 * Only the exact text `pending` counts as pending. Any other status, even an unknown one, is shown
 * as not pending.
 */
const guestSchema = z
  .object({ id: z.string(), email: z.string(), userId: textOrNull, displayName: textOrNull, status: z.string() })
  .transform(
    ({ displayName, status, ...guest }): ShareGuest => ({ ...guest, name: displayName, pending: status === 'pending' }),
  )

/** Who has access to a space, folder or list, and the guests of a list. */
export function createSharingWrites({ requests, log }: { readonly requests: Requests; readonly log: Log }) {
  const refused = structureRefused(requests)
  // Each key is a code from the server, and its value is the status that the caller gets. Only the
  // member changes use this mapping.
  const memberRefused = structureRefused(
    requests,
    conflicts({ last_lead: 'last-lead', not_self: 'not-self', already_member: 'already-member' }),
  )
  // Here a 404 with the code `not_found` means that guests are switched off, not that the list is
  // gone. Null leaves any other refusal to the general handling.
  const guestsRefused = structureRefused(requests, ({ status, code }) =>
    status === 404 && code === 'not_found' ? { status: 'off' } : null,
  )
  const listPath = (id: string, ...segments: string[]) => pathOf({ kind: 'list', id }, ...segments)

  // The reply has to be an object, but nothing in it is used. Callers must read the members again
  // to see the result.
  async function changeMember(request: ApiRequest, event: string) {
    const route = 'tasks-member-change'
    const answer = await askRoute(requests, { route, request, reply: z.object({}), refused: memberRefused })
    if (answer.status !== 'ok') return answer
    log.info(event)
    return OK
  }

  return {
    members(scope: PlaceTarget) {
      const request = { method: 'GET', path: pathOf(scope, 'members') } as const
      return askFields(requests, { route: 'tasks-members', request, reply: membersSchema, refused })
    },
    // Shares the route name of `members` and differs in path and reply: the people come back as
    // `people`, not `members`.
    addable(scope: PlaceTarget<'folder' | 'list'>) {
      const request = { method: 'GET', path: pathOf(scope, 'members', 'addable') } as const
      return askFields(requests, { route: 'tasks-members', request, reply: addableSchema, refused })
    },
    // `who` is spread into the body, which then holds either `userId` or `email` beside the role.
    addMember: (scope: PlaceTarget, who: { readonly userId: string } | { readonly email: string }, role: TaskRole) =>
      changeMember({ method: 'POST', path: pathOf(scope, 'members'), body: { ...who, role } }, 'tasks.member_added'),
    setMemberRole(scope: PlaceTarget, userId: string, role: TaskRole) {
      const path = pathOf(scope, 'members', userId)
      return changeMember({ method: 'PATCH', path, body: { role } }, 'tasks.member_role_changed')
    },
    removeMember: (scope: PlaceTarget, userId: string) =>
      changeMember({ method: 'DELETE', path: pathOf(scope, 'members', userId) }, 'tasks.member_removed'),

    listGuests: (listId: string) =>
      askFields(requests, {
        route: 'tasks-guests',
        request: { method: 'GET', path: listPath(listId, 'guest-invitations') },
        reply: z.object({ guests: readableList(guestSchema) }),
        refused: guestsRefused,
      }),
    async inviteGuest(listId: string, email: string) {
      const answer = await askRoute(requests, {
        route: 'tasks-guest-change',
        request: { method: 'POST', path: listPath(listId, 'guest-invitations'), body: { email } },
        reply: z.object({ alreadyMember: z.boolean().default(false) }),
        refused,
      })
      if (answer.status !== 'ok') return answer
      // A successful call can still mean that nobody was invited. The flag turns that case into
      // `already-member`, and counts as false if the server omits it.
      const { alreadyMember } = answer.reply
      // The log gets the flag but not the email address.
      log.info('tasks.guest_invited', { alreadyMember })
      return alreadyMember ? ({ status: 'already-member' } as const) : OK
    },
    async removeGuest(listId: string, guest: { readonly invitationId: string } | { readonly userId: string }) {
      // This one test picks both the path and the logged event, so cancelling an invitation and
      // removing a guest can't be mixed up.
      const isInvitation = 'invitationId' in guest
      const path = isInvitation
        ? listPath(listId, 'guest-invitations', guest.invitationId)
        : listPath(listId, 'guest-members', guest.userId)
      const request = { method: 'DELETE', path } as const
      // The content of the reply doesn't matter here, so its schema accepts anything.
      const answer = await askRoute(requests, { route: 'tasks-guest-change', request, reply: z.unknown(), refused })
      if (answer.status !== 'ok') return answer
      log.info(isInvitation ? 'tasks.guest_invitation_cancelled' : 'tasks.guest_removed')
      return OK
    },
  }
}

function toPerson({ userId, displayName, email }: z.infer<typeof personSchema>): SharePerson {
  // `||` rather than `??` lets a blank display name fall through to the email: '  ' trims to an
  // empty text, which `??` would keep. With neither, the name is empty.
  return { userId, name: displayName?.trim() || (email ?? ''), email }
}
