import { type InboxNotice, type InboxRow, oneLine } from '../../../bridge/inbox/inbox-list'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../bridge/time/time-units'
import { mediumUtcDay, shortUtcDay } from '../../shared/dates/utc-day'
import type { Verb } from '../data/inbox-outcomes'
import { INBOX_COPY, INBOX_NOT_HERE, type NotHere } from '../inbox-copy'

export const inboxRowTitle = ({ kind, title }: InboxRow) =>
  oneLine(title) ?? (kind === 'call' ? INBOX_COPY.untitledCall : INBOX_COPY.untitled)

export const inboxNoticeTitle = ({ title }: InboxNotice) => oneLine(title) ?? INBOX_COPY.untitledNotice

export const inboxAgentName = ({ agentName }: InboxRow) => oneLine(agentName) ?? INBOX_COPY.noAgent

export const inboxDecideLabel = (verb: Verb, title: string) => `${INBOX_COPY[verb]}: ${title}`

export const canDecideHere = (row: InboxRow) => row.canDecide && !row.needsAccountChoice

/** Why a decision has no buttons. Null for one that has them, and for other kinds. */
export function inboxNotHere(row: InboxRow): NotHere | null {
  if (row.kind !== 'decision' || canDecideHere(row)) return null
  if (row.needsAccountChoice) return { short: INBOX_COPY.needsAccountChoice, full: INBOX_COPY.needsAccountChoice }
  const ours = INBOX_NOT_HERE[row.cannotDecideReason ?? 'unknown']
  const sentence = row.cannotDecideSentence?.trim()
  return sentence && sentence !== INBOX_COPY.decideInVemra ? { ...ours, full: sentence } : ours
}

/** The line under the title: who asks, and about what. A reason can stand there alone. */
export function inboxRowDetail(row: InboxRow, hasReason: boolean): string | null {
  const subject = inboxRowSubject(row)
  if (subject === null) return hasReason ? null : inboxAgentName(row)
  return `${inboxAgentName(row)} · ${subject}`
}

function inboxRowSubject({ kind, about, folder, details }: InboxRow): string | null {
  if (kind === 'decision') return oneLine(about)
  if (kind === 'knowledge') return knowledgePlace(folder)
  return details?.kind === 'call' ? oneLine(details.participants.join(', ')) : null
}

function knowledgePlace(folder: InboxRow['folder']): string {
  return folder ? (oneLine(folder.name) ?? INBOX_COPY.unnamedFolder) : INBOX_COPY.companyWide
}

/** "now", "5m", "3h", "2d", and after a week the day. Null for a time that can't be read. */
export function shortAge(createdAt: string, now: number): string | null {
  const created = new Date(createdAt)
  const ageMs = now - created.getTime()
  if (Number.isNaN(ageMs)) return null
  if (ageMs < MINUTE_MS) return 'now'
  if (ageMs < HOUR_MS) return `${Math.floor(ageMs / MINUTE_MS)}m`
  if (ageMs < DAY_MS) return `${Math.floor(ageMs / HOUR_MS)}h`
  if (ageMs < 7 * DAY_MS) return `${Math.floor(ageMs / DAY_MS)}d`
  const isThisYear = created.getUTCFullYear() === new Date(now).getUTCFullYear()
  return (isThisYear ? shortUtcDay : mediumUtcDay)(created.toISOString())
}

/** How long a project has run: "3d", "2w", "5mo", "1y". Null before it starts. */
export function sinceWords(since: string, today: string): string | null {
  const days = Math.round((Date.parse(today) - Date.parse(since)) / DAY_MS)
  if (Number.isNaN(days) || days < 0) return null
  if (days < 7) return `${days}d`
  if (days < 30) return `${Math.floor(days / 7)}w`
  return days < 365 ? `${Math.floor(days / 30)}mo` : `${Math.floor(days / 365)}y`
}
