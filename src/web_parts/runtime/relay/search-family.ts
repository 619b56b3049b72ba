import { errorName } from '../../../bridge/error-name'
import { abortError, networkFailure, responseOf, sendUnlessAborted } from '../../../renderer/shared/web/web-response'
import { randomUuidV4 } from '../random-uuid-v4'
import { createNeedsNewerSignal, requestFamily } from './request-family'

const SEARCH_PATH = '/api/cortex/search/stream'
const SEARCH_ABORTED_MESSAGE = 'The search stopped waiting.'

const needsNewer = createNeedsNewerSignal()

export const onSearchNeedsNewer = needsNewer.subscribe

/** The knowledge search: main pushes the answer in pieces, and the web part reads them as server-sent events. */
export const searchFamily = requestFamily(searchBodyOf, answerSearch)

function searchBodyOf(method: string, address: string, body: unknown): string | null {
  return method === 'POST' && address === SEARCH_PATH && typeof body === 'string' ? body : null
}

async function answerSearch(bodyText: string, signal?: AbortSignal): Promise<Response> {
  if (signal?.aborted) throw abortError(SEARCH_ABORTED_MESSAGE)
  const call = { requestId: randomUuidV4(), body: JSON.parse(bodyText) } // Main checks what the body holds.
  // Opened first, since pieces can arrive before the answer to the start. They wait in the stream's queue.
  const events = openEventStream(call.requestId, signal)

  const start = await sendUnlessAborted(() => vemra.cortex.searchStart(call), signal).catch((error) => {
    events.cancel()
    throw error
  })
  if (start.status === 'streaming') {
    return new Response(events.stream, { headers: { 'content-type': 'text/event-stream' } })
  }
  events.stopListening()
  if (start.status === 'answer') return responseOf({ kind: 'answer', status: start.code, body: start.body })
  if (start.status === 'needs-newer') return needsNewer.respond()
  throw networkFailure()
}

/** One search's pieces as bytes. An abort, or a reader that cancels, also ends the search in main. */
function openEventStream(requestId: string, signal?: AbortSignal) {
  const encoder = new TextEncoder()
  let isOpen = true
  let controller: ReadableStreamDefaultController<Uint8Array>
  const stream = new ReadableStream<Uint8Array>({
    start(given) {
      controller = given
    },
    cancel,
  })

  const unsubscribe = vemra.cortex.onSearchPiece(({ requestId: id, piece }) => {
    if (id !== requestId || !isOpen) return
    if (piece.kind === 'event') {
      controller.enqueue(encoder.encode(`event: ${piece.event.type}\ndata: ${JSON.stringify(piece.event)}\n\n`))
    } else {
      stopListening()
      controller.close()
    }
  })
  signal?.addEventListener('abort', fail)

  function stopListening() {
    isOpen = false
    unsubscribe()
    signal?.removeEventListener('abort', fail)
  }

  function cancel() {
    if (!isOpen) return
    stopListening()
    vemra.cortex.searchCancel(requestId).catch((error) => console.warn('cortex.search_cancel_failed', errorName(error)))
  }

  function fail() {
    cancel()
    controller.error(abortError(SEARCH_ABORTED_MESSAGE))
  }

  return { stream, stopListening, cancel }
}
