// A search goes from empty through loading and revealing to done or failed. Each one has an abort signal, which
// every step and every tick checks, so two searches never mix.
import { createParser } from 'eventsource-parser'
import { useMemo, useState } from 'react'
import { z } from 'zod'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { isAbortError, RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'
import { citationSchema } from './source-links'

const REVEAL_TICK_MS = 16
const REVEAL_BASE_CHARS = 3
const REVEAL_STEPS = 5

/**
 * The defaults stand in for fields that are left out. A null in their place fails the schema, and
 * the whole event is skipped.
 */
const resultSchema = z.object({
  answer: z.string().nullish(),
  refusal: z.string().nullish(),
  conflict: z.boolean().default(false),
  citations: citationSchema.array().default([]),
  conflictingSources: citationSchema.array().default([]),
  deniedDocumentIds: z.string().array().default([]),
})
const eventSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('answer_delta'), text: z.string() }),
  z.object({ type: z.literal('result'), result: resultSchema }),
  z.object({ type: z.literal('error') }),
])

export type SearchResult = z.infer<typeof resultSchema>
export type SearchState = {
  readonly answerText: string
  readonly result: SearchResult | null
  readonly isLoading: boolean
  readonly error: boolean
}
type Fetcher = (query: string, signal: AbortSignal) => Promise<Response>

const EMPTY: SearchState = { answerText: '', result: null, isLoading: false, error: false }
const FAILED: SearchState = { ...EMPTY, error: true }

const defaultStreamFetcher: Fetcher = (query, signal) =>
  webFetch('/api/cortex/search/stream', { method: 'POST', body: JSON.stringify({ query }), signal })

export function useCortexSearchStream(fetcher = defaultStreamFetcher) {
  const [state, setState] = useState(EMPTY)
  // `running` lives in this closure, so the fetcher has to stay the same function between renders.
  // A new one would make new operations that can't abort the search already under way, and would
  // rerun effects that depend on them.
  const operations = useMemo(() => {
    let running: AbortController | undefined
    /** Stops the search, and leaves its answer on screen. */
    const supersede = () => running?.abort()

    // Aborts first, so nothing from the old search can be shown over the empty state.
    function clear() {
      supersede()
      setState(EMPTY)
    }

    function search(query: string) {
      clear()
      if (!query.trim()) return
      running = new AbortController()
      const { signal } = running
      void runSearch(fetcher, query.trim(), signal, (next) => {
        if (!signal.aborted) setState(next)
      })
    }
    return { search, clear, supersede }
  }, [fetcher])
  return { ...state, ...operations }
}

async function runSearch(fetcher: Fetcher, query: string, signal: AbortSignal, show: (state: SearchState) => void) {
  const reveal = createReveal((answerText) => show({ ...EMPTY, answerText, isLoading: true }))
  // An abort stops the ticks at once, even while the loop below still waits for bytes. The loop
  // checks the signal before it appends, since an append would start the timer again.
  signal.addEventListener('abort', reveal.stop)
  show({ ...EMPTY, isLoading: true })
  try {
    const response = await fetcher(query, signal)
    if (!response.ok || !response.body) throw await RequestFailure.fromResponse(response)
    for await (const event of readEvents(response.body)) {
      if (signal.aborted || event.type === 'error') break
      // The result doesn't wait for the backlog: all the received text is shown with it at once.
      if (event.type === 'result') return show({ ...EMPTY, answerText: reveal.received(), result: event.result })
      reveal.append(event.text)
    }
    // Reached when the stream ends without a result, after an error event, or after an abort. In
    // the last case `show` drops the state.
    show(FAILED)
  } catch (error) {
    // If this search's own signal was aborted, `show` drops this too. An AbortError from elsewhere
    // leaves the text so far, neither loading nor failed.
    if (isAbortError(error)) return show({ ...EMPTY, answerText: reveal.received() })
    reportFailure(error, { context: 'cortex.search' })
    show(FAILED)
  } finally {
    // Without this, a tick with backlog left would put the loading state back over the result or
    // the failure.
    reveal.stop()
  }
}

/** Lets text that arrives in bursts out evenly. The timer runs only while there is a backlog. */
function createReveal(show: (text: string) => void) {
  let received = ''
  let revealed = 0
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    timer = undefined
  }

  function tick() {
    const backlog = received.length - revealed
    if (backlog <= 0) return stop()
    // Shows a fifth of the backlog, but at least 3 characters and no more than there are. A
    // backlog of 100 gives 20, then 80 gives 16; 10 gives 3, and 2 gives 2.
    revealed += Math.min(backlog, Math.max(REVEAL_BASE_CHARS, Math.ceil(backlog / REVEAL_STEPS)))
    show(received.slice(0, revealed))
  }

  function append(text: string) {
    received += text
    timer ??= setInterval(tick, REVEAL_TICK_MS)
  }
  // `received` is a function because the text is reassigned with each append. A plain property
  // would keep the empty text from the start.
  return { append, stop, received: () => received }
}

/** Events of an unknown type are skipped. */
async function* readEvents(body: ReadableStream<Uint8Array>) {
  // The parser calls back during `feed`, where a generator can't yield, so the events wait here
  // until the call returns.
  const frames: string[] = []
  const parser = createParser({ onEvent: ({ data }) => frames.push(data) })
  const decoder = new TextDecoder()
  for await (const bytes of body) {
    // `stream` holds back the bytes of a character that is split between two chunks, until the
    // rest arrives.
    parser.feed(decoder.decode(bytes, { stream: true }))
    // An event that doesn't fit the schema has no data and becomes an empty list, which flatMap
    // drops. Text that isn't JSON throws instead, and the search fails.
    yield* frames.splice(0).flatMap((data) => eventSchema.safeParse(JSON.parse(data)).data ?? [])
  }
}
