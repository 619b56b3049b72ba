import type { InboxDecisionResult } from '../../bridge/inbox/inbox-answers'
import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import { fieldOf, INBOX_PATH, isLostWorkspace, writeInbox } from './inbox-requests'

/** Decisions on what agents propose, and reading mentions. */
export function createInboxActions(requests: Requests) {
  const decide = async (verb: 'approve' | 'reject', id: string): Promise<InboxDecisionResult> =>
    writeInbox(requests, `inbox-${verb}`, `${INBOX_PATH}/items/${pathSegment(id)}/${verb}`, decisionRefusal)
  return {
    approve: (itemId: string) => decide('approve', itemId),
    reject: (itemId: string) => decide('reject', itemId),
    markMentionRead: async (mentionId: string) =>
      writeInbox(requests, 'inbox-mention-read', `${INBOX_PATH}/mentions/${pathSegment(mentionId)}/read`),
  }
}

function decisionRefusal(refused: Refused): InboxDecisionResult | null {
  const { status, code } = refused
  const userMessage = fieldOf(refused, 'userMessage')
  if (code === 'action_not_pending_or_not_found' || code === 'cannot_decide_here') {
    const decisionStatus = fieldOf(refused, 'status')
    return { status: 'conflict', code, decisionStatus, message: fieldOf(refused, 'message'), userMessage }
  }
  if (status === 403) return isLostWorkspace(refused) ? null : { status: 'refused', userMessage, forbidden: true }
  return userMessage === null ? null : { status: 'refused', userMessage, forbidden: false }
}
