/*
 * Checks which gate emailSendGate picks for a draft, a mailbox state and a typed reply. Each table
 * row changes a few fields of one sendable draft, so the changed fields and the reply alone
 * explain the result.
 */
import { expect, test } from 'vitest'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { EMAIL_SEND_COPY } from '../email-copy'
import { emailDraftFromWrite } from './email-overlays'
import { emailSendGate } from './email-send-gate'

/**
 * The spread comes first because emailDraftFromWrite sets canSend to false with the reason
 * 'unknown', which would turn every row into 'elsewhere'.
 */
const DRAFT: EmailDraft = {
  ...emailDraftFromWrite('d1', {
    outcome: 'draft-ready',
    recipientEmail: 'rui@example.com',
    recipientName: null,
    subject: 'Re: Price',
    clientName: null,
    createdAt: '',
  }),
  canSend: true,
  cannotSendReason: null,
}
const { fixRecipients, subjectMissing, addReply } = EMAIL_SEND_COPY
/**
 * Makes 11 different addresses, a0 to a10 for the name 'a', so cc and bcc hold 22 together.
 */
const copies = (name: string) => Array.from({ length: 11 }, (_, index) => `${name}${index}@example.com`)

test.each<[string, Partial<EmailDraft>, string, object]>([
  ['blank copies', { cc: [' '] }, 'Yes', { status: 'ready' }],
  ['two addresses in To', { recipientEmail: 'a@example.com, b@example.com' }, '', { line: fixRecipients }],
  ['a copy to the recipient', { cc: ['RUI@example.com'] }, 'Yes', { line: fixRecipients }],
  ['too many copies together', { cc: copies('a'), bcc: copies('b') }, 'Yes', { line: fixRecipients }],
  ['no subject', { subject: ' ' }, 'Yes', { line: subjectMissing, openInVemra: true }],
  ['an empty reply', { canSend: false, cannotSendReason: 'empty_draft' }, ' ', { line: addReply }],
  ['a reply typed since', { canSend: false, cannotSendReason: 'empty_draft' }, 'Yes', { status: 'ready' }],
  ['attachments', { canSend: false, cannotSendReason: 'has_attachments' }, '', { status: 'elsewhere' }],
])('%s', (_name, fields, reply, gate) => {
  // toMatchObject compares only the fields that a row names, so a row may give just the line.
  expect(emailSendGate({ ...DRAFT, ...fields }, 'connected', reply, null)).toMatchObject(gate)
})

test('the mailbox is asked for first', () => {
  // The empty subject and the empty reply would each disable sending too, which shows that the
  // mailbox rule runs before them.
  expect(emailSendGate({ ...DRAFT, subject: '' }, 'needs-reconnect', '', null).status).toBe('mailbox')
})
