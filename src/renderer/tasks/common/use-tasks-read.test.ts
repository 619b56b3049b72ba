/*
 * Drives the read hook by hand: a read stays open until the test answers it, so a test can choose
 * the order of the answers and look at the state in between. `setUp` renders the hook with or
 * without kept data, and the tests then change keys, fail reads and bring the network back.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { createKeptReads } from '../../shared/reads/create-kept-reads'
import { type TasksAnswer, tasksVerdict, useTasksRead } from './use-tasks-read'

type Answer = TasksAnswer<string>
const ok = (data: string): Answer => ({ status: 'ok', data })
const UNAVAILABLE: Answer = { status: 'unavailable', retryAfterMs: null }

async function setUp({ keptData, keep }: { keptData?: string; keep?: string } = {}) {
  const store = createKeptReads<string>()
  store.keepOnly('w')
  // The store is filled before the hook renders, so that the first render already finds data for
  // 'a'.
  if (keptData) await store.ask('w', 'a', async () => ok(keptData), tasksVerdict)
  const reads: ((answer: Answer | Promise<Answer>) => void)[] = []
  const read = () => new Promise<Answer>((resolve) => reads.push(resolve))
  const kept = keptData ? { store, workspace: 'w' } : null
  // Without `keep` the key is its own keep value, so a new key drops the old data.
  const hook = renderHook((key: string) => useTasksRead(key, keep ?? key, read, kept), { initialProps: 'a' })
  // Index -1 is the newest read.
  const answer = (given: Answer | Promise<Answer>, index = -1) => act(async () => reads.at(index)?.(given))
  /** Whether a read starts when the network is back. */
  function readsWhenOnline() {
    const before = reads.length
    act(() => void window.dispatchEvent(new Event('online')))
    return reads.length > before
  }
  return { ...hook, answer, readsWhenOnline }
}

test('only the answer of the last key lands, and the old data stays meanwhile under the same keep value', async () => {
  const { result, rerender, answer } = await setUp({ keep: 'workspace' })
  await answer(ok('first'))
  rerender('b')
  rerender('c')
  expect(result.current).toMatchObject({ state: { data: 'first', pending: true }, reading: true, shownRead: 1 })
  await answer(ok('third'))
  // This answers the read of 'b', the second of three. Its effect was cleaned up when the key
  // became 'c', so the answer is ignored and `shownRead` stays 3.
  await answer(ok('second'), 1)
  expect(result.current).toMatchObject({ state: { data: 'third', pending: false }, reading: false, shownRead: 3 })
})

test('data of another keep value never shows', async () => {
  const { result, rerender, answer } = await setUp()
  await answer(ok('first'))
  rerender('b')
  expect(result.current.state).toEqual({ status: 'loading' })
})

test('a failed refresh keeps the data without a note, and a failed retry shows the failure', async () => {
  const { result, answer, readsWhenOnline } = await setUp()
  await answer(ok('first'))
  act(result.current.refresh)
  await answer(UNAVAILABLE)
  expect(result.current).toMatchObject({ state: { data: 'first', pending: false }, refreshFailed: false })
  // A refresh that failed quietly doesn't wait for the network, so its return starts no read.
  expect(readsWhenOnline()).toBe(false)
  act(result.current.retry)
  await answer(UNAVAILABLE)
  // `retry` clears the quiet mark, and without a store there is no kept data to fall back on, so
  // 'first' gives way to the failure.
  expect(result.current.state).toEqual({ status: 'failed', reason: 'unavailable' })
  expect(readsWhenOnline()).toBe(true)
})

// Each row holds the answer, the state after it, and whether the failure is a passing one, which
// decides both `refreshFailed` and the read on the network's return.
test.each<[Answer | 'thrown', object, boolean]>([
  ['thrown', { status: 'ready', data: 'kept', pending: false }, true],
  [UNAVAILABLE, { status: 'ready', data: 'kept', pending: false }, true],
  [{ status: 'not-found' }, { status: 'failed', reason: 'not-found' }, false],
  [{ status: 'forbidden' }, { status: 'needs-workspace' }, false],
  [{ status: 'signed-out' }, { status: 'signed-out' }, false],
  [{ status: 'not-configured' }, { status: 'hidden' }, false],
])(
  'kept data shows at once, and outlives only a passing failure, which the network’s return ends (%o)',
  async (given, state, refreshFailed) => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const { result, answer, readsWhenOnline } = await setUp({ keptData: 'kept' })
    expect(result.current.state).toEqual({ status: 'ready', data: 'kept', pending: true })
    await answer(given === 'thrown' ? Promise.reject(new Error('Unreadable')) : given)
    expect(result.current.state).toEqual(state)
    expect(result.current.refreshFailed).toBe(refreshFailed)
    expect(readsWhenOnline()).toBe(refreshFailed)
  },
)
