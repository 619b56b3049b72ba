/*
 * Drives the first page reader with a list function whose promises the tests settle by hand, so
 * that they decide when each response arrives. The reader reports through its tell callback, and
 * the tests compare the latest reported state with the number of requests still waiting.
 */
import { expect, test } from 'vitest'
import type { CallListAnswer, CallListPage } from '../../../../bridge/calls/call-list'
import { NO_FILTERS } from '../filters/calls-filters'
import { createFirstPageReader, type FirstPageState } from './create-first-page-reader'
import { keyedRequestOf, seedOf } from './kept-calls'

const pageOf = (totalCount: number) => ({ result: { totalCount } }) as CallListPage
const MY_CALLS = keyedRequestOf({ workspace: 'w', tab: 'my', filters: NO_FILTERS }, 0)
const TEAM_CALLS = keyedRequestOf({ workspace: 'w', tab: 'team', filters: NO_FILTERS }, 0)

function readerWith(kept?: CallListPage) {
  // Holds the resolvers of unanswered requests, oldest first, so its length shows how many reads
  // are in flight.
  const waiting: ((answer: CallListAnswer) => void)[] = []
  const start = seedOf(kept && { tab: 'my', filters: NO_FILTERS, page: kept }, 'w', MY_CALLS.request)
  // Starts as the seed because the reader calls tell only on a change.
  let state: FirstPageState = start
  const reader = createFirstPageReader({
    list: () => new Promise((resolve) => waiting.push(resolve)),
    start,
    tell: (next) => {
      state = next
    },
  })
  return {
    reader,
    waiting,
    shown: () => state.shown?.page.result.totalCount,
    state: () => state,
    async answer(answer: CallListAnswer) {
      waiting.shift()?.(answer)
      // A timer runs after the pending promise callbacks, so the reader has handled the answer
      // before the test goes on.
      await new Promise((resolve) => setTimeout(resolve))
    },
  }
}

test('shows the cached page while it is revalidated, and keeps it when the platform is unreachable', async () => {
  const { reader, waiting, shown, state, answer } = readerWith(pageOf(1))
  reader.ask(MY_CALLS)
  // The seed already has this request as its current one, so asking for it again starts no read.
  expect([shown(), waiting.length]).toEqual([1, 0])
  void reader.refresh()
  // Joins the read already in flight, which is why only one request waits.
  void reader.refresh()
  expect(waiting).toHaveLength(1)
  await answer({ status: 'unavailable', retryAfterMs: null })
  // A background read drops an unavailable answer, so the earlier success still stands.
  expect(state().landed?.answer.status).toBe('ok')
  void reader.refresh()
  await answer({ status: 'ok', page: pageOf(2) })
  expect(shown()).toBe(2)
})

test('applies only the newest request, and shows the old page until then', async () => {
  const { reader, shown, state, answer } = readerWith(pageOf(1))
  reader.ask(TEAM_CALLS)
  // Same request but another retry number, so the key differs and a second read starts.
  reader.ask(keyedRequestOf(TEAM_CALLS.request, 1))
  // This answers the first of the two reads. It is no longer the current request, so its 7 calls
  // are dropped.
  await answer({ status: 'ok', page: pageOf(7) })
  expect(shown()).toBe(1)
  await answer({ status: 'ok', page: pageOf(8) })
  expect(shown()).toBe(8)
  expect(state().landed?.key).toBe(keyedRequestOf(TEAM_CALLS.request, 1).key)
})

test('after a change, discards the read in flight and reads again', async () => {
  const { reader, waiting, state, answer } = readerWith()
  reader.ask(MY_CALLS)
  // No response has landed yet, so the refresh can't start and is owed until one does.
  reader.refreshAfterChange()
  expect(waiting).toHaveLength(1)
  await answer({ status: 'ok', page: pageOf(1) })
  // The first answer is still shown, but it is read 1 while keepFromRead is 2, so it is not cached
  // for the next visit. Its arrival also starts the owed refresh.
  expect(state().shown?.read).toBeLessThan(state().keepFromRead)
  await answer({ status: 'ok', page: pageOf(0) })
  // The refresh is read 2, which meets keepFromRead.
  expect(state().shown).toMatchObject({ read: state().keepFromRead, page: { result: { totalCount: 0 } } })
})
