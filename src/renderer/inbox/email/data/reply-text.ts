import { EMAIL_DRAFT_BODY_MAX } from '../../../../bridge/inbox/email-drafts'

/** A text box turns every line ending into a line feed, which is no edit. */
export const sameReply = (one: string, other: string) => one.replace(/\r\n?/g, '\n') === other.replace(/\r\n?/g, '\n')

export const replyTooLong = (text: string) => text.length > EMAIL_DRAFT_BODY_MAX
