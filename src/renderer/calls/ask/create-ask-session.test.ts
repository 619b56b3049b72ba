/*
 * Runs the ask session without a screen, against a fake bridge that records each request and lets
 * a test answer it when it likes. That control over order is the point: reads, starts and streamed
 * pieces are made to arrive late, twice or for another request. A test usually opens a session,
 * asks, feeds it answers and then checks the state and the requests that went out.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { EndReason, StreamPiece } from '../../../bridge/answers/stream-piece'
import { ASK_ERROR_COPY } from './ask-copy'
import { createAskSession } from './create-ask-session'
import { createUnsentQuestions } from './unsent-questions'

/**
 * The text doubles as the id, so rows with different texts are told apart.
 */
const question = (text: string, unanswered = false): AskRow => ({
  kind: 'question',
  id: text,
  text,
  createdAt: '',
  unanswered,
})
const ANSWER: AskRow = { kind: 'answer', id: 'a', markdown: 'Because.', tools: [], nextSteps: [], createdAt: '' }
const TEXT: StreamPiece = { kind: 'text', messageId: 'm', delta: 'Be' }

/** A session whose first read is still out. */
function openSession() {
  // The bridge comes first: the session isn't handed one, and `open` already sends a read through
  // it.
  const bridge = fakeBridge()
  const { getState, subscribe, open, actions } = createAskSession('call')
  const close = open()
  // The session makes up the request id itself, so it is taken from the second argument of the
  // latest start. `send` uses it unless a test names another request.
  const newestRequestId = () => bridge.requests('ask.start').at(-1)?.[1] ?? ''
  const send = (piece: StreamPiece, requestId = newestRequestId()) =>
    bridge.emit('ask.onPiece', { requestId, seq: 0, piece })
  return {
    ...actions,
    bridge,
    getState,
    subscribe,
    close,
    send,
    newestRequestId,
    end: (reason: EndReason) => send({ kind: 'ended', reason }),
    // `index` picks which read to answer, so a test can let a later one come back before an
    // earlier one.
    read: (rows: AskRow[], index?: number) =>
      bridge.answer('ask.getThread', { status: 'ok', threadId: 't', rows }, index),
    readCount: () => bridge.requests('ask.getThread').length,
  }
}

// The blank question is refused, the second is trimmed and taken, and the third is refused because
// one is running. The expected array has one piece, so the piece of the other request must have
// been dropped.
test('takes one question at a time, and only the pieces of that one', async () => {
  const { ask, send, getState, bridge } = openSession()
  expect([ask('  '), ask(' Why? '), ask('And?')]).toEqual([false, true, false])
  expect(bridge.requests('ask.start')).toEqual([['call', expect.any(String), 'Why?']])
  await send(TEXT, 'another request')
  await send(TEXT)
  expect(getState().turn).toMatchObject({ phase: 'streaming', pieces: [{ piece: TEXT }] })
})

test('tells the screen of many pieces once a frame', async () => {
  const frames: FrameRequestCallback[] = []
  // Frames are collected instead of run. `push` returns the new length, which serves as the
  // frame's handle, starting at 1.
  vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => frames.push(callback))
  const { ask, send, subscribe } = openSession()
  ask('Why?')
  const listener = vi.fn()
  // Subscribed after `ask`, so that the change made by asking isn't counted.
  subscribe(listener)
  for (let count = 0; count < 5; count += 1) await send(TEXT)
  for (const frame of frames) frame(0)
  expect(listener).toHaveBeenCalledTimes(1)
})

// The turn goes only when the rows hold both its question and an answer. After a broken one, the
// question marked unanswered is recognised as this turn's own, since nothing is running any more;
// an unrelated last question leaves it unsaved.
test.each([
  { reason: 'finished', rows: [question('Why?'), ANSWER], turn: null },
  { reason: 'broken', rows: [question('Why?', true)], turn: { questionSaved: true } },
  { reason: 'broken', rows: [question('Earlier'), ANSWER], turn: { questionSaved: false } },
] as const)('after an answer ended $reason, a re-read leaves the turn as $turn', async ({ reason, rows, turn }) => {
  const { ask, end, read, getState } = openSession()
  await read([])
  ask('Why?')
  await end(reason)
  // Copied because `as const` makes the rows a readonly tuple, while `read` takes a mutable array.
  await read([...rows])
  expect(getState()).toMatchObject({ turn, error: reason === 'finished' ? null : expect.any(String) })
})

