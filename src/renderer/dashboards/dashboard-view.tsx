/*
 * Shows one open dashboard: header, page tabs, the chosen page and notes about failures.
 * `useDashboard` reads the page that `pageId` names, and its state decides what the header offers
 * and what `PageContent` draws. A ready page is drawn as a board where it has one, else as rows of
 * widgets, else as a message. Some state is set during render, which React answers by rendering
 * again at once, so each such place needs a condition that is false the next time.
 */
import { type ReactNode, useState } from 'react'
import type { DashboardDetail, DashboardSummary } from '../../bridge/dashboards/dashboards'
import { errorName } from '../../bridge/error-name'
import type { BoardContent } from '../../web_parts/board/surface/web-board'
import { Button } from '../shared/controls/button'
import { HeaderLabel, ScreenHeader } from '../shared/controls/screen-header'
import { passFocusOn } from '../shared/focus/pass-focus-on'
import { restoreFocus } from '../shared/focus/restore-focus'
import { ErrorBoundary } from '../shared/layout/error-boundary'
import type { Loading } from '../shared/reads/use-read'
import { PageNotes } from '../shared/states/page-notes'
import { RefreshFailedNote } from '../shared/states/refresh-failed-note'
import { Bone, SkeletonStatus } from '../shared/states/skeleton'
import { useReloadOnWebRequest } from '../shared/web/web-signals'
import { ExternalIcon, ShareIcon } from './dashboard-icons'
import { DashboardRows } from './dashboard-rows'
import { DASHBOARDS_COPY } from './dashboards-copy'
import { LoadedBoard } from './loaded-board'
import { BoardFailed, BoardMessage, OpenOnWebLink } from './messages'
import { PageTabs } from './page-tabs'
import { type DashboardState, useDashboard } from './use-dashboard'

/**
 * The widths double as React keys, so no two may be the same.
 */
const SKELETON_TILES = ['w-16', 'w-24', 'w-20', 'w-28']

type DashboardViewProps = {
  readonly summary: DashboardSummary
  readonly menu: ReactNode
  /** Why the web app can't be opened. */
  readonly webOff: string | null
  /** The area's message about the last attempt to open the web app. */
  readonly webFailed: ReactNode
  readonly onShare: () => void
}

/** One open dashboard. The area mounts it anew for each. */
export function DashboardView({ summary, menu, webOff, webFailed, onShare }: DashboardViewProps) {
  // Null asks for the first page, without knowing its id.
  const [pageId, setPageId] = useState<string | null>(null)
  const { state, refreshFailed, retry } = useDashboard(summary.id, pageId)
  useReloadOnWebRequest(retry)
  // Keeps the tabs in place while another page loads, when `state` has no detail to take them
  // from.
  const [lastPages, setLastPages] = useState<DashboardDetail['pages']>([])
  // Compared by identity: the array must stay the same object between renders of one answer, or
  // this would never settle.
  if (state.status === 'ready' && state.detail.pages !== lastPages) setLastPages(state.detail.pages)
  // For a chosen page this isn't final. The reset below renders again with null first, so the
  // screen for a missing dashboard is drawn only once no page is chosen.
  const isGone = state.status === 'not-found'
  // A page can be deleted alone. Whether the dashboard is gone too, its first page tells.
  if (isGone && pageId !== null) setPageId(null)

  return (
    <>
      <ScreenHeader title={useLatestName(summary, state)} oneLine headingRef={focusIfLost}>
        {!isGone && menu}
        {!isGone && summary.sharedByName === null && (
          <Button
            variant="secondary"
            size="bar"
            className="relative"
            data-tip={DASHBOARDS_COPY.opensWeb}
            disabledReason={webOff}
            onClick={onShare}
          >
            <ShareIcon />
            <HeaderLabel>{DASHBOARDS_COPY.share}</HeaderLabel>
            <span className="@max-lg/header:hidden">
              <ExternalIcon />
            </span>
            <span className="sr-only">, {DASHBOARDS_COPY.opensWeb}</span>
          </Button>
        )}
        {state.status === 'ready' && <OpenOnWebLink href={state.webLink} />}
      </ScreenHeader>
      <div className="@container min-h-0 flex-1 overflow-y-auto [scrollbar-gutter:stable]">
        <div className="grid grid-cols-1 gap-4 px-(--page-margin) pb-8 [--page-margin:1rem] sm:[--page-margin:2rem]">
          {!isGone && lastPages.length > 1 && (
            <PageTabs
              pages={lastPages}
              currentId={state.status === 'ready' ? state.detail.pageId : pageId}
              onChoose={setPageId}
            />
          )}
          <PageContent state={state} onRetry={retry} />
        </div>
      </div>
      <PageNotes>
        {webFailed}
        {refreshFailed && (
          <div ref={passFocusOn}>
            <RefreshFailedNote text={DASHBOARDS_COPY.boardRefreshFailed} onRetry={retry} />
          </div>
        )}
      </PageNotes>
    </>
  )
}

/** What was pressed may have gone, such as the card of a dashboard, and the focus with it. */
export function focusIfLost(heading: HTMLElement | null) {
  // React calls a function ref with null when the element goes. Declared at module level, the
  // function stays the same between renders, so a new render gives React no reason to call it
  // again and move the focus.
  if (heading) restoreFocus(() => heading)
}

