// What is shown of a stored link, and what a typed one becomes.
import { isBareLinearId } from '../../../bridge/tasks/field-links'
import type { UrlValue } from '../../../bridge/tasks/field-values'

const LINEAR_HOST = 'linear.app'
const LINEAR_MARK = 'L'
const LINEAR_ISSUE_PATH = /^\/[^/]+\/issue\/([a-z][a-z0-9]*-\d+)(?:\/|$)/i

/** Services that are known by another letter than their address begins with. */
const LINK_MARKS: Readonly<Record<string, string>> = {
  'app.asana.com': 'A',
  'app.slack.com': 'S',
  'docs.google.com': 'G',
  'drive.google.com': 'G',
}

export type LinkCardView = {
  /** One character, in a small square. */
  readonly mark: string
  readonly title: string
  /** Empty for a link without one. */
  readonly host: string
  /** What the card opens. */
  readonly href: string | null
  readonly linear: boolean
}

export function linkCardView({ url, label }: UrlValue, linearField: boolean): LinkCardView {
  const issue = { mark: LINEAR_MARK, host: LINEAR_HOST, linear: true }
  if (linearField && isBareLinearId(url)) return { ...issue, title: url.toUpperCase(), href: null }
  const ticketId = linearField && linearTicketIdFromUrl(url)
  if (ticketId) return { ...issue, title: ticketId, href: url }

  const host = linkHost(url)
  const mark = Object.hasOwn(LINK_MARKS, host) ? LINK_MARKS[host] : host.charAt(0).toUpperCase()
  return { mark: mark || '?', title: label || host || url, host, href: url, linear: false }
}

function linearTicketIdFromUrl(url: string): string | null {
  if (linkHost(url) !== LINEAR_HOST) return null
  return LINEAR_ISSUE_PATH.exec(new URL(url).pathname)?.[1]?.toUpperCase() ?? null
}

function linkHost(url: string): string {
  return URL.canParse(url) ? new URL(url).hostname.replace(/^www\./, '') : ''
}

/** The label, or the address without what every address has. */
export function urlDisplayText({ url, label }: UrlValue): string {
  return label || url.replace(/^https?:\/\/(?:www\.)?/i, '').replace(/\/$/, '')
}

/** Null when no link was typed. */
export function linkDraftToValue(draft: string, linearField: boolean): UrlValue | null {
  const url = draft.trim()
  if (url === '') return null
  return { url: linearField && isBareLinearId(url) ? url.toUpperCase() : url }
}

/** The text to correct, of a stored value that can't be read. */
export function rawUrlText(raw: unknown): string {
  const text = typeof raw === 'object' && raw !== null ? Reflect.get(raw, 'url') : raw
  return typeof text === 'string' ? text : ''
}
