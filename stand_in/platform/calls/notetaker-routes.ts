import type { Person } from '../company/people'
import { json, type ProductRoute, refuse } from '../route'
import type { World } from '../routes'
import type { CallStore } from './call-store'
import type { RecordedCall } from './create-call-history'
import { linesHeard, notetakerFacts, pauseOf, pauseStartText } from './notetaker-visit'

const LINES_AT_ONCE = 200
/** The notetaker says goodbye before it leaves. */
const LEAVING_MS = 5_000

export const PAUSINGS = ['stays', 'leaves', 'unconfirmed'] as const
export type NotetakerOptions = {
  /** What a pause comes to: the notetaker stays and is deaf, leaves, or can't say whether it is deaf. */
  pausing: (typeof PAUSINGS)[number]
}

/** The notetaker in a running meeting, as its call's page follows and steers it. */
export function notetakerRoutes(book: CallStore, { now, notetaker }: Pick<World, 'now' | 'notetaker'>): ProductRoute[] {
  const press = (
    action: string,
    answer: (call: RecordedCall, asked: { person: Person; body: unknown }) => ReturnType<typeof json>,
  ): ProductRoute => ({
    method: 'POST',
    path: `/api/desktop/calls/:id/${action}-recording`,
    answer({ params, person, body }) {
      const call = book.find(params.id)
      return call ? answer(call, { person, body }) : refuse(404, 'not_found')
    },
  })
  const leave = (call: RecordedCall, why: 'stopped' | 'left_for_pause' | 'pause_unconfirmed') =>
    book.change(call.id, { visit: { pauses: call.visit?.pauses ?? [], left: { at: now(), why } } })

  return [
    {
      method: 'GET',
      path: '/api/desktop/calls/:id/live',
      answer({ params, query }) {
        const call = book.find(params.id)
        if (!call) return refuse(404, 'not_found')
        const after = Number(query.get('after') ?? -1)
        const lines = linesHeard(call, now()).filter(({ order }) => order > after)
        const { state, ...facts } = notetakerFacts(call)
        return json({
          state: state ?? 'finished',
          ...facts,
          lines: lines.slice(0, LINES_AT_ONCE),
          hasMore: lines.length > LINES_AT_ONCE,
        })
      },
    },
    press('pause', (call, { person }) => {
      const problem = refusalOf(call, person)
      if (problem) return problem
      if (call.live === 'paused') return refuse(409, 'already_paused')
      if (notetaker.pausing === 'leaves') {
        leave(call, 'left_for_pause')
        return json({ status: 'left_for_pause' })
      }
      if (notetaker.pausing === 'unconfirmed') {
        leave(call, 'pause_unconfirmed')
        return refuse(409, 'pause_unconfirmed')
      }
      const from = now()
      book.change(call.id, { visit: { pauses: [...(call.visit?.pauses ?? []), { from, until: null }], left: null } })
      return json({ status: 'paused', pauseStartedAt: pauseStartText(from) })
    }),
    press('resume', (call, { person, body }) => {
      const problem = refusalOf(call, person)
      if (problem) return problem
      const pause = call.visit && pauseOf(call.visit)
      const { pauseStartedAt } = Object(body)
      if (!pause || pauseStartedAt !== pauseStartText(pause.from)) return refuse(409, 'not_paused')
      const pauses = (call.visit?.pauses ?? []).map((one) => (one === pause ? { ...one, until: now() } : one))
      book.change(call.id, { visit: { pauses, left: null } })
      return json({ status: 'recording' })
    }),
    press('stop', (call) => {
      const left = call.visit?.left
      if (left?.why === 'stopped' && now() - left.at < LEAVING_MS) return refuse(409, 'stopping')
      if (left) return refuse(409, 'already_ended')
      if (call.live !== 'recording' && call.live !== 'paused') return refuse(409, 'not_recording')
      leave(call, 'stopped')
      return json({ status: 'stopped' })
    }),
  ]
}

/** Only those whom the notetaker records may silence it, and only while it is there. */
function refusalOf({ team, visit, live }: RecordedCall, person: Person) {
  if (!team.includes(person)) return refuse(403, 'not_recorded_member')
  if (visit?.left) return refuse(409, 'already_ended')
  return live === 'recording' || live === 'paused' ? null : refuse(409, 'not_recording')
}
