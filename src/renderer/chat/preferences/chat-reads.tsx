/*
 * Shares one person's column preferences and read marks with the components below the provider.
 * The stored record is read when the provider mounts; changes then go through React state, and an
 * effect writes each new record back. What counts as unread is worked out from that record and the
 * store's threads, so the shared value is renewed when either changes.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { writePreference } from '../../shared/page-preference'
import { useThreads } from '../store/use-chat-store'
import { type ChatColumnPrefs, parsePrefs } from './chat-column-prefs'
import { readJsonPreference } from './read-json-preference'
import { unreadOf } from './read-marks'

type ChatReads = {
  readonly prefs: ChatColumnPrefs
  /** Applies a change and stores the result. The same function on every render. */
  readonly change: (change: (prefs: ChatColumnPrefs) => ChatColumnPrefs) => void
  readonly isUnread: (thread: ChatThreadRow) => boolean
  /** False for a thread that isn't listed. */
  readonly isUnreadId: (threadId: string | null) => boolean
}

const ReadsContext = createContext<ChatReads | null>(null)

export function useChatReads(): ChatReads {
  const reads = useContext(ReadsContext)
  if (!reads) throw new Error('The read marks are used outside ChatProvider')
  return reads
}

/** Provides the column's stored preferences and the read marks. They are kept per person, on this computer only. */
export function ChatReadsProvider({ userId, children }: { readonly userId: string; readonly children: ReactNode }) {
  const storageKey = `vemra.chat.column.v1.${userId}`
  const threads = useThreads()
  // The initializer runs for the first render only, so another `userId` needs a fresh mount.
  const [prefs, change] = useState(() => storedPrefs(storageKey))

  // This also runs after the first render, which stores a newly set `since`. Without that, the
  // first use would move to the present at every start.
  useEffect(() => writePreference(storageKey, JSON.stringify(prefs), 'chat.prefs_persist_failed'), [storageKey, prefs])

  const reads = useMemo((): ChatReads => {
    const isUnread = (thread: ChatThreadRow) => unreadOf(prefs, thread)
    const isUnreadId = (id: string | null) => threads.some((thread) => thread.threadId === id && isUnread(thread))
    // `change` is React's own state setter and stays the same, so the memo needn't depend on it.
    return { prefs, change, isUnread, isUnreadId }
  }, [prefs, threads])
  return <ReadsContext value={reads}>{children}</ReadsContext>
}

function storedPrefs(storageKey: string): ChatColumnPrefs {
  const prefs = parsePrefs(readJsonPreference(storageKey, 'chat.prefs_restore_failed'))
  return { ...prefs, since: prefs.since ?? new Date().toISOString() }
}
