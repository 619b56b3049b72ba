/*
 * Serves the facts that a workspace's agents remember, each with its review status. Every
 * workspace has one array in the store, and the handlers change that array and its objects in
 * place. Whoever reaches the list may read it, while adding, editing and deleting need an owner or
 * admin. Edits and deletions go through `changing`, which checks the role and finds the fact.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { HOUR_MS } from '../../../src/bridge/time/time-units'
import { stableId } from '../company/stable-id'
import {
  type Answer,
  type Caller,
  empty,
  json,
  type ProductRequest,
  type ProductRoute,
  refuse,
  withBody,
} from '../route'
import { defineStore, type PlatformState } from '../state'
import { isManager } from './brand-kit-store'
import { LEARNING_SEEDS } from './learning-seeds'

const MEMORY = '/api/desktop/cortex/memory'
const REJECTED_SHOWN = 20
/**
 * Handed out in turn by index, so the sixth fact of a status gets the first place again.
 */
const PLACES = ['#site-team', 'a call with Harbour Hall', '#tenders', 'a chat with Survey', '#studio']

const statusSchema = z.enum(['pending', 'approved', 'rejected'])
const factSchema = z.object({ content: z.string().trim().min(1).max(1_000) })
/**
 * Either field may be missing, but content that is sent must still have 1 to 1,000 characters
 * after trimming. Unknown keys are dropped, so a request can't overwrite an id or a creation time.
 */
const changeSchema = factSchema.extend({ reviewStatus: statusSchema }).partial()

/**
 * Follows the return type of `learningOf`. The `provenance` of seeds and the `reviewedAt` of
 * edited facts are not part of it, but they still reach the JSON.
 */
type Learning = ReturnType<typeof learningOf>

/** By workspace, the newest first. */
const memoryStore = defineStore(({ company, startedAt, options }) => {
  // The number makes each content different, and with it the id derived from the content.
  const added = Array.from({ length: options.learnings ?? 0 }, (_, index) => `Room ${index + 1} is measured at night.`)
  const contents = { ...LEARNING_SEEDS, pending: [...LEARNING_SEEDS.pending, ...added] }
  // Ages grow with the square of the position: 3, 12, then 27 hours before the start. The index
  // begins again for each status, so the newest come first within a status, which is enough
  // because the list is split by status when read.
  const seeded = statusSchema.options.flatMap((status) =>
    contents[status].map((content, index) => ({
      ...learningOf(stableId('learning', content), content, status, startedAt - (index + 1) ** 2 * 3 * HOUR_MS),
      provenance: { label: PLACES[index % PLACES.length] },
    })),
  )
  return new Map<string, Learning[]>([[company.workspaces.tidewell.id, seeded]])
})

export function memoryRoutes(state: PlatformState): ProductRoute[] {
  // Stores the empty list of a new workspace, so that a fact added to it is kept.
  function learningsOf({ workspace }: Caller): Learning[] {
    const learnings = memoryStore(state).get(workspace.id) ?? []
    memoryStore(state).set(workspace.id, learnings)
    return learnings
  }

  // Looks only in the caller's own workspace, so the id of another workspace's fact gets the same
  // 404 as a deleted one.
  function changing(request: ProductRequest, change: (learning: Learning) => Answer): Answer {
    if (!isManager(request)) return refuse(403, 'forbidden')
    const learning = learningsOf(request).find(({ id }) => id === request.params.id)
    return learning ? change(learning) : refuse(404, 'not_found', { userMessage: 'Somebody has deleted this fact.' })
  }

  return [
    {
      method: 'GET',
      path: MEMORY,
      answer(caller) {
        const having = (status: string) => learningsOf(caller).filter(({ reviewStatus }) => reviewStatus === status)
        const [pending, approved, rejected] = [having('pending'), having('approved'), having('rejected')]
        // Only the rejected facts are cut, and the counts are taken before that: with 25 rejected,
        // 20 are listed and the count says 25.
        return json({
          learnings: [...pending, ...approved, ...rejected.slice(0, REJECTED_SHOWN)],
          counts: { pending: pending.length, approved: approved.length, rejected: rejected.length },
        })
      },
    },
    {
      method: 'POST',
      path: MEMORY,
      answer: withBody(factSchema, (request) => {
        if (!isManager(request)) return refuse(403, 'forbidden')
        // A fact that a manager writes needs no review and starts as approved. It goes to the
        // front to keep the newest first.
        const learning = learningOf(randomUUID(), request.body.content, 'approved', state.now())
        learningsOf(request).unshift(learning)
        return json({ learning }, 201)
      }),
    },
    {
      method: 'PATCH',
      path: `${MEMORY}/:id`,
      answer: withBody(changeSchema, (request) =>
        changing(request, (learning) => {
          const now = new Date(state.now()).toISOString()
          // Changes the stored object, which keeps its place in the list. An edit of the content
          // alone also sets `reviewedAt`.
          return json({ learning: Object.assign(learning, request.body, { updatedAt: now, reviewedAt: now }) })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${MEMORY}/:id`,
      answer: (request) =>
        changing(request, (learning) => {
          const learnings = learningsOf(request)
          // Removes from the stored array itself; a filtered copy would leave the fact in the
          // store. `changing` has just found the object there, so `indexOf` can't give -1.
          learnings.splice(learnings.indexOf(learning), 1)
          return empty(204)
        }),
    },
  ]
}

/**
 * Creation and update time start out equal; an edit moves only `updatedAt`.
 */
function learningOf(id: string, content: string, reviewStatus: z.infer<typeof statusSchema>, at: number) {
  const createdAt = new Date(at).toISOString()
  return { id, content, reviewStatus, confidence: 'high', createdAt, updatedAt: createdAt }
}
