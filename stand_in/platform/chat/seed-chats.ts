/*
 * Builds the threads that the chat store starts with. A seed's lines become drafts first, and an
 * agent's line without text is filled in by the answer writer, with the line before it as the
 * question. Ids and times are given only after that, because one line can become several messages
 * and the times count back from the last one.
 */
import type { ThreadMessage } from '../agents/agent-run'
import { PEOPLE } from '../company/people'
import { stableId } from '../company/stable-id'
import type { PlatformState } from '../state'
import { seedCardChat } from './cards/seed-card-chat'
import { CHAT_SEEDS, type ChatSeed } from './chat-seeds'
import type { Agent, ChatThread } from './chat-thread'
import { writeChatAnswer } from './write-chat-answer'

const MINUTE_MS = 60_000
const HOUR_MS = 3_600_000

export function seedChats(state: PlatformState): ChatThread[] {
  const firstReadAt = state.now()
  return [...CHAT_SEEDS.map((seed) => seedChat(state, seed, firstReadAt)), seedCardChat(state)]
}

function seedChat({ company, startedAt }: PlatformState, seed: ChatSeed, firstReadAt: number): ChatThread {
  const { title, hoursAgo, lines, people = ['maren'], agents = [], workspace = 'tidewell' } = seed
  // A name that no agent has is dropped. If none is left, the manager leads.
  const [lead = company.manager, ...otherAgents] = agents.flatMap(
    (name) => company.agents.find((agent) => agent.name === name) ?? [],
  )
  // The app counts as unread what is newer than its own first start, so these are dated when the list is first read.
  const endedAt = hoursAgo === 'unread' ? firstReadAt : startedAt - hoursAgo * HOUR_MS
  // The first line has none before it, so its question is an empty string.
  const drafts = lines.flatMap((line, index) => messagesOf(line, lead, lines[index - 1]?.[1] ?? ''))
  // The messages are a minute apart and the last one falls on the end time. Three drafts are dated
  // two minutes, one minute and zero minutes before it. The ids derive from the title and the
  // position, so seeds need different titles.
  const messages = drafts.map((draft, index) => ({
    ...draft,
    id: stableId('chat message', `${title} ${index}`),
    createdAt: new Date(endedAt - (drafts.length - 1 - index) * MINUTE_MS).toISOString(),
  }))
  return {
    ...{ title, lead, otherAgents, messages },
    id: stableId('chat', title),
    workspace: company.workspaces[workspace],
    titleIsCustom: false,
    members: people.map((name) => PEOPLE[name]),
    clientId: company.clients.find(({ name }) => name === seed.client)?.id ?? null,
    modelId: seed.modelId ?? null,
    createdAt: messages[0]?.createdAt ?? new Date(endedAt).toISOString(),
  }
}

type Draft = Omit<ThreadMessage, 'id' | 'createdAt'>

function messagesOf([author, text]: ChatSeed['lines'][number], agent: Agent, question: string): Draft[] {
  if (author !== 'agent') return [{ role: 'user', content: text ?? '', createdByUserId: PEOPLE[author].id }]
  const metadata = { agentId: agent.id }
  // Text in the seed is used as it stands. Without it, the steps of a scripted answer are
  // replayed, tool calls included.
  const steps = text ? [{ text }] : writeChatAnswer(agent, question).steps
  return steps.flatMap((step, index): Draft[] => {
    if ('text' in step) return [{ role: 'agent', content: step.text, metadata }]
    // A tool step becomes two messages, the agent's call and the tool's result, and this id links
    // them.
    const id = stableId('tool call', `${question} ${index}`)
    return [
      { role: 'agent', content: null, metadata, toolCalls: [{ id, name: step.tool, arguments_json: '{}' }] },
      { role: 'tool', content: JSON.stringify(step.result), toolCallId: id },
    ]
  })
}
