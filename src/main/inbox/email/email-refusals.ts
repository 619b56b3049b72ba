// What a refused write means. These readings run before the inbox's refusal chain.
import type { EmailAlreadyHandled, EmailRefused, EmailSendResult } from '../../../bridge/inbox/email-drafts'
import type { Refused } from '../../backend/api/api-answer'
import { fieldOf, isLostWorkspace } from '../inbox-requests'
import { readCannotSendReason } from './read-email-draft'

/** Only refusals that are made before a request is carried out. After any other, the mail may have gone. */
const DOOR_CODES: ReadonlySet<string | null> = new Set([
  'unauthenticated',
  'auth_unavailable',
  'not_provisioned',
  'workspace_required',
  'workspace_archived',
  'rate_limited',
])

/**
 * Null means that this reading doesn't apply, and leaves the refusal to later ones.
 */
export function saveRefusal(refused: Refused): EmailAlreadyHandled | null {
  if (refused.code !== 'action_not_pending_or_not_found') return null
  return { status: 'already-handled', handledAs: fieldOf(refused, 'status') }
}

export const discardRefusal = (refused: Refused) => saveRefusal(refused) ?? endRefusal(refused)

/**
 * The specific codes come before the general reading, which would turn a 409 with
 * `gmail_needs_reconnect` into a plain `refused`.
 */
export function sendRefusal(refused: Refused): EmailSendResult | null {
  const { code } = refused
  const message = fieldOf(refused, 'message')
  if (code === 'gmail_not_connected') return { status: 'gmail-not-connected', message }
  if (code === 'gmail_needs_reconnect') return { status: 'gmail-needs-reconnect', message }
  if (code === 'cannot_decide_here') {
    return { status: 'cannot-send-here', reason: readCannotSendReason(fieldOf(refused, 'reason')), message }
  }
  const answer = discardRefusal(refused)
  // The status is checked too, so a refusal with this code that reads as `unconfirmed` stays so.
  const isCopiesOff = answer?.status === 'refused' && code === 'email_reply_copies_not_enabled'
  return isCopiesOff ? { ...answer, copiesOff: true } : answer
}

/**
 * The order decides: door codes and a lost workspace go on to the inbox's chain before anything
 * here claims them.
 */
function endRefusal(refused: Refused): EmailRefused | { readonly status: 'unconfirmed' } | null {
  const { status, code } = refused
  if (DOOR_CODES.has(code)) return null
  const userMessage = fieldOf(refused, 'userMessage')
  const answer = { status: 'refused', userMessage, forbidden: status === 403 } as const
  if (status === 403) return isLostWorkspace(refused) ? null : answer
  // A 503 with a message for the user counts as a refusal, so it must come before the next check,
  // which makes any other 5xx `unconfirmed`.
  if (status === 503 && userMessage !== null) return answer
  if (status >= 500) return { status: 'unconfirmed' }
  if (code === null) return null
  // A 409 is a refusal even without a user message. Other statuses below 500, apart from 403, need
  // one.
  if (status === 409) return { ...answer, userMessage: userMessage ?? fieldOf(refused, 'message') }
  return userMessage === null ? null : answer
}
