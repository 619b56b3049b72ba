// What a row shows after main has answered, and what that means for the lists and the count.
import type { InboxAnswerResult, InboxDecisionResult, InboxRefusal } from '../../../bridge/inbox/inbox-answers'
import type { InboxRow } from '../../../bridge/inbox/inbox-list'
import { failReasonOf, INBOX_REASONS } from '../../shared/reads/inbox-reasons'
import { unanswered } from '../../shared/writes/settle'
import { ANSWER_COPY, INBOX_ALREADY_HANDLED, INBOX_COPY } from '../inbox-copy'

export type Verb = 'approve' | 'reject'
export type OutcomeMessage = { readonly text: string; readonly failed: boolean }

/** What became of the person's action on a decision or a mention. */
export type InboxAction =
  | { readonly status: 'busy'; readonly verb?: Verb }
  | { readonly status: 'decided'; readonly verb: Verb }
  | { readonly status: 'read' }
  | { readonly status: 'failed'; readonly verb?: Verb; readonly message: string }
  /** It can't be decided here any more. `link`: it still can in the web app. */
  | { readonly status: 'closed'; readonly message: string; readonly link: boolean }

/**
 * An absent flag asks for nothing. For decisions and mentions, `createDecisions` sees to the count
 * first and then to the lists, with the reload last.
 */
export type InboxEffects = {
  readonly lowerCount?: true
  readonly rereadCount?: true
  readonly completedStale?: true
  readonly reloadList?: true
  /** The item as it is now. */
  readonly newRow?: InboxRow
}
export type ActionOutcome = { readonly action: InboxAction; readonly effects: InboxEffects }

type AnswerOutcome = {
  readonly message: OutcomeMessage | null
  /** "locked": the box only sends the same text again. */
  readonly panel: 'open' | 'closed' | 'locked'
  readonly dim: boolean
  readonly effects: InboxEffects
}

/**
 * Turns main's answer into a row state and the work that follows, without touching a store itself.
 * Only "ok" lowers the count at once; where the outcome is unknown or the item was handled before,
 * the count is read again instead.
 */
export function inboxDecisionOutcome(verb: Verb, result: InboxDecisionResult | 'thrown'): ActionOutcome {
  const failed = (reason: string): ActionOutcome => ({
    action: { status: 'failed', verb, message: `${INBOX_COPY[`${verb}Failed`]} ${reason}` },
    effects: {},
  })
  const closed = (message: string, link: boolean, effects: InboxEffects): ActionOutcome => ({
    action: { status: 'closed', message, link },
    effects,
  })

  // It isn't known here whether the decision went through, so both lists and the count are due for
  // a new read. A failed action doesn't put its row back: if the reload drops the row, the message
  // goes with it.
  if (result === 'thrown' || unanswered(result)) {
    return {
      action: { status: 'failed', verb, message: INBOX_COPY[`${verb}Unknown`] },
      effects: { reloadList: true, rereadCount: true, completedStale: true },
    }
  }
  switch (result.status) {
    case 'changed':
      // The newer version takes the old row's place in the list, under the failure message. The
      // count stays as it was.
      return { action: { status: 'failed', verb, message: INBOX_COPY.messageChanged }, effects: { newRow: result.row } }
    case 'ok':
      return { action: { status: 'decided', verb }, effects: { lowerCount: true, completedStale: true } }
    case 'conflict': {
      // The row still waits, only not for a decision here, so neither the lists nor the count are
      // read again.
      if (result.code === 'cannot_decide_here') return closed(result.message ?? INBOX_COPY.decideInVemra, true, {})
      const message =
        result.userMessage ?? INBOX_ALREADY_HANDLED.get(result.decisionStatus) ?? INBOX_COPY.alreadyHandled
      // The closed row outlives this reload: with 3 pending reads started, the reload is the 4th,
      // and the row stays with its message until a 5th is shown.
      return closed(message, false, { reloadList: true, rereadCount: true, completedStale: true })
    }
    case 'refused':
      return failed(result.userMessage ?? INBOX_REASONS[result.forbidden ? 'forbidden' : 'thrown'])
    case 'not-found':
      return closed(INBOX_COPY.gone, false, { reloadList: true })
    default:
      return failed(INBOX_REASONS[failReasonOf(result)])
  }
}

export function inboxMarkReadOutcome(result: { readonly status: 'ok' } | InboxRefusal | 'thrown'): ActionOutcome {
  if (result === 'thrown' || unanswered(result)) {
    const action = { status: 'failed', message: INBOX_COPY.markReadUnknown } as const
    return { action, effects: { reloadList: true, rereadCount: true } }
  }
  const { status } = result
  if (status === 'ok') return { action: { status: 'read' }, effects: { lowerCount: true } }
  // A mention that is gone is hidden like one just read, but the count isn't lowered for it.
  if (status === 'not-found') return { action: { status: 'read' }, effects: { reloadList: true } }
  const message = `${INBOX_COPY.markReadFailed} ${INBOX_REASONS[failReasonOf(result)]}`
  return { action: { status: 'failed', message }, effects: {} }
}

export function inboxAnswerOutcome(result: InboxAnswerResult | 'thrown'): AnswerOutcome {
  // The base of each result: box open, nothing said, nothing read again. A case names only what
  // differs from it.
  const open: AnswerOutcome = { message: null, panel: 'open', dim: false, effects: {} }
  const closed = (text: string): AnswerOutcome => ({ ...open, message: { text, failed: false }, panel: 'closed' })
  const failed = (...texts: string[]): AnswerOutcome => ({ ...open, message: { text: texts.join(' '), failed: true } })
  const notSent = failed(ANSWER_COPY.failed, INBOX_REASONS.thrown)

  if (result === 'thrown') return notSent
  switch (result.status) {
    case 'ok':
      return { ...closed(ANSWER_COPY.sent), dim: true, effects: { lowerCount: true } }
    case 'already-answered':
      // The list isn't read again, so that the person can see why the row will go.
      return { ...closed(ANSWER_COPY.alreadyAnswered), effects: { rereadCount: true } }
    case 'not-found':
      return closed(INBOX_COPY.gone)
    case 'not-sent':
      return result.reason === 'out-of-credits' ? failed(ANSWER_COPY.outOfCredits) : notSent
    case 'sent-not-cleared':
      // Locked, so that a retry can't carry another text than the one already sent.
      return { ...failed(ANSWER_COPY.notCleared), panel: 'locked' }
    case 'maybe-sent':
      // The count is read and not lowered, because the answer may not have arrived.
      return { ...failed(ANSWER_COPY.maybeSent, INBOX_REASONS.unavailable), effects: { rereadCount: true } }
    case 'forbidden':
      // Says nothing and leaves the box open; only the pending list is read again.
      return { ...open, effects: { reloadList: true } }
    case 'unavailable':
      return failed(ANSWER_COPY.failed, INBOX_REASONS.unavailable)
    default:
      return notSent
  }
}

/**
 * Null for busy, decided and read, which carry no text. A closed action has a message too, but it
 * doesn't count as a failure.
 */
export function inboxActionMessage(action: InboxAction | null): OutcomeMessage | null {
  return action && 'message' in action ? { text: action.message, failed: action.status === 'failed' } : null
}
