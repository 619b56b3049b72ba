import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatPerson, ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { createListeners } from '../../../bridge/create-listeners'
import { lateNoteFromHere } from '../../shared/navigation/late-notes'
import { watchPerson } from '../../shared/navigation/watch-person'
import { startVisibleInterval } from '../../shared/reads/start-visible-interval'
import { CHAT_COPY } from '../chat-copy'
import { addPeople } from './add-people'
import {
  changeDraft,
  closeChat,
  type DeskEntry,
  hasWaitingDraft,
  isOnScreen,
  minimise,
  type Opened,
  openCreated,
  openSaved,
  place,
  reopen,
  type StartedChat,
  startChat,
  type Where,
} from './chat-desk'
import { chosenWorkspace, elsewhereOf } from './chat-workspace'
import { createChatEdits } from './create-chat-edits'
import { createChatList } from './create-chat-list'
import { type ChatApi, type ChatState, createChatState } from './create-chat-state'
import { createChatTurns } from './create-chat-turns'
import { createHistoryReads } from './create-history-reads'
import { createKeptCards } from './create-kept-cards'
import { activeTurn, type ChatSenders, type HandOffPick, type OpenChat } from './open-chat'
import type { StagedFile } from './staged-files'

const LIST_REFRESH_MS = 15_000
const NO_PICKS = { handoff: null, draftModel: null }

export type ChatStore = ReturnType<typeof createChatStore>

/** The open chats and the thread list of the main window. Every late answer applies to the state as it is by then. */
export function createChatStore(api: ChatApi, newId: () => string = () => crypto.randomUUID()) {
  const cell = createChatState()
  const history = createHistoryReads({ api, cell })
  const list = createChatList({ api, cell, onRead: history.catchUpAll })
  const keptCards = createKeptCards((threadId) => cell.get().desk.chats.some(({ chat }) => chat.threadId === threadId))
  const { dropWaitingDeletes, ...edits } = createChatEdits({ api, cell, list, onDeleted: keptCards.forget })
  const { receive, ...turns } = createChatTurns({
    ...{ api, cell, newId },
    onTurnEnded: () => void list.reload(),
    onAnswered: keptCards.answered,
  })

  const closings = createListeners<string>()

  const setField = (key: string, field: Partial<OpenChat>) => cell.updateChat(key, (chat) => ({ ...chat, ...field }))

  function open({ desk, key }: Opened): string {
    cell.updateDesk(() => desk)
    history.shows(key)
    return key
  }

  /** Resolves to a notice for each person who wasn't added. */
  async function addMembers(threadId: string, people: readonly ChatPerson[]) {
    const notices = people.length > 0 ? await addOthers(threadId, people) : []
    void list.reload()
    return notices
  }

  async function addOthers(threadId: string, people: readonly ChatPerson[]) {
    cell.updateChats((chat) => (chat.threadId === threadId ? { ...chat, withOthers: true } : chat))
    const { added, notices } = await addPeople(api, threadId, people)
    // Also if the list can't be read now. As its agent's place, the chat would get what is meant for the agent alone.
    const joined = added.map(({ userId, displayName }) => ({ userId, name: displayName }))
    list.patch((threads) =>
      threads.map((row) => (row.threadId === threadId ? { ...row, people: [...(row.people ?? []), ...joined] } : row)),
    )
    return notices
  }

  /** `where` is null for a chat that must not replace what the person has gone on to, such as another workspace. */
  function openStarted(started: StartedChat, where: Where | null) {
    const isElsewhere = elsewhereOf(started.workspace, cell.get().workspaceId) !== null
    const target = isElsewhere ? null : where
    const left = target && !started.withOthers ? leftChat(cell.get(), started.agentId) : undefined
    const key = open(openCreated(cell.get().desk, started, newId(), target, left))
    const say = lateNoteFromHere()
    void addMembers(started.conversation.threadId, started.people).then((notices) => {
      cell.updateChat(key, (chat) => ({ ...chat, notices: [...chat.notices, ...notices] }))
      if (!isOnScreen(cell.get().desk, key)) for (const notice of notices) say(notice)
    })
    return key
  }

  const focusChat = (key: string) => cell.set({ focus: { key, hasGoneOn: watchPerson() } })

  return {
    getState: cell.get,
    subscribe: cell.subscribe,

    /** Follows the answers' pieces, and reads the list at intervals and on each return. Returns a stop function. */
    follow() {
      const onVisibilityChange = () => document.visibilityState === 'visible' && navigator.onLine && void list.reload()
      document.addEventListener('visibilitychange', onVisibilityChange)
      const stops = [api.onPiece(receive), startVisibleInterval(list.reload, LIST_REFRESH_MS), dropWaitingDeletes]
      return () => {
        document.removeEventListener('visibilitychange', onVisibilityChange)
        for (const stop of stops) stop()
      }
    },

    ...turns,
    ...edits,
    addMembers,
    retryThread: history.retryThread,
    holdTurns: history.holdTurns,
    keptForCards: keptCards.of,
    /** Whether a restart or a sign-out may lose what the person has written. */
    holdsText: () => hasWaitingDraft(cell.get().desk) || keptCards.holdsText(),
    reloadList: (options?: { readonly fresh: boolean }) => void list.reload(options),

    /** A chat in which nothing was begun moves along. The new workspace has other agents and models. */
    workspaceChosen(workspaceId: string) {
      cell.setWorkspace(workspaceId)
      cell.updateChats((chat) => (chat.workspace ? withoutElsewhereNotice(chat) : { ...chat, ...NO_PICKS }))
      void list.reload({ fresh: true })
    },

    setDraft: (key: string, draft: string) => setField(key, { draft }),
    /** For text that arrives late, such as dictation: `change` gets the draft as it is by then. */
    changeDraft: (key: string, change: (draft: string) => string, seen?: OpenChat) =>
      cell.updateDesk((desk) => changeDraft(desk, key, change, seen)),
    setFiles: (key: string, change: (files: readonly StagedFile[]) => readonly StagedFile[]) =>
      cell.updateChat(key, (chat) => ({ ...chat, files: change(chat.files) })),
    setSenders: (key: string, senders: ChatSenders) => setField(key, { senders }),
    setHandoff: (key: string, handoff: HandOffPick | null) => setField(key, { handoff }),
    setDraftModel: (key: string, draftModel: string | null) => setField(key, { draftModel }),

    // The three ways to open a chat. Each returns its key.
    newChat(where: Where) {
      const { desk } = cell.get()
      const left = leftChat(cell.get(), null)
      return open(left ? reopen(desk, left, where) : startChat(desk, newId(), where))
    },

    pick: (thread: ChatThreadRow, where: Where) =>
      open(openSaved(cell.get().desk, thread, newId(), where, chosenWorkspace())),

    openStarted,

    /**
     * Shows a chat with one agent alone (null is the manager) on the page: one that was closed with unsent words, an
     * unused one, or a new one. Answers with the refusal, if there is one.
     */
    async startWith(agent: ChatAgent | null, hasGoneOn: () => boolean) {
      const workspace = chosenWorkspace()
      const who = { agentName: agent?.name ?? null, agentId: agent && !agent.isManager ? agent.id : null }
      const known = leftChat(cell.get(), who.agentId) ?? unusedChat(cell.get(), who.agentId)
      if (known) {
        const isBusy = hasGoneOn()
        const key = open(reopen(cell.get().desk, known, isBusy ? null : 'screen'))
        if (!isBusy) focusChat(key)
        return null
      }
      const answer = await api.createThread(agent?.id ?? null, [], null, workspace.id)
      if (answer.status !== 'created') return answer
      if (!cell.get().desk.onScreen) return null
      const conversation = { threadId: answer.threadId, webLink: answer.webLink }
      const started = { ...who, workspace, conversation, people: [], withOthers: false }
      if (hasGoneOn()) openStarted(started, null)
      else focusChat(openStarted(started, 'screen'))
      return null
    },

    focusChat,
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
    close(key: string) {
      closings.notify(key)
      cell.updateDesk((desk) => closeChat(desk, key))
    },
    /** Before the person closes a chat. One that gives way to another on the page isn't closed. */
    onClose: closings.add,
    back: () => cell.updateDesk((desk) => ({ ...desk, pane: 'list' })),
    /** A chat never shows on the page and in a window at once. */
    screenShows: (onScreen: boolean) =>
      cell.updateDesk((desk) => ({ ...(onScreen ? minimise(desk, desk.shown) : desk), onScreen })),
  }
}

