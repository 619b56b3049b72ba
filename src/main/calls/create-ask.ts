/*
 * Asks a question about a call, streams the answer to a sink and reads back the saved thread.
 * `send` reserves the request id as a flight, opens the thread, posts the question and hands the
 * stream to the flight table, which goes on delivering after `send` has returned. `getThread` is
 * separate and takes two reads: whether a thread exists, then its messages. Cancelling works by
 * request id, and signing out cancels every flight.
 */
import { z } from 'zod'
import type { AskRow } from '../../bridge/answers/ask-row'
import type { AnswerMessage } from '../../bridge/answers/stream-piece'
import { orNull } from '../../bridge/or-null'
import type { Refusal, ServiceAnswer } from '../../bridge/service-answer'
import type { StartTimer } from '../../bridge/time/start-timer'
import type { ApiFailure, Refused } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import type { RequestScope, Requests } from '../backend/api/create-calls-requests'
import type { VemraClient } from '../backend/api/create-vemra-client'
import type { Log } from '../backend/logger'
import { cancelledStart, clientTimezoneField, outOfCredits, threadRefusal } from '../backend/streams/agent-request'
import type { Flight } from '../backend/streams/create-flight-table'
import { createFlights } from '../backend/streams/create-flights'
import { savedMessage, toAskRows } from '../backend/streams/to-ask-rows'
import { callPath } from './call-path'

const LOG_EVENTS = {
  idle: 'ask.stream_idle',
  failed: 'ask.stream_failed',
  ended: 'ask.ended',
  cancelled: 'ask.cancelled',
  cancelFailed: 'ask.stream_cancel_failed',
  unknown: 'ask.stream_unknown',
}

const openedThread = z.object({ threadId: z.string() })
/**
 * Looking a thread up may find none, so the id can be null here. Opening one must give an id.
 */
const knownThread = z.object({ threadId: orNull(z.string()) })
const threadMessages = z.object({ thread: z.object({ id: z.string() }).nullish(), messages: savedMessage.array() })

/**
 * Having no thread is a normal, empty result rather than an error.
 */
const NO_THREAD = { status: 'ok', threadId: null, rows: [] } as const

export type Ask = ReturnType<typeof createAsk>

/** "not-started": nothing was asked. After "unavailable" the question may have reached the server. */
export type AskStart =
  | { readonly status: 'streaming' | 'not-started' | 'cancelled' }
  | { readonly status: 'out-of-credits'; readonly message: string }
  | Refusal

type Deps = {
  /**
   * Null when there is no client to stream with; `send` then answers "not-configured".
   */
  readonly vemra: Pick<VemraClient, 'stream'> | null
  readonly requests: Requests
  readonly log: Log
  /** The name of the computer's time zone. */
  readonly timeZone: () => string | undefined
  readonly startTimer: StartTimer
}

