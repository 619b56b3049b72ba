/*
 * Takes one outgoing message from the page's request to a running stream, and turns the ways it
 * can stop into statuses. `start`, `answerCard` and `handOff` all go through `send`, which opens a
 * flight under the request id. A message without a thread passes through `sendToNewThread` first,
 * and both routes meet in `stream`. Cancelling acts on the flight, so the steps look at it again
 * after each wait. Failure answers given once a thread has been made carry it as `created`, so the
 * caller can still open it.
 */
import type { AnswerMessage, StreamPiece } from '../../bridge/answers/stream-piece'
import type { CardAnswer } from '../../bridge/chat/card-answer'
import type { ChatStart, StartFailure, StartOptions } from '../../bridge/chat/chat-answers'
import type { Conversation } from '../../bridge/chat/chat-thread'
import type { StartTimer } from '../../bridge/time/start-timer'
import type { Refused } from '../backend/api/api-answer'
import type { VemraClient } from '../backend/api/create-vemra-client'
import type { Log } from '../backend/logger'
import { cancelledStart, clientTimezoneField, outOfCredits } from '../backend/streams/agent-request'
import type { Flight } from '../backend/streams/create-flight-table'
import { createFlights } from '../backend/streams/create-flights'
import type { CardLink } from './cards/card-input'
import { createCardWatcher } from './cards/create-card-watcher'
import { type ChatRequests, threadPath } from './create-chat-requests'
import type { MakeThread } from './create-new-threads'
import type { ChatUploads } from './files/create-chat-uploads'

const LOG_EVENTS = {
  idle: 'chat.stream_idle',
  failed: 'chat.stream_failed',
  ended: 'chat.ended',
  cancelled: 'chat.cancelled',
  cancelFailed: 'chat.stream_cancel_failed',
  unknown: 'chat.stream_unknown',
}
const HAND_OFF_REFUSALS = new Map<string | null, 'too-long' | 'files' | 'not-supported'>([
  ['handoff_message_too_long', 'too-long'],
  ['handoff_with_files', 'files'],
  ['invalid_body', 'not-supported'],
])

type Sink = (message: AnswerMessage) => void
type Outgoing = StartOptions & {
  /** Null makes a thread first. */
  readonly threadId: string | null
  readonly requestId: string
  readonly message: string
  readonly cardAnswer?: CardAnswer
  readonly handoff?: { readonly agentId: string }
}

type Deps = {
  readonly vemra: Pick<VemraClient, 'stream'> | null
  readonly api: ChatRequests
  readonly makeThread: MakeThread
  readonly conversation: (threadId: string) => Conversation
  readonly uploads: ChatUploads
  readonly link: CardLink
  readonly setModel: (threadId: string, modelId: string) => Promise<{ readonly status: string }>
  /** The name of the computer's time zone. */
  readonly timeZone: () => string | undefined
  readonly startTimer: StartTimer
  readonly log: Log
}

/**
 * Sends a message and streams the agent's answer. A new chat's thread is made first, and its model set; then the files
 * are uploaded. The message itself goes out last, so a step that fails leaves nothing half sent.
 */
