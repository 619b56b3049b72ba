// What each answer to a save, a send or a discard shows, and what it does to the list and the count.
import type {
  EmailDiscardResult,
  EmailOutcome,
  EmailSaved,
  EmailSaveResult,
  EmailSendResult,
  FinishedWrite,
} from '../../../../bridge/inbox/email-drafts'
import { failReasonOf, INBOX_REASONS } from '../../../shared/reads/inbox-reasons'
import { INBOX_COPY } from '../../inbox-copy'
import {
  EMAIL_DISCARD_COPY,
  EMAIL_SEND_COPY,
  type EndKind,
  emailAlreadyHandledWords,
  emailSaveFailedWords,
} from '../email-copy'

/**
 * The step offered with a failed send. emailSendGate turns 'open-in-vemra' and 'copies-off' into
 * its 'elsewhere' status, so the send button goes away for them.
 */
type SendNext = 'connect-gmail' | 'reconnect-gmail' | 'open-in-vemra' | 'copies-off'
type Closed = { readonly status: 'closed'; readonly message: string }

/**
 * Only a 'failed' view leaves the reply editable: useEmailPane locks the editor for busy, done and
 * closed alike.
 */
export type EmailWriteView =
  | { readonly status: 'busy' | 'done'; readonly kind: EndKind }
  | {
      readonly status: 'failed'
      readonly kind: EndKind
      readonly message: string
      readonly next?: SendNext
      /** The server may have carried it out. */
      readonly isUnconfirmed?: true
    }
  | Closed

/**
 * A closed outcome ends the work on this draft, while 'failed' and 'changed' leave it open.
 */
export type EmailSaveOutcome =
  EmailSaved | Closed | { readonly status: 'changed' } | { readonly status: 'failed'; readonly message: string }
export type EmailWriteEffects = { readonly lowerCount?: true; readonly reloadList?: true; readonly rereadCount?: true }
export type EmailWriteOutcome = {
  readonly view: EmailWriteView
  readonly effects: EmailWriteEffects
  /** The server may have carried it out. */
  readonly unconfirmed: boolean
}

/**
 * For answers after which the number of open drafts can't be worked out here, so the count is read
 * again instead of lowered by one.
 */
const RELOAD_BOTH: EmailWriteEffects = { reloadList: true, rereadCount: true }

const closed = (message: string): Closed => ({ status: 'closed', message })
/**
 * Also shown by emailDetailWrite when a list read after a failed answer no longer holds the draft.
 */
export const ALREADY_HANDLED = closed(INBOX_COPY.alreadyHandled)

/**
 * Confirmed means that the result is known, which includes failures. With the flag false,
 * emailRowWrite drops the view once a list is read after the person saw it.
 */
function confirmed(view: EmailWriteView, effects: EmailWriteEffects = {}): EmailWriteOutcome {
  return { view, effects, unconfirmed: false }
}

/**
 * The flag keeps this warning on the row even after a newer list arrives, because a list alone
 * doesn't settle whether the mail went out.
 */
function unconfirmed(kind: EndKind, message: string): EmailWriteOutcome {
  return { view: { status: 'failed', kind, message, isUnconfirmed: true }, effects: RELOAD_BOTH, unconfirmed: true }
}

/**
 * Saved and changed answers pass through untouched. A draft that is handled or gone closes, and
 * whatever remains, a thrown call included, becomes a failure with a worded reason.
 */
export function emailSaveOutcome(result: EmailSaveResult | 'thrown'): EmailSaveOutcome {
  if (result !== 'thrown') {
    if (result.status === 'saved' || result.status === 'changed') return result
    if (result.status === 'already-handled') return closed(emailAlreadyHandledWords(result))
    if (result.status === 'not-found') return closed(INBOX_COPY.gone)
  }
  return { status: 'failed', message: emailSaveFailedWords(failReasonOf(result)) }
}

/**
 * Handles the answers that only a send can get and leaves the shared ones to endOutcome. A message
 * from the answer goes before the local wording.
 */
