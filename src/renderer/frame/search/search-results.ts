import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { chatName } from '../../chat/faces/chat-names'
import { AREAS, type AreaId } from '../../shared/navigation/areas'
import { matches, searchKey } from '../../shared/search-text'

/** How many chats show while nothing is typed. */
const RECENT_CHATS_SHOWN = 5

export type SearchResult = { readonly id: string; readonly label: string } & (
  | { readonly kind: 'area'; readonly area: AreaId }
  | { readonly kind: 'chat'; readonly thread: ChatThreadRow }
)

export function searchResults(query: string, threads: readonly ChatThreadRow[]) {
  const key = searchKey(query)
  const areas = AREAS.map(({ id, label }): SearchResult => ({ kind: 'area', id: `area-${id}`, area: id, label }))
  return { areas: areas.filter(({ label }) => matches(key, label)), chats: chatsGroup(key, threads) }
}

function chatsGroup(key: string, threads: readonly ChatThreadRow[]): SearchResult[] {
  const chats = threads.map(
    (thread): SearchResult => ({ kind: 'chat', id: `chat-${thread.threadId}`, thread, label: chatName(thread) }),
  )
  return key ? chats.filter(({ label }) => matches(key, label)) : chats.slice(0, RECENT_CHATS_SHOWN)
}
