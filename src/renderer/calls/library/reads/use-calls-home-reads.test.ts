/*
 * Checks that the home reads outlive a page that has nothing to say about them, and that a new day
 * clears today's calls.
 */
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallListPage } from '../../../../bridge/calls/call-list'
import { useCallsHomeReads } from './use-calls-home-reads'

const MONDAY = new Date(2026, 2, 9, 12)
/** Its length isn't known. */
const standup = { id: 'standup', startedAtISO: MONDAY.toISOString(), durationMs: null, recorderLive: null }
/**
 * Both lack a duration, so the failed recorder alone keeps the second one out of `todayCalls`.
 */
const items = [standup, { ...standup, id: 'not recorded', recorderLive: 'failed' }]
// The hook reads nothing else of a page.
const pageOf = (tab: string) =>
  ({
    tab,
    capture: null,
    month: null,
    tag: null,
    client: null,
    result: { items, nextCursor: null, clientOptions: [] },
  }) as unknown as CallListPage

test('today’s calls are kept while another list shows, but not past midnight', () => {
  const { result, rerender } = renderHook(({ page, today }) => useCallsHomeReads(page, today, ''), {
    initialProps: { page: pageOf('my'), today: MONDAY },
  })
  // A team page gives no `todayCalls`, so the value read from the "my" page survives the merge.
  const page = pageOf('team')
  rerender({ page, today: MONDAY })
  expect(result.current.todayCalls).toEqual([standup])
  rerender({ page, today: new Date(2026, 2, 10) })
  expect(result.current.todayCalls).toBe(null)
})
