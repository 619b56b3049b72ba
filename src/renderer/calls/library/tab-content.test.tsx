import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallListPage } from '../../../bridge/calls/call-list'
import { NO_FILTERS } from './filters/calls-filters'
import type { CallsList } from './reads/use-calls-list'
import { TabContent } from './tab-content'

test.each([true, false])('an empty page of calls leads on to the next one, if there is one: %j', (hasMore) => {
  const nothing = () => {}
  const result = { totalCount: 297, monthCounts: {}, clientOptions: [] }
  const page = { tab: 'my', comingUp: [], result } as unknown as CallListPage // Only what the tab reads.
  const list = { tab: 'my', filters: NO_FILTERS, view: { status: 'ready' } } as unknown as CallsList
  render(
    <TabContent
      {...{ list, items: [], layout: 'list', onOpenCall: nothing, onManageTags: nothing }}
      shown={{ workspace: 'w', tab: 'my', filters: NO_FILTERS, page, read: 1 }}
      loadOn={{ more: { hasMore, status: 'idle', loadMore: nothing }, paused: false, resetKey: '' }}
    />,
  )
  expect(screen.queryByRole('button', { name: 'Load more calls' }) !== null).toBe(hasMore)
  expect(screen.queryByText(/^Nothing in/) !== null).toBe(!hasMore)
})
