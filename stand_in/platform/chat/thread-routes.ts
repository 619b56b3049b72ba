/*
 * Lists, creates, renames, deletes and reads chats, and answers the messages sent to them. Routes
 * with an id in their path reach the thread through withThread, while listing and creating use the
 * store directly. A new message passes its checks, then gets a script from the card writer or else
 * from the answer writer, then a receipt at the start of its text, and then goes to the run. The
 * thread gets a new agent or a title only after the run has answered with 200.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { ASK_QUESTION_MAX_LENGTH } from '../../../src/bridge/answers/stream-piece'
import { MAX_ATTACHMENTS_PER_MESSAGE } from '../../../src/bridge/chat/attachments'
import { cardAnswerSchema } from '../../../src/bridge/chat/card-answer'
import { CHAT_MAX_OTHER_AGENTS, CHAT_TITLE_MAX_LENGTH } from '../../../src/bridge/chat/chat-thread'
import { agentRun } from '../agents/agent-run'
import type { Person } from '../company/people'
import { empty, json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { presetAvatar } from '../web_app/resizer-routes'
import { savedAttachments } from './attachment-routes'
import { writeCardScript } from './cards/write-card-script'
import { agentsOf, chatStore, withThread } from './chat-store'
import type { ChatThread } from './chat-thread'
import { clientsOf } from './choice-routes'
import { modelLabel } from './model-routes'
import { withReceipt } from './with-receipt'
import { writeChatAnswer } from './write-chat-answer'

const THREADS = '/api/desktop/chat/threads'
const TITLE_WORDS = 7
const HAND_OFF_MAX_LENGTH = 4_000
const PREVIEW_LENGTH = 200

/**
 * An undefined body counts as an empty one, which starts a chat with the manager alone and without
 * a client.
 */
const newThread = z
  .object({
    agentId: z.string().optional(),
    alsoAgentIds: z.string().array().max(CHAT_MAX_OTHER_AGENTS).optional(),
    agencyClientId: z.string().optional(),
  })
  .default({})
/**
 * The text is trimmed before its length is checked. It may be empty here, because only the handler
 * knows whether files came with it.
 */
const newMessage = z.object({
  message: z.string().trim().max(ASK_QUESTION_MAX_LENGTH).default(''),
  attachments: z.object({ storagePath: z.string() }).array().max(MAX_ATTACHMENTS_PER_MESSAGE).default([]),
  cardAnswer: cardAnswerSchema.optional(),
  handoff: z.object({ agentId: z.string() }).optional(),
})

