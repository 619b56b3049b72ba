import type { Company } from '../company/create-company'
import type { Person } from '../company/people'
import { type Answer, json, type ProductRoute, refuse } from '../route'
import type { CallStore } from './call-store'
import type { RecordedCall } from './create-call-history'

type PlatformRequest = Parameters<ProductRoute['answer']>[0]

/** Who else may see a call. Only its owner is told. */
export function sharingRoutes(book: CallStore, company: Company): ProductRoute[] {
  const owners =
    (answer: (call: RecordedCall, asked: PlatformRequest) => Answer): ProductRoute['answer'] =>
    (asked) => {
      const call = book.find(asked.params.id)
      if (!call) return refuse(404, 'not_found')
      return call.recorder === asked.person ? answer(call, asked) : refuse(403, 'not_the_owner')
    }
  const colleagues = ({ workspace }: PlatformRequest) =>
    company.people.filter((person) => company.membershipsOf(person).some((held) => held.workspace === workspace))
  const share = (call: RecordedCall, sharedWith: readonly string[]) => {
    book.change(call.id, { sharedWith })
    return json({ userIds: sharedWith })
  }
  const members = '/api/desktop/calls/:id/members'

  return [
    {
      method: 'GET',
      path: members,
      answer: owners(({ sharedWith, sharedWithTeam }, asked) =>
        json({
          members: colleagues(asked)
            .filter(({ id }) => sharedWith.includes(id))
            .map(personOf),
          sharedWithTeam,
        }),
      ),
    },
    {
      method: 'GET',
      path: `${members}/addable`,
      answer: owners(({ sharedWith, recorder }, asked) =>
        json({
          members: colleagues(asked)
            .filter((person) => person !== recorder && !sharedWith.includes(person.id))
            .map(personOf),
        }),
      ),
    },
    {
      method: 'POST',
      path: members,
      answer: owners((call, asked) => {
        const { userIds } = Object(asked.body)
        const known = colleagues(asked).map(({ id }) => id)
        if (!Array.isArray(userIds) || !userIds.every((id) => known.includes(id))) return refuse(400, 'not_a_member')
        return share(call, [...new Set([...call.sharedWith, ...userIds])])
      }),
    },
    {
      method: 'DELETE',
      path: members,
      answer: owners((call, { body }) => {
        const { userId } = Object(body)
        if (!call.sharedWith.includes(userId)) return refuse(400, 'not_a_member')
        return share(
          call,
          call.sharedWith.filter((id) => id !== userId),
        )
      }),
    },
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id',
      answer: owners((call, { body }) => {
        const sharedWithTeam = Object(body).sharedWithTeam === true
        book.change(call.id, { sharedWithTeam })
        return json({ sharedWithTeam })
      }),
    },
  ]
}

function personOf({ id, name, email }: Person) {
  return { userId: id, name, email }
}
