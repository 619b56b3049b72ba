/*
 * Drives the tag hook through a fake bridge whose answers are given one at a time, so the shown
 * tag can be checked while a save is still out. The first table pairs two quick choices with each
 * mix of success and failure. The second puts a read from before the save against one from after
 * it.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { useCallTag } from './use-call-tag'

const A = { id: 'a', name: 'A', defaultKind: null }
const B = { id: 'b', name: 'B', defaultKind: null }

// What is left is the last confirmed tag, not the last chosen one: ok and then a failure goes back
// to a. A first failure stays silent because b is still waiting, so two failures give one message.
test.each([
  { outcomes: ['ok', 'ok'], shows: 'b', messages: 0 },
  { outcomes: ['ok', 'fails'], shows: 'a', messages: 1 },
  { outcomes: ['fails', 'ok'], shows: 'b', messages: 0 },
  { outcomes: ['fails', 'fails'], shows: undefined, messages: 1 },
])(
  'a and then b are saved one after another; with $outcomes, $shows is left',
  async ({ outcomes, shows, messages }) => {
    const bridge = fakeBridge()
    const [onMessage, onSaved] = [vi.fn(), vi.fn()]
    const server = { tag: null, source: null }
    // One object serves all renders, so `read` keeps its identity and a confirmed tag stays valid.
    const options = { callId: '1', title: 'Call', server, read: {}, tags: [A, B], onSaved, onMessage }
    const { result } = renderHook(() => useCallTag(options))
    act(() => result.current.choose(A))
    act(() => result.current.choose(B))
    expect(result.current.shown.tag).toBe(B)

    for (const [place, outcome] of outcomes.entries()) {
      // b's request goes out only after a's answer.
      expect(bridge.requests('calls.setTag')).toHaveLength(place + 1)
      const saved = { status: 'ok', tagId: ['a', 'b'][place] ?? null, name: null, source: 'person' } as const
      await bridge.answer('calls.setTag', outcome === 'ok' ? saved : { status: 'not-found' })
    }
    expect(result.current.shown.tag?.id).toBe(shows)
    // Each choice also clears the message with null, and those calls don't count here.
    expect(onMessage.mock.calls.filter(([text]) => text !== null)).toHaveLength(messages)
    expect(onSaved).toHaveBeenCalledOnce() // The call is read again, also after a failure.
  },
)

test.each([
  { isReadAgain: true, shows: 'server' },
  { isReadAgain: false, shows: 'a' },
])(
  'a saved tag stays over a read from before; once the call was read again ($isReadAgain), $shows is left',
  async ({ isReadAgain, shows }) => {
    const bridge = fakeBridge()
    let endRead = (_isReadAgain: boolean) => {}
    const reading = new Promise<boolean>((resolve) => {
      endRead = resolve
    })
    // Each call makes a new `read` object, which the hook takes for a new read even if the tag is
    // the same.
    const withServerTag = (id: string) => ({
      ...{ callId: '1', title: 'Call', tags: [A, B], onSaved: () => reading, onMessage() {} },
      ...{ read: {}, server: { tag: { ...B, id }, source: null } },
    })
    const { result, rerender } = renderHook(useCallTag, { initialProps: withServerTag('before') })
    act(() => result.current.choose(A))
    await bridge.answer('calls.setTag', { status: 'ok', tagId: 'a', name: 'A', source: 'person' })
    rerender(withServerTag('before'))
    expect(result.current.shown.tag?.id).toBe('a')

    if (isReadAgain) rerender(withServerTag('server'))
    // With false, the saved tag is tied to the read now on screen and stays.
    await act(async () => endRead(isReadAgain))
    expect(result.current.shown.tag?.id).toBe(shows)
  },
)
