/*
 * Renders the table view inside a scrolling box and checks that a rendered end row does not by
 * itself load the next page.
 */
import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { CallsListView } from './calls-list-view'

test('the end of a long list loads nothing while only the focus keeps it rendered', () => {
  const loadMore = vi.fn()
  const calls = (count: number) => {
    const items = Array.from({ length: count }, (_, id) => ({ id: `${id}`, people: [], sections: {} }) as never)
    const more = { items, hasMore: true, status: 'idle', loadMore } as const
    return (
      <div style={{ overflowY: 'auto' }}>
        <CallsListView
          groups={[{ key: 'all', label: 'All', items }]}
          showRecorder={false}
          onOpenCall={() => {}}
          loadOn={{ more, paused: false, resetKey: '' }}
        />
      </div>
    )
  }
  const { rerender } = render(calls(1))
  screen.getByRole('button', { name: 'Load more calls' }).focus()
  // Stubbed only after the first render, where the end row directly follows the single call and an
  // overflowing box would load at once. From here the overflow check passes, so only the gap
  // before the end row holds the load back.
  vi.spyOn(Element.prototype, 'scrollHeight', 'get').mockReturnValue(4_000)
  rerender(calls(100))
  expect(screen.getByRole('button', { name: 'Load more calls' })).toBe(document.activeElement)
  expect(loadMore).not.toHaveBeenCalled()
})
