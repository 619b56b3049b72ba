/*
 * Draws one tab of the library from two sources that can differ for a while: `list` is the query
 * as asked now, and `shown` is the page that landed last. The chips follow the query, and the
 * calls follow the page, so old calls stay visible in a pending region while new ones load. A
 * failed read replaces the calls with a retry. An empty list gives its reason only once no further
 * page is left.
 */
import { useMemo } from 'react'
import type { CallListItem } from '../../../bridge/calls/call-list'
import { useLocalToday } from '../../shared/dates/local-day'
import { TaggingContext } from '../tags/call-tag-cell'
import { CALLS_COPY } from './calls-copy'
import { CallsEmptyState, emptyKind, Failed, PendingRegion } from './calls-states'
import { CallsComingUp } from './column/calls-coming-up'
import { CallsFilterChips } from './filters/calls-filter-chips'
import { CALLS_FILTER_OPEN_ID } from './filters/calls-filter-control'
import { hasActiveFilter } from './filters/calls-filters'
import { groupCallsByDay } from './list/call-groups'
import { CallsGrid } from './list/calls-grid'
import { CallsListView } from './list/calls-list-view'
import type { LoadOn } from './list/use-calls-virtual'
import type { ShownPage } from './reads/create-first-page-reader'
import type { CallsList } from './reads/use-calls-list'
import type { CallsLayout } from './view-toggle'

type TabContentProps = {
  list: CallsList
  /**
   * It may answer an earlier query than `list` holds.
   */
  shown: ShownPage
  /**
   * The calls to draw. `loadOn.more.items` holds the loaded ones, and comparing the two counts
   * helps to choose the empty state.
   */
  items: readonly CallListItem[]
  loadOn: LoadOn
  layout: CallsLayout
  onOpenCall: (callId: string) => void
  onManageTags: () => void
}

/** The person's calls or the team's, with their toolbar and states. */
export function TabContent({ list, shown, items, loadOn, layout, onOpenCall, onManageTags }: TabContentProps) {
  const { page } = shown
  const { result } = page
  const today = useLocalToday()
  const hasNextPage = loadOn.more.hasMore
  // The platform may hide all calls of a page, and have more on the next one.
  const empty = hasNextPage ? null : emptyKind(page, items.length, loadOn.more.items.length)
  // Memoized because the groups depend on this object: a fresh one on each render would rebuild
  // them every time.
  const pageFacts = useMemo(() => ({ monthCounts: result.monthCounts, hasNextPage }), [result.monthCounts, hasNextPage])
  // New groups would make the list work out the offsets of all its rows again.
  const groups = useMemo(() => groupCallsByDay(items, today, pageFacts), [items, today, pageFacts])
  // The recorder column follows the tab of the page, not of the query, so it doesn't change before
  // the calls do.
  const calls = {
    groups,
    showRecorder: page.tab === 'team',
    onOpenCall,
    loadOn,
  }
  // Without tag options this is undefined, and the context gets null.
  const tagging = result.tagOptions && {
    tagOptions: result.tagOptions.map((tag) => ({ ...tag, defaultKind: null })),
    listKey: JSON.stringify([list.tab, list.filters]),
    onTagSaved: list.refreshAfterChange,
    onManageTags,
  }
  // Focus moves first, while the filter control can still take it over from the button.
  const clearFilters = () => {
    document.getElementById(CALLS_FILTER_OPEN_ID)?.focus() // The pressed button is about to unmount.
    list.clearFilters()
  }
  // The landed text gets the total count while more pages remain, and the number of drawn calls
  // once all are loaded.
  return (
    <>
      <CallsFilterChips filters={list.filters} source={result} onChange={list.setFilters} />
      {page.recorderEnabled && !hasActiveFilter(list.filters) && <CallsComingUp calls={page.comingUp} />}
      {list.view.status === 'failed' ? (
        <Failed onRetry={list.retry} />
      ) : (
        <PendingRegion
          pending={list.view.status === 'loading'}
          landed={CALLS_COPY.landed(loadOn.more.hasMore ? result.totalCount : items.length)}
        >
          {empty ? (
            <div className="pt-6">
              <CallsEmptyState kind={empty} onClearFilters={clearFilters} />
            </div>
          ) : layout === 'list' ? (
            <TaggingContext value={tagging ?? null}>
              <CallsListView {...calls} />
            </TaggingContext>
          ) : (
            <CallsGrid {...calls} />
          )}
        </PendingRegion>
      )}
    </>
  )
}
