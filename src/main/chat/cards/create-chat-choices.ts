import { z } from 'zod'
import { actionTypeLabel } from '../../../bridge/chat/action-type-labels'
import type { DecksAnswer } from '../../../bridge/chat/proposal-action'
import type { Refused } from '../../backend/api/api-answer'
import { type ChatRequests, readableRows, threadPath, unsupportedRoute } from '../create-chat-requests'

const DECKS_REFUSALS = new Map<number, 'gone' | 'decided' | 'invalid'>([
  [404, 'gone'],
  [409, 'decided'],
  [400, 'invalid'],
])

const member = z.object({ id: z.guid().toLowerCase(), name: z.string().trim().min(1).max(200) })
const stagedDeck = z.object({
  ok: z.literal(true),
  actionId: z.string().trim().min(1).max(200),
  title: z.string().trim().min(1).max(500).optional().catch(undefined),
})
const refusalReason = z.object({ reason: z.string().max(100) })

/** The two choices that cards lead to: who gets a task, and which folder holds the decks. */
export function createChatChoices({ api }: { readonly api: ChatRequests }) {
  async function listAssignees(threadId: string) {
    const answer = await api.ask({
      step: 'assignees',
      request: { method: 'GET', path: '/api/desktop/team/assignees' },
      threadId,
      reply: z.object({ members: z.unknown().array() }),
      own: unsupportedRoute,
    })
    if (answer.status === 'not-found') throw new Error('Vemra has no list of the people a task can go to')
    if (answer.status !== 'ok') return answer
    return { status: 'ok', members: readableRows(member, answer.reply.members) } as const
  }

  async function chooseDecksFolder(threadId: string, toolCallId: string, folderId: string): Promise<DecksAnswer> {
    const answer = await api.ask({
      step: 'decks',
      request: { method: 'POST', path: threadPath(threadId, 'choose-company-decks'), body: { folderId, toolCallId } },
      threadId,
      reply: stagedDeck,
      own: (refused) => unsupportedRoute(refused) ?? decksRefusal(refused),
    })
    if (answer.status !== 'ok') return answer
    const { actionId, title = actionTypeLabel('create_slide_deck') } = answer.reply
    return { status: 'staged', actionId, title }
  }

  return { listAssignees, chooseDecksFolder }
}

function decksRefusal({ status, body }: Refused): DecksAnswer | null {
  const given = refusalReason.safeParse(body).data?.reason
  if (given === undefined) return null
  if (given === 'thread_not_found') return { status: 'not-found' }
  const reason = given === 'rewrite_failed' ? 'not-updated' : DECKS_REFUSALS.get(status)
  return reason ? { status: 'refused', reason } : null
}
