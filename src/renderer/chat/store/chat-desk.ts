import type { ChatPerson, ChatThreadRow, Conversation } from '../../../bridge/chat/chat-thread'
import { activeTurn, EMPTY_CHAT, type OpenChat } from './open-chat'

const MAX_FLOATING = 4

export type DeskEntry = {
  readonly key: string
  readonly chat: OpenChat
  /** The person started it, floated it or sent in it. A chat that was only looked at gives way to the next. */
  readonly kept: boolean
}

/** The open chats, and where each one shows. */
export type ChatDesk = {
  /** In the order in which they were opened. */
  readonly chats: readonly DeskEntry[]
  /** The chat on the chat page. */
  readonly shown: string | null
  /** Which of the two a narrow chat page shows. */
  readonly pane: 'conversation' | 'list'
  /** Oldest first. */
  readonly floating: readonly string[]
  /** The chat page is mounted. */
  readonly onScreen: boolean
  /** The draft of a chat that was closed before it had a thread. The next new chat takes it. */
  readonly carry: string
  /** What the composers of closed chats held, by thread id. It comes back when the thread is opened again. */
  readonly closedInput: ReadonlyMap<string, ComposerInput>
}

type ComposerInput = Pick<OpenChat, 'draft' | 'files' | 'handoff'>

/** A floating window, or the chat page. */
export type Where = 'float' | 'screen'

/** A thread that was just created, and the people still to be added to it. */
export type StartedChat = Pick<OpenChat, 'agentName' | 'agentId'> & {
  readonly conversation: Conversation
  readonly people: readonly ChatPerson[]
}

export type Opened = { readonly desk: ChatDesk; readonly key: string }

export const EMPTY_DESK: ChatDesk = {
  chats: [],
  shown: null,
  pane: 'list',
  floating: [],
  onScreen: false,
  carry: '',
  closedInput: new Map(),
}

export const entryOf = (desk: ChatDesk, key: string | null) => desk.chats.find((entry) => entry.key === key)

export function changeChat(desk: ChatDesk, key: string, change: (chat: OpenChat) => OpenChat): ChatDesk {
  const entry = entryOf(desk, key)
  const chat = entry && change(entry.chat)
  return chat && chat !== entry.chat ? changeEntry(desk, key, { chat }) : desk
}

export function keep(desk: ChatDesk, key: string): ChatDesk {
  return changeEntry(desk, key, { kept: true })
}

export function place(desk: ChatDesk, key: string, where: Where): ChatDesk {
  if (!entryOf(desk, key)) return desk
  if (where === 'float') {
    if (desk.onScreen && desk.shown === key) return { ...desk, pane: 'conversation' }
    return { ...keep(desk, key), floating: [...minimise(desk, key).floating, key].slice(-MAX_FLOATING) }
  }
  const before = entryOf(desk, desk.shown)
  const cleared = before && before.key !== key && replaceable(before) ? closeChat(desk, before.key) : desk
  return { ...minimise(cleared, key), shown: key, pane: 'conversation' }
}

export function minimise(desk: ChatDesk, key: string | null): ChatDesk {
  return { ...desk, floating: desk.floating.filter((floating) => floating !== key) }
}

export function closeChat(desk: ChatDesk, key: string): ChatDesk {
  const chat = entryOf(desk, key)?.chat
  return {
    ...minimise(desk, key),
    ...(desk.shown === key && { shown: null, pane: 'list' }),
    ...(chat?.threadId === null && chat.draft.trim() !== '' && { carry: chat.draft }),
    closedInput: chat ? withInputOf(chat, desk.closedInput) : desk.closedInput,
    chats: desk.chats.filter((entry) => entry.key !== key),
  }
}

export const isOnScreen = ({ onScreen, shown, floating }: ChatDesk, key: string) =>
  (onScreen && shown === key) || floating.includes(key)

/** What a closed chat's composer would hold now. It comes back with the thread, or with the next new chat. */
export function keepInputOf(desk: ChatDesk, chat: OpenChat): ChatDesk {
  const reopened = openThread(desk, chat.threadId)
  if (reopened && !holdsInput(reopened.chat)) {
    const { draft, files, handoff } = chat
    return changeChat(desk, reopened.key, (open) => ({ ...open, draft, files, handoff }))
  }
  const isNew = chat.threadId === null && chat.draft.trim() !== '' && desk.carry === ''
  return { ...desk, closedInput: withInputOf(chat, desk.closedInput), ...(isNew && { carry: chat.draft }) }
}

