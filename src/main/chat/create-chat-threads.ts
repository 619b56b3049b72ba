/*
 * Loads the list of chats and the messages of one chat, and shapes both for the pages. The two
 * calls remember the workspace that each thread came from, which later requests about that thread
 * rely on. Pictures are fetched while the list is built, so it is returned once they are all
 * settled. In an opened chat, the saved answers are collected first and then matched to the tool
 * calls that asked for them.
 */
import { z } from 'zod'
import type { ChatRefusal, ChatThreadRead } from '../../bridge/chat/chat-answers'
import { CHAT_LIST_LIMIT, CHAT_MESSAGES_LIMIT } from '../../bridge/chat/chat-limits'
import type { ChatThreadRow, Conversation } from '../../bridge/chat/chat-thread'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { savedMessage, toAskRows } from '../backend/streams/to-ask-rows'
import type { CardLink } from './cards/card-input'
import { isCardAnswer, savedCardAnswers } from './cards/read-ask-card'
import { readToolCard } from './cards/read-tool-card'
import {
  type ChatRequests,
  lowerCaseId,
  readableRows,
  THREADS_PATH,
  textOrNull,
  threadPath,
} from './create-chat-requests'

/**
 * Only `id` is required. An odd `titleIsCustom` is read as undefined and costs nothing more, while
 * a wrong type in another field drops the row.
 */
const threadRow = z.object({
  id: lowerCaseId,
  title: textOrNull,
  lastMessageAt: textOrNull,
  agentName: textOrNull,
  agentId: lowerCaseId.nullable().default(null),
  agentAvatarUrl: textOrNull,
  client: z.object({ id: z.string(), name: z.string(), color: textOrNull }).nullish(),
  lastMessage: z.string().nullish(),
  titleIsCustom: z.boolean().optional().catch(undefined),
  otherAgents: z.unknown().array().nullish(),
  people: z.unknown().array().nullish(),
})
const otherAgent = z.object({ id: lowerCaseId, name: z.string(), avatarUrl: textOrNull })
const threadPerson = z.object({ userId: lowerCaseId, name: z.string() })
/**
 * Messages are checked as one list here, unlike the rows of the chat list: a single unreadable
 * message fails the whole read.
 */
const threadMessages = z.object({
  thread: z.object({ id: z.string(), title: textOrNull }).nullish(),
  messages: savedMessage.array(),
})

type Deps = {
  readonly api: ChatRequests
  readonly avatars: PeoplePhotos
  readonly conversation: (threadId: string) => Conversation
  readonly link: CardLink
  /** The id of the person who is signed in. */
  readonly viewer: () => string | null
}

/** Reads the list of threads, and one thread's messages. */
export function createChatThreads({ api, avatars, conversation, link, viewer }: Deps) {
  const pictureOf = async (avatarUrl: string | null) => (avatarUrl ? avatars.get(avatarUrl) : null)

  async function listThreads(): Promise<{ status: 'ok'; threads: readonly ChatThreadRow[] } | ChatRefusal> {
    const answer = await api.ask({
      step: 'list',
      request: { method: 'GET', path: THREADS_PATH, query: { limit: String(CHAT_LIST_LIMIT) } },
      reply: z.object({ threads: z.unknown().array() }),
    })
    if (answer.status === 'not-found') throw new Error('Vemra has no list of chats')
    if (answer.status !== 'ok') return answer
    // The cut comes after the check, so skipped rows take no places from readable ones.
    const rows = api.readRows(threadRow, answer.reply.threads, 'chat.list_rows_skipped').slice(0, CHAT_LIST_LIMIT)
    // Done before the pictures are awaited, so a slow picture doesn't delay what other requests
    // need to know about the threads.
    for (const { id } of rows) api.remember(id, answer.scope)
    return { status: 'ok', threads: await Promise.all(rows.map(toThreadRow)) }
  }

  async function toThreadRow(row: z.infer<typeof threadRow>): Promise<ChatThreadRow> {
    const { id, agentAvatarUrl, client, otherAgents, people, ...fields } = row
    // The `map` starts these picture reads at once, and they run alongside the agent's own
    // picture. They are awaited further down.
    const others = readableRows(otherAgent, otherAgents ?? []).map(async ({ avatarUrl, ...agent }) => ({
      ...agent,
      picture: await pictureOf(avatarUrl),
    }))
    return {
      ...fields,
      threadId: id,
      agentPicture: await pictureOf(agentAvatarUrl),
      client: client ? { id: client.id, name: client.name, colour: client.color } : null,
      ...(otherAgents && { otherAgents: await Promise.all(others) }),
      ...(people && { people: readableRows(threadPerson, people) }),
    }
  }

  async function getThread(threadId: string): Promise<ChatThreadRead | ChatRefusal> {
    const answer = await api.ask({
      step: 'messages',
      request: { method: 'GET', path: threadPath(threadId, 'messages'), query: { limit: String(CHAT_MESSAGES_LIMIT) } },
      threadId,
      reply: threadMessages,
    })
    if (answer.status !== 'ok') return answer
    const { thread, messages } = answer.reply
    if (!thread) return { status: 'not-found' }
    // The id from the reply is used here and in the returned conversation, not the one that was
    // asked for.
    api.remember(thread.id, answer.scope)
    const viewerId = viewer()
    // What a colleague writes answers no question that an agent has put to the person, unless it is marked as an answer.
    const answers = savedCardAnswers(
      messages.filter(
        ({ role, createdByUserId: author, metadata }) =>
          role !== 'user' || !author || !viewerId || author.toLowerCase() === viewerId || isCardAnswer(metadata),
      ),
    )
    const rows = toAskRows(messages, (call, result) =>
      readToolCard({ ...call, result, answer: answers.get(call.id) ?? null, link }),
    )
    // A full page is taken to mean that there is more, so a thread with exactly as many messages
    // as the limit also says true.
    const hasOlder = messages.length >= CHAT_MESSAGES_LIMIT
    return { status: 'ok', title: thread.title, rows, hasOlder, ...conversation(thread.id) }
  }

  return { listThreads, getThread }
}
