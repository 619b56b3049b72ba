/*
 * Sets or clears a call's tag and client, lists the clients to pick from, and deletes calls. The
 * two setters work alike: null clears the value, an id that isn't among the choices gets 404 and
 * changes nothing, and the result is stored as a person's decision.
 */
import { z } from 'zod'
import { stableId } from '../company/stable-id'
import { json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { callStore } from './call-store'
import { tagOptionsFor } from './organizing/tag-store'

const tagBody = z.object({ tagId: z.string().nullable() })
const clientBody = z.object({ agencyClientId: z.string().nullable() })

/**
 * The one entry that the picker gets with isActive false; the company's own clients are all sent
 * as active.
 */
const FORMER_CLIENT = { id: stableId('client', 'Riverside Studios'), name: 'Riverside Studios', isActive: false }

/** Setting a call's tag and client, and deleting it. */
export function organizingRoutes(state: PlatformState): ProductRoute[] {
  const { company } = state
  return [
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id/tag',
      answer: withBody(tagBody, (request) => {
        const { tagId } = request.body
        const options = tagOptionsFor(state, request)
        // This comes before the check of the call, so a caller without tag options gets 403 even
        // for an unknown call.
        if (!options) return refuse(403, 'forbidden')
        const call = callStore(state).named(request)
        const tag = options.find(({ id }) => id === tagId) ?? null
        // The tag is null both when it is being cleared and when the id is unknown, so tagId has
        // to tell the two apart.
        if (!call || (tagId !== null && !tag)) return refuse(404, 'not_found')
        callStore(state).change(call.id, { tag, tagSource: 'person' })
        return json({ tagId, name: tag?.name ?? null, source: 'person' })
      }),
    },
    {
      method: 'PATCH',
      path: '/api/desktop/calls/:id/client',
      answer: withBody(clientBody, (request) => {
        const { agencyClientId } = request.body
        const call = callStore(state).named(request)
        const client = company.clients.find(({ id }) => id === agencyClientId) ?? null
        if (!call || (agencyClientId !== null && !client)) return refuse(404, 'not_found')
        // A person's choice, even of no client, ends the state of being a proposal.
        callStore(state).change(call.id, { client, clientProposed: false })
        // Clearing gives a null source here, whereas a cleared tag still reports "person".
        return json({ agencyClientId, agencyClientSource: client && 'person' })
      }),
    },
    {
      method: 'GET',
      path: '/api/desktop/clients/picker-options',
      answer({ workspace }) {
        // Other workspaces get an empty list, not a refusal.
        if (workspace !== company.workspaces.tidewell) return json([])
        return json([...company.clients.map(({ id, name }) => ({ id, name, isActive: true })), FORMER_CLIENT])
      },
    },
    {
      method: 'DELETE',
      path: '/api/desktop/calls/:id',
      answer(request) {
        const call = callStore(state).named(request)
        if (!call) return refuse(404, 'not_found')
        callStore(state).remove(call.id)
        return json({ deleting: true })
      },
    },
  ]
}
