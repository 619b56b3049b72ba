import type { Company } from '../company/create-company'
import { json, type ProductRoute, refuse } from '../route'
import type { CallStore } from './call-store'
import { CALL_TAGS } from './create-call-history'

/** A call's tag, its client and its end. */
export function organizingRoutes(book: CallStore, company: Company): ProductRoute[] {
  return [
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id/tag',
      answer({ params, body }) {
        const call = book.find(params.id)
        const { tagId } = Object(body)
        const tag = Object.values(CALL_TAGS).find(({ id }) => id === tagId) ?? null
        if (!call || (tagId !== null && !tag)) return refuse(404, 'not_found')
        book.change(call.id, { tag, tagSource: 'person' })
        return json({ tagId, name: tag?.name ?? null, source: 'person' })
      },
    },
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id/client',
      answer({ params, body }) {
        const call = book.find(params.id)
        const { agencyClientId } = Object(body)
        const client = company.clients.find(({ id }) => id === agencyClientId) ?? null
        if (!call || (agencyClientId !== null && !client)) return refuse(404, 'not_found')
        book.change(call.id, { client, clientProposed: false })
        return json({ agencyClientId, agencyClientSource: client && 'person' })
      },
    },
    {
      method: 'GET',
      path: '/api/desktop/clients/picker-options',
      answer: () => json(company.clients.map(({ id, name }) => ({ id, name, isActive: true }))),
    },
    {
      method: 'DELETE',
      path: '/api/desktop/calls/:id',
      answer({ params }) {
        const call = book.find(params.id)
        if (!call) return refuse(404, 'not_found')
        book.remove(call.id)
        return json({ deleting: true })
      },
    },
  ]
}