export function threadRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: THREADS,
      answer({ workspace, person, query }) {
        // The latest activity comes first, and a thread without messages counts from its creation.
        // The dates are ISO strings in UTC, so comparing them as text gives their order in time.
        const threads = [...chatStore(state).values()]
          .filter((thread) => thread.workspace === workspace && thread.members.includes(person) && isListed(thread))
          .map((thread) => threadRow(state, thread, person))
          .sort((a, b) => (b.lastMessageAt ?? b.createdAt).localeCompare(a.lastMessageAt ?? a.createdAt))
        // Without a limit in the query, the number of threads is the limit, so the whole list is
        // sent.
        return json({ threads: threads.slice(0, Number(query.get('limit') ?? threads.length)) })
      },
    },
    {
      method: 'POST',
      path: THREADS,
      answer: withBody(newThread, ({ body, workspace, person }) => {
        const { agentId = state.company.manager.id, alsoAgentIds = [], agencyClientId: clientId = null } = body
        const wanted = [agentId, ...alsoAgentIds]
        // Searches only the agents of the caller's workspace and keeps the order of the request,
        // so that the first one becomes the lead.
        const found = wanted.flatMap((id) => agentsOf(state, workspace).find((agent) => agent.id === id) ?? [])
        const [lead, ...otherAgents] = found
        // One missing agent refuses the whole chat. Otherwise, if only the first of two were
        // missing, the second would silently become the lead.
        if (!lead || found.length < wanted.length) return agentNotAvailable()
        if (clientId && !clientsOf(state, workspace).some(({ id }) => id === clientId)) return refuse(404, 'not_found')
        const id = randomUUID()
        // The creator is the only member at first, and being first makes them the owner. Until
        // something is said, a chat with one agent is stored but not listed.
        chatStore(state).set(id, {
          ...{ id, workspace, lead, otherAgents, clientId },
          title: null,
          titleIsCustom: false,
          members: [person],
          modelId: null,
          createdAt: new Date(state.now()).toISOString(),
          messages: [],
        })
        return json({ threadId: id }, 201)
      }),
    },
    {
      method: 'PATCH',
      path: `${THREADS}/:id`,
      answer: withBody(
        z.object({ title: z.string().trim() }),
        withThread(state, (thread, { body: { title } }) => {
          // The schema has trimmed the title, so one made of spaces ends here too.
          if (title === '') return refuse(400, 'title_empty')
          if (title.length > CHAT_TITLE_MAX_LENGTH) return refuse(400, 'title_too_long')
          Object.assign(thread, { title, titleIsCustom: true })
          return json({ thread: { id: thread.id, title } })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${THREADS}/:id`,
      answer: withThread(state, ({ id }) => {
        chatStore(state).delete(id)
        return empty(204)
      }),
    },
    {
      method: 'GET',
      path: `${THREADS}/:id/messages`,
      answer: withThread(state, ({ id, title, messages }, { query }) =>
        json({ thread: { id, title }, messages: messages.slice(-Number(query.get('limit') ?? messages.length)) }),
      ),
    },
    {
      method: 'POST',
      path: `${THREADS}/:id/stream`,
      answer: withBody(
        newMessage,
        withThread(state, (thread, { body, person, workspace }) => {
          const { message, handoff, cardAnswer } = body
          // A handoff lets another agent of the workspace answer this one message. The lead stays
          // the same, so the next message without a handoff goes to the lead again.
          const agent = handoff ? agentsOf(state, workspace).find(({ id }) => id === handoff.agentId) : thread.lead
          const attachments = savedAttachments(state, thread, body.attachments)
          if (!attachments) return refuse(400, 'invalid_attachments')
          const fileNames = attachments.map(({ fileName }) => fileName)
          // Files without text are enough. A handoff to an agent that the workspace doesn't have
          // is refused here as well.
          if (!agent || (!message && fileNames.length === 0)) return refuse(400, 'invalid_body')
          if (handoff && fileNames.length > 0) return refuse(400, 'handoff_with_files')
          if (handoff && message.length > HAND_OFF_MAX_LENGTH) return refuse(400, 'handoff_message_too_long')
          // The card writer goes first. The answer writer has a script for whatever text it gets,
          // so there is one in either case.
          const script =
            writeCardScript(state, thread, agent, { message, cardAnswer }) ?? writeChatAnswer(agent, message)
          // The run gets the thread's own array of messages, not a copy.
          const run = agentRun(state, {
            messages: thread.messages,
            question: { content: message, attachments, createdByUserId: person.id, metadata: { cardAnswer } },
            script: withReceipt(script, {
              fileNames,
              model: modelLabel(thread.modelId),
              handedTo: handoff && agent.name,
            }),
          })
          // A run that was refused must not leave an agent or a title behind.
          if (run.status !== 200) return run
          // An agent joins at its first handoff and isn't added again at later ones. The lead is
          // compared separately, because it is kept outside the other agents.
          if (agent !== thread.lead && !thread.otherAgents.includes(agent)) thread.otherAgents.push(agent)
          // Names the chat only if it has no title yet, so a name given by hand stays. It takes
          // the first seven words, or the file names if there is no text: "Can you research panels
          // for the new hall" becomes "Can you research panels for the new". The final cut is for
          // long words.
          thread.title ??= (message || fileNames.join(', '))
            .split(/\s+/, TITLE_WORDS)
            .join(' ')
            .slice(0, CHAT_TITLE_MAX_LENGTH)
          return run
        }),
      ),
    },
  ]
}

const agentNotAvailable = () =>
  refuse(409, 'agent_not_available', { userMessage: 'That agent is no longer in this workspace.' })

/** A chat with one agent in which nothing was said yet stays out of the list. */
function isListed({ messages, members, otherAgents }: ChatThread) {
  // For example, a new chat with two agents is listed at once, though it has no messages.
  return messages.length > 0 || members.length > 1 || otherAgents.length > 0
}

/**
 * Describes a thread for one viewer, who is left out of its people. The preview comes from the
 * latest message with text, so it passes over tool results and the agent's tool calls, whose
 * content is null.
 */
function threadRow(state: PlatformState, thread: ChatThread, viewer: Person) {
  const { id, title, titleIsCustom, createdAt, lead, messages } = thread
  return {
    ...{ id, title, titleIsCustom, createdAt },
    lastMessageAt: messages.at(-1)?.createdAt ?? null,
    lastMessage: messages
      .findLast(({ role, content }) => role !== 'tool' && content)
      ?.content?.slice(0, PREVIEW_LENGTH),
    agentId: lead.id,
    agentName: lead.name,
    agentAvatarUrl: presetAvatar(lead.name),
    client: clientsOf(state, thread.workspace).find((client) => client.id === thread.clientId) ?? null,
    otherAgents: thread.otherAgents.map(({ id, name }) => ({ id, name, avatarUrl: presetAvatar(name) })),
    people: thread.members.filter((person) => person !== viewer).map(({ id, name }) => ({ userId: id, name })),
  }
}
