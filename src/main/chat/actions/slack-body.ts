import type { SlackBody, SlackDraft } from '../../../bridge/chat/proposal-body'
import { type Payload, textOf } from './payload-fields'

const DM_LABEL_PREFIX = 'DM to '
const UNNAMED_DM_LABEL = 'a Slack DM'
const UNNAMED_CHANNEL = 'a Slack channel'
/** A message to a person's own id arrives as a direct message too. */
const DM_ID = /^[DUW][A-Z\d]{8,}$/
const CHANNEL_ID = /^[CG][A-Z\d]{8,}$/
/** `<@U024BE7LH|ann>`, `<#C024BE7LR|general>`, `<!here>`. */
const MENTION = /<([@#!])([^<>|]+)(?:\|[@#]?([^<>]*))?>/g

export function slackBody(payload: Payload): SlackBody {
  const targetLabel = textOf(payload.targetLabel)
  const channel = textOf(payload.channel)
  const label = targetLabel ?? (isDmId(channel) === null ? channel : null)
  return {
    kind: 'slack',
    channel: targetLabel ?? channel,
    text: postableText(payload)?.replace(MENTION, plainMention) ?? null,
    draft: slackDraft(payload, label),
  }
}

/** Older drafts have only `markdown_text`. */
export const postableText = (payload: Payload) => textOf(payload.text) ?? textOf(payload.markdown_text)

function plainMention(_mention: string, sign: string, id: string, name?: string): string {
  if (sign === '#') return `#${name || 'channel'}`
  return `@${name || (sign === '!' ? id : 'someone')}`
}

function slackDraft(payload: Payload, label: string | null): SlackDraft {
  const channel = textOf(payload.channel)
  const isDm = isDmId(channel) ?? namesDm(label)
  return {
    text: postableText(payload) ?? '',
    stored: textOf(payload.text) !== null,
    isDm,
    name: isDm ? personName(label) : channelName(label, channel),
  }
}

/** Null for a text that is no conversation id at all. */
function isDmId(text: string | null): boolean | null {
  if (DM_ID.test(text ?? '')) return true
  return CHANNEL_ID.test(text ?? '') ? false : null
}

const namesDm = (label: string | null) =>
  label !== null && (label.startsWith(DM_LABEL_PREFIX) || label === UNNAMED_DM_LABEL)

function personName(label: string | null): string | null {
  const prefix = [DM_LABEL_PREFIX, '@'].find((candidate) => label?.startsWith(candidate))
  return (prefix && label?.slice(prefix.length).trim()) || null
}

function channelName(label: string | null, channel: string | null): string {
  if (!label || namesDm(label)) return UNNAMED_CHANNEL
  const isBareName = !label.startsWith('#') && label === channel?.trim() && isDmId(label) === null
  return isBareName ? `#${label}` : label
}
