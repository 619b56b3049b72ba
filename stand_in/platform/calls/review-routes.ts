import { z } from 'zod'
import { stableId } from '../company/stable-id'
import { json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { contentOf } from './call-scripts'
import { callStore } from './call-store'
import type { RecordedCall, Verdict } from './create-call-history'

const WEEK_MS = 7 * 86_400_000
const DECIDED = 'This was decided already.'

/** The review state of an agent's proposal. Those older than a week count as approved. */
export function reviewOf(
  { id, startedAt, verdicts }: RecordedCall,
  kind: 'todo' | 'decision',
  at: number,
  now: number,
) {
  const actionId = actionIdOf(id, kind, at)
  const untouched = now - startedAt < WEEK_MS ? 'pending' : 'approved'
  return { actionId, status: verdicts[actionId] ?? untouched }
}

const actionIdOf = (callId: string, kind: string, at: number) => stableId('action', `${callId} ${kind} ${at}`)

export function reviewRoutes(state: PlatformState): ProductRoute[] {
  const { company, now } = state
  const proposalsOf = (call: RecordedCall) => {
    const { todos, decisions } = contentOf(call)
    return [
      ...todos.map((_, at) => reviewOf(call, 'todo', at, now())),
      ...decisions.map((_, at) => reviewOf(call, 'decision', at, now())),
    ]
  }
  const decide = (action: 'approve' | 'reject', verdict: Verdict): ProductRoute => ({
    method: 'POST',
    path: `/api/desktop/agent-actions/:id/${action}`,
    answer({ params: { id = '' } }) {
      const call = callStore(state)
        .all()
        .find((one) => proposalsOf(one).some(({ actionId }) => actionId === id))
      const isPending =
        call && proposalsOf(call).some(({ actionId, status }) => actionId === id && status === 'pending')
      if (!isPending) return refuse(409, 'action_not_pending_or_not_found', { message: DECIDED })
      callStore(state).change(call.id, { verdicts: { ...call.verdicts, [id]: verdict } })
      return json({ actionId: id })
    },
  })
  const lists = company.clients.map(({ id, name }) => ({
    folderId: stableId('folder', id),
    folderName: name,
    lists: ['Promised in calls', 'Site work'].map((listName) => ({
      listId: stableId('list', `${id} ${listName}`),
      listName,
    })),
  }))

  return [
    decide('approve', 'approved'),
    decide('reject', 'rejected'),
    {
      method: 'GET',
      path: '/api/desktop/forms/locations',
      answer: () => json([{ spaceId: stableId('space', 'Projects'), spaceName: 'Projects', folders: lists }]),
    },
    {
      method: 'POST',
      path: '/api/desktop/calls/:id/push-todos',
      answer: withBody(z.object({ listId: z.string() }), ({ params, body: { listId } }) => {
        const call = callStore(state).find(params.id)
        const isList = lists.some((folder) => folder.lists.some((list) => list.listId === listId))
        if (!call || !isList) return refuse(404, 'not_found')
        const { todos } = contentOf(call)
        const waiting = todos
          .map((_, at) => reviewOf(call, 'todo', at, now()))
          .filter(({ status }) => status === 'pending' || status === 'approved')
        const applied = Object.fromEntries(waiting.map(({ actionId }) => [actionId, 'applied' as const]))
        callStore(state).change(call.id, { verdicts: { ...call.verdicts, ...applied } })
        return json({ created: waiting.length, failed: [] })
      }),
    },
  ]
}
