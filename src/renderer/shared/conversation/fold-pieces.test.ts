/*
 * Feeds short lists of stream pieces to `foldPieces` and `phaseOf`, and end reasons to
 * `endMessage`, and compares what comes back with plain values. `messagesOf` wraps the pieces as
 * messages, so each list reads as the order of arrival.
 */
import { expect, test } from 'vitest'
import type { StreamPiece } from '../../../bridge/answers/stream-piece'
import { CONVERSATION_COPY } from './conversation-copy'
import { endMessage, foldPieces, phaseOf } from './fold-pieces'

/**
 * The code under test reads only `piece`, so one request id will do, and the place in the list
 * alone decides the result.
 */
const messagesOf = (...pieces: StreamPiece[]) => pieces.map((piece, seq) => ({ requestId: 'r', seq, piece }))
const text = (messageId: string, delta: string): StreamPiece => ({ kind: 'text', messageId, delta })

// `a` begins without text and still comes before `b`. Its second `text-start` must not erase
// 'Fir', and the blank `c` must not leave an extra gap.
test('joins the texts in the order in which they began, and leaves out blank ones', () => {
  const messages = messagesOf(
    { kind: 'text-start', messageId: 'a' },
    text('b', 'Second'),
    text('c', ' \n'),
    text('a', 'Fir'),
    { kind: 'text-start', messageId: 'a' },
    text('a', 'st'),
  )
  expect(foldPieces(messages).markdown).toBe('First\n\nSecond')
})

test('a tool step keeps its place and outcome when it starts again, and a result without a step is dropped', () => {
  // The result for `b` comes before its start, so `b` stays running. The second start of `a`
  // changes its name and nothing else.
  const messages = messagesOf(
    { kind: 'tool-start', toolCallId: 'a', name: 'search' },
    { kind: 'tool-result', toolCallId: 'b', outcome: { kind: 'done' } },
    { kind: 'tool-start', toolCallId: 'b', name: 'read' },
    { kind: 'tool-result', toolCallId: 'a', outcome: { kind: 'used' } },
    { kind: 'tool-card', toolCallId: 'a', card: { type: 'link', label: 'Card', href: null, description: null } },
    { kind: 'tool-start', toolCallId: 'a', name: 'find' },
  )
  expect(foldPieces(messages).tools).toEqual([
    {
      id: 'a',
      name: 'find',
      outcome: { kind: 'used' },
      card: { type: 'link', label: 'Card', href: null, description: null },
    },
    { id: 'b', name: 'read', outcome: { kind: 'running' } },
  ])
})

// `finished` alone still counts as streaming, since only `ended` closes a turn.
test('a turn has ended only with its closing piece', () => {
  expect(phaseOf([])).toBe('sending')
  expect(phaseOf(messagesOf({ kind: 'finished' }))).toBe('streaming')
  expect(phaseOf(messagesOf({ kind: 'ended', reason: 'broken' }))).toBe('ended')
})

// A failed answer shows its own message unless that is blank: ' ' trims to nothing, so the
// standard line takes its place.
test.each([
  ['finished', null, null],
  ['cancelled', null, null],
  ['failed', 'The model is busy.', 'The model is busy.'],
  ['failed', ' ', CONVERSATION_COPY.answerFailed],
  ['broken', null, CONVERSATION_COPY.answerBroken],
] as const)('the error line of an answer that ended %s with %j', (reason, failedMessage, line) => {
  expect(endMessage(reason, failedMessage)).toBe(line)
})
