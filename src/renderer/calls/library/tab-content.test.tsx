import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallListPage } from '../../../bridge/calls/call-list'
import { ClientRecordings } from './column/client-recordings'
import { NO_FILTERS } from './filters/calls-filters'
import type { CallsList } from './reads/use-calls-list'
import { TabContent } from './tab-content'

test.each([true, false])('an empty page of calls leads on to the next one, if there is one: %j', (hasMore) => {
  const nothing = () => {}
  const result = { totalCount: 297, monthCounts: {}, clientOptions: [] }
  const page = { tab: 'my', comingUp: [], result } as unknown as CallListPage // Only what the tab reads.
  const list = { tab: 'my', filters: NO_FILTERS, view: { status: 'ready' } } as unknown as CallsList
  const shared = {
    ...{ list, items: [], onOpenCall: nothing },
    shown: { workspace: 'w', tab: 'my', filters: NO_FILTERS, page, read: 1 },
    loadOn: { more: { hasMore, status: 'idle', loadMore: nothing }, paused: false, resetKey: '' },
  } as const
  render(
    <>
      <TabContent {...shared} layout="list" onManageTags={nothing} />
      <ClientRecordings {...shared} />
    </>,
  )
  expect(screen.queryAllByRole('button', { name: 'Load more calls' })).toHaveLength(hasMore ? 2 : 0)
  expect(screen.queryAllByText(/^(Nothing in|No recordings)/)).toHaveLength(hasMore ? 0 : 2)
})
