/*
 * Checks which call can claim a prefetched result, for how long, and when a dropped page gives up
 * its requests. The clock and the deferred step are passed in, so a test moves time with `pass`
 * and runs the waiting steps with `endTurn`.
 */
import { expect, test, vi } from 'vitest'
import { CALL_PREFETCH_FRESH_MS, createCallPrefetch } from './create-call-prefetch'

function open() {
  let now = 0
  const steps: (() => void)[] = []
  const getMediaUrl = vi.fn(async () => ({ status: 'not-found' }) as const)
  const clientOptions = vi.fn(() => Promise.reject(new Error('line is dead')))
  const prefetch = createCallPrefetch({
    reads: { getMediaUrl, clientOptions },
    now: () => now,
    later: (step) => steps.push(step),
  })
  const endTurn = () => {
    // `splice(0)` empties the queue first, so a step added meanwhile waits for the next turn.
    for (const step of steps.splice(0)) step()
  }
  const pass = (ms: number) => {
    now += ms
  }
  return { prefetch, getMediaUrl, endTurn, pass }
}

test('serves a prefetched result to its own call only, including a failed one', async () => {
  const { prefetch, pass } = open()
  prefetch.start('a', 0)
  expect(await prefetch.takeMedia('a')).toEqual({ status: 'answered', answer: { status: 'not-found' } })
  expect(prefetch.takeMedia('b')).toBeNull()
  expect(await prefetch.takeClients()).toMatchObject({ status: 'failed', error: { message: 'line is dead' } })
  // Fresh means younger than the limit, so an age of exactly the limit is already too old.
  pass(CALL_PREFETCH_FRESH_MS)
  expect(prefetch.takeMedia('a')).toBeNull()
  expect(prefetch.takeClients()).toBeNull()
})

test('an immediate remount keeps its requests; a page that was closed starts new ones', () => {
  const { prefetch, getMediaUrl, endTurn } = open()
  prefetch.start('a', 0)
  prefetch.drop('a')
  expect(prefetch.takeMedia('a')).toBeNull()
  prefetch.start('a', 0)
  endTurn()
  expect(prefetch.takeMedia('a')).not.toBeNull()
  expect(getMediaUrl).toHaveBeenCalledTimes(1)

  prefetch.drop('a')
  endTurn()
  prefetch.start('a', 0)
  prefetch.start('a', 1)
  // One request from the first start, one after the page closed, and one because attempt 1 differs
  // from attempt 0.
  expect(getMediaUrl).toHaveBeenCalledTimes(3)
})
