/*
 * Answers the app's requests about proposals: reading one, editing its payload, approving and
 * rejecting it, and also listing possible assignees and settling which folder a deck goes to. The
 * routes for a single action pass through withProposal, which finds the proposal and hides it from
 * people outside its chat. Edits and approvals can carry what the person last saw; stillHolds
 * compares that with the current payload, so a change in between gives a 409. The decision itself
 * is left to decideAction, and the handlers add only the conditions that belong to the chat.
 */
import { isDeepStrictEqual } from 'node:util'
import { z } from 'zod'
import { decideAction } from '../../actions/action-store'
import { type AgentAction, isOpen } from '../../actions/agent-action'
import { type Answer, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { chatStore, withThread } from '../chat-store'
import type { ChatThread } from '../chat-thread'
import { DECKS_CHOICE_STEP, DECKS_FOLDERS, PROPOSAL_SEEDS } from './proposal-seeds'
import { approveBlocked, type ChatProposal, proposalStore, stageProposal } from './proposal-store'

const ACTION = '/api/desktop/agent-actions/:id'
/** What the app sends when the person gave no reason. */
const DEFAULT_REASON = /^\w+ from chat$/

const fields = z.record(z.string(), z.unknown())
const decksChoice = z.object({ folderId: z.string(), toolCallId: z.string() })

export function proposalRoutes(state: PlatformState): ProductRoute[] {
  /** Outside its chat, a proposal doesn't exist. */
  function withProposal<Request extends ProductRequest>(answer: (proposal: ChatProposal, request: Request) => Answer) {
    // Generic over the request, so that a handler inside withBody still gets its parsed body with
    // the right type.
    return (request: Request): Answer => {
      chatStore(state) // Stages the seeded proposals.
      // The ids from randomUUID are in lower case, so an id sent in upper case is found too.
      const proposal = proposalStore(state).get(request.params.id?.toLowerCase() ?? '')
      // Without a proposal the left side is undefined and the comparison fails, so the right side
      // is never reached. People are compared by identity: the request must carry the very object
      // that the thread lists.
      const isVisible =
        proposal?.thread.workspace === request.workspace && proposal.thread.members.includes(request.person)
      return isVisible ? answer(proposal, request) : refuse(404, 'not_found')
    }
  }

  return [
    {
      method: 'GET',
      path: ACTION,
      answer: withProposal(({ action, seed: { rationale = null, selfConfirm = false } }, caller) => {
        // The same function guards the approval itself, so what the viewer is told agrees with
        // what a click would do. A missing recipient isn't reported here; it only shows when
        // someone approves.
        const blocked = approveBlocked(action, caller)
        const { status, actionType, payload: payloadAfter } = action
        const viewer = { viewerCanApprove: blocked === null, viewerApproveBlockedReason: blocked }
        return json({ action: { status, actionType, payloadAfter, rationale, selfConfirm, ...viewer } })
      }),
    },
    {
      method: 'PATCH',
      path: ACTION,
      answer: withBody(
        z.looseObject({ payloadAfter: fields }),
        withProposal(({ action }, { role, body: { payloadAfter, ...expected } }) => {
          if (role === 'guest') return refuse(403, 'forbidden', { message: 'Guests can’t change proposals.' })
          if (!isOpen(action)) return refuse(409, 'action_not_pending_or_not_found')
          // Whatever the body holds besides payloadAfter counts as an expectation, because
          // looseObject keeps unknown keys.
          if (!stillHolds(expected, action)) return refuse(409, 'payload_changed')
          // For other payloads this is false, and spreading false adds no key.
          const entered = action.payload.recipient_missing === true && { recipient_entered_by_person: true }
          // The merge is shallow: a key that the edit leaves out keeps its value, and a nested
          // object is replaced whole. The new object leaves the seed's payload untouched.
          action.payload = { ...action.payload, ...payloadAfter, ...entered }
          return json({ status: action.status })
        }),
      ),
    },
    {
      method: 'POST',
      path: `${ACTION}/chat/approve`,
      answer: withBody(
        fields,
        withProposal(({ action }, request) => {
          // Only an open action is compared. One that is already decided goes on to decideAction,
          // so the caller hears about that and not about a changed payload.
          if (isOpen(action) && !stillHolds(request.body, action)) {
            return refuse(409, 'payload_changed', {
              userMessage: 'This changed since you saw it. Check it, then try again.',
            })
          }
          const answer = decideAction(state, request, action.id, 'approve')
          return answer.status === 200 ? json({ status: 'approved' }) : answer
        }),
      ),
    },
    {
      method: 'POST',
      path: `${ACTION}/chat/reject`,
      answer: withBody(
        z.object({ reason: z.string().trim().min(1) }),
        withProposal((proposal, request) => {
          const { action, seed } = proposal
          const { reason } = request.body
          // "Declined from chat" matches the pattern and is refused for the email seed, whereas
          // "The hall is closed" passes.
          if (isOpen(action) && seed.needsReason && DEFAULT_REASON.test(reason)) return refuse(400, 'reason_required')
          const answer = decideAction(state, request, action.id, 'reject')
          if (answer.status !== 200) return answer
          // Stored only after the decision went through, so a refused rejection leaves an earlier
          // reason as it was.
          proposal.rejectionReason = reason
          return json({ status: 'rejected' })
        }),
      ),
    },
    {
      method: 'GET',
      path: '/api/desktop/team/assignees',
      answer({ workspace }) {
        const { people, membershipsOf } = state.company
        // The role counts per workspace: a guest here who is a member elsewhere is left out.
        const members = people.filter((person) =>
          membershipsOf(person).some((membership) => membership.workspace === workspace && membership.role !== 'guest'),
        )
        return json({ members: members.map(({ id, name }) => ({ id, name })) })
      },
    },
    {
      method: 'POST',
      path: '/api/desktop/chat/threads/:id/choose-company-decks',
      answer: withBody(
        decksChoice,
        withThread(state, (thread, { body }) => chooseDecksFolder(state, thread, body)),
      ),
    },
  ]
}

/** Compares each expected value that the request names with the action as it is now. */
function stillHolds(expected: Record<string, unknown>, { payload }: AgentAction): boolean {
  // The fallbacks stand for a key that the payload lacks. The Slack seed has a channel and no
  // thread_ts, so its expectedDestination is { channel: 'C04HARBOUR1', threadTs: null }.
  const current: Record<string, unknown> = {
    expectedPayload: payload,
    expectedEmail: { recipient: payload.recipient_email, subject: payload.subject, body: payload.body },
    expectedText: payload.text ?? payload.markdown_text,
    expectedDestination: { channel: payload.channel ?? null, threadTs: payload.thread_ts ?? null },
    expectedRecapRecipient: payload.recipient_email ?? '',
    expectedAssigneeUserId: payload.assignee_user_id ?? null,
    expectedScorecardRecipe: payload.recipe ?? null,
  }
  // A request that names no expectation passes, since every() is true for an empty list. A name
  // that isn't in the table compares with undefined and fails. The order of keys inside a value
  // doesn't matter.
  return Object.entries(expected).every(([name, value]) => isDeepStrictEqual(value, current[name]))
}

/** Stages the deck, and rewrites the tool's saved result so that the chat shows the proposal from now on. */
function chooseDecksFolder(state: PlatformState, thread: ChatThread, choice: z.infer<typeof decksChoice>): Answer {
  const saved = thread.messages.find(({ toolCallId }) => toolCallId === choice.toolCallId)
  if (!saved) return refuse(404, 'not_found', { reason: 'step_not_found' })
  // The saved text equals the question's only until a folder is chosen, because the rewrite below
  // replaces it. A second choice for the same step therefore gets the 409.
  if (saved.content !== JSON.stringify(DECKS_CHOICE_STEP.result))
    return refuse(409, 'conflict', { reason: 'not_waiting' })
  if (!DECKS_FOLDERS.some(({ id }) => id === choice.folderId))
    return refuse(400, 'invalid_body', { reason: 'bad_folder' })
  // Staged after all the checks, so a refused choice leaves no proposal behind. The folder is only
  // validated: the deck is the same for either one.
  const { result } = stageProposal(state, thread, PROPOSAL_SEEDS.deck)
  saved.content = JSON.stringify(result)
  return json({ ok: true, actionId: result.actionId, title: result.summary })
}
