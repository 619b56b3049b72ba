/*
 * Lets the owner of a call read and change who else may see it, either person by person or for the
 * whole team at once. Each route passes through ownerOnly, and those with a body have it checked
 * by withBody first. Changes go to the call store, and the answer repeats the new value.
 */
import { z } from 'zod'
import type { Person } from '../company/people'
import { type Answer, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { callStore } from './call-store'
import type { RecordedCall } from './create-call-history'

const addBody = z.object({ userIds: z.array(z.string()) })
const removeBody = z.object({ userId: z.string() })
const teamBody = z.object({ sharedWithTeam: z.boolean() })

/** Who else may see a call. Only its owner may read or change that. */
export function sharingRoutes(state: PlatformState): ProductRoute[] {
  const { company } = state
  // Wraps an answer so that it runs only for a call that was found and whose recorder is the very
  // same object as the requesting person. An unknown call gives 404 before ownership is
  // considered.
  const ownerOnly =
    <Request extends ProductRequest>(answer: (call: RecordedCall, request: Request) => Answer) =>
    (request: Request) => {
      const call = callStore(state).named(request)
      if (!call) return refuse(404, 'not_found')
      return call.recorder === request.person ? answer(call, request) : refuse(403, 'not_the_owner')
    }
  // A person with several memberships counts as soon as one of them is in the workspace of the
  // request.
  const colleagues = ({ workspace }: ProductRequest) =>
    company.people.filter((person) => company.membershipsOf(person).some((held) => held.workspace === workspace))
  // Replaces the whole list of ids, so callers pass the complete new list and not just the
  // difference.
  const share = (call: RecordedCall, sharedWith: readonly string[]) => {
    callStore(state).change(call.id, { sharedWith })
    return json({ userIds: sharedWith })
  }
  const members = '/api/desktop/calls/:id/members'

  return [
    {
      method: 'GET',
      path: members,
      answer: ownerOnly(({ sharedWith, sharedWithTeam }, request) =>
        json({
          members: colleagues(request)
            .filter(({ id }) => sharedWith.includes(id))
            .map(personOf),
          sharedWithTeam,
        }),
      ),
    },
    {
      method: 'GET',
      path: `${members}/addable`,
      answer: ownerOnly(({ sharedWith, recorder }, request) =>
        json({
          members: colleagues(request)
            .filter((person) => person !== recorder && !sharedWith.includes(person.id))
            .map(personOf),
        }),
      ),
    },
    {
      method: 'POST',
      path: members,
      answer: withBody(
        addBody,
        ownerOnly((call, request) => {
          const { userIds } = request.body
          const known = colleagues(request).map(({ id }) => id)
          // One unknown id refuses the whole request before anything is stored. An empty list
          // passes and changes nothing.
          if (!userIds.every((id) => known.includes(id))) return refuse(400, 'not_a_member')
          // The set keeps the first of each id in order: a and b, joined by b and c, become a, b,
          // c.
          return share(call, [...new Set([...call.sharedWith, ...userIds])])
        }),
      ),
    },
    {
      method: 'DELETE',
      path: members,
      answer: withBody(
        removeBody,
        ownerOnly((call, { body: { userId } }) => {
          if (!call.sharedWith.includes(userId)) return refuse(400, 'not_a_member')
          return share(
            call,
            call.sharedWith.filter((id) => id !== userId),
          )
        }),
      ),
    },
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id',
      answer: withBody(
        teamBody,
        ownerOnly((call, { body: { sharedWithTeam } }) => {
          callStore(state).change(call.id, { sharedWithTeam })
          return json({ sharedWithTeam })
        }),
      ),
    },
  ]
}

/**
 * Picks the fields by name, so that nothing else a person holds reaches the answer.
 */
function personOf({ id, name, email }: Person) {
  return { userId: id, name, email }
}
