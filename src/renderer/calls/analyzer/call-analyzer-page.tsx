/*
 * Shows one dashboard and holds the filters that decide what is read for it. The filters go into
 * useCallAnalyzerDashboard, and the state that comes back picks what is drawn: a skeleton, a
 * failure with a retry, an empty state or the dashboard itself. A ready dashboard is a standup
 * week or a board, and both send new filters up through setFilters, which leads to the next read.
 * The heading and the scroll container stay mounted in every state.
 */
import { type Ref, useLayoutEffect, useRef, useState } from 'react'
import type { AnalyzerDashboard, AnalyzerFilters } from '../../../bridge/calls/call-analyzer'
import { ScreenHeader } from '../../shared/controls/screen-header'
import { cx } from '../../shared/cx'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { useKeptScroll } from '../library/list/use-kept-scroll'
import { CallAnalyzerCalls } from './call-analyzer-calls'
import { CALL_ANALYZER_COPY as COPY } from './call-analyzer-copy'
import { CallAnalyzerFilterBar } from './call-analyzer-filter-bar'
import { CallAnalyzerStandup } from './call-analyzer-standup'
import { FigureTiles, TILES_CLASS } from './figure-tiles'
import { TrendCard } from './trend-card'
import { useCallAnalyzerDashboard } from './use-call-analyzer-dashboard'

type CallAnalyzerPageProps = {
  readonly rootRef?: Ref<HTMLDivElement>
  readonly viewId: string
  /** Shown until the dashboard has been read. */
  readonly name: string
  /** A call's page covers it. It keeps its filters and its scroll position. */
  readonly hidden: boolean
  /** Incremented whenever a call has changed. */
  readonly callChanges: number
  readonly onOpenCall: (callId: string) => void
}

/** One view of the call analyzer, as a page of the calls area. Give it the view's id as its key. */
export function CallAnalyzerPage({ rootRef, viewId, name, hidden, callChanges, onOpenCall }: CallAnalyzerPageProps) {
  // Kept above the dashboard's body, so a failed read that removes the filter bar doesn't lose
  // them and the retry asks for the same thing. Without the view's id as key they would carry over
  // to the next view.
  const [filters, setFilters] = useState<AnalyzerFilters>({})
  const { state, retry } = useCallAnalyzerDashboard(viewId, filters, callChanges)
  // Null again after a failed read, so the title then goes back from the dashboard's name to the
  // name prop.
  const dashboard = state.status === 'ready' ? state.dashboard : null
  const scrollRef = useKeptScroll(hidden)
  const headingRef = useRef<HTMLHeadingElement>(null)

  // A failed read takes the focused filter away, and a retry its own button.
  useLayoutEffect(() => {
    // A ready state never moves the focus, so a new answer leaves it in the filter that asked for
    // it. The layout effect runs once the old controls have left the DOM, but before the browser
    // paints.
    if (state.status !== 'ready' && keyboardStillIn()) headingRef.current?.focus()
  }, [state.status])

  // While a new read is pending, the old dashboard stays mounted and is only dimmed, so the filter
  // in use keeps its focus and the search its text.
  return (
    <div ref={rootRef} hidden={hidden} className="flex min-h-0 flex-1 flex-col">
      <ScreenHeader title={dashboard?.view.name ?? name} headingRef={headingRef} />
      <div
        ref={scrollRef}
        className="@container relative min-h-0 flex-1 overflow-y-auto px-4 pb-8 [scrollbar-gutter:stable] sm:px-8"
      >
        {state.status === 'loading' && <DashboardSkeleton />}
        {state.status === 'failed' && <FailedState onRetry={retry}>{COPY.pageFailed}</FailedState>}
        {(state.status === 'not-found' || state.status === 'scorecard-gone') && (
          <EmptyState
            icon={<CallIcon name="layoutGrid" />}
            title={state.status === 'not-found' ? COPY.pageNotFound : COPY.pageScorecardGone}
          />
        )}
        {state.status === 'ready' && (
          <>
            <p className="pb-4 text-secondary wrap-anywhere">{COPY.scoredWith(state.dashboard.scorecard.name)}</p>
            <div
              aria-busy={state.pending}
              className={cx('grid grid-cols-1 gap-4 transition-opacity duration-150', state.pending && 'opacity-60')}
            >
              <DashboardBody dashboard={state.dashboard} onFilters={setFilters} {...{ filters, onOpenCall }} />
            </div>
          </>
        )}
      </div>
    </div>
  )
}

type DashboardBodyProps = {
  readonly dashboard: AnalyzerDashboard
  readonly filters: AnalyzerFilters
  /**
   * Replaces the whole object, so a caller that changes one key has to spread the others, as the
   * week does.
   */
  readonly onFilters: (filters: AnalyzerFilters) => void
  readonly onOpenCall: (callId: string) => void
}

function DashboardBody({ dashboard: { board, standup }, filters, onFilters, onOpenCall }: DashboardBodyProps) {
  // Tested first, so a standup wins if a board is there as well.
  if (standup) {
    return (
      <CallAnalyzerStandup week={standup} onWeek={(week) => onFilters({ ...filters, week })} onOpenCall={onOpenCall} />
    )
  }
  if (!board) return null
  // The controls show the local filters at once, while the count and the empty text use the values
  // that came with the calls. During a pending read the table therefore still describes its own
  // rows. A null typeFilterLead hides both the type filter and the type column.
  return (
    <>
      <CallAnalyzerFilterBar
        filters={filters}
        options={board.filterOptions}
        typeLead={board.typeFilterLead}
        onChange={onFilters}
      />
      <FigureTiles tiles={board.tiles} />
      {board.trend && <TrendCard trend={board.trend} />}
      <CallAnalyzerCalls
        calls={board.calls}
        total={board.totalCalls}
        filtered={board.filtersActive}
        showType={board.typeFilterLead !== null}
        onOpenCall={onOpenCall}
      />
    </>
  )
}

/**
 * Follows the order of a board: a line of text, the filters, the tiles, the trend. The strings in
 * the list serve only as React keys.
 */
function DashboardSkeleton() {
  return (
    <div className="grid gap-4 pt-1">
      <SkeletonStatus>{COPY.pageLoading}</SkeletonStatus>
      <Bone className="h-4 w-56" />
      <Bone className="h-8 w-2/3" />
      <div className={TILES_CLASS}>
        {['first', 'second', 'third', 'fourth'].map((tile) => (
          <Bone key={tile} className="h-24" />
        ))}
      </div>
      <Bone className="h-40" />
    </div>
  )
}
