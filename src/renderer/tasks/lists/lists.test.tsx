/*
 * Tests the polling of list changes and the chip for tasks in several lists, against a fake bridge
 * whose requests each test answers itself.
 */
import { fireEvent, render, renderHook, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { ListMemberships, ListsChip, useListMembershipsRead } from './list-memberships'
import { LIST_CHANGES_EVERY_MS, useListChanges } from './use-list-changes'

afterEach(() => vi.useRealTimers())

test('the view is read again only when a mark moves or the window gets the focus', async () => {
  vi.useFakeTimers()
  const bridge = fakeBridge()
  const reread = vi.fn()
  const { rerender } = renderHook((ids) => useListChanges(ids, reread), { initialProps: ['b', 'a'] })
  // Answers the open request, then moves the clock on by one interval, which sends the next
  // request while polling goes on.
  async function poll(answer: Parameters<typeof bridge.answer<'tasks.listChanges'>>[1]) {
    await bridge.answer('tasks.listChanges', answer)
    vi.advanceTimersByTime(LIST_CHANGES_EVERY_MS)
  }

  // The first answer is only the baseline for later marks.
  await poll({ status: 'ok', marks: { a: 1 } })
  // The hook sorts the ids into one key, so another order neither restarts the polling nor drops
  // the baseline.
  rerender(['a', 'b'])
  await poll({ status: 'ok', marks: { a: 1 } })
  expect(reread).not.toHaveBeenCalled()
  await poll({ status: 'ok', marks: { a: 1, b: 1 } })
  expect(reread).toHaveBeenCalledOnce()

  await poll({ status: 'not-available' })
  // Four polls were answered, and the interval after the last one sent nothing more. The focus
  // listener outlives the polling.
  expect(bridge.requests('tasks.listChanges')).toHaveLength(4)
  fireEvent.focus(window)
  expect(reread).toHaveBeenCalledTimes(2)
})

const Rows = ({ readAt }: { readAt: number }) => (
  <ListMemberships value={useListMembershipsRead(['a', 'b'], readAt)}>
    <ListsChip taskId="a" />
    <ListsChip taskId="b" />
  </ListMemberships>
)

test('only a task in several lists has a chip, which stays while it is read again', async () => {
  const bridge = fakeBridge()
  const { rerender } = render(<Rows readAt={1} />)
  const home = { name: 'Hall', isHome: true }
  const byTask = { a: [home], b: [home, { name: 'Rooms', isHome: false }] }
  await bridge.answer('tasks.listMemberships', { status: 'ok', byTask })
  rerender(<Rows readAt={2} />)

  expect(bridge.requests('tasks.listMemberships')).toHaveLength(2)
  // `getByRole` fails on more than one match, so this also shows that `a` has no chip.
  expect(screen.getByRole('note').getAttribute('aria-label')).toBe('In 2 lists: Hall (home) · Rooms')
})
