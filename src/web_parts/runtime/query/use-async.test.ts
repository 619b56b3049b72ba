/*
 * Drives `useAsync` with promises that each test settles by hand, so answers can come late, out of
 * order or not at all. `renderRead` numbers the runs in the order they start, and `answer(index,
 * text)` settles one of them. The tests then compare what the hook shows with how many runs were
 * started.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useAsync } from './use-async'

type Options = Parameters<typeof useAsync<string>>[1]

function renderRead(initialProps: Options) {
  const runs: { isPolling: boolean; resolve: (answer: string) => void; reject: (failure: unknown) => void }[] = []
  const fetcher = ({ isPolling }: { isPolling: boolean }) =>
    new Promise<string>((resolve, reject) => runs.push({ isPolling, resolve, reject }))
  // One entry per render, so a single render with a wrong false is caught, which `result.current`
  // alone would miss.
  const loading: boolean[] = []
  const rendered = renderHook(
    (options) => {
      const read = useAsync(fetcher, options)
      loading.push(read.isLoading)
      return read
    },
    { initialProps },
  )
  const answer = (index: number, text: string) => act(async () => runs[index]?.resolve(text))
  return { ...rendered, runs, loading, answer }
}

afterEach(() => vi.useRealTimers())

test('a new key keeps the old data on screen, and drops the answer to the key before', async () => {
  const { result, rerender, loading, answer } = renderRead({ requestKey: 'a' })
  expect(loading).not.toContain(false)
  await answer(0, 'A')
  // Forgets the renders of the first read, so the check below covers only those since the key
  // changed.
  loading.length = 0
  rerender({ requestKey: 'b' })
  rerender({ requestKey: 'c' })
  // Run 1 belongs to 'b', which 'c' has already replaced.
  await answer(1, 'B')
  expect(result.current.data).toBe('A')
  expect(loading).not.toContain(false)
  await answer(2, 'C')
  expect(result.current).toMatchObject({ data: 'C', isLoading: false })
})

test('a disabled read drops what is on its way, and runs only when asked to', async () => {
  const { result, rerender, runs, answer } = renderRead({})
  rerender({ enabled: false })
  expect(result.current.isLoading).toBe(false)
  await answer(0, 'Late')
  expect([result.current.data, runs.length]).toEqual([null, 1])
  act(() => void result.current.refetch())
  expect(result.current.isLoading).toBe(true)
  await answer(1, 'Asked')
  expect(result.current).toMatchObject({ data: 'Asked', isLoading: false })
})

test('polls are quiet, keep the data when they fail, yield to a newer read, and end with the component', async () => {
  vi.useFakeTimers()
  const { result, runs, answer, unmount } = renderRead({ pollInterval: 1_000 })
  await answer(0, 'First')
  act(() => vi.advanceTimersByTime(1_000))
  expect([runs[1]?.isPolling, result.current.isLoading]).toEqual([true, false])
  // Rejects with a plain string, which the hook wraps in an `Error`.
  await act(async () => runs[1]?.reject('down'))
  expect(result.current).toMatchObject({ data: 'First', error: new Error('down') })

  act(() => vi.advanceTimersByTime(1_000))
  // Starting a poll clears the error before its answer comes.
  expect(result.current.error).toBeNull()
  act(() => void result.current.refetch())
  // Run 3 is the refetch and run 2 the poll begun before it. The refetch raised the generation, so
  // the poll's answer is dropped.
  await answer(3, 'Refetched')
  await answer(2, 'Older poll')
  expect(result.current.data).toBe('Refetched')

  unmount()
  vi.advanceTimersByTime(5_000)
  await result.current.refetch()
  // The first read, two polls and one refetch.
  expect(runs).toHaveLength(4)
})
