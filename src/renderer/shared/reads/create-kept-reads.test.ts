/*
 * Tests the cache of reads by controlling when each one ends. `openStore` wraps a store so that a
 * test can start requests, answer them in any order, and look at what is cached. That order
 * matters, because the rules are about reads that overlap with newer reads, local changes or a
 * change of workspace.
 */
import { expect, test } from 'vitest'
import { createKeptReads, type Verdict } from './create-kept-reads'

type Answer = { readonly text: string; readonly verdict?: 'gone' | 'failed' }
const judge = (answer: Answer): Verdict<Answer> => answer.verdict ?? { keep: answer }

/** A store whose reads the test resolves by hand. */
function openStore(limit?: number) {
  const store = createKeptReads<Answer>(limit)
  const ask = (workspace: string, key: string, afresh = false) => {
    // Stays empty unless the store calls `read`. A request that joins another's read therefore has
    // no `resolve`, and its `answer` only waits for the shared result.
    const reading: { resolve?: (answer: Answer) => void; reject?: (error: Error) => void } = {}
    const read = () => new Promise<Answer>((resolve, reject) => Object.assign(reading, { resolve, reject }))
    const asked = store.ask(workspace, key, read, judge, { afresh })
    const answer = (answer: Answer) => {
      reading.resolve?.(answer)
      return asked
    }
    // `started` is worked out once, right after asking, so it counts only a read that the store
    // begins synchronously.
    return { asked, started: 'resolve' in reading, answer, fail: (error: Error) => reading.reject?.(error) }
  }
  return { store, ask, text: (workspace: string, key: string) => store.read(workspace, key)?.text }
}

test('concurrent requests share one read; an afresh request starts its own, which wins', async () => {
  const { store, ask, text } = openStore()
  store.keepOnly('a')
  const first = ask('a', 'list')
  const second = ask('a', 'list')
  const third = ask('a', 'list', true)
  expect([first.started, second.started, third.started]).toEqual([true, false, true])
  // The newer read ends first, and the older answer must not overwrite it. Those who asked for the
  // older one still receive 'old'.
  await third.answer({ text: 'new' })
  await first.answer({ text: 'old' })
  expect(await second.asked).toEqual({ text: 'old' })
  expect(text('a', 'list')).toBe('new')
})

test('a failed read keeps the cached value, and "gone" removes it', async () => {
  const { store, ask, text } = openStore()
  store.keepOnly('a')
  await ask('a', 'page').answer({ text: 'kept' })
  // Both kinds of failure leave the cache alone: an answer judged 'failed', and a rejected
  // promise, which also reaches the caller.
  await ask('a', 'page').answer({ text: '', verdict: 'failed' })
  const broken = ask('a', 'page')
  broken.fail(new Error('offline'))
  await expect(broken.asked).rejects.toThrow('offline')
  expect(text('a', 'page')).toBe('kept')
  await ask('a', 'page').answer({ text: '', verdict: 'gone' })
  expect(text('a', 'page')).toBeUndefined()
})

test('a read under way brings back nothing that was forgotten or changed meanwhile', async () => {
  const { store, ask, text } = openStore()
  store.keepOnly('a')
  await ask('a', 'page').answer({ text: 'kept' })
  const old = ask('a', 'page')
  store.forget('a', 'page')
  await old.answer({ text: 'old' })
  expect(text('a', 'page')).toBeUndefined()
  const older = ask('a', 'page')
  store.keep('a', 'page', { text: 'changed here' })
  await older.answer({ text: 'old' })
  expect(text('a', 'page')).toBe('changed here')
  // Only the read that was under way is ignored. One that starts after the change is cached as
  // usual.
  await ask('a', 'page').answer({ text: 'new' })
  expect(text('a', 'page')).toBe('new')
})

test('a read started before a workspace change is neither cached nor shared, even after changing back', async () => {
  const { store, ask, text } = openStore()
  store.keepOnly('a')
  await ask('a', 'other').answer({ text: 'kept' })
  const old = ask('a', 'list')
  store.keepOnly('b')
  expect(text('a', 'other')).toBeUndefined()
  store.keepOnly('a')
  // The old read for the same key is still pending, yet this request must not join it: it began
  // before the workspace changed.
  const fresh = ask('a', 'list')
  expect(fresh.started).toBe(true)
  await old.answer({ text: 'from before' })
  expect(text('a', 'list')).toBeUndefined()
  await fresh.answer({ text: 'from now' })
  expect(text('a', 'list')).toBe('from now')
})

test('over the limit, the oldest entry is evicted, however recently it was read', async () => {
  const { store, ask, text } = openStore(2)
  store.keepOnly('a')
  // Each read ends before the next begins. Keeping 'one' a second time makes it newer than 'two',
  // so with a limit of 2 the arrival of 'three' evicts 'two'.
  for (const key of ['one', 'two', 'one', 'three']) await ask('a', key).answer({ text: key })
  expect(['one', 'two', 'three'].map((key) => text('a', key))).toEqual(['one', undefined, 'three'])
})
