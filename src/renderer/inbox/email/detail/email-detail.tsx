/*
 * Lays out one draft: its heading and address lines, the message it answers, and a card with the
 * reply, question or note above a foot of buttons. The pane hands down the open draft's write and
 * the edit state; DraftCard merges the two into one write and a flag for a reply that can still be
 * acted on, and from these picks the texts and buttons. A send goes back up through pane.send,
 * together with a function that saves the text. The heading is the resting place for the focus: on
 * mount, after a send and after a confirmed discard.
 */
import { ArrowLeft } from 'lucide-react'
import { useEffect, useId, useRef } from 'react'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { IconButton } from '../../../shared/controls/icon-button'
import { OpenInVemra } from '../../../shared/controls/open-in-vemra'
import { useNow } from '../../../shared/dates/use-now'
import { StripIcon } from '../../../shared/icons/strip-icon'
import type { EmailWriteView } from '../data/email-outcomes'
import { emailSendGate } from '../data/email-send-gate'
import type { EmailEdit } from '../data/use-email-edit'
import type { EmailPane } from '../data/use-email-pane'
import { EMAIL_COPY } from '../email-copy'
import { emailName } from '../list/email-row-text'
import { MailboxGate } from '../list/mailbox-gate'
import { EmailEditButtons, EmailSend } from './email-controls'
import { EmailDiscard } from './email-discard'
import { EmailReplyBox } from './email-reply-box'
import { EmailOriginal, EmailQuestion, EmailSkippedNote } from './email-texts'

/**
 * With replacesList the header also carries the back button and, if the pane has a mailbox, the
 * mailbox notice.
 */
type Props = { readonly draft: EmailDraft; readonly pane: EmailPane; readonly replacesList: boolean }

/** One draft, laid out like a letter. Key it by the draft's id. */
export function EmailDetail({ draft, pane, replacesList }: Props) {
  // When openPartial is set, the original message is left out here and DraftCard drops the
  // outcome, so that only the heading, the addresses and the foot remain.
  const { mailbox, openPartial } = pane
  const headingId = useId()
  const headingRef = useRef<HTMLHeadingElement>(null)
  const now = useNow()
  // Runs once per mount, which is why the key matters: another draft mounts a new heading and gets
  // the focus, while a fresh copy of the same draft leaves the focus alone. The heading's tabIndex
  // of -1 lets code focus it without adding a tab stop.
  useEffect(() => headingRef.current?.focus(), [])

  return (
    <article aria-labelledby={headingId} className="mx-auto grid max-w-180 grid-cols-1 gap-5 pb-6">
      <header className="grid grid-cols-1 gap-2">
        <div className="flex items-start gap-1">
          {replacesList && <BackToEmail onBack={pane.back} />}
          <h3
            ref={headingRef}
            id={headingId}
            tabIndex={-1}
            dir="auto"
            className="min-w-0 py-1.25 outline-hidden type-title wrap-anywhere"
          >
            {draft.subject.trim() || EMAIL_COPY.noSubject}
          </h3>
        </div>
        {replacesList && mailbox && <MailboxGate mailbox={mailbox.state} link={mailbox.link} onOpen={mailbox.onOpen} />}
        <dl className="grid grid-cols-[auto_1fr] gap-x-3 gap-y-0.5">
          <AddressLine label={EMAIL_COPY.to} value={emailRecipient(draft)} />
          <AddressLine label={EMAIL_COPY.cc} value={draft.cc.join(', ')} />
          <AddressLine label={EMAIL_COPY.bcc} value={draft.bcc.join(', ')} />
          <AddressLine label={EMAIL_COPY.client} value={draft.clientName?.trim() ?? ''} />
        </dl>
      </header>
      {!openPartial && <EmailOriginal draft={draft} now={now} />}
      <DraftCard draft={draft} pane={pane} focusHeading={() => headingRef.current?.focus({ preventScroll: true })} />
    </article>
  )
}

type CardProps = Pick<Props, 'draft' | 'pane'> & { readonly focusHeading: () => void }

