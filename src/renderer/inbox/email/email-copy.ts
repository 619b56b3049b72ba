/*
 * Holds the words of the email screens as constant objects, with a few functions that choose a
 * phrase by the kind of write, the draft's outcome or the reason of a failure. Nothing here keeps
 * state. Several records are keyed by the same strings that the components branch on, such as
 * 'needs-reconnect' or 'draft-ready', so a key has to change on both sides together.
 */
import {
  EMAIL_DRAFT_BODY_MAX,
  type EmailAlreadyHandled,
  type EmailOutcome,
  type ShortDraft,
} from '../../../bridge/inbox/email-drafts'
import { INBOX_REASONS, type InboxReason } from '../../shared/reads/inbox-reasons'
import { INBOX_COPY } from '../inbox-copy'

/** The writes that end a draft. */
export type EndKind = 'send' | 'discard'

export const EMAIL_COPY = {
  email: 'Email',
  tabs: 'Kinds of email',
  failed: "Couldn't load your email.",
  refreshFailed: "Couldn't refresh your email.",
  emptyTitle: 'No replies to review',
  empty: 'When an agent drafts a reply for you, it shows up here.',
  rowClosed: 'Already handled',
  noGmailLink: 'Open Vemra in your browser to connect Gmail.',
  noReplyExpected: 'No reply is expected.',
  yesterday: 'Yesterday',
  backToEmail: 'Back to email',
  noSubject: '(No subject)',
  to: 'To',
  cc: 'Cc',
  bcc: 'Bcc',
  client: 'Client',
  originalMessage: 'Original message',
  draftReply: 'Draft reply',
  edited: 'Edited',
  sources: 'Sources:',
  offeredTimes: 'Offered times:',
  skippedNote: 'No reply drafted.',
  actionElsewhereNote: 'To do elsewhere:',
  cancel: 'Cancel',
}

/**
 * The length limit is read from the bridge's constant, so the sentence follows it. The fixed
 * 'en-US' locale groups digits to suit the English text, whatever the system uses: 12000 would
 * read "12,000". The box shows tooLong, while tooLongTitle is the reason on the disabled Save
 * button.
 */
export const EMAIL_EDIT_COPY = {
  edit: 'Edit',
  done: 'Done',
  save: 'Save',
  saving: 'Saving…',
  saved: 'Saved',
  notSaved: 'Not saved',
  notSavedYet: 'Not saved yet',
  tooLong: `This reply is too long. Shorten it to ${EMAIL_DRAFT_BODY_MAX.toLocaleString('en-US')} characters.`,
  tooLongTitle: 'Shorten the reply to save it.',
  tryAgain: 'Try again',
  waitForSave: 'Wait until the reply is saved.',
}

/**
 * 'failed' and 'unconfirmed' are kept apart because an unconfirmed send may have reached the
 * recipient, and trying again could send it twice.
 */
export const EMAIL_SEND_COPY = {
  action: 'Approve & send',
  busy: 'Sending…',
  failed: "Couldn't send this reply.",
  unconfirmed: 'This reply may have gone out. Check your sent mail before you try again.',
  changed: "The reply, its recipients or its subject were changed, so it wasn't sent. Check it first.",
  emptyDraft: "An empty reply can't be sent.",
  fixRecipients: 'Fix the recipients in Vemra before you send this.',
  subjectMissing: 'Add a subject in Vemra before you send this.',
  addReplyTitle: 'The reply is empty.',
  addReply: 'Write a reply before you send it.',
  gmail: {
    'not-connected': 'Connect Gmail to send this reply.',
    'needs-reconnect': 'Reconnect Gmail to send this reply.',
  },
}

/**
 * There is no entry for 'connected', so that state has to be ruled out before a lookup.
 */
export const EMAIL_MAILBOX_COPY = {
  'not-connected': {
    title: 'Connect your mailbox',
    sentence: 'Once Gmail is connected, agents draft replies for you to check and send.',
    action: 'Connect Gmail',
  },
  'needs-reconnect': {
    title: 'Reconnect your mailbox',
    sentence: "Vemra's access to Gmail has run out. Your drafts are waiting.",
    action: 'Reconnect Gmail',
  },
}

/**
 * The base for every outcome below, and the source of their type. It has no "as const" because its
 * fields must stay plain strings and a boolean: with literal types the other titles and danger:
 * false would not fit.
 */
const DISCARD = {
  action: 'Discard',
  busy: 'Discarding…',
  done: 'Discarded',
  confirmTitle: 'Discard this draft?',
  // The name can be ''. Here the fallback opens the sentence and takes a capital; in the two
  // variants below it stands in the middle and does not.
  confirmBody: (name: string) => `${name || 'The sender'} gets no reply, and the draft can't be brought back.`,
  danger: true,
  failed: "Couldn't discard this draft.",
  unconfirmed: 'This may already be discarded.',
}

/**
 * The Record type demands an entry for each EmailOutcome, so a new outcome fails to compile until
 * it has words. The spread comes first in each variant, so the fields after it win and the rest,
 * such as busy and done, stay shared.
 */
export const EMAIL_DISCARD_COPY: Readonly<Record<EmailOutcome, typeof DISCARD>> = {
  'draft-ready': DISCARD,
  'needs-input': {
    ...DISCARD,
    confirmTitle: 'Discard this question?',
    confirmBody: (name) => `The agent won't draft a reply to ${name || 'the sender'}.`,
    failed: "Couldn't discard this question.",
  },
  'cannot-reply': {
    ...DISCARD,
    confirmTitle: 'Discard this note?',
    // This outcome has no draft to lose, hence danger: false, which gives the dialog its ordinary
    // look in place of the one for deletions.
    confirmBody: (name) => `The message from ${name || 'the sender'} stays in your mailbox.`,
    danger: false,
    failed: "Couldn't discard this note.",
  },
}

export const emailSaveFailedWords = (reason: InboxReason) => `Couldn't save your reply. ${INBOX_REASONS[reason]}`

/**
 * A reply handled as 'sent' is called approved, in line with emailDoneWords. Values other than
 * 'sent' and 'discarded' get the inbox's general wording.
 */
export function emailAlreadyHandledWords({ handledAs }: EmailAlreadyHandled): string {
  if (handledAs === 'sent') return 'This reply was already approved.'
  return handledAs === 'discarded' ? 'This draft was already discarded.' : INBOX_COPY.alreadyHandled
}

export const emailBusyWord = (kind: EndKind, { outcome }: ShortDraft) =>
  kind === 'send' ? EMAIL_SEND_COPY.busy : EMAIL_DISCARD_COPY[outcome].busy

/** Never "sent": the server may hand the mail on a little later. */
export const emailDoneWords = (kind: EndKind, { outcome }: ShortDraft) =>
  kind === 'send' ? 'Approved, on its way' : EMAIL_DISCARD_COPY[outcome].done

/**
 * Unconfirmed is checked first, since "Not sent" would claim more than is known. A missing flag
 * counts as a plain failure: kind 'discard' without it gives "Not discarded".
 */
export function emailRowFailedWord({ kind, isUnconfirmed }: { kind: EndKind; isUnconfirmed?: boolean }): string {
  if (isUnconfirmed) return kind === 'send' ? 'Send not confirmed' : 'Discard not confirmed'
  return kind === 'send' ? 'Not sent' : 'Not discarded'
}
