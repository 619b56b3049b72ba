import { z } from 'zod'
import { json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { callStore } from './call-store'
import { CALL_TAGS } from './create-call-history'

const tagBody = z.object({ tagId: z.string().nullable() })
const clientBody = z.object({ agencyClientId: z.string().nullable() })

/** Setting a call's tag and client, and deleting it. */
export function organizingRoutes(state: PlatformState): ProductRoute[] {
  const { company } = state
  return [
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id/tag',
      answer: withBody(tagBody, ({ params, body: { tagId } }) => {
        const call = callStore(state).find(params.id)
        const tag = Object.values(CALL_TAGS).find(({ id }) => id === tagId) ?? null
        if (!call || (tagId !== null && !tag)) return refuse(404, 'not_found')
        callStore(state).change(call.id, { tag, tagSource: 'person' })
        return json({ tagId, name: tag?.name ?? null, source: 'person' })
      }),
    },
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id/client',
      answer: withBody(clientBody, ({ params, body: { agencyClientId } }) => {
        const call = callStore(state).find(params.id)
        const client = company.clients.find(({ id }) => id === agencyClientId) ?? null
        if (!call || (agencyClientId !== null && !client)) return refuse(404, 'not_found')
        callStore(state).change(call.id, { client, clientProposed: false })
        return json({ agencyClientId, agencyClientSource: client && 'person' })
      }),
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
        const call = callStore(state).find(params.id)
        if (!call) return refuse(404, 'not_found')
        callStore(state).remove(call.id)
        return json({ deleting: true })
      },
    },
  ]
}