/** Also for a chat that was closed meanwhile, or closed and opened again under another key. */
export function changeDraft(
  desk: ChatDesk,
  { key, threadId }: { readonly key: string; readonly threadId: string | null },
  change: (draft: string) => string,
): ChatDesk {
  const open = entryOf(desk, key) ?? openThread(desk, threadId)
  if (open) return changeChat(desk, open.key, (chat) => ({ ...chat, draft: change(chat.draft) }))
  if (threadId === null) return { ...desk, carry: change(desk.carry) }
  const input = desk.closedInput.get(threadId) ?? { draft: '', files: [], handoff: null }
  const changed = { ...input, draft: change(input.draft) }
  return { ...desk, closedInput: new Map(desk.closedInput).set(threadId, changed) }
}

const openThread = ({ chats }: ChatDesk, threadId: string | null) =>
  threadId === null ? undefined : chats.find(({ chat }) => chat.threadId === threadId)

export function closeThread(desk: ChatDesk, threadId: string): ChatDesk {
  return desk.chats.reduce((next, { key, chat }) => (chat.threadId === threadId ? closeChat(next, key) : next), desk)
}

/** A chat without a thread. Its first message makes one. */
export function startChat(desk: ChatDesk, newKey: string, where: Where): Opened {
  return openBlank(desk, newKey, where, {})
}

/** Without a place it only joins the open chats: the person is busy elsewhere by now. */
export function openCreated(desk: ChatDesk, started: StartedChat, newKey: string, where: Where | null): Opened {
  const { conversation, agentName, agentId, people } = started
  return openBlank(desk, newKey, where, { ...conversation, agentName, agentId, withPeople: people.length > 0 })
}

/** A chat that wasn't open yet is loading: the caller reads its messages. */
export function openSaved(desk: ChatDesk, thread: ChatThreadRow, newKey: string, where: Where): Opened {
  const { threadId, agentName, agentId, title } = thread
  const open = openThread(desk, threadId)
  if (open) return { desk: place(desk, open.key, where), key: open.key }
  const closedInput = new Map(desk.closedInput)
  const input = closedInput.get(threadId)
  closedInput.delete(threadId)
  const chat: OpenChat = { ...EMPTY_CHAT, ...input, threadId, agentName, agentId, title, saved: { status: 'loading' } }
  const chats = [...desk.chats, { key: newKey, chat, kept: false }]
  return { desk: place({ ...desk, chats, closedInput }, newKey, where), key: newKey }
}

/** Also in a closed chat: the input comes back when the chat is opened again, but not after a restart. */
export function hasWaitingDraft({ chats, carry, closedInput }: ChatDesk): boolean {
  return carry !== '' || closedInput.size > 0 || chats.some(({ chat }) => holdsInput(chat))
}

function withInputOf(chat: OpenChat, closedInput: ChatDesk['closedInput']) {
  const { threadId, draft, files, handoff } = chat
  return threadId && holdsInput(chat) ? new Map(closedInput).set(threadId, { draft, files, handoff }) : closedInput
}

function openBlank(desk: ChatDesk, newKey: string, where: Where | null, fields: Partial<OpenChat>): Opened {
  const blank = where && desk.chats.find(({ chat }) => isBlank(chat))
  const key = blank?.key ?? newKey
  const draft = where ? desk.carry : ''
  const entry = { key, kept: true, chat: { ...(blank?.chat ?? EMPTY_CHAT), draft, ...fields } }
  const chats = blank ? desk.chats.map((other) => (other === blank ? entry : other)) : [...desk.chats, entry]
  if (where === null) return { desk: { ...desk, chats }, key }
  return { desk: place({ ...desk, chats, carry: '' }, key, where), key }
}

function isBlank(chat: OpenChat): boolean {
  return chat.threadId === null && chat.saved === null && chat.turns.length === 0 && !holdsInput(chat)
}

function replaceable({ kept, chat }: DeskEntry): boolean {
  return !kept && !holdsInput(chat) && !activeTurn(chat)
}

function holdsInput({ draft, files, handoff }: ComposerInput): boolean {
  return draft.trim() !== '' || files.length > 0 || handoff !== null
}

function changeEntry(desk: ChatDesk, key: string, change: Partial<DeskEntry>): ChatDesk {
  return { ...desk, chats: desk.chats.map((entry) => (entry.key === key ? { ...entry, ...change } : entry)) }
}
