// The replies that agents drafted, and what becomes of saving, sending and discarding them.
import type { InboxRefusal } from './inbox-answers'

/** The longest reply that the server stores, in UTF-16 units. */
export const EMAIL_DRAFT_BODY_MAX = 20_000
/** The longest unsaved text that main holds. It is far longer, so that a reply that is too long survives a reload. */
export const EMAIL_HELD_BODY_MAX = 200_000

export const EMAIL_OUTCOMES = ['draft-ready', 'needs-input', 'cannot-reply'] as const
export const MAILBOX_STATES = ['connected', 'not-connected', 'needs-reconnect'] as const
export const CANNOT_SEND_REASONS = ['empty_draft', 'has_attachments', 'needs_permission', 'unknown'] as const

export type EmailOutcome = (typeof EMAIL_OUTCOMES)[number]
export type MailboxState = (typeof MAILBOX_STATES)[number]
export type MailboxProblem = Exclude<MailboxState, 'connected'>
export type CannotSendReason = (typeof CANNOT_SEND_REASONS)[number]

/** Enough to name a draft that the list no longer has. */
export type ShortDraft = {
  readonly outcome: EmailOutcome
  readonly recipientEmail: string
  readonly recipientName: string | null
  readonly subject: string
  readonly clientName: string | null
  readonly createdAt: string
}

/** Only an https link has an `href` and a `host`. */
export type NextStepLink = { readonly href: string | null; readonly label: string; readonly host: string | null }

export type EmailDraft = ShortDraft & {
  readonly id: string
  readonly cc: readonly string[]
  readonly bcc: readonly string[]
  readonly draftBody: string
  readonly edited: boolean
  readonly question: string | null
  readonly choices: readonly string[] | null
  /** Why no reply was written. */
  readonly reason: string | null
  readonly nextStep: { readonly label: string; readonly link: NextStepLink | null } | null
  readonly original: { readonly from: string; readonly at: string; readonly body: string }
  readonly sources: readonly { readonly title: string; readonly link: string | null }[] | null
  readonly sourcesDescribeSavedReply: boolean
  readonly offeredTimes: readonly { readonly startsAt: string; readonly label: string }[] | null
  readonly canSend: boolean
  /** Null exactly when it can be sent. */
  readonly cannotSendReason: CannotSendReason | null
  readonly webLink: string | null
}

export type EmailListPage = {
  readonly mailbox: MailboxState
  readonly drafts: readonly EmailDraft[]
  readonly gmailLink: string | null
}

export type EmailEditText = { readonly draftId: string; readonly draftBody: string }
export type EmailSaved = { readonly status: 'saved'; readonly draftBody: string; readonly edited: boolean }
/** `handledAs` is the server's word for what became of the draft. */
export type EmailAlreadyHandled = { readonly status: 'already-handled'; readonly handledAs: string | null }
/** The write was given up before its turn, so the server never saw it. */
export type EmailNotMade = { readonly status: 'not-made'; readonly why: 'expired' | 'cancelled' }
export type EmailRefused = {
  readonly status: 'refused'
  readonly userMessage: string | null
  readonly forbidden: boolean
  readonly copiesOff?: true
}

type WriteFailure = EmailAlreadyHandled | EmailNotMade | InboxRefusal
/** "unconfirmed": the server may have carried it out. */
type EndFailure = WriteFailure | EmailRefused | { readonly status: 'busy' | 'unconfirmed' }

/** "changed": not saved, since the reply was only shown here, and has been corrected elsewhere. */
export type EmailSaveResult = EmailSaved | { readonly status: 'changed' } | WriteFailure
export type EmailDiscardResult = { readonly status: 'ok' } | EndFailure
export type EmailSendResult =
  | { readonly status: 'accepted'; readonly dispatched: boolean }
  | { readonly status: 'not-saved'; readonly save: EmailSaveResult | null }
  /** Not sent: its text, its recipients or its subject aren't those that the app showed. */
  | { readonly status: 'changed' }
  | { readonly status: 'gmail-not-connected' | 'gmail-needs-reconnect'; readonly message: string | null }
  | { readonly status: 'cannot-send-here'; readonly reason: CannotSendReason; readonly message: string | null }
  | EndFailure

/** The result is null when the write threw. */
export type FinishedWrite =
  | { readonly kind: 'save'; readonly result: EmailSaveResult | null }
  | { readonly kind: 'send'; readonly result: EmailSendResult | null }
  | { readonly kind: 'discard'; readonly result: EmailDiscardResult | null }
export type EmailWriteKind = FinishedWrite['kind']

/** A write that is out, or one that is done and that no page has shown yet. */
export type EmailWrite = { readonly draftId: string; readonly writeId: number; readonly draft: ShortDraft | null } & (
  | { readonly phase: 'out'; readonly kind: EmailWriteKind }
  | ({ readonly phase: 'done' } & FinishedWrite)
)
