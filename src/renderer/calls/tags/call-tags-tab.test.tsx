/*
 * Tests that runs of tagging older calls stay apart across tabs, and what a failed read does to
 * the table. A fake bridge holds each request until the test answers it, so a test can leave a tab
 * while a batch is still out. The batch state lives in a module and outlasts the tab, which is why
 * a second tab opened in the same test meets what the first one left behind.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { TAG_OLDER_CALLS_LIMIT_MS } from '../../../bridge/calls/call-limits'
import { CallTagsTab } from './call-tags-tab'

const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const
const TAGS = { status: 'ok', tags: [], noTagCount: 30, dashboardsEnabled: true } as const
const CURSOR = { createdAt: '2026-03-10', id: 'last' }
/**
 * `next` and a `remaining` above zero make a run go on, so a test that wants the run to end
 * overrides `remaining` with 0.
 */
const BATCH = { status: 'ok', examined: 20, tagged: 20, noTag: 0, failed: 0, remaining: 10, next: CURSOR } as const

let bridge: FakeBridge
beforeEach(() => {
  // The hold after a lost answer ends by a timer, which the second test moves forward by hand.
  vi.useFakeTimers()
  bridge = fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) },
    callTags: { olderCallsLeft: async () => ({ status: 'ok', remaining: 30 }) },
  })
})
afterEach(() => void vi.useRealTimers())

async function openTab() {
  const ignore = () => {}
  const tab = render(
    <CallTagsTab
      canManage
      newTagRequest={null}
      onCallsChanged={ignore}
      onFilterByTag={ignore}
      onNewTagRequestSeen={ignore}
    />,
  )
  await bridge.answer('callTags.list', { ...TAGS, tags: [] }, -1)
  return tab
}
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
/**
 * The cursor of each batch in the order sent; null means that a run began from the start.
 */
const batchesSent = () => bridge.requests('callTags.tagOlderCalls').map(([{ after }]) => after)

test('a run stops when its tab is left, and the next tab waits for the batch that is out, then reads again', async () => {
  const first = await openTab()
  press('Tag older calls')
  first.unmount()
  await openTab()
  // Finding the button by this name already proves that the new tab shows the first tab's batch as
  // running.
  press('Tagging…')
  await bridge.answer('callTags.tagOlderCalls', BATCH)
  expect(batchesSent()).toEqual([null])
  // One read for each opened tab, and one more when the batch ended.
  expect(bridge.requests('callTags.list')).toHaveLength(3)
  screen.getByRole('button', { name: 'Tag older calls' })
})

test('after a lost answer no batch is sent until the last one must be over, from any tab', async () => {
  const first = await openTab()
  press('Tag older calls')
  await bridge.answer('callTags.tagOlderCalls', BATCH)
  await bridge.answer('callTags.tagOlderCalls', UNAVAILABLE)
  screen.getByText(/Tagging stopped early/)
  first.unmount()
  await openTab()
  press('Tag older calls')
  expect(batchesSent()).toEqual([null, CURSOR])

  // Once the limit has passed the hold is gone, and the new run starts from null, not from the
  // cursor of the lost batch.
  await act(() => vi.advanceTimersByTimeAsync(TAG_OLDER_CALLS_LIMIT_MS))
  press('Tag older calls')
  await bridge.answer('callTags.tagOlderCalls', { ...BATCH, remaining: 0 })
  expect(batchesSent()).toEqual([null, CURSOR, null])
})

test.each([
  { answer: UNAVAILABLE, keepsTable: true },
  { answer: { status: 'forbidden' } as const, keepsTable: false },
])('a read that answers $answer.status keeps the table: $keepsTable', async ({ answer, keepsTable }) => {
  await openTab()
  press('Tag older calls')
  await bridge.answer('callTags.tagOlderCalls', { ...BATCH, remaining: 0 })
  await bridge.answer('callTags.list', answer, -1)
  // The lookup throws if the button is missing, so this also checks that the failed state has
  // replaced the table.
  if (!keepsTable) press('Try again')
  expect(screen.queryByRole('table') !== null).toBe(keepsTable)
})
