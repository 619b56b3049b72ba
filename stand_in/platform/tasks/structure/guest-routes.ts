/*
 * Lists, invites and removes the guests of one list, all kept in that list's `guests` array. An
 * invitation starts without a user id, and that absence is what marks it as pending in the
 * answers. Reading takes access to the list; inviting and removing take the lead role.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { empty, json, type ProductRequest, type ProductRoute, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { NOT_FOUND, TASKS, withPlace, workspacePeople } from '../task-access'
import type { Guest } from '../task-model'

const INVITATIONS = `${TASKS}/lists/:id/guest-invitations`

/** People from outside the workspace who were invited to a list. The lists of a private space have none. */
export function guestRoutes(state: PlatformState): ProductRoute[] {
  // `isMeant` picks the guest, by invitation or by user. Nothing matching gives NOT_FOUND, so a
  // second removal fails.
  function removeGuest(request: ProductRequest, isMeant: (guest: Guest) => boolean) {
    return withPlace(state, request, { kind: 'list', id: request.params.id, needs: 'lead' }, (list) => {
      if (!list.guests.some(isMeant)) return NOT_FOUND
      // Assigns a new array, so the callback needs the whole `list` and not just its `guests`.
      list.guests = list.guests.filter((guest) => !isMeant(guest))
      return empty(204)
    })
  }

  return [
    {
      method: 'GET',
      path: INVITATIONS,
      answer: (request) =>
        withPlace(state, request, { kind: 'list', id: request.params.id }, ({ folder, guests }) =>
          folder.space.isPrivate ? NOT_FOUND : json({ guests: guests.map(guestJson) }),
        ),
    },
    {
      method: 'POST',
      path: INVITATIONS,
      answer: withBody(z.object({ email: z.email().toLowerCase() }), ({ body: { email }, ...request }) =>
        withPlace(state, request, { kind: 'list', id: request.params.id, needs: 'lead' }, ({ folder, guests }) => {
          if (folder.space.isPrivate) return NOT_FOUND
          // The schema has put `email` in lower case, so this finds a person whose stored address
          // is in lower case too.
          const alreadyMember = workspacePeople(state, request.workspace).some(({ person }) => person.email === email)
          // Inviting the same address again adds nothing and answers just like the first time.
          const isNew = !alreadyMember && !guests.some((guest) => guest.email === email)
          if (isNew) guests.push({ id: randomUUID(), email, userId: null, name: null })
          return json({ alreadyMember })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${INVITATIONS}/:invitationId`,
      answer: (request) => removeGuest(request, ({ id }) => id === request.params.invitationId),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/lists/:id/guest-members/:userId`,
      // Finds accepted guests only, as a pending one has null here and the parameter is a string.
      answer: (request) => removeGuest(request, ({ userId }) => userId === request.params.userId),
    },
  ]
}

function guestJson({ name, ...guest }: Guest) {
  // The status isn't stored; it follows from the user id.
  return { ...guest, displayName: name, status: guest.userId === null ? 'pending' : 'accepted' }
}
