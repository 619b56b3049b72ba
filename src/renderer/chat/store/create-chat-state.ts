import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import type { DesktopApi } from '../../../bridge/contract'
import { createListeners } from '../../../bridge/create-listeners'
import { oncePerFrame } from '../../shared/conversation/once-per-frame'
import { type ChatDesk, changeChat, chatOf, type DeskEntry, EMPTY_DESK } from './chat-desk'
import { elsewhereOf } from './chat-workspace'
import type { OpenChat } from './open-chat'

export type ChatApi = DesktopApi['chat']

export type ChatListState =
  | { readonly status: 'loading' | 'failed' }
  | { readonly status: 'ready'; readonly threads: readonly ChatThreadRow[]; readonly refreshFailed: boolean }

/** What names an open chat in the bar and the column. Typing and streaming never change it. */
export type ChatTab = Pick<OpenChat, 'threadId' | 'agentId' | 'agentName' | 'title' | 'withOthers'> & {
  readonly key: string
  /** The name of its workspace, where that isn't the chosen one. */
  readonly elsewhere: string | null
  /** Its agent's, while the chat is elsewhere: the agents that are known are those of the chosen workspace. */
  readonly picture: string | null
}

export type ChatState = {
  readonly desk: ChatDesk
  /** The id of the chosen workspace. */
  readonly workspaceId: string
  /** One for each chat of the desk. */
  readonly tabs: readonly ChatTab[]
  /** As it was read, with the threads whose delete is waiting. */
  readonly list: ChatListState
  /** The chat whose composer was last asked to take the focus, which may still have to load. A new record each time. */
  readonly focus: { readonly key: string; readonly hasGoneOn: () => boolean } | null
  /** The ids of the threads whose delete waits or is being sent. */
  readonly hidden: readonly string[]
  /** The delete that can still be undone. */
  readonly waiting: { readonly threadId: string; readonly title: string } | null
  /** Why the last delete failed. */
  readonly deleteNote: { readonly text: string; readonly seq: number } | null
}

export type ChatStateCell = ReturnType<typeof createChatState>

/** The one state that the parts of the chat store share. */
export function createChatState() {
  let state: ChatState = {
    desk: EMPTY_DESK,
    workspaceId: '',
    tabs: [],
    list: { status: 'loading' },
    focus: null,
    hidden: [],
    waiting: null,
    deleteNote: null,
  }
  const listeners = createListeners()
  const notify = oncePerFrame(() => {
    listeners.notify()
  })

  /** With "soon" the listeners hear of it with the next frame. */
  function set(change: Partial<ChatState>, when: 'now' | 'soon' = 'now') {
    state = { ...state, ...change }
    notify[when]()
  }

  function updateDesk(change: (desk: ChatDesk) => ChatDesk, when?: 'now' | 'soon') {
    const desk = change(state.desk)
    if (desk !== state.desk) show(desk, state.workspaceId, when)
  }

  function show(desk: ChatDesk, workspaceId: string, when?: 'now' | 'soon') {
    const tabs = desk.chats.map((entry) => tabOf(entry, workspaceId))
    set({ desk, workspaceId, ...(!isSame(tabs, state.tabs) && { tabs }) }, when)
  }

  return {
    get: () => state,
    set,
    subscribe: listeners.add,
    updateDesk,
    setWorkspace: (workspaceId: string) => show(state.desk, workspaceId),
    chatOf: (key: string) => chatOf(state.desk, key),
    elsewhereOf: ({ workspace }: OpenChat) => elsewhereOf(workspace, state.workspaceId),
    /** Does nothing for a chat that has been closed, unless it still holds something. */
    updateChat: (key: string, change: (chat: OpenChat) => OpenChat, when?: 'now' | 'soon') =>
      updateDesk((desk) => changeChat(desk, key, change), when),
    updateChats: (change: (chat: OpenChat) => OpenChat) =>
      updateDesk((desk) =>
        [...desk.chats, ...desk.closed].reduce((next, { key }) => changeChat(next, key, change), desk),
      ),
    listedThread: (threadId: string | null) =>
      state.list.status === 'ready' ? state.list.threads.find((thread) => thread.threadId === threadId) : undefined,
  }
}

function tabOf({ key, chat }: DeskEntry, workspaceId: string): ChatTab {
  const { threadId, agentId, agentName, title, withOthers, workspace, senders } = chat
  const elsewhere = elsewhereOf(workspace, workspaceId)
  const picture = elsewhere === null ? null : (senders?.lead.picture ?? null)
  return { key, threadId, agentId, agentName, title, withOthers, elsewhere, picture }
}

function isSame(tabs: readonly ChatTab[], before: readonly ChatTab[]): boolean {
  const fields = (tab: ChatTab) => Object.values(tab)
  const old = before.flatMap(fields)
  return tabs.length === before.length && tabs.flatMap(fields).every((value, at) => value === old[at])
}
