/*
 * Answers the app's polls and controls for a meeting that is being recorded. Pausing, resuming and
 * stopping write no live state: they store only the visit, with its pauses and the time and reason
 * of leaving. The live state and the transcript are then derived from the visit and the clock.
 */
import { z } from 'zod'
import { choiceCommand } from '../choice-command'
import type { Person } from '../company/people'
import { type Answer, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'
import { callStore } from './call-store'
import type { RecordedCall } from './create-call-history'
import { linesHeard, notetakerFields, pauseOf, pauseStartText } from './notetaker-visit'

/**
 * A longer backlog sets hasMore, and a poll with "after" set to the last order received gets the
 * rest. With 250 unbroken lines, the first poll returns orders 0 to 199 and after=199 returns the
 * other 50.
 */
const LINES_PER_POLL = 200
/** The notetaker says goodbye before it leaves. */
const LEAVING_MS = 5_000

/** What a pause leads to: the notetaker stays muted, leaves, or can't confirm that it is muted. */
const PAUSE_OUTCOMES = ['stays', 'leaves', 'unconfirmed'] as const

const notetakerOptions = defineStore((): { pausing: (typeof PAUSE_OUTCOMES)[number] } => ({ pausing: 'stays' }))

export const pausingCommand = choiceCommand({
  usage: 'pausing <outcome>',
  help: 'what the notetaker does when paused',
  choices: PAUSE_OUTCOMES,
  choose(outcome, state) {
    notetakerOptions(state).pausing = outcome
    return `Pause outcome: ${outcome}`
  },
})

/** Following, pausing, resuming and stopping the notetaker in a running meeting. */
export function notetakerRoutes(state: PlatformState): ProductRoute[] {
  const { now } = state
  // Looks up the call and answers 404 before the inner handler runs. It is generic over the
  // request so that a body parsed by withBody keeps its type.
  const withCall =
    <Request extends ProductRequest>(answer: (call: RecordedCall, request: Request) => Answer) =>
    (request: Request) => {
      const call = callStore(state).named(request)
      return call ? answer(call, request) : refuse(404, 'not_found')
    }
  const control = (action: string, answer: ProductRoute['answer']): ProductRoute => ({
    method: 'POST',
    path: `/api/desktop/calls/:id/${action}-recording`,
    answer,
  })
  // Replaces the whole visit, so the earlier pauses have to be carried over. A pause that is still
  // open stays open, which keeps the lines after its start out of the transcript.
  const leave = (call: RecordedCall, why: 'stopped' | 'left_for_pause' | 'pause_unconfirmed') =>
    callStore(state).change(call.id, { visit: { pauses: call.visit?.pauses ?? [], left: { at: now(), why } } })

  return [
    {
      method: 'GET',
      path: '/api/desktop/calls/:id/live',
      answer(request) {
        const call = callStore(state).named(request)
        if (!call) return refuse(404, 'not_found')
        // Orders start at 0, so -1 returns the transcript from its first line.
        const after = Number(request.query.get('after') ?? -1)
        const lines = linesHeard(call, now()).filter(({ order }) => order > after)
        const fields = notetakerFields(call)
        return json({
          ...fields,
          state: fields.state ?? 'finished',
          lines: lines.slice(0, LINES_PER_POLL),
          hasMore: lines.length > LINES_PER_POLL,
        })
      },
    },
    control(
      'pause',
      withCall((call, { person }) => {
        const problem = refusalOf(call, person)
        if (problem) return problem
        // A paused call passes refusalOf, because resuming needs that, so a second pause has to be
        // caught here.
        if (call.live === 'paused') return refuse(409, 'already_paused')
        if (notetakerOptions(state).pausing === 'leaves') {
          leave(call, 'left_for_pause')
          return json({ status: 'left_for_pause' })
        }
        if (notetakerOptions(state).pausing === 'unconfirmed') {
          leave(call, 'pause_unconfirmed')
          return refuse(409, 'pause_unconfirmed')
        }
        // One reading of the clock goes into both the stored pause and the answer. Resuming
        // compares the two as text, so separate readings could fail to match.
        const from = now()
        callStore(state).change(call.id, {
          visit: { pauses: [...(call.visit?.pauses ?? []), { from, until: null }], left: null },
        })
        return json({ status: 'paused', pauseStartedAt: pauseStartText(from) })
      }),
    ),
    control(
      'resume',
      withBody(
        z.object({ pauseStartedAt: z.string() }),
        withCall((call, { person, body }) => {
          const problem = refusalOf(call, person)
          if (problem) return problem
          const pause = call.visit && pauseOf(call.visit)
          // The start acts as a token for this one pause: a start from an earlier pause, or the
          // same instant written differently, gets "not_paused".
          if (!pause || body.pauseStartedAt !== pauseStartText(pause.from)) return refuse(409, 'not_paused')
          // pauseOf returns the element itself, so comparing by identity closes just that pause
          // and keeps the finished ones.
          const pauses = (call.visit?.pauses ?? []).map((one) => (one === pause ? { ...one, until: now() } : one))
          callStore(state).change(call.id, { visit: { pauses, left: null } })
          return json({ status: 'recording' })
        }),
      ),
    ),
    control(
      'stop',
      withCall((call) => {
        // Leaving is checked before the live state, because a call that was left is no longer live
        // as recording or paused and would get "not_recording". After a stop, a second request
        // gets "stopping" at 4,999 ms and "already_ended" from 5,000 ms on.
        const left = call.visit?.left
        if (left?.why === 'stopped' && now() - left.at < LEAVING_MS) return refuse(409, 'stopping')
        if (left) return refuse(409, 'already_ended')
        if (call.live !== 'recording' && call.live !== 'paused') return refuse(409, 'not_recording')
        leave(call, 'stopped')
        return json({ status: 'stopped' })
      }),
    ),
  ]
}

/** Only recorded members may pause or resume, and only while the notetaker is in the meeting. */
function refusalOf({ team, visit, live }: RecordedCall, person: Person) {
  // Compares by identity, so the person must be the same object as in the team, not a copy.
  if (!team.includes(person)) return refuse(403, 'not_recorded_member')
  if (visit?.left) return refuse(409, 'already_ended')
  return live === 'recording' || live === 'paused' ? null : refuse(409, 'not_recording')
}
