import type { AskRow } from '../../../bridge/answers/ask-row'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { type ChatColumnPrefs, without } from './chat-column-prefs'

const SEEN_MAX = 500

type Thread = Pick<ChatThreadRow, 'threadId' | 'lastMessageAt'>

export function lastReadOf({ seen, since }: ChatColumnPrefs, threadId: string): string | null {
  return seen[threadId] ?? since
}

export function unreadOf(prefs: ChatColumnPrefs, { threadId, lastMessageAt }: Thread): boolean {
  return prefs.unread.includes(threadId) || isLater(lastMessageAt, lastReadOf(prefs, threadId))
}

/** Notes the thread read up to its `lastMessageAt`. The same record when that changes nothing. */
export function markRead(prefs: ChatColumnPrefs, thread: Thread): ChatColumnPrefs {
  const noted = noteSeen(prefs, thread)
  return noted.unread.includes(thread.threadId) ? { ...noted, unread: without(noted.unread, thread.threadId) } : noted
}

export function markUnread(prefs: ChatColumnPrefs, threadId: string): ChatColumnPrefs {
  return { ...prefs, unread: [...without(prefs.unread, threadId), threadId] }
}

/** The id of the first row that somebody else wrote after `readAt`. */
export function firstNewRow(rows: readonly AskRow[], isOwn: (index: number) => boolean, readAt: string | null) {
  if (readAt === null) return null
  return rows.find(({ createdAt }, index) => !isOwn(index) && isLater(createdAt, readAt))?.id ?? null
}

/** Any time is later than none. A text that isn't a time is neither later nor earlier. */
export function isLater(time: string | null, than: string | null): boolean {
  return time !== null && (than === null || Date.parse(time) > Date.parse(than))
}

function noteSeen(prefs: ChatColumnPrefs, { threadId, lastMessageAt }: Thread): ChatColumnPrefs {
  if (lastMessageAt === null || !isLater(lastMessageAt, lastReadOf(prefs, threadId))) return prefs
  const others = Object.entries(prefs.seen).filter(([id]) => id !== threadId)
  return { ...prefs, seen: Object.fromEntries([...others.slice(1 - SEEN_MAX), [threadId, lastMessageAt]]) }
}
