/*
 * Lists the workspace's agents and makes new threads with them. Both go through the same requests
 * object and share a set of manager ids, which listAgents fills and createNewThreads receives.
 * Expected failures come back as a status for the caller to handle; only a thread that can't be
 * made for no known reason throws.
 */
import { z } from 'zod'
import type { ChatAgent } from '../../bridge/chat/chat-agent'
import type { Conversation } from '../../bridge/chat/chat-thread'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { type ChatRequests, lowerCaseId, textOrNull } from './create-chat-requests'
import { createNewThreads } from './create-new-threads'

const AGENTS_LIMIT = 200
const MANAGER_ONLY = { status: 'manager-only' } as const

/**
 * The rows stay unknown here and are read one by one later, so a malformed row doesn't fail the
 * whole reply.
 */
const agentList = z.object({ agents: z.unknown().array(), severalAgents: z.unknown().optional() })
const agentRow = z.object({
  id: lowerCaseId,
  name: z.string(),
  description: textOrNull,
  initials: z.string(),
  avatarUrl: textOrNull,
  isManager: z.boolean().default(false),
})

type Deps = {
  readonly api: ChatRequests
  readonly avatars: PeoplePhotos
  readonly conversation: (threadId: string) => Conversation
  readonly log: Log
}

/** The workspace's agents, and new threads with them. */
export function createChatAgents({ api, avatars, conversation, log }: Deps) {
  // Passed on as the live set and not as a copy, so ids found by a later listing reach makeThread
  // too. It is empty until a listing succeeds, and ids are only added.
  const managerIds = new Set<string>()
  const makeThread = createNewThreads(api, managerIds)

  async function listAgents() {
    const answer = await api.ask({
      step: 'agents',
      request: { method: 'GET', path: '/api/desktop/agents' },
      reply: agentList,
      // A 404 is an answer of its own here. Null leaves other replies to the usual handling.
      own: ({ status }) => (status === 404 ? MANAGER_ONLY : null),
    })
    if (answer.status !== 'ok') return answer.status === 'not-found' ? MANAGER_ONLY : answer

    // The limit comes before the manager ids are collected, so a manager past the first 200 rows
    // is neither listed nor recorded.
    const rows = api.readRows(agentRow, answer.reply.agents, 'chat.agent_rows_skipped').slice(0, AGENTS_LIMIT)
    for (const { id, isManager } of rows) if (isManager) managerIds.add(id)
    // The pictures load side by side and the rows keep their order. An empty description or avatar
    // address becomes null.
    const agents = await Promise.all(
      rows.map(
        async ({ avatarUrl, description, ...row }): Promise<ChatAgent> => ({
          ...row,
          description: description || null,
          picture: avatarUrl ? await avatars.get(avatarUrl) : null,
        }),
      ),
    )
    // Managers come first; the sort is stable, so within each group the server's order stays.
    return {
      status: 'ok',
      agents: agents.toSorted((a, b) => Number(b.isManager) - Number(a.isManager)),
      severalAgents: answer.reply.severalAgents === true,
    } as const
  }

  /** Without a lead agent the thread is the manager's. */
  async function createThread(
    agentId: string | null,
    alsoAgentIds: readonly string[] = [],
    clientId?: string | null,
    workspaceId?: string,
  ) {
    // A null or empty value adds no key at all, so the server sees an absent field and not an
    // empty one.
    const wanted = {
      ...(agentId && { agentId }),
      ...(alsoAgentIds.length > 0 && { alsoAgentIds }),
      ...(clientId && { agencyClientId: clientId }),
    }
    const answer = await makeThread(wanted, workspaceId)
    // With a client in the request, not-found is put down to the client and reported. Without one
    // nothing explains it, so the next line throws.
    if (answer.status === 'not-found' && clientId) return { status: 'client-not-available' } as const
    if (answer.status === 'not-found') throw new Error('Vemra could not make a chat')
    if (answer.status !== 'ok') return answer

    // Lowered once, before use, so that remember and conversation get the same key.
    const threadId = answer.reply.threadId.toLowerCase()
    api.remember(threadId, answer.scope)
    // Logs only whether things were picked and how many, not the ids.
    log.info('chat.thread_made', {
      agentPicked: Boolean(agentId),
      otherAgents: alsoAgentIds.length,
      projectPicked: Boolean(clientId),
    })
    return { status: 'created', ...conversation(threadId) } as const
  }

  return { listAgents, createThread, makeThread }
}
