/*
 * Follows a flight from its opening to its "ended" piece, with the body, the timers and the log in
 * the test's hands. `fly` opens flight "r" and starts to follow its body at once; a test then
 * writes events or ends the stream in some way, awaits `ended` and compares the collected
 * messages. Timers fire only when a test calls them, so silence needs no real waiting.
 */
import { expect, test, vi } from 'vitest'
import type { AnswerMessage } from '../../../bridge/answers/stream-piece'
import { createFlights } from './create-flights'

const LOG_EVENTS = {
  idle: 'x.idle',
  failed: 'x.failed',
  ended: 'x.ended',
  cancelled: 'x.cancelled',
  cancelFailed: 'x.cancel_failed',
  unknown: 'x.unknown',
}
const text = (delta: string) => ({ type: 'TEXT_MESSAGE_CONTENT', messageId: 'm', delta })
const FINISHED = { type: 'RUN_FINISHED' }
const step = (label: string, prompt = label) => ({ label, prompt })
const nextSteps = (...items: unknown[]) => ({ type: 'CUSTOM', name: 'next_step_suggestions', value: { items } })

/** One followed flight whose body the test writes. As with a real request, aborting fails the body. */
function fly(watchCards?: Parameters<typeof createFlights>[0]['watchCards']) {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  const timers = new Set<() => void>()
  const flights = createFlights({
    log,
    logEvents: LOG_EVENTS,
    duplicateMessage: 'In flight already',
    watchCards,
    // Leaves out the delay and keeps the callback. Stopping a timer removes it, so the size of the
    // set tells how many still run.
    startTimer(_ms, onTimeout) {
      timers.add(onTimeout)
      return () => timers.delete(onTimeout)
    },
  })
  const messages: AnswerMessage[] = []
  const { signal } = flights.open('r', (message) => messages.push(message))
  let body!: ReadableStreamDefaultController<Uint8Array> // `start` runs at once.
  const ended = flights.follow(
    'r',
    new ReadableStream({
      start(controller) {
        body = controller
      },
    }),
  )
  // `follow` also aborts after a normal end. Failing a body that is closed already does nothing,
  // so this listener needs no check.
  signal.addEventListener('abort', () => body.error(new Error('aborted')))

  async function write(...events: object[]) {
    body.enqueue(new TextEncoder().encode(events.map((event) => `data: ${JSON.stringify(event)}\n\n`).join('')))
    // Lets the pending promise callbacks run, so that the reader has handled the chunk before the
    // test goes on.
    await new Promise(setImmediate)
  }
  const kinds = () => messages.map(({ piece }) => (piece.kind === 'ended' ? `ended ${piece.reason}` : piece.kind))
  return { flights, log, timers, messages, signal, body, ended, write, kinds }
}

// Several events leave no piece: the empty text, the start of a message that its first text has
// opened already, the end of one that was never opened, and the text after the finish. Of the
// suggestions, the one with a blank prompt and the bare 7 are dropped, and the limit cuts off "D".
test('numbers the pieces of a run, stops after its next steps and closes the connection', async () => {
  const { write, ended, messages, signal, timers } = fly()
  await write(
    { type: 'RUN_STARTED' },
    { type: 'TOOL_CALL_START', toolCallId: 't', toolCallName: 'search' },
    { type: 'TOOL_CALL_RESULT', toolCallId: 't', content: '[1]' },
    text(''),
    text('Hello'),
    { type: 'TEXT_MESSAGE_START', messageId: 'm' },
    { type: 'TEXT_MESSAGE_END', messageId: 'never opened' },
    FINISHED,
    text('too late'),
    nextSteps(step('No prompt', ' '), 7, step('A'), step('B'), step('C'), step('D')),
  )
  await ended
  expect(messages).toEqual(
    [
      { kind: 'run-started' },
      { kind: 'tool-start', toolCallId: 't', name: 'search' },
      { kind: 'tool-result', toolCallId: 't', outcome: { kind: 'count', count: 1 } },
      { kind: 'text-start', messageId: 'm' },
      { kind: 'text', messageId: 'm', delta: 'Hello' },
      { kind: 'text-end', messageId: 'm' },
      { kind: 'finished' },
      { kind: 'next-steps', labels: ['A', 'B', 'C'] },
      { kind: 'ended', reason: 'finished' },
    ].map((piece, seq) => ({ requestId: 'r', seq, piece })),
  )
  // Nobody cancelled here: `follow` aborts by itself once reading is over, which closes the
  // connection.
  expect(signal.aborted).toBe(true)
  expect(timers.size).toBe(0)
})

