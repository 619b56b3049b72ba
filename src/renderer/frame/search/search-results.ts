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
  const isMatch = ({ label }: SearchResult) => matches(key, label)
  const areas = AREAS.map(({ id, label }): SearchResult => ({ kind: 'area', id: `area-${id}`, area: id, label }))
  const chats = threads.map(
    (thread): SearchResult => ({ kind: 'chat', id: `chat-${thread.threadId}`, thread, label: chatName(thread) }),
  )
  return { areas: areas.filter(isMatch), chats: key ? chats.filter(isMatch) : chats.slice(0, RECENT_CHATS_SHOWN) }
}