// The same row counts as saved in the broken case above. Here the turn is still running, so a row
// already marked unanswered has to be from before.
test('an earlier, unanswered attempt does not count as the question that is being answered', async () => {
  const { ask, read, getState } = openSession()
  ask('Why?')
  await read([question('Why?', true)])
  expect(getState().turn?.questionSaved).toBe(false)
})

test('an older read and a refused re-read change nothing', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { ask, end, read, getState, bridge } = openSession()
  const rows = [question('Why?'), ANSWER]
  ask('Why?')
  await end('finished')
  // Read 0 was sent on opening and read 1 when the answer ended. The newer is answered first, so
  // the empty rows of the older one must not replace it. The later refusal leaves both the rows
  // and the unsaved turn in place.
  await read(rows, 1)
  await read([], 0)
  ask('And?')
  await end('finished')
  await bridge.answer('ask.getThread', { status: 'unavailable', retryAfterMs: null })
  expect(getState()).toMatchObject({ thread: { rows }, turn: { question: 'And?' } })
})

// Only 'unavailable' causes a second read, because the question may have arrived after all. In
// each case the question is added below what was typed since, and the next `ask` is taken, so the
// session is no longer busy.
test.each([
  { started: { status: 'out-of-credits', message: 'None left.' }, error: 'None left.', reads: 1 },
  { started: { status: 'out-of-credits', message: ' ' }, error: ASK_ERROR_COPY.outOfCredits, reads: 1 },
  { started: { status: 'unavailable', retryAfterMs: null }, error: ASK_ERROR_COPY.unconfirmed, reads: 2 },
  { started: { status: 'cancelled' }, error: null, reads: 1 },
] as const)('a start that answers $started.status gives the question back', async ({ started, error, reads }) => {
  const { ask, setAskDraft, getState, bridge, readCount } = openSession()
  ask('Why?')
  setAskDraft('Typed since')
  await bridge.answer('ask.start', started)
  expect(getState()).toMatchObject({ turn: null, error, askDraft: 'Typed since\n\nWhy?' })
  expect(readCount()).toBe(reads)
  expect(ask('Again')).toBe(true)
})

test('a stopped answer stays on screen, and is read back only with the next question', async () => {
  const { ask, stop, end, getState, bridge, readCount } = openSession()
  ask('Why?')
  stop()
  // The second stop must not send a second cancel.
  stop()
  expect(bridge.requests('ask.cancel')).toHaveLength(1)
  await end('cancelled')
  expect(getState()).toMatchObject({ turn: { stopping: true, phase: 'ended' }, error: null })
  // Still the opening read alone: a read back at this point could replace the partial answer on
  // screen.
  expect(readCount()).toBe(1)
  ask('And?')
  expect(readCount()).toBe(2)
})

test('closing cancels the running answer and stops listening', () => {
  const { ask, close, bridge, newestRequestId } = openSession()
  ask('Why?')
  close()
  expect(bridge.requests('ask.cancel')).toEqual([[newestRequestId()]])
  expect(bridge.listenerCount('ask.onPiece')).toBe(0)
})

test('a question that wasn’t taken is back at the next visit to its call, after what was typed since', async () => {
  const bridge = fakeBridge()
  const unsent = createUnsentQuestions()
  // Each visit gets a new session, as when a call is opened again. Only `unsent` is shared, so
  // whatever comes back must have passed through it.
  const visit = (callId: string) => {
    const session = createAskSession(callId, unsent)
    return { ...session, close: session.open() }
  }
  const first = visit('call')
  first.actions.setAskDraft('And the bal')
  first.close()
  const second = visit('call')
  // Drafts are kept by call: the unfinished one returns to its own call, and another call starts
  // empty.
  expect([second.getState().askDraft, visit('other').getState().askDraft]).toEqual(['And the bal', ''])

  second.actions.setAskDraft('')
  second.actions.ask('And the balcony?')
  second.actions.setAskDraft('Who pays?')
  second.close()
  // The start is answered after its session was closed, so the question has to reach the store
  // without a screen to show it.
  await bridge.answer('ask.start', { status: 'cancelled' })
  expect(visit('call').getState().askDraft).toBe('Who pays?\n\nAnd the balcony?')
})
