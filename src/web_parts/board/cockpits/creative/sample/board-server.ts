/*
 * Answers board requests inside the page, out of sample brands and a step that says how much of
 * the board is there. `begin` sets the step and gives the first payload; later reads go through
 * `fetch`, which moves the step on before it builds its answer. Between reads, the caller can set
 * `answer` to get a failure, a refusal or a foreign payload. The step lives in the closure, so
 * each server fills by itself.
 */
import { parseJson } from '../../../../../bridge/parse-json'
import type { BoardFetch } from '../../../contract/board-fetch'
import { isRecord } from '../../../contract/bound-answer'
import { AUDIENCES, type TalvrennBoardPayload } from '../records'
import { type CreativeBoardRequest, creativeBoardPayload } from './creative-board-payload'
import { SAMPLE_BRANDS } from './sample-brands'

/** A server in the page, for the gallery and the tests. It fills a board by one step with each read. */

export const SERVER_ANSWERS = [
  { value: 'fill', label: 'Answers, and fills the board' },
  { value: 'stop', label: 'Never completes it' },
  { value: 'fail', label: 'Fails' },
  { value: 'refuse', label: 'Refuses' },
  { value: 'other', label: 'Answers something else' },
] as const
type ServerAnswer = (typeof SERVER_ANSWERS)[number]['value']

export const STARTS = [
  { value: 'complete', label: 'Complete' },
  { value: 'filling', label: 'In part' },
  { value: 'warming', label: 'While the server warms up' },
  { value: 'rate_limited', label: 'Without figures' },
] as const
type Start = (typeof STARTS)[number]['value']

/** What is missing after each step. The first one has no board at all. */
const STEPS: readonly (readonly string[])[] = [
  [],
  ['clients_pending', 'pictures_pending'],
  ['weeks_pending', 'pictures_pending'],
  ['pictures_pending'],
  [],
]
/**
 * From filling, three reads complete the board: 1 to 2, 3 and 4. `rate_limited` begins without a
 * board yet stands at the last step, so the next successful read gives a complete one.
 */
const FIRST_STEP: Readonly<Record<Start, number>> = {
  complete: STEPS.length - 1,
  filling: 1,
  warming: 0,
  rate_limited: STEPS.length - 1,
}
const ANSWER_MS = 400

export function createBoardServer(onRequest: (asked: CreativeBoardRequest) => void, answerMs = ANSWER_MS) {
  // Until `begin` is called, reads get the complete board.
  let step = STEPS.length - 1
  const [{ clientId, clientName }] = SAMPLE_BRANDS

  function payloadAt(place: number, asked: CreativeBoardRequest): TalvrennBoardPayload {
    // The first and the last step both have an empty list, so the place, and not the list, tells a
    // warming server from a complete board.
    if (place === 0) return { state: 'unavailable', reason: 'warming', clientName, audiences: AUDIENCES }
    return creativeBoardPayload(SAMPLE_BRANDS, { ...asked, pending: STEPS[place] ?? [] })
  }

  // `fetch` looks at `answer` on this object after its wait, so a change also affects a read that
  // is under way.
  const server = {
    answer: 'fill' as ServerAnswer,
    /** Gives what the page comes with. */
    begin(start: Start): TalvrennBoardPayload {
      step = FIRST_STEP[start]
      if (start === 'rate_limited') return { state: 'unavailable', reason: start, clientName, audiences: AUDIENCES }
      return payloadAt(step, { clientId, audience: 'exec' })
    },
    fetch: (async (_address, init) => {
      // Reported before the wait, so `onRequest` also hears of reads that are aborted later.
      const asked = askedFor(String(init?.body))
      onRequest(asked)
      await new Promise((resolve) => setTimeout(resolve, answerMs))
      // Stands before the step is moved, so an aborted read doesn't fill the board.
      init?.signal?.throwIfAborted()
      if (server.answer === 'fail') return new Response(null, { status: 500 })
      if (server.answer === 'refuse') return Response.json({ error: 'forbidden' }, { status: 403 })
      if (server.answer === 'other') return Response.json({ sources: { ads: { ok: true, data: { rows: [] } } } })
      // Stays at the last step once there. Under `stop` the step isn't moved, and each read gets
      // the same state of the board.
      if (server.answer === 'fill') step = Math.min(step + 1, STEPS.length - 1)
      return Response.json({ sources: { ads: { ok: true, data: payloadAt(step, asked) } } })
    }) satisfies BoardFetch,
  }
  return server

  function askedFor(body: string): CreativeBoardRequest {
    const asked = parseJson(body)
    // A body that is no record has no fields, which leads to the defaults: exec, no week, overall.
    const { boardAudience, boardWeek, boardMakers } = isRecord(asked) ? asked : {}
    // `clientId` is that of the first sample brand, whatever the body asks for.
    return {
      clientId,
      audience: AUDIENCES.find((audience) => audience === boardAudience) ?? 'exec',
      week: typeof boardWeek === 'string' ? boardWeek : null,
      makers: boardMakers === 'zarn' ? 'zarn' : 'overall',
    }
  }
}
