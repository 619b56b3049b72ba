/*
 * Works out who wrote each message and where a run of one sender's messages begins. A saved row
 * goes through `rowSender` to the question or the answer side, which looks the id up in the book
 * and falls back to a general name. The resulting `key` is what `runStarts` compares, so one
 * sender must get the same key each time.
 */
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { CHAT_COPY } from '../chat-copy'
import type { MemberRow } from '../faces/chat-faces'
import type { Viewer } from '../members/member-rows'
import type { ChatSenders, OpenChat } from '../store/open-chat'

export type SenderBook = ChatSenders & { readonly viewer: Viewer }

/** `first`: the message begins a run of messages by this sender, and so shows the face and the name. */
export type MessageSender = { readonly row: MemberRow; readonly first: boolean }

/** A name alone identifies the lead only when one agent of the roster has it. */
export function leadId(
  chat: Pick<OpenChat, 'agentId' | 'agentName'>,
  thread: ChatThreadRow | undefined,
  roster: readonly ChatAgent[],
): string | null {
  const namesakes = roster.filter(({ name, isManager }) =>
    chat.agentName === null ? isManager : name === chat.agentName,
  )
  // The thread's own id comes first, then the chat's. With two agents of the same name and neither
  // id, the result is null rather than a guess.
  return thread?.agentId ?? chat.agentId ?? (namesakes.length === 1 ? namesakes[0]?.id : null) ?? null
}

export function rowSender(book: SenderBook, row: AskRow): MemberRow {
  return row.kind === 'question' ? questionSender(book, row.authorUserId) : answerSender(book, row.agentId)
}

export function questionSender({ viewer, people }: SenderBook, authorUserId?: string): MemberRow {
  // A question without an author counts as the viewer's. Ids are compared in lower case, so
  // `viewer.id` must be in lower case too.
  const userId = authorUserId?.toLowerCase() ?? viewer.id
  if (userId === viewer.id) return { key: 'you', name: viewer.name, kind: 'you', userId }
  const name = people.find((person) => person.userId === userId)?.name ?? CHAT_COPY.someone
  return { key: `user:${userId}`, name, kind: 'person', userId }
}

export function answerSender({ lead, agents }: SenderBook, agentId?: string): MemberRow {
  const id = agentId?.toLowerCase()
  // An answer without an agent's id counts as the lead's. Both cases share the key 'agent', so
  // they form one run.
  if (!id || id === lead.id) return { key: 'agent', name: lead.name, kind: 'agent', picture: lead.picture }
  const agent = agents.find((candidate) => candidate.id === id)
  return { key: `agent:${id}`, name: agent?.name ?? CHAT_COPY.anotherAgent, kind: 'agent', picture: agent?.picture }
}

export function runStarts(rows: readonly MemberRow[]): MessageSender[] {
  // Keys you, agent, agent, you give `first` as true, true, false, true. The first row has nothing
  // before it and so begins a run.
  return rows.map((row, index) => ({ row, first: row.key !== rows[index - 1]?.key }))
}
