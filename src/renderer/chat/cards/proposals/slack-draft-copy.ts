/*
 * Holds the wording for a Slack draft and the checks on its text. Nearly every function takes the
 * destination, because isDm decides between "send" and "post" and a missing name needs its own
 * phrasing. The length limit feeds both the problem that blocks an edit and the character count
 * shown beside the field, so the two agree.
 */
import type { SlackDraft } from '../../../../bridge/chat/proposal-body'

const SLACK_DRAFT_MAX_LENGTH = 4_000
/**
 * The locale is fixed, so this reads "4,000" on every machine, in step with the English sentences
 * around it.
 */
const MAX_LABEL = SLACK_DRAFT_MAX_LENGTH.toLocaleString('en-US')
const POST_LABEL_MAX_LENGTH = 32
const UNNAMED_CHANNEL = 'a Slack channel'

type Destination = Pick<SlackDraft, 'isDm' | 'name'>

/** A direct message is sent. A message to a channel is posted. */
const verbs = ({ isDm }: Destination) =>
  isDm ? { post: 'send', posted: 'sent', Post: 'Send' } : { post: 'post', posted: 'posted', Post: 'Post' }

export const SLACK_DRAFT_COPY = { message: 'Message', closeDraft: 'Close draft', loadLatest: 'Load the latest version' }

/** In three parts, so that the name can be emphasised. */
export function slackDestinationLine({ isDm, name }: Destination) {
  if (!isDm) return { before: 'Posts to ', name: name ?? UNNAMED_CHANNEL, after: '' }
  // Without a name the first part drops its trailing space, because the last part begins with one:
  // "Goes as a direct message".
  return { before: name ? 'Goes to ' : 'Goes', name, after: ' as a direct message' }
}

export function slackPostLabel({ isDm, name }: Destination): string {
  if (!isDm) return `Post to ${name ?? UNNAMED_CHANNEL}`
  return name ? `Send DM to ${name}` : 'Send DM'
}

export function slackPostButtonLabel(to: Destination): string {
  const label = slackPostLabel(to)
  // With 32 characters allowed, "Post to " leaves 24 for a channel name and "Send DM to " leaves
  // 21 for a person's. A longer name is dropped whole, not cut.
  if (label.length <= POST_LABEL_MAX_LENGTH) return label
  return to.isDm ? 'Send DM' : 'Post'
}

/**
 * Both verbs take "ing" without a change of spelling, which this line and the close title rely on.
 */
export const slackPostBusyLabel = (to: Destination) => `${verbs(to).Post}ing…`

export const slackApproveTitle = (to: Destination) =>
  `Opens the draft so you can read and edit it — nothing is ${verbs(to).posted} until you press ${verbs(to).Post}`

export const slackCloseTitle = (to: Destination) => `Close the draft without ${verbs(to).post}ing it. It stays waiting.`

export const slackChangedMessage = (to: Destination) =>
  `This draft changed since you opened it. Review the latest version, then ${verbs(to).Post}.`

export const slackLoadLatestFirst = (to: Destination) => `Load the latest version before you ${verbs(to).post}.`

export const slackSaveFailedHeadline = (to: Destination) =>
  `Couldn't save your changes, so nothing was ${verbs(to).posted}.`

/** The limit is for edits. The agent's own draft may be longer. */
export function slackTextProblem(text: string, edited: boolean, to: Destination): string | null {
  if (!text.trim()) return `Write a message before ${verbs(to).post}ing it.`
  return edited && text.length > SLACK_DRAFT_MAX_LENGTH ? `Keep the message to ${MAX_LABEL} characters or fewer.` : null
}

export function slackCountText(length: number, edited: boolean, to: Destination): string {
  const count = `${length.toLocaleString('en-US')} / ${MAX_LABEL} characters`
  // Exactly 4,000 characters still gives the plain count. An unedited draft of 4,120 reads "4,120
  // / 4,000 characters — you can post it as it is; edit it down to save changes".
  if (length <= SLACK_DRAFT_MAX_LENGTH) return count
  const { post } = verbs(to)
  return edited
    ? `${count} — edit it down to save or ${post} it`
    : `${count} — you can ${post} it as it is; edit it down to save changes`
}
