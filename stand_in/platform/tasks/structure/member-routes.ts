/*
 * Serves the same member routes for each kind of place, built from one function with `kind` filled
 * in. The state behind them is the place's `members` map from user id to role, which holds the
 * people added to that very place. Both changing and removing a member run through `changeMember`,
 * so they share its refusals.
 */
import { z } from 'zod'
import { PLACE_KINDS, type PlaceKind, TASK_ROLES, type TaskRole } from '../../../../src/bridge/tasks/space-tree'
import type { Person } from '../../company/people'
import { json, type ProductRequest, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { NOT_FOUND, TASKS, withPlace, workspacePeople } from '../task-access'

const role = z.enum(TASK_ROLES)
/**
 * Either field can name the person. With neither, nobody matches and the answer is
 * 'user_not_found'.
 */
const addBody = z.object({ userId: z.string().optional(), email: z.string().optional(), role })

/** Who was added to a space, folder or list. Only a lead changes that, and never for themselves. */
export function memberRoutes(state: PlatformState): ProductRoute[] {
  return PLACE_KINDS.flatMap((kind) => routesOf(state, kind))
}

function routesOf(state: PlatformState, kind: PlaceKind): ProductRoute[] {
  const path = `${TASKS}/${kind}s/:id/members`
  // Worked out anew for each request, so it follows the workspace's current people.
  const peopleOf = (request: ProductRequest) => workspacePeople(state, request.workspace).map(({ person }) => person)

  /** `next` null removes the member. */
  function changeMember(request: ProductRequest, next: TaskRole | null) {
    const { id, userId = '' } = request.params
    return withPlace(state, request, { kind, id, needs: 'lead' }, ({ members }) => {
      if (!members.has(userId)) return NOT_FOUND
      // If A is the one lead of a space, making A a member or removing A is refused, while setting
      // A to lead again passes this check. With two leads, either can go.
      const leads = [...members.keys()].filter((member) => members.get(member) === 'lead')
      // A folder or list may do without one, because the space's leads lead it too.
      if (kind === 'space' && next !== 'lead' && leads.length === 1 && leads[0] === userId)
        return refuse(409, 'last_lead')
      // Comes after the check above, so a space's only lead who tries to step down hears
      // 'last_lead'.
      if (userId === request.person.id) return refuse(409, 'not_self')
      if (next) members.set(userId, next)
      else members.delete(userId)
      return json({ userId, role: next })
    })
  }

  return [
    {
      method: 'GET',
      path,
      answer: (request) =>
        withPlace(state, request, { kind, id: request.params.id }, ({ members }) => {
          // Goes through the workspace's people, so an id in `members` that belongs to none of
          // them doesn't show up.
          const added = peopleOf(request).filter(({ id }) => members.has(id))
          return json({ members: added.map((person) => ({ ...personJson(person), role: members.get(person.id) })) })
        }),
    },
    {
      method: 'GET',
      path: `${path}/addable`,
      answer: (request) =>
        withPlace(state, request, { kind, id: request.params.id }, ({ members }) => {
          // The caller is left out because adding oneself is refused below.
          const others = peopleOf(request).filter(({ id }) => !members.has(id) && id !== request.person.id)
          return json({ members: others.map(personJson) })
        }),
    },
    {
      method: 'POST',
      path,
      answer: withBody(addBody, ({ body, ...request }) =>
        withPlace(state, request, { kind, id: request.params.id, needs: 'lead' }, ({ members }) => {
          // If id and email point to two people, the one who comes first in the workspace wins.
          const person = peopleOf(request).find(
            ({ id, email }) => id === body.userId || email === body.email?.toLowerCase(),
          )
          if (!person) return refuse(404, 'user_not_found')
          // Adding doesn't overwrite a role; changing one goes through PATCH.
          if (members.has(person.id)) return refuse(409, 'already_member')
          // Compares objects, so it relies on `request.person` being the very object that
          // `workspacePeople` returns.
          if (person === request.person) return refuse(409, 'not_self')
          members.set(person.id, body.role)
          return json({ userId: person.id, role: body.role }, 201)
        }),
      ),
    },
    {
      method: 'PATCH',
      path: `${path}/:userId`,
      answer: withBody(z.object({ role }), (request) => changeMember(request, request.body.role)),
    },
    { method: 'DELETE', path: `${path}/:userId`, answer: (request) => changeMember(request, null) },
  ]
}

function personJson({ id, name, email }: Person) {
  return { userId: id, displayName: name, email }
}