/** Questions about a call. Each call has one thread on the server, which is opened before every question. */
export function createAsk({ vemra, requests, log, timeZone, startTimer }: Deps) {
  const flights = createFlights({
    log,
    logEvents: LOG_EVENTS,
    duplicateMessage: 'This question is already being asked',
    startTimer,
  })

  // Turns a failed request into a status. The caller's own rule is tried first, then the rules for
  // threads. If no status comes out of that, the answer is "not-found".
  function refusal<Own = never>(
    route: string,
    answer: ApiFailure,
    asked: RequestScope,
    own?: (refused: Refused) => Own | null,
  ): Own | Refusal {
    const rules = (refused: Refused) => own?.(refused) ?? threadRefusal(requests, refused, asked)
    return requests.refusal<Own | Refusal>(route, answer, asked, rules) ?? { status: 'not-found' }
  }

  async function getThread(
    callId: string,
  ): Promise<ServiceAnswer<{ threadId: string | null; rows: readonly AskRow[] }>> {
    const path = `${callPath(callId)}/ask-thread`
    const known = await askRoute<z.infer<typeof knownThread>>(requests, {
      route: 'ask-thread',
      request: { method: 'GET', path },
      reply: knownThread,
      refused: refusal,
    })
    if (known.status !== 'ok') return known
    // Without a thread there are no messages, so the second request is skipped.
    if (known.reply.threadId === null) return NO_THREAD

    const read = await askRoute<z.infer<typeof threadMessages>>(requests, {
      route: 'ask-messages',
      request: { method: 'GET', path: `${path}/messages` },
      reply: threadMessages,
      refused: refusal,
    })
    if (read.status !== 'ok') return read
    const { thread, messages } = read.reply
    // The thread can be missing from the second reply although the first gave its id. That counts
    // as having no thread.
    return thread ? { status: 'ok', threadId: thread.id, rows: toAskRows(messages) } : NO_THREAD
  }

  /** Pieces may reach the sink before this answers "streaming". After any other answer none is sent. */
  async function send(callId: string, requestId: string, question: string, sink: (message: AnswerMessage) => void) {
    // Stays outside the `try`. A duplicate id throws here, and the `finally` must not run then,
    // because there is no new flight to close.
    const flight = flights.open(requestId, sink)
    let started: AskStart | null = null
    try {
      started = await startStream(callId, requestId, question, flight)
      return started
    } finally {
      // `started` is still null if startStream threw, so the flight is closed in that case too and
      // the id becomes free. Only a running stream keeps its flight.
      if (started?.status !== 'streaming') flight.close()
    }
  }

  async function startStream(
    callId: string,
    requestId: string,
    question: string,
    { signal, cancelled }: Pick<Flight<never>, 'signal' | 'cancelled'>,
  ): Promise<AskStart> {
    const opened = await requests.ask({ method: 'POST', path: `${callPath(callId)}/ask-thread` })
    if (!opened || !vemra) return { status: 'not-configured' }
    // A cancel may have come while the thread was being opened. Checking now means that the
    // question is never posted.
    if (cancelled()) return cancelledStart(cancelled())
    if (opened.answer.kind !== 'ok') {
      const refused = refusal('open-ask-thread', opened.answer, opened)
      // The question has not been sent at this point, so "unavailable" becomes the more exact
      // "not-started". Other refusals pass unchanged.
      return refused.status === 'unavailable' ? { status: 'not-started' } : refused
    }
    // The id is not needed further on, since the stream's path names only the call.
    requests.read('open-ask-thread', openedThread, opened.answer.status, opened.answer.body)

    // The signal lets a cancel interrupt this request while it is still waiting for the server.
    const stream = await vemra.stream(
      {
        method: 'POST',
        path: `${callPath(callId)}/ask/stream`,
        // The workspace in which the thread was opened, also if the person has chosen another since.
        ...(opened.workspaceId && { query: { merchantId: opened.workspaceId } }),
        body: { message: question, ...clientTimezoneField(timeZone()) },
      },
      { signal },
    )
    // A cancel can also land just as the stream opens. The kind is then "ok", so both the kind and
    // the flight have to be checked.
    if (stream.kind === 'cancelled' || cancelled()) {
      // Nobody will follow this stream, so its body is discarded before the answer is given.
      if (stream.kind === 'ok') await flights.discard(stream.body)
      return cancelledStart(cancelled())
    }
    // Running out of credits is looked for only here, not when the thread is opened.
    if (stream.kind !== 'ok') return refusal('ask', stream, opened, outOfCredits)

    log.info('ask.started', { requestId })
    // Not awaited, so the caller hears "streaming" while the pieces are still arriving. Waiting
    // here would hold that answer back until the end.
    void flights.follow(requestId, stream.body)
    return { status: 'streaming' }
  }

  return {
    getThread,
    send,
    cancel: flights.cancel,
    setActive(active: boolean) {
      requests.setActive(active)
      // Runs on signing out only. Becoming active starts nothing by itself.
      if (!active) flights.cancelAll('signed-out')
    },
  }
}
