import { z } from 'zod'
import { stableId } from '../company/stable-id'
import type { Command } from '../domain'
import { json, type ProductRoute, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'
import { contentOf } from './call-scripts'
import { callStore } from './call-store'
import type { RecordedCall, Verdict } from './create-call-history'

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
  const { company, now } = state

  function findPending(actionId: string | undefined) {
    for (const call of callStore(state).all()) {
      const reviews = (['todos', 'decisions'] as const).flatMap((kind) =>
        contentOf(call)[kind].map((_, at) => reviewOf(call, kind, at, now())),
      )
      const review = reviews.find((candidate) => candidate?.actionId === actionId)
      if (review) return review.status === 'pending' ? { call, review } : null
    }
    return null
  }

  const decide = (action: 'approve' | 'reject', verdict: Verdict): ProductRoute => ({
    method: 'POST',
    path: `/api/desktop/agent-actions/:id/${action}`,
    answer({ params, role }) {
      if (role === 'guest') return refuse(403, 'not_allowed')
      const pending = findPending(params.id)
      if (!pending) return refuse(409, 'action_not_pending_or_not_found', { message: 'This was decided already.' })
      const { call, review } = pending
      if (action === 'approve' && review.heldWithoutList) return refuse(403, 'held_without_list')
      callStore(state).change(call.id, { verdicts: { ...call.verdicts, [review.actionId]: verdict } })
      return json({ actionId: review.actionId })
    },
  })

  const folders = company.clients.map(({ id, name }) => ({
    folderId: stableId('folder', id),
    folderName: name,
    lists: ['Promised in calls', 'Site work'].map((listName) => ({
      listId: stableId('list', `${id} ${listName}`),
      listName,
    })),
  }))

  return [
    decide('approve', 'applied'),
    decide('reject', 'rejected'),
    {
      method: 'GET',
      path: '/api/desktop/forms/locations',
      answer: () => json([{ spaceId: stableId('space', 'Projects'), spaceName: 'Projects', folders }]),
    },
    {
      method: 'POST',
      path: '/api/desktop/calls/:id/push-todos',
      answer: withBody(z.object({ listId: z.string() }), ({ params, role, body: { listId } }) => {
        const call = callStore(state).find(params.id)
        const isList = folders.some(({ lists }) => lists.some((list) => list.listId === listId))
        if (!call || !isList) return refuse(404, 'not_found')
        if (role === 'guest') return refuse(403, 'not_allowed')

        const raised = contentOf(call)
          .todos.map(({ text }, at) => ({ title: text, at }))
          .filter(({ at }) => reviewOf(call, 'todos', at, now()) === null)
        const failed = pushOptions(state).failsInPart ? raised.splice(-1) : []
        const applied = Object.fromEntries(raised.map(({ at }) => [actionIdOf(call, 'todos', at), 'applied' as const]))
        callStore(state).change(call.id, { verdicts: { ...call.verdicts, ...applied } })
        return json({ created: raised.length, failed: failed.map(({ title }) => ({ title })) })
      }),
    },
  ]
}
