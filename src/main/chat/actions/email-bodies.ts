import { EMAIL_SHAPE } from '../../../bridge/chat/email-shape'
import type { EmailBody, RecapBody } from '../../../bridge/chat/proposal-body'
import { listOf, type Payload, recordOf, textOf } from './payload-fields'

export function emailBody(payload: Payload, why: string | null): EmailBody {
  const address = textOf(payload.recipient_email) || null
  const name = textOf(payload.recipient_name)
  return {
    kind: 'email',
    to: address && name ? `${name} (${address})` : address,
    cc: listOf(payload.cc_emails).flatMap((entry) => (typeof entry === 'string' && entry.trim() ? entry : [])),
    subject: textOf(payload.subject),
    text: textOf(payload.body),
    why,
  }
}

export function recapBody(actionType: string, payload: Payload): RecapBody {
  const subject = textOf(payload.subject)
  const markdown = textOf(payload.body)
  return {
    kind: 'recap',
    to: textOf(payload.recipient_email)?.trim() || null,
    subject,
    markdown,
    recipientMissing: recapRecipientBlocked(actionType, payload),
    draft: {
      subject: subject ?? '',
      markdown: markdown ?? '',
      recipient: recapLackedRecipient(actionType, payload) ? enteredRecipient(payload) : null,
    },
  }
}

/** The agent knew no address when it drafted the recap. The mark stays after somebody has entered one. */
export const recapLackedRecipient = (actionType: string, payload: Payload) =>
  actionType === 'send_client_recap_email' && payload.recipient_missing === true

/** Whether approving must wait until a person has entered an address. */
export function recapRecipientBlocked(actionType: string, payload: unknown): boolean {
  const fields = recordOf(payload)
  return recapLackedRecipient(actionType, fields) && !EMAIL_SHAPE.test(enteredRecipient(fields).trim())
}

function enteredRecipient(payload: Payload): string {
  return payload.recipient_entered_by_person === true ? (textOf(payload.recipient_email) ?? '') : ''
}
