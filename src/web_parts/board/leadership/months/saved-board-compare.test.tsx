/*
 * Runs the comparison hook against a sample board server, with requests that stay open until a
 * test answers them by their index. That makes it possible to store a change between a request and
 * its answer, and to count what is sent. The tests follow a quarter from the choice to its
 * average, through changes that are stored meanwhile, and through failures and months that can't
 * be compared.
 */
import { act, renderHook, waitFor } from '@testing-library/react'
import { type ReactNode, useState } from 'react'
import { expect, test } from 'vitest'
import { WebLocationProvider } from '../../../../renderer/shared/web/web-location'
import { WorkspaceQueryProvider } from '../../../runtime/query/workspace-query-provider'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { createSavedBoardServer, SAMPLE_SOURCE, SAMPLE_SPEC_BODY } from '../gallery/saved-board-server'
import { compareHeaderOfPayload } from './board-month'
import { useSavedBoardCompare } from './use-saved-board-compare'

type HostProps = { readonly send: BoardFetch; readonly children: ReactNode }

/**
 * Keeps the query string in state, because the hook reads its choices from the address: a choice
 * navigates, the new search renders, and the hook sees it.
 */
function Host({ send, children }: HostProps) {
  const [search, setSearch] = useState('')
  // The outer function is the state's initializer, so `navigate` stays the same function across
  // renders.
  const [navigate] = useState(() => (href: string) => setSearch(href.split('?')[1] ?? ''))
  return (
    <WorkspaceQueryProvider workspaceId="w1">
      <WebLocationProvider pathname="/board" search={search} navigate={navigate}>
        <BoardFetchProvider value={send}>{children}</BoardFetchProvider>
      </WebLocationProvider>
    </WorkspaceQueryProvider>
  )
}

type Request = { readonly months: readonly string[]; readonly answer: (refuse?: true) => void }

/** The comparisons of a board whose requests wait until the test answers them. */
function openComparisons(shown = '2026-03') {
  const server = createSavedBoardServer({ now: Date.now })
  const requests: Request[] = []
  // The promise resolves when the test calls `answer`, and the server works out its answer at that
  // moment, so a change made in between is already in it.
  const send: BoardFetch = (address, init) =>
    new Promise((resolve) => {
      const body: { baselineMonths: string[] } = JSON.parse(String(init?.body))
      // A refusal is a 500, which the reads report as unreadable and not as busy.
      const answer = (refuse?: true) =>
        resolve(refuse ? Response.json(null, { status: 500 }) : server.answer('Maren', address, body))
      requests.push({ months: body.baselineMonths, answer })
    })
  const header = compareHeaderOfPayload(server.payloadOf(shown))
  const reads = { specBody: SAMPLE_SPEC_BODY, controls: null }
  const { result } = renderHook(
    () => useSavedBoardCompare({ header, source: SAMPLE_SOURCE, dashboardId: 'd1', reads }),
    { wrapper: ({ children }) => <Host send={send}>{children}</Host> },
  )
  return {
    ...{ server, requests },
    compare: () => result.current,
    // The async `act` lets the navigation and the effects it causes settle before the test looks
    // at the result.
    choose: (key: 'tiles' | 'waterfall', kind: 'last-month' | 'last-year' | 'last-quarter') =>
      act(async () => result.current[key].choose({ kind })),
    answer: (at: number, refuse?: true) => act(async () => requests[at]?.answer(refuse)),
    store: (month: string) => act(async () => result.current.markStored(month)),
    mrr: (month: string) => server.payloadOf(month).board.headline?.kpis.mrr ?? Number.NaN,
  }
}

/**
 * The quarter before the one that holds March 2026, the month shown by default.
 */
const QUARTER = ['2025-10', '2025-11', '2025-12']

test('a quarter is the average of its three months, which both comparisons share', async () => {
  const board = openComparisons()
  expect(board.compare().tiles).toMatchObject({ baseline: null, caption: 'vs Feb 2026', busy: false })
  await board.choose('tiles', 'last-quarter')
  expect(board.compare().tiles).toMatchObject({ baseline: { figures: null, note: 'Reading Q4 2025…' }, reading: true })
  await board.choose('waterfall', 'last-quarter')
  // The second choice adds no request, since both sections build the same key from the same three
  // months.
  expect(board.requests.map(({ months }) => months)).toEqual([QUARTER])
  await board.answer(0)

  const average = QUARTER.reduce((sum, month) => sum + board.mrr(month), 0) / 3
  const averages = () => {
    const { tiles, waterfall } = board.compare()
    return [tiles, waterfall].map(({ baseline }) => baseline?.figures?.kpis.mrr)
  }
  await waitFor(() => expect(averages()).toEqual([average, average]))
  const { tiles } = board.compare()
  expect([tiles.busy, tiles.baseline?.note]).toEqual([false, undefined])
  await board.choose('tiles', 'last-month')
  // `null` hands the comparison back to the board's own figures for the month before, which takes
  // no request.
  expect([board.compare().tiles.baseline, board.requests.length]).toEqual([null, 1])
})

test('a change that is stored meanwhile reads its month again, and keeps the others', async () => {
  const board = openComparisons()
  await board.choose('tiles', 'last-quarter')
  // The change is stored while the first request is open, so that request's figures for November
  // count as outdated even though its answer comes later.
  await board.store('2025-11')
  const retainer = { entity: 'client', key: 'harbour', field: 'retainerPerMonth' } as const
  board.server.change('Maren', '2025-11', { ...retainer, value: 50_000 })
  await board.answer(0)
  // October and December are taken from the first answer; November alone goes into the second
  // round.
  await waitFor(() => expect(board.requests[1]?.months).toEqual(['2025-11']))
  await board.answer(1)
  const average = QUARTER.reduce((sum, month) => sum + board.mrr(month), 0) / 3
  await waitFor(() => expect(board.compare().tiles.baseline?.figures?.kpis.mrr).toBe(average))

  // This time nothing is being read: the stored change drops December's kept figures and outdates
  // the set, while the other two months are still kept.
  await board.store('2025-12')
  await waitFor(() => expect(board.requests[2]?.months).toEqual(['2025-12']))
  // The figures stay on screen while they are read again.
  expect(board.compare().tiles).toMatchObject({ reading: true, baseline: { figures: { kpis: { mrr: average } } } })
})

test('months that can’t be compared say why, and one that fails fails the whole comparison', async () => {
  const board = openComparisons()
  await board.choose('tiles', 'last-quarter')
  await board.answer(0, true)
  await waitFor(() => expect(board.compare().tiles.baseline?.note).toMatch(/^Q4 2025 couldn’t be read/))
  expect(board.compare().tiles).toMatchObject({ busy: false, baseline: { figures: null } })
  await board.choose('tiles', 'last-month')
  await board.choose('tiles', 'last-quarter')
  // The failed read left nothing behind, so choosing the quarter again asks for all three months.
  expect(board.requests.map(({ months }) => months)).toEqual([QUARTER, QUARTER])

  // June 2025 would need June 2024, which the board doesn't offer.
  const old = openComparisons('2025-06')
  await old.choose('tiles', 'last-year')
  expect(old.compare().tiles.baseline?.note).toBe('No figure for Jun 2024')
  const carried = openComparisons('2026-04')
  await carried.choose('waterfall', 'last-year')
  expect(carried.compare().waterfall.baseline?.note).toBe('Not on the sheet yet')
  // Both cases are settled from the header, before a request is made.
  expect([...old.requests, ...carried.requests]).toEqual([])
})