/** What the agent made of the message, and what the person can do with it. */
function DraftCard({ draft, pane, focusHeading }: CardProps) {
  const { edit, openListed, openPartial } = pane
  // A reply the editor found closed outranks the pane's own write. Put in the shape of a write, it
  // locks the box and removes the buttons through the same checks as any other ended draft.
  const write: EmailWriteView | null =
    edit.status.status === 'closed' ? { status: 'closed', message: edit.status.message } : pane.openWrite
  const outcome = openPartial ? null : draft.outcome
  // True while the reply can still be edited or sent. A failed write keeps it true, so its buttons
  // stay for another try; 'done' and 'closed' take them away.
  const isReply = outcome === 'draft-ready' && write?.status !== 'done' && write?.status !== 'closed'
  // The listed copy, where there is one, is what the reply box shows and what is gated and sent.
  // The question, the note and the discard keep to draft.
  const shown = openListed ?? draft

  function send() {
    // Nothing is sent, and only the press is taken back. Returning before focusHeading also leaves
    // the focus on the send button.
    if (pane.isOpening()) return edit.pressSend(false) // The person has chosen another e-mail.
    // The save is passed as a function, not started here, so pane.send decides when it runs.
    pane.send(shown, () => edit.saveForSend(shown.id, edit.text))
    focusHeading()
  }

  return (
    <section
      aria-label={outcome === 'draft-ready' ? EMAIL_COPY.draftReply : undefined}
      className="rounded-card border border-border bg-surface shadow-card"
    >
      {outcome && (
        <div className="relative grid grid-cols-1 gap-3 px-5 py-4">
          {outcome === 'draft-ready' && (
            <EmailReplyBox draft={shown} edit={edit} write={write} locked={!!write && write.status !== 'failed'} />
          )}
          {outcome === 'needs-input' && <EmailQuestion draft={draft} />}
          {outcome === 'cannot-reply' && <EmailSkippedNote draft={draft} />}
        </div>
      )}
      <EmailDiscard
        draft={draft}
        write={isSaidByBox(write, edit) ? null : write}
        outcomeOnly={openPartial}
        busyShownByReply={isReply}
        onDiscard={() => pane.discard(draft)}
        onConfirmed={focusHeading}
      >
        {outcome === 'needs-input' && <OpenInVemra href={draft.webLink} size="bar" />}
        {isReply && (openListed || edit.editing) && <EmailEditButtons edit={edit} write={write} />}
        {isReply && edit.current && (
          <EmailSend
            gate={emailSendGate(shown, pane.mailbox?.state ?? 'connected', edit.text, write, pane.copiesOff(shown))}
            write={write}
            webLink={shown.webLink}
            gmailLink={pane.gmailLink}
            onSend={send}
            onPress={edit.pressSend}
            onGmailOpened={pane.gmailOpened}
          />
        )}
      </EmailDiscard>
    </section>
  )
}

/** A send that failed because its save did has the save's words, which the open box shows already. */
function isSaidByBox(write: EmailWriteView | null, { editing, status }: EmailEdit): boolean {
  // All three must hold. The box shows a save failure only while it is open, so with a closed box
  // the foot still has to say it. Messages are compared because a send can also fail for a reason
  // of its own, which the foot must show even if a save failed too.
  return editing && write?.status === 'failed' && status.status === 'failed' && status.message === write.message
}

function emailRecipient(draft: EmailDraft): string {
  // With a name the result has the form "Name <address>". Without one the bare address is
  // returned, so no empty name stands before the brackets.
  const name = emailName(draft)
  return name === '' ? draft.recipientEmail : `${name} <${draft.recipientEmail}>`
}

function BackToEmail({ onBack }: { readonly onBack: () => void }) {
  return (
    <IconButton label={EMAIL_COPY.backToEmail} onClick={onBack} className="-ms-2">
      <StripIcon icon={ArrowLeft} size={16} />
    </IconButton>
  )
}

function AddressLine({ label, value }: { readonly label: string; readonly value: string }) {
  // Callers pass absent values as '': an empty cc list joins to '' and a null client name falls
  // back to it, so such a line vanishes together with its label.
  if (value === '') return null
  return (
    <>
      <dt className="text-muted">{label}</dt>
      <dd className="select-text text-secondary wrap-anywhere">{value}</dd>
    </>
  )
}
