/*
 * Starts a search on the server and sends its events to a sink as numbered pieces. searchStart
 * opens a flight under the request id, asks the server and then goes one of two ways: an event
 * stream is handed to follow, which outlives the call, and anything else is answered whole by
 * plainAnswer. Whoever handles the answer last closes the flight, so that the id can be used
 * again. The table of flights is the shared state through which cancels reach a running search.
 */
import {
  type CortexSearchCall,
  type CortexSearchPiece,
  type CortexSearchStart,
  eventSchema,
} from '../../bridge/cortex/cortex-search'
import { parseJson } from '../../bridge/parse-json'
import type { StreamMessage } from '../../bridge/stream-message'
import type { StreamAnswer } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import type { VemraClient } from '../backend/api/create-vemra-client'
import { limitedSignal } from '../backend/api/limited-signal'
import { isUnknownRoute } from '../backend/api/refusals'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import { createFlightTable, type Flight } from '../backend/streams/create-flight-table'
import { createFrameReader } from '../backend/streams/create-frame-reader'

const SEARCH_ROUTE = '/api/desktop/cortex/search/stream'
/** For the whole search, the streaming included. */
const STREAM_TIMEOUT_MS = 90_000
export const STREAM_MAX_CHARS = 1_000_000
const PLAIN_ANSWER_MAX_CHARS = 65_536

const SESSION_EXPIRED = { error: 'unauthenticated', message: 'Session expired.' }
const STREAM_FAILED = {
  type: 'error',
  code: 'stream_failed',
  message: 'The answer stopped before it was finished.',
} as const

type Deps = {
  readonly requests: Requests
  readonly stream: VemraClient['stream'] | null
  readonly log: Log
}
type Sink = (message: StreamMessage<CortexSearchPiece>) => void

/** Asks the knowledge base a question, and passes the answer's events on as they arrive. */
export function createCortexSearch({ requests, stream, log }: Deps) {
  const flights = createFlightTable<CortexSearchPiece>({
    log,
    cancelledEvent: 'cortex.search_cancelled',
    duplicateMessage: 'This search is already going',
  })

  async function searchStart({ requestId, body }: CortexSearchCall, sink: Sink): Promise<CortexSearchStart> {
    if (!stream) return { status: 'unreachable' }
    // Opened outside the try on purpose. A duplicate id throws here, and the finally block below
    // must not close the flight of the search that is already running.
    const flight = flights.open(requestId, sink)
    let isStreaming = false
    try {
      const { workspaceId } = requests.current()
      const request = {
        method: 'POST',
        path: SEARCH_ROUTE,
        body,
        ...(workspaceId && { query: { merchantId: workspaceId } }),
      } as const
      // After a workspace was lost, the refusal takes the place of the request, so the question is
      // not sent without a workspace or to a different one.
      const answer =
        requests.refusedAfterLoss(workspaceId) ??
        (await stream(request, { signal: limitedSignal(flight.signal, STREAM_TIMEOUT_MS) }))
      if (answer.kind !== 'ok' || !answer.headers.get('content-type')?.includes('text/event-stream')) {
        // The await matters: without it the finally block would close the flight while the body is
        // still being read.
        return await plainAnswer(answer)
      }
      log.info('cortex.search_started', { requestId })
      // Set before follow takes over, so that the finally block leaves the flight open. From here
      // on follow has to close it.
      isStreaming = true
      void follow(requestId, flight, answer.body)
      return { status: 'streaming' }
    } finally {
      if (!isStreaming) flight.close()
    }
  }

  async function plainAnswer(answer: StreamAnswer): Promise<CortexSearchStart> {
    if (answer.kind === 'cancelled' || answer.kind === 'unreachable') return { status: 'unreachable' }
    if (answer.kind === 'signed-out') return { status: 'answer', code: 401, body: JSON.stringify(SESSION_EXPIRED) }
    if (answer.kind === 'ok') {
      // The whole text is read first and then cut, so a long JSON answer can arrive incomplete.
      const text = await new Response(answer.body).text()
      return { status: 'answer', code: answer.status, body: text.slice(0, PLAIN_ANSWER_MAX_CHARS) }
    }
    if (isUnknownRoute(answer)) return { status: 'needs-newer' }
    const { status, code, body } = answer
    log.warn('cortex.search_refused', { status, code })
    return { status: 'answer', code: status, body: JSON.stringify(body ?? { error: code ?? 'refused' }) }
  }

  async function follow(requestId: string, flight: Flight<CortexSearchPiece>, body: ReadableStream<Uint8Array>) {
    const frames = createFrameReader()
    try {
      // Leaving the loop early cancels the body. A last frame without its blank line is dropped.
      for await (const chunk of body) {
        const completed = frames.push(chunk)
        // Checked before the frames are sent, so the chunk that crosses the limit delivers
        // nothing. The search then ends without an error piece.
        if (frames.charsRead() > STREAM_MAX_CHARS) {
          log.warn('cortex.search_too_long', { requestId })
          break
        }
        for (const frameData of completed) {
          // data is undefined when the check fails, so broken JSON and unknown events are logged
          // and skipped, and the stream goes on.
          const event = eventSchema.safeParse(parseJson(frameData)).data
          if (event) flight.send({ kind: 'event', event })
          else log.warn('cortex.search_event_unreadable', { requestId })
        }
      }
    } catch (error) {
      // A cancel also breaks the stream, but the person wanted that, so it shows no error. The
      // time limit is not a cancel and does show one.
      if (!flight.cancelled()) {
        log.warn('cortex.search_stream_failed', { requestId, error: errorMessage(error) })
        flight.send({ kind: 'event', event: STREAM_FAILED })
      }
    } finally {
      // Closing comes first, so the id is free again by the time the page hears that the search
      // has ended.
      flight.close()
      flight.send({ kind: 'ended' })
    }
  }

  return { searchStart, searchCancel: flights.cancel, cancelAll: flights.cancelAll }
}
