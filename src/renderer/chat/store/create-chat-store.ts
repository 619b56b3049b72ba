import type { ChatPerson, ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { lateNoteFromHere } from '../../shared/navigation/late-notes'
import { startVisibleInterval } from '../../shared/reads/start-visible-interval'
import { CHAT_COPY } from '../chat-copy'
import { addPeople } from './add-people'
import {
  changeDraft,
  closeChat,
  isOnScreen,
  minimise,
  type Opened,
  openCreated,
  openSaved,
  place,
  type StartedChat,
  startChat,
  type Where,
} from './chat-desk'
import { createChatEdits } from './create-chat-edits'
import { createChatList } from './create-chat-list'
import { type ChatApi, createChatState } from './create-chat-state'
import { createChatTurns } from './create-chat-turns'
import { createHistoryReads } from './create-history-reads'
import { createKeptCards } from './create-kept-cards'
import type { HandOffPick, OpenChat } from './open-chat'
import type { StagedFile } from './staged-files'

/** A colleague's message comes by this poll alone. */
const LIST_REFRESH_MS = 15_000
const NO_PICKS = { agentId: null, agentName: null, handoff: null, draftModel: null }

export type ChatStore = ReturnType<typeof createChatStore>

/** The open chats and the thread list of the main window. Every late answer applies to the state as it is by then. */
export function createChatStore(api: ChatApi, newId: () => string = () => crypto.randomUUID()) {
  const cell = createChatState()
  const history = createHistoryReads({ api, cell })
  const list = createChatList({ api, cell, onRead: history.catchUpAll })
  const { dropWaitingDeletes, ...edits } = createChatEdits({ api, cell, list })
  const { receive, ...turns } = createChatTurns({ api, cell, newId, onTurnEnded: () => void list.reload() })

  const keptForCards = createKeptCards((threadId) =>
    cell.get().desk.chats.some(({ chat }) => chat.threadId === threadId),
  )

  const setField = (key: string, field: Partial<OpenChat>) => cell.updateChat(key, (chat) => ({ ...chat, ...field }))

  function open({ desk, key }: Opened): string {
    cell.updateDesk(() => desk)
    history.shows(key)
    return key
  }

  /** Resolves to a notice for each person who wasn't added. */
  async function addMembers(threadId: string, people: readonly ChatPerson[]) {
    const notices = await addPeople(api, threadId, people)
    void list.reload()
    return notices
  }

  return {
    getState: cell.get,
    subscribe: cell.subscribe,

    /** Follows the answers' pieces and polls the list. Returns a stop function. */
    follow() {
      const stops = [api.onPiece(receive), startVisibleInterval(list.reload, LIST_REFRESH_MS), dropWaitingDeletes]
      return () => {
        for (const stop of stops) stop()
      }
    },

    ...turns,
    ...edits,
    addMembers,
    retryThread: history.retryThread,
    holdTurns: history.holdTurns,
    keptForCards,
    reloadList: (options?: { readonly fresh: boolean }) => void list.reload(options),

    /**
     * A chat belongs to the workspace in which it was begun, however late its thread comes, and main sends its requests
     * there. One without a message will start in the new workspace, which has other agents and models.
     */
    workspaceChanged(from: string = CHAT_COPY.otherWorkspace, to: string | null = null) {
      cell.updateChats((chat) => {
        const isBegun = chat.threadId !== null || chat.turns.length > 0
        if (!isBegun) return { ...chat, ...NO_PICKS }
        const elsewhere = chat.elsewhere ?? from
        return { ...chat, elsewhere: elsewhere === to ? null : elsewhere }
      })
      void list.reload({ fresh: true })
    },

    setDraft: (key: string, draft: string) => setField(key, { draft }),
    /** For text that arrives late, such as dictation: `change` gets the draft as it is by then. */
    changeDraft: (key: string, change: (draft: string) => string, threadId: string | null = null) =>
      cell.updateDesk((desk) => changeDraft(desk, { key, threadId }, change)),
    setFiles: (key: string, change: (files: readonly StagedFile[]) => readonly StagedFile[]) =>
      cell.updateChat(key, (chat) => ({ ...chat, files: change(chat.files) })),
    setHandoff: (key: string, handoff: HandOffPick | null) => setField(key, { handoff }),
    setDraftModel: (key: string, draftModel: string | null) => setField(key, { draftModel }),

    // The three ways to open a chat. Each returns its key.
    newChat: (where: Where) => open(startChat(cell.get().desk, newId(), where)),

    pick: (thread: ChatThreadRow, where: Where) => open(openSaved(cell.get().desk, thread, newId(), where)),

    /** `where` is null for a chat that must not replace what the person has gone on to. */
    openStarted(started: StartedChat, where: Where | null) {
      const key = open(openCreated(cell.get().desk, started, newId(), where))
      const say = lateNoteFromHere()
      void addMembers(started.conversation.threadId, started.people).then((notices) => {
        cell.updateChat(key, (chat) => ({ ...chat, notices: [...chat.notices, ...notices] }))
        if (!isOnScreen(cell.get().desk, key)) for (const notice of notices) say(notice)
      })
      return key
    },

    focusChat: (key: string) => cell.set({ focus: { key } }),
    /** Resolves once the list has been read, or couldn't be. */
    listSettled: () =>
      new Promise<void>((resolve) => {
        const check = () => {
          if (cell.get().list.status === 'loading') return
          stop()
          resolve()
        }
        const stop = cell.subscribe(check)
        check()
      }),
    show(key: string, where: Where) {
      cell.updateDesk((desk) => place(desk, key, where))
      history.shows(key)
    },
    minimise: (key: string) => cell.updateDesk((desk) => minimise(desk, key)),
    /** A running answer isn't stopped: it is there when the thread is opened again. */
    close: (key: string) => cell.updateDesk((desk) => closeChat(desk, key)),
    back: () => cell.updateDesk((desk) => ({ ...desk, pane: 'list' })),
    /** A chat never shows on the page and in a window at once. */
    screenShows: (onScreen: boolean) =>
      cell.updateDesk((desk) => ({ ...(onScreen ? minimise(desk, desk.shown) : desk), onScreen })),
  }
}
