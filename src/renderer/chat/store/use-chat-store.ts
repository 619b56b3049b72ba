import { createContext, useContext, useMemo, useSyncExternalStore } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { appWorkspaceOf, asksForWorkspace, useWorkspaces } from '../../shared/workspace/use-workspaces'
import { entryOf } from './chat-desk'
import { elsewhereOf } from './chat-workspace'
import type { ChatListState, ChatState } from './create-chat-state'
import type { ChatStore } from './create-chat-store'
import type { OpenChat } from './open-chat'

export const NO_THREADS: readonly ChatThreadRow[] = []

export const ChatStoreContext = createContext<ChatStore | null>(null)

/** The store's operations. They never change, so this causes no render. */
export function useChatStore(): ChatStore {
  const store = useContext(ChatStoreContext)
  if (!store) throw new Error('The chat store is used outside ChatProvider')
  return store
}

/** Renders again only when the selected value changes. `select` must not build a new object. */
export function useChatState<Value>(select: (state: ChatState) => Value): Value {
  const { subscribe, getState } = useChatStore()
  return useSyncExternalStore(subscribe, () => select(getState()))
}

/** Changes with every keystroke and every piece in that chat. */
export const useOpenChat = (key: string) => useChatState(({ desk }) => entryOf(desk, key)?.chat)

/** The name of the chat's workspace, where that isn't the chosen one. */
export const useElsewhere = ({ workspace }: Pick<OpenChat, 'workspace'>) =>
  useChatState(({ workspaceId }) => elsewhereOf(workspace, workspaceId))

/** The thread list, without the threads that are being deleted. */
export function useChatList(): ChatListState {
  const list = useChatState((state) => state.list)
  const hidden = useChatState((state) => state.hidden)
  return useMemo(() => {
    if (list.status !== 'ready' || hidden.length === 0) return list
    return { ...list, threads: list.threads.filter(({ threadId }) => !hidden.includes(threadId)) }
  }, [list, hidden])
}

/** The chats can't be read before the person has chosen a workspace. Trying again wouldn't help. */
export function useNeedsWorkspace(): boolean {
  const workspaces = useWorkspaces()
  const isRead = useChatState(({ list }) => list.status === 'ready')
  return !isRead && appWorkspaceOf(workspaces) === null && asksForWorkspace(workspaces)
}

/** Empty while the list isn't ready. */
export function useThreads(): readonly ChatThreadRow[] {
  const list = useChatList()
  return list.status === 'ready' ? list.threads : NO_THREADS
}

export function useListedThread(threadId: string | null): ChatThreadRow | undefined {
  return useThreads().find((thread) => thread.threadId === threadId)
}
