/*
 * These tests run the hook against a fake bridge that holds each `chat.setModel` request until the
 * test answers it, so they can look at the state between a pick and its outcome. `modelOfThread`
 * mounts the hook on thread 'a' and lets the first read finish. From there the tests pick, answer,
 * change the thread or unmount, and then compare the hook's result or the requests that were sent.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { CHAT_COPY } from '../../chat-copy'
import { useChatModel } from './use-chat-model'

const catalog = { modelId: 'old', unavailableModelLabel: 'Old', defaultLabel: null, groups: [], presets: [] }

/** Every read after the first shows the model `laterId`. */
async function modelOfThread(laterId = catalog.modelId) {
  const reads = [catalog]
  // The list holds one catalog, so the first read empties it. Each later `pop` gives undefined and
  // falls through to `laterId`.
  const getModel = async () => ({ status: 'ok', catalog: reads.pop() ?? { ...catalog, modelId: laterId } }) as const
  const bridge = fakeBridge({ chat: { getModel } })
  const hook = renderHook((threadId: string) => useChatModel(threadId, null, vi.fn()), { initialProps: 'a' })
  await act(async () => {})
  // The promise of `pick` is deliberately not awaited: it settles only after the test answers the
  // save, so waiting here would never end.
  const pick = (modelId: string) => act(async () => void hook.result.current.pick(modelId))
  return { ...hook, bridge, pick }
}

test('one save runs at a time, and a refused one keeps the last choice', async () => {
  const { bridge, result, pick } = await modelOfThread()
  await pick('deep')
  await pick('swift')
  // 'swift' was picked while 'deep' was still being saved, so it sent nothing.
  expect(bridge.requests('chat.setModel')).toEqual([['a', 'deep']])
  await bridge.answer('chat.setModel', { status: 'saved', modelId: 'deep' })
  await pick('swift')
  await bridge.answer('chat.setModel', { status: 'refused', message: 'No' })
  expect(result.current).toMatchObject({
    error: 'No',
    read: { catalog: { modelId: 'deep', unavailableModelLabel: null } },
  })
})

test('a save that answers after the thread has changed is dropped, and still ends the saving', async () => {
  const { bridge, result, rerender, pick } = await modelOfThread()
  await pick('deep')
  rerender('b')
  await bridge.answer('chat.setModel', { status: 'saved', modelId: 'deep' })
  expect(result.current).toMatchObject({ saving: false, read: { catalog } })
})

test('a chat without a thread reads the models of the next workspace, and a thread keeps its own', async () => {
  const { bridge } = await modelOfThread()
  renderHook(() => useChatModel(null, null, vi.fn()))
  for (const id of ['first', 'second']) {
    await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: { id, name: id }, options: [] })
  }
  // The two events cause no second read of thread 'a'. The chat without a thread is read twice in
  // all.
  expect(bridge.requests('chat.getModel')).toEqual([['a'], [null], [null]])
})

test('a choice that is refused after the chat was left is told', async () => {
  const { bridge, unmount, pick } = await modelOfThread()
  await pick('deep')
  unmount()
  await bridge.answer('chat.setModel', { status: 'refused', message: 'That model is off.' })
  expect(document.body.textContent).toContain('That model is off.')
})

test.each([
  ['deep', null],
  ['old', CHAT_COPY.modelSaveFailed],
])('after a lost answer, a read that shows "%s" tells what became of the choice', async (modelId, error) => {
  const { bridge, result, pick } = await modelOfThread(modelId)
  await pick('deep')
  // `mayBeDone` leaves the outcome open, so the hook reads the model again and compares it with
  // 'deep'.
  await bridge.answer('chat.setModel', { status: 'unavailable', retryAfterMs: null, mayBeDone: true })
  expect(result.current).toMatchObject({ error, read: { catalog: { modelId } } })
})
