import type { RecorderLiveState } from '../../../src/bridge/calls/call-values'
import { SCRIPTS } from './call-scripts'
import { type NotetakerVisit, type RecordedCall, wholeRounds } from './create-call-history'

/** The time between two lines of a live transcript. */
const LINE_MS = 12_000
const WRITING_MS = 20_000
/** A notetaker that was just sent joins, and then waits to be let in. */
const JOINED_AFTER_MS = 4_000
const ADMITTED_AFTER_MS = 8_000
/** The live transcript repeats these lines. */
const TALK = [...SCRIPTS.client.lines, ...SCRIPTS.review.lines, ...SCRIPTS.planning.lines]

/** The call at a given time. A live call's state is derived from the clock. */
export function callAt(call: RecordedCall, now: number): RecordedCall {
  const { visit, startedAt, readyAt } = call
  if (readyAt && now < readyAt) return { ...call, live: 'processing', notes: 'not_attempted', durationMs: 0 }
  if (!visit || call.durationMs > 0) return call
  if (!visit.left && now - startedAt < ADMITTED_AFTER_MS) {
    return { ...call, live: now - startedAt < JOINED_AFTER_MS ? 'joining' : 'waiting' }
  }
  if (!visit.left) return { ...call, live: pauseOf(visit) ? 'paused' : 'recording' }
  if (visit.left.why === 'pause_unconfirmed') return { ...call, live: 'failed' }
  if (now - visit.left.at < WRITING_MS) return { ...call, live: 'processing' }
  const durationMs = Math.max(wholeRounds(visit.left.at - startedAt), wholeRounds(60_000))
  return { ...call, live: null, notes: 'succeeded', durationMs }
}

export const pauseOf = ({ pauses }: NotetakerVisit) => pauses.find(({ until }) => until === null)

/** In microseconds, so that it only matches if the app sends back the text unparsed. */
export const pauseStartText = (from: number) => `${new Date(from).toISOString().slice(0, -1)}417+00:00`

/** The notetaker's fields in the page response and in each live poll. */
export function notetakerFields(call: RecordedCall) {
  const { visit, live, joinFailure } = call
  const pause = visit && pauseOf(visit)
  const leftForPause = call.leftForPause || visit?.left?.why === 'left_for_pause'
  const isListening = live === 'recording' || live === 'paused'
  const afterwards: RecorderLiveState | null = joinFailure ? 'failed' : leftForPause ? 'finished' : null
  return {
    state: live ?? afterwards,
    failureReason: visit?.left?.why === 'pause_unconfirmed' ? 'pause_unconfirmed' : joinFailure,
    neverJoined: joinFailure !== null,
    stoppable: isListening,
    pausable: isListening,
    pauseStartedAt: pause ? pauseStartText(pause.from) : null,
    leftForPause,
  }
}

/** What the notetaker has heard so far. */
export function linesHeard({ id, startedAt, visit, team, guests, client }: RecordedCall, now: number) {
  if (!visit) return []
  const speakers = [...team.map(({ name }) => name).slice(0, 2), ...guests]
  const isHeard = (at: number) => visit.pauses.every(({ from, until }) => at < from || at >= (until ?? now + 1))
  const count = Math.max(0, Math.ceil(((visit.left?.at ?? now) - startedAt) / LINE_MS))
  return Array.from({ length: count }, (_, order) => {
    const [speaker, text] = TALK[order % TALK.length] ?? [0, '']
    return {
      id: `${id}/${order}`,
      order,
      speaker: speakers[speaker % speakers.length] ?? null,
      startMs: order * LINE_MS,
      text: text.replaceAll('{client}', client?.name ?? 'The client'),
    }
  }).filter(({ startMs }) => isHeard(startedAt + startMs))
}
