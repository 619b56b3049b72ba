import { z } from 'zod'
import { clientSource, id, shortText, tagSource } from '../../bridge/calls/call-fields'
import { orNull } from '../../bridge/or-null'
import type { ApiRequest } from '../backend/api/api-answer'
import { askFields, askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { callPath } from './call-path'
import { callRefusal } from './call-refusal'

const setTagReply = z.object({ tagId: orNull(id), name: orNull(shortText), source: orNull(tagSource) })
const setClientReply = z.object({ agencyClientId: orNull(id), agencyClientSource: orNull(clientSource) })
const clientOptions = z.object({ id, name: shortText, isActive: z.boolean() }).array()
/** Leaves out the clients of other people. */
const OWN_ROSTER = { roster: 'own' }

/** What a call is about: its tag and its client. */
export function createCallOrganize(requests: Requests) {
  async function readRoster(query?: ApiRequest['query']) {
    const answer = await askRoute(requests, {
      route: 'client-options',
      request: { method: 'GET', path: '/api/desktop/clients/picker-options', ...(query && { query }) },
      reply: clientOptions,
    })
    if (answer.status === 'not-found') throw new Error('Vemra refused a request for calls: not_found')
    return answer.status === 'ok' ? { status: answer.status, clients: answer.reply } : answer
  }

  return {
    /** Null removes the tag. `workspaceId` is where it was chosen, for a choice that had to wait. */
    async setTag(callId: string, tagId: string | null, workspaceId?: string) {
      const bound = requests.bound(workspaceId)
      return askFields(bound, {
        route: 'set-tag',
        request: { method: 'PATCH', path: `${callPath(callId)}/tag`, body: { tagId } },
        reply: setTagReply,
        refused: callRefusal(bound),
      })
    },

    /** Null makes the call internal. */
    setClient: (callId: string, agencyClientId: string | null) =>
      askFields(requests, {
        route: 'set-client',
        request: { method: 'PATCH', path: `${callPath(callId)}/client`, body: { agencyClientId } },
        reply: setClientReply,
        refused: callRefusal(requests),
      }),

    /** The clients that the person can choose for a call. */
    clientOptions: () => readRoster(OWN_ROSTER),
    /** All clients of the workspace. */
    workspaceClients: () => readRoster(),
  }
}
