import type { ChatPerson, ChatThreadRow, Conversation } from '../../../bridge/chat/chat-thread'
import type { ChatWorkspace } from './chat-workspace'
import { activeTurn, EMPTY_CHAT, holdsInput, holdsOnlyCopy, isOnlyHere, type OpenChat } from './open-chat'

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
  /** The draft of a chat that was closed before anything was sent in it. The next new chat takes it. */
  readonly carry: string
  /** Closed chats that hold what stands nowhere else yet. Late answers reach them, and they come back when reopened. */
  readonly closed: readonly DeskEntry[]
}

/** A floating window, or the chat page. */
export type Where = 'float' | 'screen'

/** A thread that was just created, and the people still to be added to it. */
export type StartedChat = Pick<OpenChat, 'agentName' | 'agentId' | 'withOthers'> & {
  readonly workspace: ChatWorkspace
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
  closed: [],
}

export const entryOf = (desk: ChatDesk, key: string | null) => desk.chats.find((entry) => entry.key === key)

/** Also a closed one. */
export const chatOf = (desk: ChatDesk, key: string) =>
  (entryOf(desk, key) ?? desk.closed.find((entry) => entry.key === key))?.chat

/** Also changes a closed chat, which is let go once it holds nothing more. */
export function changeChat(desk: ChatDesk, key: string, change: (chat: OpenChat) => OpenChat): ChatDesk {
  const before = chatOf(desk, key)
  const chat = before && change(before)
  if (!chat || chat === before) return desk
  if (entryOf(desk, key)) return changeEntry(desk, key, { chat })
  const closed = desk.closed.map((entry) => (entry.key === key ? { ...entry, chat } : entry))
  return { ...desk, closed: closed.filter((entry) => holdsOnlyCopy(entry.chat)) }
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
  const entry = entryOf(desk, key)
  if (!entry) return desk
  const { chat } = entry
  const isCarried = isOnlyDraft(chat) && desk.carry === ''
  return {
    ...minimise(desk, key),
    ...(desk.shown === key && { shown: null, pane: 'list' }),
    chats: desk.chats.filter((other) => other !== entry),
    ...(isCarried ? { carry: chat.draft } : holdsOnlyCopy(chat) && { closed: [...desk.closed, entry] }),
  }
}

export const isOnScreen = ({ onScreen, shown, floating }: ChatDesk, key: string) =>
  (onScreen && shown === key) || floating.includes(key)

/** Also for a chat that was closed meanwhile, or closed and opened again under another key. `seen` is how it last was. */
export function changeDraft(
  desk: ChatDesk,
  key: string,
  change: (draft: string) => string,
  seen: OpenChat = EMPTY_CHAT,
): ChatDesk {
  const { threadId } = seen
  const entry = chatOf(desk, key) ? { key } : (threadOf(desk.chats, threadId) ?? threadOf(desk.closed, threadId))
  if (entry) return changeChat(desk, entry.key, (chat) => ({ ...chat, draft: change(chat.draft) }))
  const { webLink, agentName, agentId, title, workspace, withOthers } = seen
  if (threadId === null && workspace === null) return { ...desk, carry: change(desk.carry) }
  const hasHistory = threadId !== null && (seen.saved !== null || seen.turns.length > 0)
  const saved = hasHistory ? ({ status: 'loading' } as const) : null
  const who = { threadId, webLink, agentName, agentId, title, workspace, withOthers }
  const chat = { ...EMPTY_CHAT, ...who, saved, draft: change('') }
  return { ...desk, closed: [...desk.closed, { key, chat, kept: false }] }
}

const threadOf = (entries: readonly DeskEntry[], threadId: string | null) =>
  threadId === null ? undefined : entries.find(({ chat }) => chat.threadId === threadId)

export function closeThread(desk: ChatDesk, threadId: string): ChatDesk {
  return desk.chats.reduce((next, { key, chat }) => (chat.threadId === threadId ? closeChat(next, key) : next), desk)
}

/** The thread is gone, and with it all that was kept for its return. */
export function forgetThread(desk: ChatDesk, threadId: string): ChatDesk {
  return { ...desk, closed: desk.closed.filter(({ chat }) => chat.threadId !== threadId) }
}

