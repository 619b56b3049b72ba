/*
 * Drives the later-page reader by hand: each read stays pending until the test answers it, so the
 * tests choose what is in flight when the list changes. `asked` records the cursors, `waiting`
 * holds their resolvers, and `state` holds what the reader told last. Calling `answer` settles the
 * oldest pending read and lets the reader go on.
 */
import { expect, test } from 'vitest'
import type { CallListPage } from '../../../../bridge/calls/call-list'
import { type CallsMoreState, createMoreReader, NOTHING_MORE } from './create-more-reader'

/**
 * The cast is enough because the reader looks at nothing in a page but `nextCursor`.
 */
const pageUntil = (nextCursor: string | null) => ({ result: { nextCursor } }) as CallListPage
/**
 * Two chains: a, b, c for the old first page, and the shorter a2, b2 for the moved one.
 */
const NEXT: Readonly<Record<string, string | null>> = { a: 'b', b: 'c', c: null, a2: 'b2', b2: null }

/** A server that pages as in `NEXT`, and responds when the test tells it to. */
function readerOn(firstCursor: string) {
  const asked: string[] = []
  const waiting: ((page: CallListPage | null) => void)[] = []
  let state: CallsMoreState = NOTHING_MORE
  const reader = createMoreReader(
    (_first, cursor) => {
      asked.push(cursor)
      return new Promise((resolve) => waiting.push(resolve))
    },
    (next) => {
      state = next
    },
  )
  reader.show('team', pageUntil(firstCursor))
  return {
    reader,
    asked,
    // Functions, because `state` is replaced on every change and a destructured value would go
    // stale.
    held: () => state.pages.map(({ cursor }) => cursor),
    state: () => state,
    async answer(works = true) {
      // With three reads asked and one waiting, the index is 2: the oldest read without an answer.
      const cursor = asked[asked.length - waiting.length] ?? ''
      waiting.shift()?.(works ? pageUntil(NEXT[cursor] ?? null) : null)
      // A timer fires after the pending promise callbacks, so the next read of a reread has been
      // asked by then.
      await new Promise((resolve) => setTimeout(resolve))
    },
  }
}

test('retries a failed page, and keeps the loaded ones', async () => {
  const { reader, asked, held, state, answer } = readerOn('a')
  reader.loadMore()
  reader.loadMore() // One at a time.
  await answer()
  reader.loadMore()
  await answer(false)
  expect(state()).toMatchObject({ status: 'failed', busy: false })
  reader.loadMore()
  await answer()
  expect(asked).toEqual(['a', 'b', 'b'])
  expect(held()).toEqual(['a', 'b'])
})

test('rereads all later pages, or none, when the first page has moved', async () => {
  const { reader, held, answer } = readerOn('a')
  for (let page = 0; page < 3; page += 1) {
    reader.loadMore()
    await answer()
  }
  expect(held()).toEqual(['a', 'b', 'c'])

  reader.show('team', pageUntil('a2'))
  await answer()
  await answer(false)
  expect(held()).toEqual(['a', 'b', 'c'])

  reader.show('team', pageUntil('a2')) // The first page was read again.
  await answer()
  await answer()
  expect(held()).toEqual(['a2', 'b2']) // The list has become shorter.
})

test('drops a response for a list that is no longer shown', async () => {
  const { reader, held, state, answer } = readerOn('a')
  reader.loadMore()
  reader.show('my', pageUntil('b'))
  await answer()
  expect(held()).toEqual([])
  expect(state()).toMatchObject({ base: 'my', status: 'idle', busy: false })
})
