/*
 * Keeps the ids of threads renamed on this computer in a page preference, the latest rename last,
 * and marks those threads' titles as custom.
 */
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { writePreference } from '../../shared/page-preference'
import { readJsonPreference, textsIn } from '../preferences/read-json-preference'

const CHAT_RENAMES_STORAGE_KEY = 'vemra.chat.renames.v1'
const RENAMES_MAX = 200

const stored = () => textsIn(readJsonPreference(CHAT_RENAMES_STORAGE_KEY, 'chat.renames_restore_failed'))

export function rememberRename(threadId: string) {
  // Taking the id out before appending it avoids duplicates and makes it the newest. With 200 ids
  // stored, a new one pushes out the first.
  const threadIds = [...stored().filter((id) => id !== threadId), threadId].slice(-RENAMES_MAX)
  writePreference(CHAT_RENAMES_STORAGE_KEY, JSON.stringify(threadIds), 'chat.renames_persist_failed')
}

/** An older server doesn't say which titles a person chose. For those renamed on this computer we know. */
export function withRenames(threads: readonly ChatThreadRow[]): readonly ChatThreadRow[] {
  const renamed = new Set(stored())
  return threads.map((thread) => (renamed.has(thread.threadId) ? { ...thread, titleIsCustom: true } : thread))
}
