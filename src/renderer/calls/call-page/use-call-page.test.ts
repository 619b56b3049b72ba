/*
 * Checks which view useCallPage gives for each answer, and which read wins when several overlap.
 * Reads are numbered from 1 in the order of their requests, and a test may answer them in another
 * order. The result of refresh is checked too: it tells the caller whether the screen now shows a
 * read at least as new as the one asked for.
 */
import { act, fireEvent, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type AnswerOf, type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { HOUR_MS } from '../../../bridge/time/time-units'
import { useCallPage } from './use-call-page'

let bridge: FakeBridge
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  bridge = fakeBridge()
})

// The hook never looks inside a call, so a label stands in for one.
const answer = (read: number, status: string, call?: string) =>
  bridge.answer('calls.get', { status, call } as AnswerOf<'calls.get'>, read - 1)
/**
 * Opening the page makes read 1, for call "a". A rerender with another id switches the call.
 */
const openPage = () => renderHook(({ id }) => useCallPage(id), { initialProps: { id: 'a' } })

test.each([
  { status: 'ok', view: 'ready' },
  { status: 'not-found', view: 'not-found' },
  { status: 'forbidden', view: 'failed' },
  { status: 'signed-out', view: 'hidden' },
])('a call answered "$status" is $view', async ({ status, view }) => {
  const { result } = openPage()
  expect(result.current.view.status).toBe('loading')
  await answer(1, status)
  expect(result.current.view.status).toBe(view)
})

test('a call that couldn’t be read is read again once the network is back', async () => {
  const { result } = openPage()
  await answer(1, 'unavailable')
  fireEvent(window, new Event('online'))
  await answer(2, 'ok', 'first')
  expect(result.current.view).toMatchObject({ call: 'first' })
})

test('keeps the newer of two background reads, in whatever order they finish', async () => {
  const { result } = openPage()
  await answer(1, 'ok', 'first')
  const older = result.current.refresh()
  const newer = result.current.refresh()
  // Read 3 is answered before read 2, whose later success must not replace it.
  await answer(3, 'ok', 'newer')
  await answer(2, 'ok', 'older')
  expect(result.current.view).toEqual({ status: 'ready', call: 'newer', started: 3 })
  // The older refresh also resolves to true, since what is on screen is even newer than its own
  // read.
  expect(await Promise.all([older, newer])).toEqual([true, true])
})

test('a call that is no longer found on a return to the window stays on screen', async () => {
  const { result } = openPage()
  await answer(1, 'ok', 'first')
  // An hour passes on the clock, so the call on screen is no longer fresh when the window gets the
  // focus.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + HOUR_MS)
  fireEvent.focus(window)
  await answer(2, 'not-found')
  expect(result.current.view).toMatchObject({ status: 'ready', call: 'first' })
})

test('a background read overrides neither a refusal, a retry nor another call', async () => {
  const { result, rerender } = openPage()
  await answer(1, 'ok', 'first')
  const refused = result.current.refresh()
  // A failed background read resolves to false and leaves the call on screen.
  await answer(2, 'unavailable')
  expect(await refused).toBe(false)
  expect(result.current.view).toMatchObject({ call: 'first' })

  const overtaken = result.current.refresh()
  // The retry makes read 4 and goes back to loading. Read 3 began before it, so its answer is
  // dropped although it succeeded.
  act(() => result.current.retry())
  await answer(3, 'ok', 'quiet')
  expect(await overtaken).toBe(false)
  expect(result.current.view.status).toBe('loading')
  await answer(4, 'ok', 'second')

  // Read 5 belongs to call "a" and read 6 to call "b". Answering 5 last shows that a late answer
  // can't bring the old call back.
  const ofTheOldCall = result.current.refresh()
  rerender({ id: 'b' })
  await answer(6, 'ok', 'b')
  await answer(5, 'ok', 'third')
  expect(await ofTheOldCall).toBe(false)
  expect(result.current.view).toMatchObject({ call: 'b' })
})
