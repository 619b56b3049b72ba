import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { useCallTag } from './use-call-tag'

const A = { id: 'a', name: 'A', defaultKind: null }
const B = { id: 'b', name: 'B', defaultKind: null }

test.each([
  { answers: 'b ok, a ok', shows: 'b', messages: 0 },
  { answers: 'a ok, b fails', shows: 'a', messages: 1 },
  { answers: 'b fails, a ok', shows: 'a', messages: 1 },
  { answers: 'a fails, b ok', shows: 'b', messages: 0 },
  { answers: 'a fails, b fails', shows: undefined, messages: 1 },
])('choosing a and then b, with the answers $answers, ends on $shows', async ({ answers, shows, messages }) => {
  const bridge = fakeBridge()
  const onMessage = vi.fn()
  const options = { callId: '1', server: { tag: null, source: null }, read: {}, tags: [A, B], onSaved() {}, onMessage }
  const { result } = renderHook(() => useCallTag(options))
  act(() => result.current.choose(A))
  act(() => result.current.choose(B))
  expect(result.current.shown.tag).toBe(B)

  const waiting = ['a', 'b']
  for (const [tagId = '', outcome] of answers.split(', ').map((answer) => answer.split(' '))) {
    const saved = { status: 'ok', tagId, name: null, source: 'person' } as const
    await bridge.answer('calls.setTag', outcome === 'ok' ? saved : { status: 'not-found' }, waiting.indexOf(tagId))
  }
  expect(result.current.shown.tag?.id).toBe(shows)
  expect(onMessage.mock.calls.filter(([text]) => text !== null)).toHaveLength(messages)
})
