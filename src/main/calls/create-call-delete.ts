/*
 * Deletes a call and reports only the status, with a longer timeout because the server does its
 * work before it answers.
 */
import { z } from 'zod'
import { askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { callPath } from './call-path'
import { callRefusal } from './call-refusal'

/** The server deletes the recording from storage first. */
const DELETE_TIMEOUT_MS = 60_000
/**
 * Nothing but a literal true fits, so a reply that does not confirm the deletion is not taken for
 * one.
 */
const deletion = z.object({ deleting: z.literal(true) })

export function createCallDelete(requests: Requests) {
  return {
    async deleteCall(callId: string) {
      const answer = await askRoute(requests, {
        route: 'delete-call',
        request: { method: 'DELETE', path: callPath(callId), timeoutMs: DELETE_TIMEOUT_MS },
        reply: deletion,
        refused: callRefusal(requests),
      })
      // The confirmation has served its purpose by now, so the reply is left out of the result.
      // Refusals go back as they came from `callRefusal`.
      return answer.status === 'ok' ? { status: answer.status } : answer
    },
  }
}