export function createChatSending(deps: Deps) {
  const { vemra, api, makeThread, conversation, link, uploads, setModel, timeZone, startTimer, log } = deps
  const flights = createFlights({
    log,
    logEvents: LOG_EVENTS,
    duplicateMessage: 'This message is already being sent',
    startTimer,
    watchCards: () => createCardWatcher(link),
  })

  /** Pieces may reach the sink before this answers "streaming". After any other answer none is sent. */
  async function send(outgoing: Outgoing, sink: Sink): Promise<ChatStart> {
    // Opened outside the `try`: if this throws, the `finally` below has no flight of this call to
    // close.
    const flight = flights.open(outgoing.requestId, sink)
    // Stays null when a step throws, so the `finally` closes the flight in that case too. Only a
    // streaming answer leaves it open, because `flights.follow` is then still using it.
    let started: ChatStart | null = null
    try {
      const { threadId } = outgoing
      // A quit waits until the message has been taken, with all its files.
      started = await api.requests.chain(() =>
        threadId ? stream(threadId, outgoing, flight, null) : sendToNewThread(outgoing, flight),
      )
      return started
    } finally {
      if (started?.status !== 'streaming') flight.close()
    }
  }

  async function sendToNewThread(outgoing: Outgoing, flight: Flight<StreamPiece>): Promise<ChatStart> {
    // The agent, the model and the workspace of the options count only here. With an existing
    // thread `stream` reads none of them, and the thread's remembered workspace is used.
    const { requestId, agentId, modelId, workspaceId } = outgoing
    const made = await makeThread(agentId ? { agentId } : {}, workspaceId)
    if (made.status !== 'ok') {
      // A cancel wins over the failure to make the thread. `neverSent` is true because the message
      // itself hasn't gone out yet.
      if (flight.cancelled()) return { ...cancelledStart(flight.cancelled()), neverSent: true, created: null }
      return made.status === 'unavailable' ? { status: 'not-started' } : { ...made, created: null }
    }
    const created = conversation(made.reply.threadId)
    // Has to come before the model is set and the message sent, since both look up the thread's
    // workspace and would otherwise get the one chosen at that moment.
    api.remember(created.threadId, made.scope)
    log.info('chat.thread_created', { requestId })

    // Without a model id no request is made and this is true. With one, any status but `saved`
    // stops the send, so the message doesn't go to a model that the person didn't pick.
    const isModelSet = !modelId || (await setModel(created.threadId, modelId)).status === 'saved'
    if (flight.cancelled()) return { ...cancelledStart(flight.cancelled()), neverSent: true, created }
    return isModelSet ? stream(created.threadId, outgoing, flight, created) : { status: 'model-not-set', created }
  }

  async function stream(
    threadId: string,
    outgoing: Outgoing,
    { signal, cancelled }: Flight<StreamPiece>,
    created: Conversation | null,
  ): Promise<ChatStart> {
    if (!vemra) return { status: 'not-configured', created }
    const { requestId, message, cardAnswer, handoff, files } = outgoing
    // Taken once and used for the query, the check for a lost workspace and the reading of a
    // refusal, so all three speak of the same workspace.
    const scope = api.workspaceOf(threadId)
    api.remember(threadId, scope) // Another workspace may be chosen while the files go up.
    const uploaded = files?.length ? await uploads.upload(threadId, files, signal) : null
    // `uploaded` is null when there are no files, so the flight is asked as well. A cancel that
    // came during the last upload is caught here too, before the message goes out.
    if (uploaded?.kind === 'cancelled' || cancelled()) {
      return { ...cancelledStart(cancelled()), neverSent: true, created }
    }
    if (uploaded?.kind === 'refused') return { ...uploaded.refusal, created }

    const attachments = uploaded?.refs
    const request = {
      method: 'POST',
      path: threadPath(threadId, 'stream'),
      ...(scope.workspaceId && { query: { merchantId: scope.workspaceId } }),
      body: { message: message || undefined, attachments, cardAnswer, handoff, ...clientTimezoneField(timeZone()) },
    } as const
    // If the workspace is already known to be lost, that refusal stands in for the request and
    // nothing is sent. It then goes through the same checks as a real answer.
    const answer = api.requests.refusedAfterLoss(scope.workspaceId) ?? (await vemra.stream(request, { signal }))
    // The cancel may come just as the server accepts. The opened body is then discarded, as
    // nothing will follow it. `neverSent` isn't set here, because the message may have arrived.
    if (answer.kind === 'cancelled' || cancelled()) {
      if (answer.kind === 'ok') await flights.discard(answer.body)
      return { ...cancelledStart(cancelled()), created }
    }
    // Only a request known not to have left is reported as `not-sent`. An unreachable server
    // without that mark goes on to `refusal`, since the message may have been taken.
    if (answer.kind === 'unreachable' && answer.neverSent) return { status: 'not-sent', created }
    if (answer.kind !== 'ok') {
      const failure = api.refusal<StartFailure>('stream', answer, scope, (refused) => streamRefusal(refused, outgoing))
      return { ...failure, created }
    }

    log.info('chat.started', { requestId })
    // Not awaited, so `send` can answer "streaming" and release the chain while the pieces go on
    // arriving.
    void flights.follow(requestId, answer.body)
    return { status: 'streaming', ...conversation(threadId) }
  }

  return {
    // The options are spread first, so the explicit arguments win over a field of the same name.
    start: (threadId: string | null, requestId: string, message: string, sink: Sink, options?: StartOptions) =>
      send({ ...options, threadId, requestId, message }, sink),
    answerCard: (threadId: string, requestId: string, message: string, cardAnswer: CardAnswer, sink: Sink) =>
      send({ threadId, requestId, message, cardAnswer }, sink),
    handOff: (
      threadId: string | null,
      requestId: string,
      message: string,
      agentId: string,
      sink: Sink,
      workspaceId?: string,
    ) => send({ threadId, requestId, message, handoff: { agentId }, workspaceId }, sink),
    cancel: flights.cancel,
    cancelAll: flights.cancelAll,
  }
}

function streamRefusal(refused: Refused, { cardAnswer, handoff }: Outgoing): StartFailure | null {
  // `invalid_body` is read by what was sent: a card answer gives `card-answer-refused`, a hand-off
  // gives `not-supported` through the table, and a plain message falls through to the last line.
  if (cardAnswer && refused.code === 'invalid_body') return { status: 'card-answer-refused' }
  if (refused.code === 'invalid_attachments') return { status: 'not-attached', fileName: null, reason: 'failed' }
  const reason = handoff && HAND_OFF_REFUSALS.get(refused.code)
  // Null hands the refusal on to the shared thread rules in `api.refusal`.
  return reason ? { status: 'hand-off-refused', reason } : outOfCredits(refused)
}
