/*
 * Carries out decisions on what was found in a call: approving or rejecting an item, and turning
 * to-dos into tasks in a chosen list. Both decisions run through `decide`, which differs only by
 * the verdict. `listLocations` supplies the lists, and a list id then goes to `pushTodos`. The
 * mappings at the end pick out the refusals that mean somebody or something else was first.
 */
import { z } from 'zod'
import { count, id, shortText } from '../../bridge/calls/call-fields'
import type { Refused } from '../backend/api/api-answer'
import { askFields, askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import { mapActionRefusal } from '../backend/api/refusals'
import { callPath } from './call-path'

const ALREADY_HANDLED = 'Somebody has already decided this.'

const decision = z.object({ actionId: id })
/**
 * An empty message fails the check, so that the fallback sentence is used instead of a blank one.
 */
const handled = z.object({ message: shortText.min(1) })
/**
 * A push can succeed in part: an "ok" may come with titles in `failed`, so callers should look at
 * both.
 */
const pushed = z.object({ created: count, failed: z.object({ title: shortText }).array() })
const locations = z
  .object({
    spaceId: id,
    spaceName: shortText,
    folders: z
      .object({
        folderId: id,
        folderName: shortText,
        lists: z.object({ listId: id, listName: shortText }).array(),
      })
      .array(),
  })
  .array()

/** Review decisions on the items that the agents found in a call. */
export function createReviewActions(requests: Requests) {
  // The verdict is both the route's name and the last part of the path. Being async, this rejects
  // for a bad id instead of throwing at once.
  async function decide(actionId: string, verdict: 'approve' | 'reject') {
    const answer = await askRoute(requests, {
      route: verdict,
      request: { method: 'POST', path: `/api/desktop/agent-actions/${pathSegment(actionId)}/${verdict}` },
      reply: decision,
      refused: mapActionRefusal(requests, alreadyHandled),
    })
    // The reply was only checked for its shape; the caller learns the status and nothing more.
    return answer.status === 'ok' ? { status: answer.status } : answer
  }

  return {
    approveItem: (actionId: string) => decide(actionId, 'approve'),
    rejectItem: (actionId: string) => decide(actionId, 'reject'),

    /** Makes tasks of the call's to-dos. */
    pushTodos: (callId: string, listId: string) =>
      askFields(requests, {
        route: 'push-todos',
        request: { method: 'POST', path: `${callPath(callId)}/push-todos`, body: { listId } },
        reply: pushed,
        refused: mapActionRefusal(requests, pushInProgress),
      }),

    /** The task lists that to-dos can go to. */
    async listLocations() {
      const answer = await askRoute(requests, {
        route: 'locations',
        request: { method: 'GET', path: '/api/desktop/forms/locations' },
        reply: locations,
        refused: mapActionRefusal(requests),
      })
      // The request names no record, so "not-found" is treated as an unexpected failure and not as
      // a status for the caller.
      if (answer.status === 'not-found') throw new Error('Vemra refused a request for calls: not_found')
      return answer.status === 'ok' ? { status: answer.status, locations: answer.reply } : answer
    },
  }
}

/**
 * The server's own message is preferred. A body with `message: ''`, or with none, gives
 * `ALREADY_HANDLED`.
 */
function alreadyHandled({ code, body }: Refused) {
  if (code !== 'action_not_pending_or_not_found') return null
  const parsed = handled.safeParse(body)
  return { status: 'already-handled', message: parsed.success ? parsed.data.message : ALREADY_HANDLED } as const
}

/**
 * Null leaves every other code to `mapActionRefusal`.
 */
function pushInProgress({ code }: Refused) {
  return code === 'push_in_progress' ? ({ status: 'push-in-progress' } as const) : null
}
