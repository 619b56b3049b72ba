/*
 * Renders the tab and the client recordings side by side with no calls to draw, and checks that
 * both either offer the next page or give a reason.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { CallListItem, CallListPage } from '../../../bridge/calls/call-list'
import { ClientRecordings } from './column/client-recordings'
import { NO_FILTERS } from './filters/calls-filters'
import type { CallsList } from './reads/use-calls-list'
import { TabContent } from './tab-content'

// The rows are: more pages to come, calls loaded but none to draw here, and no calls at all. In
// the first row the broad pattern must match nothing.
test.each([
  { hasMore: true, older: [], reasons: /^(No|Nothing|None) / },
  { hasMore: false, older: [{} as CallListItem], reasons: /^(Nothing in|No recordings)/ },
  { hasMore: false, older: [], reasons: /^(None of your own|No recordings)/ },
])(
  'an empty page of calls leads on to the next one, or says why it is empty: $reasons',
  ({ hasMore, older, reasons }) => {
    const nothing = () => {}
    const result = { totalCount: 297, monthCounts: {}, clientOptions: [] }
    const page = { ...NO_FILTERS, tab: 'my', comingUp: [], result } as unknown as CallListPage // Only what the tab reads.
    const list = { tab: 'my', filters: NO_FILTERS, view: { status: 'ready' } } as unknown as CallsList
    // `items` stays empty in every row, while `older` goes in as the loaded calls, which decide
    // the reason.
    const shared = {
      ...{ list, items: [], onOpenCall: nothing },
      shown: { workspace: 'w', tab: 'my', filters: NO_FILTERS, page, read: 1 },
      loadOn: { more: { items: older, hasMore, status: 'idle', loadMore: nothing }, paused: false, resetKey: '' },
    } as const
    render(
      <>
        <TabContent {...shared} layout="list" onManageTags={nothing} />
        <ClientRecordings {...shared} />
      </>,
    )
    // Two, because each of the two components draws its own button.
    expect(screen.queryAllByRole('button', { name: 'Load more calls' })).toHaveLength(hasMore ? 2 : 0)
    expect(screen.queryAllByText(reasons)).toHaveLength(hasMore ? 0 : 2)
  },
)
