// Answers to agents' questions are sent from here, so that they outlive the page that asked. A question has at most
// one send at a time. A scope is one sign-in and one workspace: a page only learns of its own scope's sends.
import type { InboxAnswerResult, InboxAnswerState } from '../../bridge/inbox/inbox-answers'
import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import { mapInboxRefusal } from '../backend/api/inbox-refusal'
import { pathSegment } from '../backend/api/path-segment'
import type { Log } from '../backend/logger'
import { answeredSchema, fieldOf, INBOX_PATH } from './inbox-requests'

/** The server replies only once the agent has taken the answer up. */
const INBOX_ANSWER_TIMEOUT_MS = 60_000
const ROUTE = 'inbox-answer'
/**
 * The result for an ask that found the question's send running under another scope. Nothing was
 * sent for it.
 */
const WAITED: InboxAnswerResult = { status: 'waited' }

type Sent = { readonly sendId: number; readonly result: InboxAnswerResult }
/**
 * `done` is shared by the asks of one scope, and rejects for all of them if the send throws.
 */
type Send = { readonly scope: string; readonly sendId: number; readonly text: string; readonly done: Promise<Sent> }
type Settled = {
  readonly scope: string
  readonly questionId: string
  readonly sendId: number
  /** Null: the send threw. */
  readonly result: InboxAnswerResult | null
  /**
   * The value of `settleClock` once this outcome was counted. `listed` compares it with the mark
   * of a listing.
   */
  readonly settleMark: number
}
type Uncleared = { readonly scope: string; readonly questionId: string; readonly text: string }
type ListingMark = { readonly scope: string; readonly settleClock: number }