type Flown = ReturnType<typeof fly>
/**
 * What can happen to an open stream. Silence is played by running the pending idle callback; that
 * aborts the signal without recording a cancel, so the reason becomes "broken" and not
 * "cancelled".
 */
const ENDINGS = {
  closes: ({ body }: Flown) => body.close(),
  'fails to read': ({ body }: Flown) => body.error(new Error('reset')),
  'falls silent': ({ timers }: Flown) => [...timers].at(0)?.(),
  'is cancelled': ({ flights }: Flown) => flights.cancelAll('signed-out'),
  'reports an error': ({ write }: Flown) => write({ type: 'RUN_ERROR', message: 'No' }, text('dropped')),
}

// What the run said about its own end wins: after RUN_FINISHED, silence or a cancel still gives
// "ended finished". The open text is closed exactly once, either at the run's own end or among the
// closing pieces.
test.each([
  { finished: false, ending: 'closes', last: ['ended broken'] },
  { finished: false, ending: 'fails to read', last: ['ended broken'] },
  { finished: false, ending: 'falls silent', last: ['ended broken'] },
  { finished: false, ending: 'is cancelled', last: ['ended cancelled'] },
  { finished: false, ending: 'reports an error', last: ['failed', 'ended failed'] },
  { finished: true, ending: 'falls silent', last: ['finished', 'ended finished'] },
  { finished: true, ending: 'is cancelled', last: ['finished', 'ended finished'] },
] as const)('ends once when the stream $ending (run finished: $finished)', async ({ finished, ending, last }) => {
  const flown = fly()
  await flown.write(text('So far'), ...(finished ? [FINISHED] : []))
  expect(flown.timers.size).toBe(1)
  // Only the error case returns a promise, as it writes to the body; awaiting the others does no
  // harm.
  await ENDINGS[ending](flown)
  await flown.ended
  expect(flown.kinds()).toEqual(['text-start', 'text', 'text-end', ...last])
  expect(flown.signal.aborted).toBe(true)
  // The id is free again only because `follow` has closed the flight.
  expect(() => flown.flights.open('r', () => {})).not.toThrow()
})

test('refuses a request id that is in flight, and leaves that flight alone', async () => {
  const { flights, write, kinds } = fly()
  expect(() => flights.open('r', () => {})).toThrow('In flight already')
  await write(text('On'))
  expect(kinds()).toEqual(['text-start', 'text'])
})

// The translator's pieces go out before the second listener is called, so "run-started" is still
// sent although the listener throws on that event. The throw ends the reading and is logged; as
// the run had neither finished nor been cancelled, the reason is "broken".
test('sends the second listener’s pieces after the translator’s, and still ends when it throws', async () => {
  const { write, ended, kinds, log } = fly(() => (event) => {
    if (event.type !== 'TOOL_CALL_START') throw new Error('Bad card')
    return [
      {
        kind: 'tool-card',
        toolCallId: event.toolCallId,
        card: { type: 'link', label: 'Card', href: null, description: null },
      },
    ]
  })
  await write({ type: 'TOOL_CALL_START', toolCallId: 't', toolCallName: 'ask' }, { type: 'RUN_STARTED' })
  await ended
  expect(kinds()).toEqual(['tool-start', 'tool-card', 'run-started', 'ended broken'])
  expect(log.error).toHaveBeenCalledWith('x.failed', { requestId: 'r', error: 'Bad card' })
})
