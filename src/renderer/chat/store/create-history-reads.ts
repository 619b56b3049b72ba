import type { ChatApi, ChatStateCell } from './create-chat-state'
import { activeTurn } from './open-chat'
import {
  endedTurnIds,
  type HistoryRead,
  needsCatchUp,
  type ThreadAnswer,
  threadCaughtUp,
  threadRead,
} from './saved-history'

/** How many open chats hold their messages while out of sight. */
const HISTORIES_KEPT = 20

/** Reads the saved messages of open chats: at first with a skeleton, later quietly. */
export function createHistoryReads({ api, cell }: { readonly api: ChatApi; readonly cell: ChatStateCell }) {
  /** The keys of the chats whose first read is out, and of those whose catch-up is. */
  const loading = new Set<string>()
  const catchingUp = new Set<string>()
  const holds = new Set<{ readonly key: string }>()
  /** The keys of the chats that came on screen last, the newest at the end. */
  let shownLately: readonly string[] = []

  function beginRead(key: string): HistoryRead | null {
    const chat = cell.chatOf(key)
    if (!chat?.threadId) return null
    const { threadId } = chat
    return { threadId, listedAt: cell.listedThread(threadId)?.lastMessageAt ?? null, drop: endedTurnIds(chat) }
  }

  /** A turn ended while the read was out, so the answer may lack it. */
  function isOvertaken(key: string, { drop }: HistoryRead): boolean {
    const chat = cell.chatOf(key)
    return chat !== undefined && endedTurnIds(chat).some((requestId) => !drop.includes(requestId))
  }

  /** Saved rows stay mounted through a catch-up, so a hold matters only while there are turns. */
  function isHeld(key: string): boolean {
    return Boolean(cell.chatOf(key)?.turns.length) && [...holds].some((hold) => hold.key === key)
  }

  async function load(key: string) {
    const read = beginRead(key)
    if (!read) return
    loading.add(key)
    const answer = await api.getThread(read.threadId).catch((error): ThreadAnswer => {
      console.error('chat.get_thread_failed', error)
      return { status: 'failed' }
    })
    loading.delete(key)
    const held = isHeld(key) && { drop: [], listedAt: null } // So that the release reads it once more.
    cell.updateChat(key, (chat) => threadRead(chat, { ...read, ...held }, answer))
    if (answer.status === 'ok') void catchUp(key)
  }

  async function catchUp(key: string) {
    const chat = cell.chatOf(key)
    const read = beginRead(key)
    if (!chat || !read || catchingUp.has(key) || isHeld(key)) return
    const thread = cell.listedThread(chat.threadId)
    // The list has the chats of the chosen workspace. One of another is read on with each read of the list.
    const isElsewhere =
      !thread && cell.elsewhereOf(chat) !== null && chat.saved?.status === 'ready' && !activeTurn(chat)
    if (!isElsewhere && !(thread && needsCatchUp(chat, thread))) return
    catchingUp.add(key)
    const answer = await api.getThread(read.threadId).catch((error): ThreadAnswer => {
      console.warn('chat.catch_up_failed', error)
      return { status: 'failed' }
    })
    catchingUp.delete(key)
    if (!isOvertaken(key, read) && !isHeld(key)) {
      cell.updateChat(key, (current) => threadCaughtUp(current, read, answer))
    }
    // The list may have moved on meanwhile. After a failure, its next read is the retry.
    if (answer.status === 'ok' && thread) void catchUp(key)
  }

  /** Their tabs stay, so the messages are all that a long day of chats could pile up. */
  function forgetOldHistories() {
    const { shown, floating } = cell.get().desk
    for (const { key, chat } of cell.get().desk.chats) {
      const isAtHand = key === shown || floating.includes(key) || shownLately.includes(key)
      const hasMore = chat.turns.length > 0 || cell.elsewhereOf(chat) !== null || chat.restarted
      if (isAtHand || hasMore || chat.saved?.status !== 'ready') continue
      cell.updateChat(key, (current) => ({ ...current, saved: { status: 'loading' } }))
    }
  }

  return {
    /** A chat has come on screen. Its messages are read if they aren't there. */
    shows(key: string) {
      shownLately = [...shownLately.filter((other) => other !== key), key].slice(-HISTORIES_KEPT)
      forgetOldHistories()
      if (cell.chatOf(key)?.saved?.status !== 'loading') void catchUp(key)
      else if (!loading.has(key)) void load(key)
    },

    retryThread(key: string) {
      if (cell.chatOf(key)?.saved?.status !== 'failed') return
      cell.updateChat(key, (chat) => ({ ...chat, saved: { status: 'loading' } }))
      void load(key)
    },

    /** Keeps the chat's turns from becoming saved rows, which mounts them anew. Returns a release function. */
    holdTurns(key: string) {
      const hold = { key }
      holds.add(hold)
      return () => {
        holds.delete(hold)
        void catchUp(key)
      }
    },
    catchUpAll() {
      const { chats, closed } = cell.get().desk
      for (const { key } of chats) void catchUp(key)
      // A closed chat can be let go once its message turns out to have arrived.
      for (const { key, chat } of closed) if (chat.turns.length > 0) void catchUp(key)
    },
  }
}
