import { z } from 'zod'
import { stableId } from '../company/stable-id'
import type { Command } from '../domain'
import { json, type ProductRoute, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'
import { contentOf } from './call-scripts'
import { callStore } from './call-store'
import type { RecordedCall, Verdict } from './create-call-history'
import { addTodoTask, locationsOf, writableLists } from './todo-tasks'

const WEEK_MS = 7 * 86_400_000
const PUSH_OUTCOMES = ['normal', 'partial'] as const

type Staged = 'todos' | 'decisions'

const pushOptions = defineStore(() => ({ failsInPart: false }))

export const pushingCommand: Command = {
  usage: 'pushing <outcome>',
  help: `how a push of to-dos goes: ${PUSH_OUTCOMES.join(', ')}`,
  run([name], state) {
    if (!PUSH_OUTCOMES.some((outcome) => outcome === name)) return null
    pushOptions(state).failsInPart = name === 'partial'
    return `Pushing: ${name}`
  },
}

/** The approval of one to-do or decision, or null when it was only raised. After a week, old calls count as approved. */
export function reviewOf(call: RecordedCall, kind: Staged, at: number, now: number) {
  const actionId = actionIdOf(call, kind, at)
  const verdict = call.verdicts[actionId]
  if (verdict) return { actionId, status: verdict }
  const staging = contentOf(call)[kind][at]?.staging
  if (staging === 'raised') return null
  if (staging === 'failed') return { actionId, status: 'rejected', applyFailed: true }
  if (now - call.startedAt >= WEEK_MS) return { actionId, status: 'approved' }
  return { actionId, status: 'pending', heldWithoutList: staging === 'held' }
}

const actionIdOf = (call: RecordedCall, kind: Staged, at: number) => stableId('action', `${call.id} ${kind} ${at}`)

export function reviewRoutes(state: PlatformState): ProductRoute[] {
  const { now } = state

  function findPending(actionId: string | undefined) {
    for (const call of callStore(state).all()) {
      for (const kind of ['todos', 'decisions'] as const) {
        for (const [at, found] of contentOf(call)[kind].entries()) {
          const review = reviewOf(call, kind, at, now())
          if (review?.status === 'pending' && review.actionId === actionId) return { call, kind, found, review }
        }
      }
    }
    return null
  }

  const decide = (action: 'approve' | 'reject', verdict: Verdict): ProductRoute => ({
    method: 'POST',
    path: `/api/desktop/agent-actions/:id/${action}`,
    answer(request) {
      if (request.role === 'guest') return refuse(403, 'not_allowed')
      const pending = findPending(request.params.id)
      if (!pending) return refuse(409, 'action_not_pending_or_not_found', { message: 'This was decided already.' })
      const { call, kind, found, review } = pending
      if (action === 'approve' && review.heldWithoutList) return refuse(403, 'held_without_list')
      if (action === 'approve' && kind === 'todos') addTodoTask(state, request, call, found)
      callStore(state).change(call.id, { verdicts: { ...call.verdicts, [review.actionId]: verdict } })
      return json({ actionId: review.actionId })
    },
  })

  return [
    decide('approve', 'applied'),
    decide('reject', 'rejected'),
    {
      method: 'GET',
      path: '/api/desktop/forms/locations',
      answer: (request) => json(locationsOf(writableLists(state, request))),
    },
    {
      method: 'POST',
      path: '/api/desktop/calls/:id/push-todos',
      answer: withBody(z.object({ listId: z.string() }), (request) => {
        const call = callStore(state).find(request.params.id)
        const list = writableLists(state, request).find(({ id }) => id === request.body.listId)
        if (!call || !list) return refuse(404, 'not_found')

        const raised = [...contentOf(call).todos.entries()].filter(([at]) => !reviewOf(call, 'todos', at, now()))
        const failed = pushOptions(state).failsInPart ? raised.splice(-1) : []
        const verdicts = { ...call.verdicts }
        for (const [at, todo] of raised) {
          addTodoTask(state, request, call, todo, list)
          verdicts[actionIdOf(call, 'todos', at)] = 'applied'
        }
        callStore(state).change(call.id, { verdicts })
        return json({ created: raised.length, failed: failed.map(([, { text }]) => ({ title: text })) })
      }),
    },
  ]
}
