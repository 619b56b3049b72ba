import { useEffect, useState } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { useWindowLooking } from '../../shared/focus/use-window-looking'
import { useChatReads } from '../preferences/chat-reads'
import { isLater, lastReadOf, markRead } from '../preferences/read-marks'
import type { OpenChat } from '../store/open-chat'

/**
 * Marks the chat read while the person looks at its newest message. Returns the time after which messages were new
 * when the chat was first shown, so that the "New" line stays where it is until the person writes.
 */
export function useChatReading(chat: OpenChat, thread: ChatThreadRow | undefined, atBottom: boolean): string | null {
  const { prefs, change, isUnread } = useChatReads()
  const isLooking = useWindowLooking()
  const [newLine, setNewLine] = useState<{ readonly threadId: string; readonly at: string | null } | null>(null)

  if (thread && newLine?.threadId !== thread.threadId) {
    // The answers in a chat that was started here were seen as they came.
    setNewLine({ threadId: thread.threadId, at: chat.saved ? lastReadOf(prefs, thread.threadId) : null })
  } else if (newLine?.at && chat.turns.length > 0) {
    // Whoever writes has caught up. The line would otherwise appear above the answer once that is saved.
    setNewLine({ ...newLine, at: null })
  }

  // "Mark as unread", pressed while the chat shows, holds until the chat is left and opened again.
  const isMarked = thread !== undefined && prefs.unread.includes(thread.threadId)
  const [wasRead, setWasRead] = useState(false)
  if (thread && !isMarked && !wasRead) setWasRead(true)
  const mayRead = thread && atBottom && isLooking && !(isMarked && wasRead)
  const threadId = mayRead && isUnread(thread) ? thread.threadId : null
  const lastMessageAt = thread ? shownUpTo(chat, thread) : undefined
  useEffect(() => {
    if (threadId && lastMessageAt !== undefined) change((current) => markRead(current, { threadId, lastMessageAt }))
  }, [threadId, lastMessageAt, change])

  return newLine?.threadId === chat.threadId ? newLine.at : null
}

/** The time of the newest message on screen. Undefined while the messages on screen aren't current. */
function shownUpTo({ saved, turns }: OpenChat, thread: ChatThreadRow): string | null | undefined {
  if (saved && (saved.status !== 'ready' || saved.behind)) return undefined
  if (turns.length > 0) return thread.lastMessageAt
  if (!saved) return undefined
  // An answer's row has the time of its first tool call, which is before the time that the list gives.
  const newestRowAt = saved.rows.at(-1)?.createdAt ?? null
  return isLater(newestRowAt, saved.listedAt) ? newestRowAt : saved.listedAt
}
