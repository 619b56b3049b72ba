import type { StreamMessage } from '../../../bridge/stream-message'
import type { Log } from '../logger'

export type CancelReason = 'window-closed' | 'left' | 'signed-out'

/** One streamed request, from its start until its "ended" piece or until the start is refused. */
export type Flight<Piece> = {
  /** Give it to the API request: it fires on a cancel and on `abort`. */
  readonly signal: AbortSignal
  readonly cancelled: () => CancelReason | null
  readonly piecesSent: () => number
  /** Numbers the piece and sends it to the window. Nothing follows a piece of kind "ended". */
  readonly send: (piece: Piece) => void
  /** Closes the connection without counting as a cancel. */
  readonly abort: () => void
  /** Leaves the table, so that the request id can be used again. */
  readonly close: () => void
}

type Entry<Piece> = { readonly flight: Flight<Piece>; cancelled: CancelReason | null }

type Options = {
  readonly log: Log
  /** The log event of a cancel, such as "ask.cancelled". */
  readonly cancelledEvent: string
  /** Thrown for a request id that is still in flight. */
  readonly duplicateMessage: string
}

/** The streamed requests of one service by request id, whatever their pieces are. */
export function createFlightTable<Piece extends { readonly kind: string }>({
  log,
  cancelledEvent,
  duplicateMessage,
}: Options) {
  const entries = new Map<string, Entry<Piece>>()

  function open(requestId: string, sink: (message: StreamMessage<Piece>) => void): Flight<Piece> {
    if (entries.has(requestId)) throw new Error(duplicateMessage)
    const controller = new AbortController()
    let seq = 0
    let hasEnded = false
    const flight: Flight<Piece> = {
      signal: controller.signal,
      cancelled: () => entry.cancelled,
      piecesSent: () => seq,
      send(piece) {
        if (hasEnded) return
        hasEnded = piece.kind === 'ended'
        sink({ requestId, seq, piece })
        seq += 1
      },
      abort: () => controller.abort(),
      close() {
        if (entries.get(requestId) === entry) entries.delete(requestId)
      },
    }
    const entry: Entry<Piece> = { flight, cancelled: null }
    entries.set(requestId, entry)
    return flight
  }

  /** Only aborts: whoever reads the stream notices, and sends the closing pieces. */
  function cancel(requestId: string, reason: CancelReason) {
    const entry = entries.get(requestId)
    if (!entry || entry.cancelled) return
    entry.cancelled = reason
    log.info(cancelledEvent, { requestId, reason })
    entry.flight.abort()
  }

  return {
    open,
    get: (requestId: string) => entries.get(requestId)?.flight,
    cancel,
    cancelAll(reason: CancelReason) {
      for (const requestId of [...entries.keys()]) cancel(requestId, reason)
    },
  }
}
