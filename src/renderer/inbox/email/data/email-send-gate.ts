/*
 * Decides whether a reply can be sent now, needs the mailbox first, has to go through the web app,
 * or is held back with a reason. It is a pure chain of early returns over the draft, the typed
 * reply and the last write, so moving a rule changes which reason the person sees.
 */
import type { EmailDraft, MailboxProblem, MailboxState } from '../../../../bridge/inbox/email-drafts'
import { EMAIL_EDIT_COPY, EMAIL_SEND_COPY } from '../email-copy'
import { checkReplyRecipients } from './check-reply-recipients'
import type { EmailWriteView } from './email-outcomes'
import { replyTooLong } from './reply-text'

/** "elsewhere": only the web app can send this reply. */
export type EmailSendGate =
  | { readonly status: 'ready' | 'elsewhere' }
  | { readonly status: 'mailbox'; readonly mailbox: MailboxProblem; readonly sentence: string }
  | { readonly status: 'disabled'; readonly title: string; readonly line: string | null; readonly openInVemra: boolean }

const fixInVemra = (line: string): EmailSendGate => ({ status: 'disabled', title: line, line, openInVemra: true })

/** What stands in the place of the send button. The first rule that applies decides. */
export function emailSendGate(
  draft: EmailDraft,
  mailbox: MailboxState,
  reply: string,
  write: EmailWriteView | null,
  copiesOff = false,
): EmailSendGate {
  // A send under way keeps its button, whatever the later rules would say.
  if (write?.status === 'busy') return { status: 'ready' }
  const next = write?.status === 'failed' && write.next
  if (next === 'open-in-vemra' || next === 'copies-off' || copiesOff) return { status: 'elsewhere' }
  if (mailbox !== 'connected') return { status: 'mailbox', mailbox, sentence: EMAIL_SEND_COPY.gmail[mailbox] }
  const { recipientEmail: to, cc, bcc } = draft
  if (!checkReplyRecipients({ to, cc, bcc }).ok) return fixInVemra(EMAIL_SEND_COPY.fixRecipients)
  if (draft.subject.trim() === '') return fixInVemra(EMAIL_SEND_COPY.subjectMissing)
  // The reason 'empty_draft' is let through because text typed since may have cured it. The next
  // rule looks at the reply itself.
  if (!draft.canSend && draft.cannotSendReason !== 'empty_draft') return { status: 'elsewhere' }
  const disabled = { status: 'disabled', openInVemra: false } as const
  if (reply.trim() === '') return { ...disabled, title: EMAIL_SEND_COPY.addReplyTitle, line: EMAIL_SEND_COPY.addReply }
  return replyTooLong(reply) ? { ...disabled, title: EMAIL_EDIT_COPY.tooLong, line: null } : { status: 'ready' }
}
