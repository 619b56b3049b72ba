import { isRecord } from '../../../board/contract/bound-answer'

/** "transient" says nothing about the deck. */
export type ReverifyVerdict = 'ok' | 'transient' | UnavailableReason
export type UnavailableReason = 'deleted' | 'revoked' | 'account_inactive'

/** The server's sentence for a deck that is gone. */
const DECK_NOT_FOUND_MESSAGE = /\b(?:deck|presentation)\b.{0,80}\b(?:not found|no longer exists)\b/i
const REVOKED_REASONS: readonly string[] = ['connector_access_denied', 'connector_insufficient_scope']

/** `body` is whatever the answer's JSON held, or null. */
export function classifyReverifyResponse(status: number, body: unknown): ReverifyVerdict {
  if (status >= 200 && status <= 299) return 'ok'
  const reason = textOf(body, 'reason')
  const error = textOf(body, 'error')
  if (reason === 'connector_account_inactive') return 'account_inactive'
  if (status === 403 || error === 'forbidden' || REVOKED_REASONS.includes(reason)) return 'revoked'
  const isGone = status === 404 || error === 'not_found' || DECK_NOT_FOUND_MESSAGE.test(textOf(body, 'message'))
  return isGone ? 'deleted' : 'transient'
}

function textOf(body: unknown, field: string): string {
  const value = isRecord(body) ? body[field] : undefined
  return typeof value === 'string' ? value : ''
}