export function createInboxAnswers(requests: Requests, log: Log) {
  /** By question id. */
  const sends = new Map<string, Send>()
  /** By scope and question id, like `uncleared`. Each waits to be handed out once. */
  const settled = new Map<string, Settled>()
  /** Texts that reached the agent without clearing their question. */
  const uncleared = new Map<string, Uncleared>()
  let lastSendId = 0
  // Counts recorded outcomes and has nothing to do with time.
  let settleClock = 0
  // Goes up with each sign-in and sign-out, so a scope from before doesn't match again, even in
  // the same workspace.
  let generation = 0
  let active = false

  const currentScope = () => `${generation}:${requests.current().workspaceId ?? ''}`

  function answerQuestion(ask: { readonly questionId: string; readonly answer: string }): Promise<Sent> {
    // Ids that differ only in case must find the same send.
    const questionId = ask.questionId.toLowerCase()
    const scope = currentScope()
    const running = sends.get(questionId)
    // The later ask gets the running send's outcome, and its own text is dropped.
    if (running?.scope === scope) return running.done

    // Kept from the start, because the sign-in can change while the send is under way. `record`
    // then drops the outcome.
    const askedIn = generation
    const key = `${scope}:${questionId}`
    const sendId = ++lastSendId
    // A text that has reached the agent goes before what was typed now, as this send only has to
    // clear the question.
    const text = uncleared.get(key)?.text ?? ask.answer

    function record(result: InboxAnswerResult | null) {
      if (!active || generation !== askedIn) return
      settled.set(key, { scope, questionId, sendId, result, settleMark: ++settleClock })
      // Other outcomes, such as a refusal or a throw, leave `uncleared` as it is, so the next try
      // still only clears the question.
      if (result?.status === 'sent-not-cleared') uncleared.set(key, { scope, questionId, text })
      if (result?.status === 'ok' || result?.status === 'not-found') uncleared.delete(key)
    }
    function finish(result: InboxAnswerResult): Sent {
      record(result)
      return { sendId, result }
    }

    // Waits for the other scope's send however it ends, then reports that without sending, which
    // keeps the question to one send at a time.
    if (running) return Promise.allSettled([running.done]).then(() => finish(WAITED))

    settled.delete(key)
    const done = send(questionId, text, uncleared.has(key)).then(
      (result) => {
        // Both branches must remove the entry. If it stayed, the question would go on showing as
        // being sent and later asks would get this old promise.
        sends.delete(questionId)
        return finish(result)
      },
      (error) => {
        sends.delete(questionId)
        record(null)
        throw error
      },
    )
    sends.set(questionId, { scope, sendId, text, done })
    return done
  }

  async function send(questionId: string, answer: string, resolveOnly: boolean): Promise<InboxAnswerResult> {
    // What to say when no clear reply comes. On a `resolveOnly` try the agent is known to have the
    // text, so only the clearing is in doubt.
    const unconfirmed: InboxAnswerResult = { status: resolveOnly ? 'sent-not-cleared' : 'maybe-sent' }
    const asked = await requests.ask({
      method: 'POST',
      path: `${INBOX_PATH}/questions/${pathSegment(questionId)}/answer`,
      body: resolveOnly ? { answer, resolveOnly } : { answer },
      timeoutMs: INBOX_ANSWER_TIMEOUT_MS,
    })
    if (!asked) return { status: 'not-configured' }
    const reply = asked.answer
    if (reply.kind === 'unreachable') return unconfirmed
    if (reply.kind !== 'ok') {
      return mapInboxRefusal(requests, (refused) => answerRefusal(refused, unconfirmed))(ROUTE, reply, asked)
    }
    if (answeredSchema.safeParse(reply.body).success) return { status: 'ok' }
    log.error('inbox.unexpected_reply', { route: ROUTE, status: reply.status })
    return unconfirmed
  }

  return {
    answerQuestion,

    answerStates(): InboxAnswerState[] {
      const current = currentScope()
      const states: InboxAnswerState[] = []
      for (const [questionId, { scope, sendId, text }] of sends) {
        if (scope === current) states.push({ state: 'sending', questionId, sendId, text })
      }
      for (const [key, { scope, questionId, sendId, result }] of settled) {
        // Outcomes of another scope stay in the map, and are not handed out here.
        if (scope !== current) continue
        settled.delete(key)
        states.push(result ? { state: 'settled', questionId, sendId, result } : { state: 'failed', questionId, sendId })
      }
      for (const { scope, questionId, text } of uncleared.values()) {
        if (scope === current) states.push({ state: 'sent-not-cleared', questionId, text })
      }
      return states
    },

    /** Taken before the first pending page is read. */
    listing: (): ListingMark => ({ scope: currentScope(), settleClock }),

    /** Drops the outcomes of questions that a later read shows to be gone. */
    listed(mark: ListingMark, questionIds: readonly string[]) {
      const listedIds = new Set(questionIds.map((id) => id.toLowerCase()))
      for (const [key, { scope, questionId, settleMark }] of settled) {
        // With a mark at 4, an outcome numbered 4 is dropped if its question isn't listed. One
        // numbered 5 stays, as it settled after the listing began and the page may not know of it.
        if (scope === mark.scope && settleMark <= mark.settleClock && !listedIds.has(questionId)) settled.delete(key)
      }
    },

    // A repeated value changes nothing, so outcomes that still wait are kept. `sends` isn't
    // cleared, because requests under way go on and must still hold back a second send.
    setActive(next: boolean) {
      if (next === active) return
      active = next
      generation += 1
      settled.clear()
      uncleared.clear()
    },
  }
}

function answerRefusal(refused: Refused, unconfirmed: InboxAnswerResult): InboxAnswerResult | null {
  const { status, code } = refused
  if (status === 400 && code === 'already_resolved') return { status: 'already-answered' }
  if (status === 502 && code === 'answer_not_sent') {
    return { status: 'not-sent', reason: fieldOf(refused, 'reason') === 'out_of_credits' ? 'out-of-credits' : 'other' }
  }
  if (status === 502 && code === 'answer_sent_not_resolved') return { status: 'sent-not-cleared' }
  // Must come after the two 502 codes above, which say for certain what became of the answer.
  if (status >= 500) return unconfirmed
  if (code === 'invalid_body' || code === 'invalid_query') {
    throw new Error(`Vemra could not read an answer to a question (${code})`)
  }
  return null
}