/** "Send" left a sentence there while another workspace was chosen. Its own may be the chosen one now. */
function withoutElsewhereNotice(chat: OpenChat): OpenChat {
  const notice = CHAT_COPY.belongsElsewhere(chat.workspace?.name ?? CHAT_COPY.otherWorkspace)
  return chat.notices.includes(notice) ? { ...chat, notices: chat.notices.filter((one) => one !== notice) } : chat
}

/** An open chat in which nothing was said. */
function unusedChat(state: ChatState, leadId: string | null) {
  return state.desk.chats.find(
    ({ chat }) => !chat.saved && chat.turns.length === 0 && isUnusedWith(state, chat, leadId),
  )
}

/** A closed chat in which nothing was said, as far as the server knows. The list doesn't offer it, so this brings it back. */
function leftChat(state: ChatState, leadId: string | null): DeskEntry | undefined {
  return state.desk.closed.find(({ chat }) => {
    const { threadId, workspace, saved, turns } = chat
    const isUnsent = workspace && !saved && turns.every(({ refusal, cancelledEarly }) => refusal || cancelledEarly)
    return (threadId === null || isUnsent) && !activeTurn(chat) && isUnusedWith(state, chat, leadId)
  })
}

/** In the chosen workspace, with this agent alone. Somebody else would get what is meant for the agent. */
function isUnusedWith({ list, hidden, workspaceId }: ChatState, chat: OpenChat, leadId: string | null): boolean {
  const { threadId, agentId, withOthers, workspace } = chat
  if (agentId !== leadId || withOthers || elsewhereOf(workspace, workspaceId) !== null) return false
  const listed = list.status === 'ready' ? list.threads.find((thread) => thread.threadId === threadId) : undefined
  const isUsed = listed?.lastMessageAt || listed?.client || listed?.people?.length || listed?.otherAgents?.length
  return !isUsed && !(threadId && hidden.includes(threadId))
}
