import { z } from 'zod'
import type { ExplainedRefusal } from '../../bridge/chat/chat-answers'
import { CHAT_LIST_LIMIT } from '../../bridge/chat/chat-limits'
import type { Refused } from '../backend/api/api-answer'
import { outOfCredits } from '../backend/streams/agent-request'
import { type ChatRequests, lowerCaseId, readableRows, THREADS_PATH, textsOf } from './create-chat-requests'

const AGENT_NOT_AVAILABLE = 'This agent isn’t available.'

const createdThread = z.object({ threadId: z.string().min(1) })
/** Of somebody alone with the agents. Nothing was said in it yet. */
const unusedThread = z.object({
  id: lowerCaseId,
  agentId: lowerCaseId.nullish(),
  lastMessageAt: z.null().optional(),
  client: z.object({ id: z.string() }).nullish(),
  otherAgents: z.object({ id: lowerCaseId }).array().nullish(),
  people: z.unknown().array().max(0).nullish(),
})

/** Without a lead agent the thread is the manager's. */
type NewThread = {
  readonly agentId?: string
  readonly alsoAgentIds?: readonly string[]
  readonly agencyClientId?: string
}
export type MakeThread = ReturnType<typeof createNewThreads>

/**
 * Makes threads. A request without an answer may have made its thread. That one is looked for at once and, if the look
 * fails too, before the next request for the same, which would otherwise leave an empty thread behind.
 */
export function createNewThreads(api: ChatRequests, managerIds: ReadonlySet<string>) {
  /** By what was asked for: the threads that were known before a request without an answer. */
  const unanswered = new Map<string, ReadonlySet<string>>()
  /** The threads that were answered. Each belongs to one chat, also before its first message. */
  const taken = new Set<string>()

  return async function makeThread(wanted: NewThread, begunIn?: string) {
    const { signIn, workspaceId: chosen } = api.requests.current()
    const workspaceId = begunIn || chosen || '' // Another one may be chosen before the look.
    const key = JSON.stringify([signIn, workspaceId, wanted])
    const known = unanswered.get(key) ?? api.knownThreads()
    const earlier = unanswered.has(key) ? await findNew() : null
    if (earlier) return earlier

    const answer = await api.ask({
      step: 'create',
      request: { method: 'POST', path: THREADS_PATH, ...(Object.keys(wanted).length > 0 && { body: wanted }) },
      workspaceId,
      reply: createdThread,
      own: newThreadRefusal,
    })
    if (answer.status === 'ok') taken.add(answer.reply.threadId.toLowerCase())
    if (!('mayBeDone' in answer)) return answer
    unanswered.set(key, known)
    return (await findNew()) ?? answer

    async function findNew() {
      const answer = await api.ask({
        step: 'list',
        request: { method: 'GET', path: THREADS_PATH, query: { limit: String(CHAT_LIST_LIMIT) } },
        workspaceId,
        reply: z.object({ threads: z.unknown().array() }),
      })
      if (answer.status !== 'ok') return null
      unanswered.delete(key)
      const unused = readableRows(unusedThread, answer.reply.threads)
      const isFree = ({ id }: { readonly id: string }) => !known.has(id) && !taken.has(id)
      const found = unused.find((thread) => isFree(thread) && isAsWanted(thread, wanted, managerIds))
      if (!found) return null
      taken.add(found.id)
      return { ...answer, reply: { threadId: found.id } }
    }
  }
}

function isAsWanted(thread: z.infer<typeof unusedThread>, wanted: NewThread, managerIds: ReadonlySet<string>) {
  const { agentId, alsoAgentIds = [], agencyClientId = null } = wanted
  const lead = thread.agentId ?? ''
  const others = thread.otherAgents?.map(({ id }) => id) ?? []
  return (
    (agentId ? lead === agentId.toLowerCase() : managerIds.has(lead)) &&
    others.length === alsoAgentIds.length &&
    alsoAgentIds.every((id) => others.includes(id.toLowerCase())) &&
    (thread.client?.id ?? null) === agencyClientId
  )
}

function newThreadRefusal(refused: Refused): ExplainedRefusal | null {
  if (refused.code !== 'agent_not_available') return outOfCredits(refused)
  const { userMessage, message } = textsOf(refused)
  return { status: 'agent-not-available', message: userMessage ?? message ?? AGENT_NOT_AVAILABLE }
}
