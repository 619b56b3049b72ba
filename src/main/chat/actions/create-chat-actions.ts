import { z } from 'zod'
import {
  type Approval,
  type DecisionAnswer,
  type EditAnswer,
  PROPOSAL_STATUSES,
  type ProposalAction,
  type ProposalEdit,
} from '../../../bridge/chat/proposal-action'
import { keepNewest } from '../../../bridge/keep-newest'
import type { Refused } from '../../backend/api/api-answer'
import { pathSegment } from '../../backend/api/path-segment'
import { type ChatRequests, DOOR_FORBIDDEN, unsupportedRoute } from '../create-chat-requests'
import { approvalFor, editBody, type ShownVersion } from './action-requests'
import { recapRecipientBlocked } from './email-bodies'
import { readProposalBody } from './read-proposal-body'

const DEFAULT_REASONS = {
  cancelled: 'Cancelled from chat',
  discarded: 'Discarded from chat',
  rejected: 'Rejected from chat',
}

const actionWireSchema = z.object({
  action: z.object({
    status: z.string().pipe(z.enum([...PROPOSAL_STATUSES, 'unknown']).catch('unknown')),
    actionType: z.string().max(100),
    selfConfirm: z.boolean().catch(false),
    viewerCanApprove: z.boolean().catch(false),
    viewerApproveBlockedReason: z.enum(['owner_or_admin', 'guest', 'unknown']).catch('unknown'),
    payloadAfter: z.unknown().optional(),
    rationale: z.string().max(10_000).nullable().catch(null),
    importUndoEnabled: z.boolean().catch(false),
  }),
})
const KEPT_ACTIONS = 200

const refusalText = z.string().trim().min(1).max(500).nullable().catch(null)
const refusalTexts = z
  .object({ userMessage: refusalText, message: refusalText })
  .catch({ userMessage: null, message: null })

/** Reads, decides and edits what agents propose. An edit applies only to the version of the latest read. */
export function createChatActions({ api }: { readonly api: ChatRequests }) {
  // Both by action id in lower case. An edit of one that was forgotten has its card read again.
  const defaultReasons = new Map<string, string>()
  const shownVersions = new Map<string, ShownVersion>()
  let lastRevision = 0

  async function readAction(threadId: string, actionId: string) {
    const answer = await api.ask({
      step: 'action',
      request: { method: 'GET', path: actionPath(actionId) },
      threadId,
      reply: actionWireSchema,
      own: unsupportedRoute,
    })
    if (answer.status !== 'ok') return answer
    const wire = answer.reply.action
    const { status, actionType, selfConfirm, payloadAfter: payload } = wire
    lastRevision += 1
    const key = actionId.toLowerCase()
    keepNewest(defaultReasons, key, defaultReason(wire), KEPT_ACTIONS)
    keepNewest(shownVersions, key, { revision: lastRevision, actionType, payload }, KEPT_ACTIONS)
    const action: ProposalAction = {
      status,
      actionType,
      selfConfirm,
      approveBlocked: wire.viewerCanApprove ? null : wire.viewerApproveBlockedReason,
      approveWaitsOn: recapRecipientBlocked(actionType, payload) ? 'recap-recipient' : null,
      body: readProposalBody({ ...wire, payload }),
      approval: approvalFor(actionType, payload),
      revision: lastRevision,
    }
    return { status: 'ok', action } as const
  }

  async function decide(
    step: 'approve' | 'reject',
    threadId: string,
    actionId: string,
    body: object,
  ): Promise<DecisionAnswer> {
    const answer = await api.ask({
      step,
      request: { method: 'POST', path: `${actionPath(actionId)}/chat/${step}`, body },
      threadId,
      reply: z.object({ status: z.enum(['approved', 'rejected']) }),
      own: decisionRefusal,
    })
    return answer.status === 'ok' ? { status: 'done' } : answer
  }

  async function editAction(
    threadId: string,
    actionId: string,
    revision: number,
    edit: ProposalEdit,
  ): Promise<EditAnswer> {
    const key = actionId.toLowerCase()
    const shown = shownVersions.get(key)
    if (shown?.revision !== revision) return { status: 'changed', message: null }
    const answer = await api.ask({
      step: 'edit',
      request: { method: 'PATCH', path: actionPath(actionId), body: editBody(shown, edit) },
      threadId,
      reply: z.object({ status: z.string() }),
      own: editRefusal,
    })
    if (answer.status !== 'ok') return answer
    if (shownVersions.get(key) === shown) shownVersions.delete(key)
    return { status: 'saved' }
  }

  return {
    readAction,
    editAction,
    approveAction: (threadId: string, actionId: string, approval: Approval) =>
      decide('approve', threadId, actionId, approval),
    rejectAction: (threadId: string, actionId: string, reason: string | null) =>
      decide('reject', threadId, actionId, {
        reason: reason ?? defaultReasons.get(actionId.toLowerCase()) ?? DEFAULT_REASONS.rejected,
      }),
  }
}

const actionPath = (actionId: string) => `/api/desktop/agent-actions/${pathSegment(actionId)}`

function defaultReason({ selfConfirm, actionType }: Pick<ProposalAction, 'selfConfirm' | 'actionType'>): string {
  if (selfConfirm) return DEFAULT_REASONS.cancelled
  return actionType === 'call_scorecard_change' ? DEFAULT_REASONS.discarded : DEFAULT_REASONS.rejected
}

function decisionRefusal(refused: Refused): DecisionAnswer | null {
  return refused.code === 'reason_required' ? { status: 'reason-required' } : explainedRefusal(refused)
}

function editRefusal(refused: Refused): EditAnswer | null {
  const { code, body } = refused
  const { userMessage, message } = refusalTexts.parse(body)
  if (code === 'payload_changed' || code === 'draft_changed') return { status: 'changed', message: userMessage }
  if (code === 'forbidden' && message && message !== DOOR_FORBIDDEN) return { status: 'refused', message }
  return explainedRefusal(refused)
}

function explainedRefusal(refused: Refused) {
  const { code, status, body } = refused
  const message = refusalTexts.parse(body).userMessage
  if (code === 'action_not_pending_or_not_found') return { status: 'already-decided', message } as const
  const isFinal = status >= 400 && status < 500 && status !== 429
  return unsupportedRoute(refused) ?? (message && isFinal ? ({ status: 'refused', message } as const) : null)
}
