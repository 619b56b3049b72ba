/*
 * Turns threads, messages and times into the short texts that the chat list and the title bar
 * show. They are plain functions without state; `chatListTime` even gets the current time passed
 * in.
 */
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { WEEKDAY_NAMES } from '../../../bridge/tasks/rule-text'
import { daysBetween } from '../../shared/dates/local-day'
import { DEFAULT_AGENT_NAME } from '../../shared/faces/face-of'
import { CHAT_COPY } from '../chat-copy'
import type { OpenChat } from '../store/open-chat'

const YESTERDAY = 'Yesterday'

export const agentNameOf = ({ agentName }: { readonly agentName: string | null }) => agentName ?? DEFAULT_AGENT_NAME

export const firstName = (name: string) => name.trim().split(' ')[0] ?? name

/** A thread that has no title yet goes by its members. */
export function chatName(thread: ChatThreadRow): string {
  const { title, otherAgents = [], people = [] } = thread
  const members = [
    agentNameOf(thread),
    ...otherAgents.map(({ name }) => name),
    ...people.map(({ name }) => firstName(name)),
  ]
  // With `||`, a title of nothing but spaces also falls back to the members.
  return title?.trim() || members.join(', ')
}

export function barTitle(chat: Pick<OpenChat, 'threadId' | 'title' | 'agentName'>, threads: readonly ChatThreadRow[]) {
  const thread = threads.find(({ threadId }) => threadId === chat.threadId)
  // The listed thread wins over the title that the open chat holds, so bar and list show the same
  // name.
  return thread ? chatName(thread) : chat.title?.trim() || (chat.agentName ?? CHAT_COPY.untitled)
}

/** What a screen reader says of a row: its parts, each once. */
export function spokenName(...parts: readonly (string | false | null | undefined)[]): string {
  // The set drops repeats and keeps the first place of each: "Ada", null, "Unread", "Ada" gives
  // "Ada, Unread".
  return [...new Set(parts.filter(Boolean))].join(', ')
}

/** A message as one line of plain text. */
export function chatPreviewLine(markdown: string | null | undefined): string {
  // Links are reduced to their text first. Line breaks go last, because the second pattern finds
  // headings, bullets and table rules by line starts. A lone pipe becomes a space, so that the
  // cells of "|A|B|" don't run together.
  return (markdown ?? '')
    .replace(/!?\[([^\][]*)\]\([^()]*\)/g, '$1')
    .replace(/^[ \t]*(?:[#>]+|[-*+] |\d+\. )|^[-| :]+$|[*`|]|~~/gm, (mark) => (mark === '|' ? ' ' : ''))
    .replace(/\s+/g, ' ')
    .trim()
}

/** "14:05", "Yesterday", "Monday", "Mar 7" or "Mar 7, 2025". Empty for what isn't a time. */
export function chatListTime(time: string | null, now: Date): string {
  // `new Date(null)` would be a valid time in 1970, so null is made NaN.
  const at = new Date(time ?? Number.NaN)
  if (Number.isNaN(at.getTime())) return ''
  const days = daysBetween(at, now)
  // A time later than today gives a negative count and also reads as a clock time.
  if (days <= 0) return at.toTimeString().slice(0, 5)
  if (days === 1) return YESTERDAY
  // Six days back still gets its weekday. Seven days back would bear today's name, so it gets a
  // date.
  if (days < WEEKDAY_NAMES.length) return WEEKDAY_NAMES[at.getDay()] ?? ''
  const year = at.getFullYear() === now.getFullYear() ? undefined : 'numeric'
  return at.toLocaleDateString('en-US', { month: 'short', day: 'numeric', year })
}
