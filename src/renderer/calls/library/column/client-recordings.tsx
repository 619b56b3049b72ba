/*
 * Shows the calls of one client as a single grid under a heading with their total. The status of
 * `list` chooses between the failure, the pending look and the settled one, while `shown` and
 * `items` supply the content, which can still be the previous calls during a load.
 */
import { useMemo } from 'react'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { CallsMockIcon } from '../../../shared/icons/calls-mock-icon'
import { EmptyState } from '../../../shared/states/empty-state'
import { CALLS_COPY } from '../calls-copy'
import { Failed, PendingRegion } from '../calls-states'
import { CallsGrid } from '../list/calls-grid'
import type { LoadOn } from '../list/use-calls-virtual'
import type { ShownPage } from '../reads/create-first-page-reader'
import type { CallsList } from '../reads/use-calls-list'

const HEADING_ID = 'calls-client-recordings'

type ClientRecordingsProps = {
  list: CallsList
  shown: ShownPage
  items: readonly CallListItem[]
  loadOn: LoadOn
  onOpenCall: (callId: string) => void
}

/** All calls with one client, ungrouped. */
export function ClientRecordings({ list, shown, items, loadOn, onOpenCall }: ClientRecordingsProps) {
  const { totalCount } = shown.page.result
  const isPending = list.view.status === 'loading'
  // The grid takes groups, so all items go into one with an empty label. The memo keeps the same
  // array until `items` changes, so other renders don't hand the grid new groups.
  const groups = useMemo(() => [{ key: 'all', label: '', items }], [items])
  // Stands below useMemo, because a hook must not be skipped in some renders.
  if (list.view.status === 'failed') return <Failed onRetry={list.retry} />
  // The empty state needs both an empty list and nothing more to load. With no items but hasMore
  // true, the grid is mounted instead and still receives loadOn.
  return (
    <section aria-labelledby={HEADING_ID} className="px-4 sm:px-8">
      <h2 id={HEADING_ID} className="flex items-baseline gap-2 pb-4 type-heading">
        {CALLS_COPY.tabRecordings}
        {/* Until the client's calls have loaded, the previous calls and their count are still shown. */}
        {!isPending && <span className="text-muted tabular-nums type-caption">{totalCount}</span>}
      </h2>
      <PendingRegion pending={isPending} landed={CALLS_COPY.landed(totalCount)}>
        {items.length === 0 && !loadOn.more.hasMore ? (
          <EmptyState framed icon={<CallsMockIcon name="video" />} title={CALLS_COPY.noClientRecordings} />
        ) : (
          <CallsGrid
            groups={groups}
            showRecorder={false}
            onOpenCall={onOpenCall}
            loadOn={loadOn}
            labelledBy={HEADING_ID}
          />
        )}
      </PendingRegion>
    </section>
  )
}
