/*
 * Lists a thread's people and agents, and lets its owner add colleagues. The handlers run inside
 * withThread, so someone outside the thread gets a 404, and a member who isn't the owner gets a
 * 403 when adding. Ownership isn't stored anywhere but in the order of the members: the first one
 * is the owner.
 */
import { z } from 'zod'
import { empty, json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { withThread } from './chat-store'
import type { ChatThread } from './chat-thread'

const MEMBERS = '/api/desktop/chat/threads/:id/members'

const ownerOnly = () => refuse(403, 'forbidden', { message: 'Only the person who started this chat can add people.' })

export function memberRoutes(state: PlatformState): ProductRoute[] {
  const { company } = state

  // Pairs people with their role in the thread's workspace. Someone without a membership there
  // becomes an empty array, which flatMap drops.
  function colleaguesOf({ workspace }: ChatThread) {
    return company.people.flatMap((person) => {
      const membership = company.membershipsOf(person).find((found) => found.workspace === workspace)
      return membership ? { person, role: membership.role } : []
    })
  }

  return [
    {
      method: 'GET',
      path: MEMBERS,
      answer: withThread(state, ({ members, lead, otherAgents }) =>
        json({
          members: members.map(({ id, name }, index) => ({
            userId: id,
            displayName: name,
            role: index === 0 ? 'owner' : 'member',
          })),
          agents: [lead, ...otherAgents].map(({ id, name }) => ({ id, name, alwaysOn: id === lead.id })),
        }),
      ),
    },
    {
      method: 'GET',
      path: `${MEMBERS}/addable`,
      answer: withThread(state, (thread, request) => {
        // Compares the objects and not their ids, so the members have to be the same person
        // objects that requests carry.
        if (thread.members[0] !== request.person) return ownerOnly()
        const members = colleaguesOf(thread)
          .filter(({ person }) => !thread.members.includes(person))
          .map(({ person }) => ({ userId: person.id, displayName: person.name, email: person.email }))
        return json({ members })
      }),
    },
    {
      method: 'POST',
      path: MEMBERS,
      answer: withBody(
        z.object({ userId: z.string() }),
        withThread(state, (thread, request) => {
          if (thread.members[0] !== request.person) return ownerOnly()
          const colleague = colleaguesOf(thread).find(({ person }) => person.id === request.body.userId)
          if (!colleague) return refuse(403, 'forbidden', { userMessage: 'They aren’t in this workspace.' })
          if (colleague.role === 'guest') return refuse(403, 'forbidden', { userMessage: 'Guests can’t join chats.' })
          // Adding someone twice changes nothing and still answers 204. New people go to the end,
          // because the first place marks the owner.
          if (!thread.members.includes(colleague.person)) thread.members.push(colleague.person)
          return empty(204)
        }),
      ),
    },
  ]
}
