// The state behind the ask panel of one call. A turn goes "sending" -> "streaming" -> "ended"; a refused start drops it
// and gives the question back. An ended turn stays on screen until a read shows it saved, or the next question is sent.
import type { AskRow } from '../../../bridge/answers/ask-row'
import { type AnswerMessage, type EndReason, NEXT_STEP_LIMIT } from '../../../bridge/answers/stream-piece'
import { createListeners } from '../../../bridge/create-listeners'
import { endMessage, foldPieces, phaseOf } from '../../shared/conversation/fold-pieces'
import { oncePerFrame } from '../../shared/conversation/once-per-frame'
import { ASK_ERROR_COPY, sendRefusalMessage } from './ask-copy'
import { type AskTurn, turnAfterRead } from './ask-turn'
import type { UnsentQuestions } from './unsent-questions'

export type ThreadView =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly rows: readonly AskRow[] }

type AskState = {
  readonly thread: ThreadView
  readonly turn: AskTurn | null
  readonly error: string | null
  /** The next steps of the newest streamed answer. They outlive its turn. */
  readonly offered: readonly string[]
  readonly askDraft: string
}

/** `unsent` keeps what is typed for the next visit to the call. */
export function createAskSession(callId: string, unsent?: UnsentQuestions) {
  const askDraft = unsent?.read(callId) ?? ''
  let state: AskState = { thread: { status: 'loading' }, turn: null, error: null, offered: [], askDraft }
  const listeners = createListeners()
  const notify = oncePerFrame(() => {
    listeners.notify()
  })

  let isOpen = false
  let activeRequestId: string | null = null
  let stopListening = () => {}
  let readsStarted = 0
  let newestLandedRead = 0
  /** `readsStarted` when the last answer ended, until a later read has landed. Earlier reads can't hold that answer. */
  let endMark: number | null = null

  function update(change: Partial<AskState>) {
    state = { ...state, ...change }
    notify.now()
  }

  function changeTurn(requestId: string, change: Partial<AskTurn>) {
    if (state.turn?.requestId === requestId) update({ turn: { ...state.turn, ...change } })
  }

  /** A failed first read shows as failed. A failed re-read keeps what is shown. */
  async function readThread(kind: 'first' | 'again') {
    const readNumber = ++readsStarted
    const answer = await vemra.ask.getThread(callId).catch((error) => {
      console.error(kind === 'first' ? 'ask.get_thread_failed' : 'ask.reread_failed', error)
      return null
    })
    if (answer?.status === 'ok') land(readNumber, { status: 'ready', rows: answer.rows })
    else if (kind === 'first') land(readNumber, { status: 'failed' })
    else if (answer) console.warn('ask.reread_refused', { status: answer.status })
  }

  function land(readNumber: number, thread: ThreadView) {
    if (!isOpen || readNumber < newestLandedRead) return
    newestLandedRead = readNumber
    if (thread.status !== 'ready') return update({ thread })
    if (endMark !== null && readNumber > endMark) endMark = null
    update({ thread, turn: state.turn && turnAfterRead(state.turn, thread.rows) })
  }

  /** Returns whether the question was taken. */
  function ask(text: string): boolean {
    const question = text.trim()
    if (question === '' || activeRequestId !== null) return false
    // The turn that this one replaces isn't among the saved rows yet, as after a stop.
    const needsRead = state.turn !== null && endMark !== null
    const requestId = crypto.randomUUID()
    activeRequestId = requestId
    const turn: AskTurn = { requestId, question, pieces: [], phase: 'sending', stopping: false, questionSaved: false }
    update({ turn, error: null, offered: [] })

    stopListening()
    stopListening = vemra.ask.onPiece(receive) // Before the start: pieces may overtake its answer.
    void start(turn)
    if (needsRead) void readThread('again')
    return true
  }

  async function start({ requestId, question }: AskTurn) {
    const started = await vemra.ask.start(callId, requestId, question).catch((error) => {
      console.error('ask.start_failed', error)
      return null
    })
    if (started?.status === 'streaming') return
    const after = (typed: string) => (typed.trim() === '' ? question : `${typed}\n\n${question}`)
    if (!isOpen) return unsent?.keep(callId, after(unsent.read(callId))) // The call was left before it was taken.
    if (activeRequestId !== requestId) return
    activeRequestId = null
    const refusal = started ? sendRefusalMessage(started) : ASK_ERROR_COPY.couldNotSend
    update({ turn: null, error: started?.status === 'cancelled' ? null : refusal })
    setAskDraft(after(state.askDraft))
    if (started?.status === 'unavailable') void readThread('again')
  }

  function receive(message: AnswerMessage) {
    const { turn } = state
    if (message.requestId !== activeRequestId || !turn) return
    const { piece } = message
    const pieces = [...turn.pieces, message]
    state = { ...state, turn: { ...turn, pieces, phase: phaseOf(pieces) } }
    if (piece.kind === 'ended') end(piece.reason, pieces)
    else if (piece.kind === 'next-steps') update({ offered: piece.labels.slice(0, NEXT_STEP_LIMIT) })
    else notify.soon()
  }

  function end(reason: EndReason, pieces: readonly AnswerMessage[]) {
    endMark = readsStarted
    activeRequestId = null
    update({ error: endMessage(reason, foldPieces(pieces).failedMessage) })
    if (reason !== 'cancelled') void readThread('again')
  }

  function setAskDraft(askDraft: string) {
    unsent?.keep(callId, askDraft)
    update({ askDraft })
  }

  /** Only asks: the stream's "ended" piece, or the start's answer "cancelled", says what became of it. */
  function stop() {
    if (activeRequestId === null || state.turn?.stopping) return
    changeTurn(activeRequestId, { stopping: true })
    cancel(activeRequestId)
  }

  function cancel(requestId: string) {
    vemra.ask.cancel(requestId).catch((error) => {
      console.error('ask.cancel_failed', error)
      changeTurn(requestId, { stopping: false })
    })
  }

  return {
    getState: () => state,
    subscribe: listeners.add,

    /** Reads the saved conversation. The returned function ends the session, and cancels an answer that still runs. */
    open() {
      isOpen = true
      void readThread('first')
      return () => {
        isOpen = false
        stopListening()
        if (activeRequestId !== null) cancel(activeRequestId)
        activeRequestId = null
      }
    },

    actions: {
      ask,
      stop,
      setAskDraft,
      retryRead() {
        update({ thread: { status: 'loading' } })
        void readThread('first')
      },
    },
  }
}
