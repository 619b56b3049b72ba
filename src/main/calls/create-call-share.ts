/*
 * Builds the requests that read and change who can see a call. Each function goes through
 * `askFields` with a route name, a request, a schema for the reply and a refusal mapping, and
 * nothing is kept here besides the `requests` passed in. Adding and removing a member share one
 * path and one extra refusal, "not-taken"; the other functions use the plain call refusals.
 */
import { addableCallMembers, callHolders, callMembers, teamSharing } from '../../bridge/calls/call-sharing'
import type { Refused } from '../backend/api/api-answer'
import { askFields } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { callPath } from './call-path'
import { callRefusal } from './call-refusal'

/** Who else may see a call. Only its owner may ask, and change it. */
export function createCallShare(requests: Requests) {
  return {
    members: (callId: string) =>
      askFields(requests, {
        route: 'call-members',
        request: { method: 'GET', path: `${callPath(callId)}/members` },
        reply: callMembers,
        refused: callRefusal(requests),
      }),

    addableMembers: (callId: string) =>
      askFields(requests, {
        route: 'call-addable-members',
        request: { method: 'GET', path: `${callPath(callId)}/members/addable` },
        reply: addableCallMembers,
        refused: callRefusal(requests),
      }),

    addMembers: (callId: string, userIds: readonly string[]) =>
      askFields(requests, {
        route: 'add-call-members',
        request: { method: 'POST', path: `${callPath(callId)}/members`, body: { userIds } },
        reply: callHolders,
        refused: callRefusal(requests, notTaken),
      }),

    // The person to remove travels in the body of the DELETE, not in the path, so the path is the
    // same as for adding and only the method tells the two apart.
    removeMember: (callId: string, userId: string) =>
      askFields(requests, {
        route: 'remove-call-member',
        request: { method: 'DELETE', path: `${callPath(callId)}/members`, body: { userId } },
        reply: callHolders,
        refused: callRefusal(requests, notTaken),
      }),

    // Changes the call's own record, not its member list, and sends the wanted value instead of a
    // toggle, so repeating a request asks for the same state.
    setSharedWithTeam: (callId: string, sharedWithTeam: boolean) =>
      askFields(requests, {
        route: 'share-call-with-team',
        request: { method: 'PATCH', path: callPath(callId), body: { sharedWithTeam } },
        reply: teamSharing,
        refused: callRefusal(requests),
      }),
  }
}

/** The member has left the workspace, or has access that can't be removed. */
function notTaken({ status }: Refused) {
  // Looks at the HTTP status alone: whatever code a 400 carries, it becomes "not-taken". Null
  // leaves the refusal to `callRefusal`.
  return status === 400 ? ({ status: 'not-taken' } as const) : null
}