/**
 * The list's name, which has the person's own renames, until a page that was asked for later brings another one. A page
 * that was kept from before has an older name.
 */
function useLatestName({ name: listed }: DashboardSummary, state: DashboardState | Loading): string {
  // `listed` is the list's name as last seen, `name` the one to show, and `since` the moment from
  // which it holds. `since` is compared with `askedAt`, so both must come from the same clock.
  const [latest, setLatest] = useState(() => ({ listed, name: listed, since: performance.now() }))
  // A new name in the list wins at once. Renamed to 'Offers' at 500, a page asked for at 300 can't
  // bring 'Promotions' back, but one asked for at 800 may bring 'Deals'.
  if (listed !== latest.listed) {
    setLatest({ listed, name: listed, since: performance.now() })
    return listed
  }
  if (state.status !== 'ready' || state.askedAt <= latest.since) return latest.name
  const { name } = state.detail.dashboard
  // Taking `askedAt` as the new `since` makes the check above true on the next render, which ends
  // the updates, and shuts out pages asked for earlier.
  setLatest({ listed, name, since: state.askedAt })
  return name
}

function PageContent({ state, onRetry }: { state: DashboardState | Loading; onRetry: () => void }) {
  switch (state.status) {
    case 'loading':
      return <BoardSkeleton />
    case 'failed':
      // A failed read can be tried again from here, while a missing dashboard gets a message
      // without a button.
      return <BoardFailed title={DASHBOARDS_COPY.boardFailed} onRetry={onRetry} />
    case 'not-found':
      return <BoardMessage title={DASHBOARDS_COPY.boardNotFound} />
    case 'ready':
      return <ReadyPage {...state} />
  }
}

type ReadyPageProps = Pick<Extract<DashboardState, { status: 'ready' }>, 'detail' | 'webLink' | 'workspaceId'>

/**
 * Picks the best that can be shown. 'web_only' comes first, whatever else the detail holds.
 * Without board content the rows are drawn, or the message for an empty board. With it the board
 * is drawn, and if that proves unreadable, the rows stand in for a 'layout' only; the other kinds
 * get the message for the web.
 */
function ReadyPage({ detail, webLink, workspaceId }: ReadyPageProps) {
  const webOnly = (
    <BoardMessage title={DASHBOARDS_COPY.webOnlyTitle} text={DASHBOARDS_COPY.webOnlyText}>
      <OpenOnWebLink href={webLink} />
    </BoardMessage>
  )
  if (detail.kind === 'web_only') return <Fallback>{webOnly}</Fallback>
  // False when there are no rows, so that `||` below moves on to the next choice.
  const ownRows = detail.rows.length > 0 && <DashboardRows rows={detail.rows} webLink={webLink} />
  const content = boardContentOf(detail)
  if (!content) return ownRows || <BoardMessage title={DASHBOARDS_COPY.boardEmpty} />
  // The key gives each page its own boundary. Without it, the error of one page would stay on
  // screen after a change to another.
  return (
    <ErrorBoundary
      key={detail.pageId}
      onError={(error) => console.error('dashboards.board_failed', { error: errorName(error) })}
      fallback={(retry) => <BoardFailed title={DASHBOARDS_COPY.boardFailed} onRetry={retry} />}
    >
      <LoadedBoard
        content={content}
        workspaceId={workspaceId}
        unreadable={<Fallback>{(content.kind === 'layout' && ownRows) || webOnly}</Fallback>}
        fallback={<BoardSkeleton />}
      />
    </ErrorBoundary>
  )
}

/** Null for a page of plain rows. */
function boardContentOf({ kind, dashboard, draw, fixedCards, promoTracker }: DashboardDetail): BoardContent | null {
  // A kind whose own data is missing falls through to the last line: 'fixed_cards' with
  // `fixedCards` null is drawn as a 'layout' if `draw` is there, and otherwise counts as a page of
  // plain rows.
  if (kind === 'fixed_cards' && fixedCards) return { kind, draw: fixedCards }
  if (kind === 'promo_tracker' && promoTracker) return { kind, draw: promoTracker }
  return draw && { kind: 'layout', draw, dashboardId: dashboard.id }
}

/** What stands in place of a board that the app can't draw. The journeys find it by its attribute. */
const Fallback = ({ children }: { children: ReactNode }) => (
  <div data-board-fallback className="contents">
    {children}
  </div>
)

/**
 * The bones are hidden from screen readers, which get the status text instead.
 */
function BoardSkeleton() {
  return (
    <>
      <SkeletonStatus>{DASHBOARDS_COPY.boardLoading}</SkeletonStatus>
      <div aria-hidden className="grid grid-cols-2 gap-4 @4xl:grid-cols-4">
        {SKELETON_TILES.map((width) => (
          <div key={width} className="grid gap-3 rounded-card border border-border p-4">
            <Bone className={`h-3 ${width}`} />
            <Bone className="h-6 w-20" />
          </div>
        ))}
        <div className="col-span-full grid gap-4 rounded-card border border-border p-4">
          <Bone className="h-3.5 w-40" />
          <Bone className="h-56" />
        </div>
      </div>
    </>
  )
}