/** A chat without a thread, with the manager. Its first message makes one. */
export function startChat(desk: ChatDesk, newKey: string, where: Where): Opened {
  return openBlank(desk, newKey, where, {})
}

/**
 * Without a place it only joins the open chats: the person is busy elsewhere by now. `left` is a closed chat whose unsent
 * words it takes over.
 */
export function openCreated(
  desk: ChatDesk,
  started: StartedChat,
  newKey: string,
  where: Where | null,
  left?: DeskEntry,
): Opened {
  const { conversation, people: _, ...who } = started
  if (!left) return openBlank(desk, newKey, where, { ...conversation, ...who })
  return reopen(desk, { ...left, chat: { ...left.chat, ...conversation, ...who } }, where)
}

/** A chat that wasn't open yet is loading: the caller reads its messages. */
export function openSaved(
  desk: ChatDesk,
  thread: ChatThreadRow,
  newKey: string,
  where: Where,
  workspace: ChatWorkspace,
): Opened {
  const { threadId, agentName, agentId, title } = thread
  const open = threadOf(desk.chats, threadId)
  if (open) return reopen(desk, open, where)
  const closed = threadOf(desk.closed, threadId) ?? { key: newKey, chat: EMPTY_CHAT, kept: false }
  const { saved } = closed.chat
  const history = saved?.status === 'ready' ? { ...saved, behind: true } : ({ status: 'loading' } as const)
  const chat = { ...closed.chat, threadId, agentName, agentId, title, workspace, saved: history }
  return reopen(desk, { ...closed, chat }, where)
}

/** Also for a chat that is open. */
export function reopen(desk: ChatDesk, entry: DeskEntry, where: Where | null): Opened {
  const { key } = entry
  const closed = desk.closed.filter((other) => other.key !== key)
  const opened = { ...desk, closed, chats: entryOf(desk, key) ? desk.chats : [...desk.chats, entry] }
  return { desk: where ? place(opened, key, where) : opened, key }
}

/** Also in a closed chat: it comes back when the chat is opened again. */
export function hasWaitingDraft({ chats, carry, closed }: ChatDesk): boolean {
  return carry !== '' || [...chats, ...closed].some(({ chat }) => holdsInput(chat) || chat.turns.some(isOnlyHere))
}

function openBlank(desk: ChatDesk, newKey: string, where: Where | null, fields: Partial<OpenChat>): Opened {
  const blank = where && desk.chats.find(({ chat }) => isBlank(chat))
  const key = blank?.key ?? newKey
  // What was written to an agent alone may be about the colleagues in this one.
  const takesCarry = where !== null && !fields.withOthers
  const draft = takesCarry ? desk.carry : ''
  const entry = { key, kept: true, chat: { ...(blank?.chat ?? EMPTY_CHAT), draft, ...fields } }
  const chats = blank ? desk.chats.map((other) => (other === blank ? entry : other)) : [...desk.chats, entry]
  if (where === null) return { desk: { ...desk, chats }, key }
  return { desk: place({ ...desk, chats, carry: takesCarry ? '' : desk.carry }, key, where), key }
}

function isBlank(chat: OpenChat): boolean {
  return chat.threadId === null && chat.saved === null && chat.turns.length === 0 && !holdsInput(chat)
}

/** Such a draft belongs to no workspace, and to no agent. */
function isOnlyDraft({ workspace, threadId, turns, draft, files, handoff }: OpenChat): boolean {
  const isUnsent = workspace === null && threadId === null && turns.length === 0
  return isUnsent && draft.trim() !== '' && files.length === 0 && handoff === null
}

function replaceable({ kept, chat }: DeskEntry): boolean {
  return !kept && !holdsInput(chat) && !activeTurn(chat)
}

function changeEntry(desk: ChatDesk, key: string, change: Partial<DeskEntry>): ChatDesk {
  return { ...desk, chats: desk.chats.map((entry) => (entry.key === key ? { ...entry, ...change } : entry)) }
}
