import type { StreamPiece } from '../../../bridge/answers/stream-piece'
import type { StartTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import { createAskTranslator } from './create-ask-translator'
import { createFlightTable } from './create-flight-table'
import { type AgentEvent, readAskStream } from './read-ask-stream'

/** A service's own log events, written out in full so that a search finds them. */
export type FlightLogEvents = Readonly<
  Record<'idle' | 'failed' | 'ended' | 'cancelled' | 'cancelFailed' | 'unknown', string>
>

type Deps = {
  readonly log: Log
  readonly logEvents: FlightLogEvents
  /** Thrown for a request id that is still in flight. */
  readonly duplicateMessage: string
  readonly startTimer: StartTimer
  /** Makes a second listener for each stream. It sees every event, and its pieces follow the translator's. */
  readonly watchCards?: () => (event: AgentEvent) => readonly StreamPiece[]
}

/**
 * The agent answers that one service has in flight. The service opens a flight, sends its request under the flight's
 * signal, and then either follows the body or closes the flight.
 */
export function createFlights({ log, logEvents, duplicateMessage, startTimer, watchCards }: Deps) {
  const table = createFlightTable<StreamPiece>({ log, cancelledEvent: logEvents.cancelled, duplicateMessage })

  /** For a body that nobody will read, such as one that arrived after a cancel. */
  function discard(body: ReadableStream<Uint8Array>): Promise<void> {
    return body.cancel().catch((error) => log.warn(logEvents.cancelFailed, { error: errorMessage(error) }))
  }

  /** Sends the pieces of the body, and always "ended" after them. Never rejects. */
  async function follow(requestId: string, body: ReadableStream<Uint8Array>): Promise<void> {
    const flight = table.get(requestId)
    if (!flight) {
      log.error(logEvents.unknown, { requestId })
      return discard(body)
    }
    const translator = createAskTranslator()
    const cardPieces = watchCards?.()
    const logFailure = (error: unknown) => log.error(logEvents.failed, { requestId, error: errorMessage(error) })

    await readAskStream(body, {
      log,
      startTimer,
      onEvent(event) {
        const { pieces, stop } = translator.push(event)
        pieces.forEach(flight.send)
        cardPieces?.(event).forEach(flight.send)
        return stop
      },
      onIdle() {
        log.warn(logEvents.idle, { requestId })
        flight.abort()
      },
    }).catch(logFailure)

    flight.abort()
    flight.close()
    const closing = translator.finish(flight.cancelled() !== null)
    try {
      closing.forEach(flight.send)
    } catch (error) {
      logFailure(error)
    }
    const reason = closing.find((piece) => piece.kind === 'ended')?.reason ?? null
    log.info(logEvents.ended, { requestId, reason, pieces: flight.piecesSent() })
  }

  return {
    open: table.open,
    follow,
    discard,
    /** For a start that never came to streaming. No piece is sent. */
    close: (requestId: string) => table.get(requestId)?.close(),
    cancel: table.cancel,
    cancelAll: table.cancelAll,
  }
}