export function emailSendOutcome(result: EmailSendResult | 'thrown'): EmailWriteOutcome {
  const { failed: headline, gmail, emptyDraft } = EMAIL_SEND_COPY
  const failed = (message: string, next?: SendNext) => confirmed({ status: 'failed', kind: 'send', message, next })
  // Has to come before the switch, since 'thrown' is a plain string without a status.
  if (result === 'thrown') return endOutcome('send', headline, result)
  switch (result.status) {
    case 'accepted':
      return confirmed({ status: 'done', kind: 'send' }, { lowerCount: true })
    case 'gmail-not-connected':
      return failed(result.message ?? gmail['not-connected'], 'connect-gmail')
    case 'gmail-needs-reconnect':
      return failed(result.message ?? gmail['needs-reconnect'], 'reconnect-gmail')
    case 'cannot-send-here':
      // No next step here: the person can type a reply and send again, whereas 'open-in-vemra'
      // would make the gate take the button away.
      if (result.reason === 'empty_draft') return failed(result.message ?? emptyDraft)
      return failed(result.message ?? headline, 'open-in-vemra')
    case 'changed':
      return confirmed({ status: 'failed', kind: 'send', message: EMAIL_SEND_COPY.changed }, { reloadList: true })
    case 'unconfirmed':
      return unconfirmed('send', EMAIL_SEND_COPY.unconfirmed)
    case 'not-saved': {
      // A missing save answer counts as a thrown one, so the person still gets a save failure to
      // read.
      const save = emailSaveOutcome(result.save ?? 'thrown')
      if (save.status === 'closed') return confirmed(save, RELOAD_BOTH)
      // A save that reads as saved or changed has no message of its own and gets the words for a
      // thrown save.
      return failed(save.status === 'failed' ? save.message : emailSaveFailedWords('thrown'))
    }
    default:
      return endOutcome('send', headline, result)
  }
}

export function emailDiscardOutcome(outcome: EmailOutcome, result: EmailDiscardResult | 'thrown'): EmailWriteOutcome {
  const copy = EMAIL_DISCARD_COPY[outcome]
  // A thrown call matches neither test below and reaches endOutcome, which words it.
  const status = result === 'thrown' ? result : result.status
  if (status === 'ok') return confirmed({ status: 'done', kind: 'discard' }, { lowerCount: true })
  if (status === 'unconfirmed') return unconfirmed('discard', `${copy.unconfirmed} ${INBOX_REASONS.unavailable}`)
  return endOutcome('discard', copy.failed, result)
}

/** The answers that sends and discards share. */
function endOutcome(kind: EndKind, headline: string, result: EmailSendResult | EmailDiscardResult | 'thrown') {
  // The headline says what failed and the reason follows it after a space, unlike the send's own
  // failures, which show one message alone.
  const failed = (reason: string, next?: SendNext) =>
    confirmed({ status: 'failed', kind, message: `${headline} ${reason}`, next })
  if (result === 'thrown') return failed(INBOX_REASONS.thrown)
  switch (result.status) {
    case 'busy':
      return confirmed({ status: 'busy', kind })
    case 'already-handled':
      return confirmed(closed(emailAlreadyHandledWords(result)), RELOAD_BOTH)
    case 'not-found':
      return confirmed(closed(INBOX_COPY.gone), { reloadList: true })
    case 'refused':
      // Without copiesOff the next step stays undefined, and the gate goes on to its other rules.
      return failed(result.userMessage ?? INBOX_REASONS.thrown, result.copiesOff && 'copies-off')
    default:
      return failed(INBOX_REASONS[failReasonOf(result)])
  }
}

/** The outcome of a write that main finished for an earlier page. */
export function emailHeldOutcome(write: FinishedWrite, outcome: EmailOutcome): EmailWriteOutcome | null {
  // A finished save has no send or discard view to restore, so the caller gets null.
  if (write.kind === 'save') return null
  return write.kind === 'send'
    ? emailSendOutcome(write.result ?? 'thrown')
    : emailDiscardOutcome(outcome, write.result ?? 'thrown')
}
