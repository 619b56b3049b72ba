import { isUuid } from '../is-uuid'
import { escapeLinkText, textAfter } from './link-text'

export const MENTION_HREF_PREFIX = 'mention:'
const MENTION_ANCHOR_PREFIX = '#mention-'

/** `[@Ann Lee](mention:<user id>)`. Without a valid id, only the name is written. */
export function mentionMarkdown(userId: string, name: string): string {
  const text = `@${escapeLinkText(name)}`
  return isUuid(userId) ? `[${text}](${MENTION_HREF_PREFIX}${userId})` : text
}

export function mentionUserIdFromHref(href: unknown): string | null {
  const userId = textAfter(MENTION_HREF_PREFIX, href)
  return isUuid(userId) ? userId : null
}

/** The name as it was when the mention was made. */
export function mentionLabelFromText(linkText: string): string {
  return linkText.replace(/^@/, '')
}

/** From the hash of an address that opens a document at a person's mention. */
export function mentionUserIdFromAnchorHash(hash: unknown): string | null {
  const userId = textAfter(MENTION_ANCHOR_PREFIX, hash)
  return isUuid(userId) ? userId : null
}
