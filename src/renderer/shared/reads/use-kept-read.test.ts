/*
 * Follows `useKeptRead` through a first load, a return visit, a failed refresh, a change of key or
 * workspace, a retry, and the focus and online events. All tests but one take a store and a mocked
 * read from `openScreen` and queue the answers in the order the reads will ask for them, so the
 * text shows which read an answer came from. The test of late answers passes no store, so there
 * the hook itself has to drop them.
 */
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { createKeptReads, readyVerdict } from './create-kept-reads'
import { useKeptRead } from './use-kept-read'

type Page = { readonly status: 'loading' | 'ready' | 'failed'; readonly text?: string }
const FAILED: Page = { status: 'failed' }

function openScreen() {
  fakeBridge()
  const store = createKeptReads<Page>()
  // Needed before any read: until a workspace is set, the store's `settle` ignores every answer,
  // because "a" does not equal null.
  store.keepOnly('a')
  const read = vi.fn<() => Promise<Page>>()
  const options = { store, workspace: 'a', key: 'list', read, rejected: FAILED }
  // The store is shared by all calls of `show`, so a second call stands for the same screen coming
  // back.
  const show = () => renderHook(() => useKeptRead<Page>({ ...options, verdict: readyVerdict }))
  return { read, show }
}

test('a screen that comes back shows its last answer at once, and keeps it when the fresh read fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { read, show } = openScreen()
  read.mockResolvedValueOnce({ status: 'ready', text: 'Monday' })
  const first = show()
  expect(first.result.current.state).toEqual({ status: 'loading' })
  await waitFor(() => expect(first.result.current.state).toMatchObject({ text: 'Monday' }))
  first.unmount()

  // The second visit's read rejects and the retry gets "Tuesday", so "Monday" in between can only
  // be the kept answer.
  read.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ status: 'ready', text: 'Tuesday' })
  const { result } = show()
  expect(result.current.state).toMatchObject({ text: 'Monday' })
  await waitFor(() => expect(result.current.refreshFailed).toBe(true))
  expect(result.current.state).toMatchObject({ text: 'Monday' })
  await act(async () => result.current.retry())
  expect(result.current).toMatchObject({ refreshFailed: false, state: { text: 'Tuesday' } })
})

test.each([
  { change: 'key', next: { workspace: 'a', key: 'second' } },
  { change: 'workspace', next: { workspace: 'b', key: 'first' } },
])('a late answer does not overwrite the current one after a change of $change', async ({ next }) => {
  // Each read leaves its resolver here, which lets the test answer them in any order.
  const answers: ((page: Page) => void)[] = []
  const read = () => new Promise<Page>((resolve) => answers.push(resolve))
  const { result, rerender } = renderHook(
    (request) => useKeptRead<Page>({ ...request, store: null, read, rejected: FAILED, verdict: readyVerdict }),
    { initialProps: { workspace: 'a', key: 'first' } },
  )
  rerender(next)
  // `answers[1]` belongs to the read that the new key or workspace started, and `answers[0]` to
  // the one it replaced, which answers last.
  await act(async () => answers[1]?.({ status: 'ready', text: 'current' }))
  await act(async () => answers[0]?.({ status: 'ready', text: 'late' }))
  expect(result.current.state).toEqual({ status: 'ready', text: 'current' })
})

test('a retry does not share the read in flight', async () => {
  const { read, show } = openScreen()
  // The first read never settles. If the retry were given that promise from the store, "Monday"
  // would never arrive.
  read.mockReturnValueOnce(new Promise(() => {})).mockResolvedValueOnce({ status: 'ready', text: 'Monday' })
  const { result } = show()
  await act(async () => result.current.retry())
  expect(result.current.state).toMatchObject({ text: 'Monday' })
})

test('a return to the window reads again, and shows the old answer meanwhile', async () => {
  const { read, show } = openScreen()
  read
    .mockResolvedValueOnce({ status: 'ready', text: 'Monday' })
    .mockResolvedValueOnce({ status: 'ready', text: 'Tuesday' })
  const { result } = show()
  await waitFor(() => expect(result.current.state).toMatchObject({ text: 'Monday' }))
  act(() => void window.dispatchEvent(new Event('focus')))
  // Nothing has been awaited since the focus event, so the new answer can't have landed yet.
  expect(result.current.state).toMatchObject({ text: 'Monday' })
  await waitFor(() => expect(result.current.state).toMatchObject({ text: 'Tuesday' }))
})

test('a failed read is repeated once the network is back, and only one at a time', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { read, show } = openScreen()
  read.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ status: 'ready', text: 'Monday' })
  const { result } = show()
  const online = () => act(() => void window.dispatchEvent(new Event('online')))
  // The first read is still under way, so this event must not start another.
  online()
  await waitFor(() => expect(result.current.state).toBe(FAILED))
  online()
  // The event before this one repeats the failed read. This one comes while the repeat is running
  // and adds nothing.
  online()
  await waitFor(() => expect(result.current.state).toMatchObject({ text: 'Monday' }))
  online()
  // The two calls are the failed read and its repeat. The last event found a ready state and
  // started no read.
  expect(read).toHaveBeenCalledTimes(2)
})
