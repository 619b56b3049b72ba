/*
 * Draws the column that leads to the dashboards: home, one row for each dashboard, and a button
 * for a new one. It holds no state of its own; `openId` marks the current row and each press goes
 * to the caller. Home and the new button don't depend on `state`, so they stay while the list
 * loads, is empty or couldn't be read.
 */
import type { ReactNode, RefObject } from 'react'
import type { DashboardSummary } from '../../bridge/dashboards/dashboards'
import { heldBack } from '../shared/controls/held-back'
import { cx } from '../shared/cx'
import { passFocusOn } from '../shared/focus/pass-focus-on'
import { COLUMN_ROW_CLASS } from '../shared/layout/column-row-class'
import type { Loading } from '../shared/reads/use-read'
import { Bone, SkeletonStatus } from '../shared/states/skeleton'
import { BoardIcon, ExternalIcon, HomeIcon, PlusIcon, SharedBoardIcon } from './dashboard-icons'
import { DASHBOARDS_COPY } from './dashboards-copy'
import type { DashboardsState } from './use-dashboards'

/**
 * Used as React keys too, so each width may stand here once.
 */
const SKELETON_ROWS = ['w-28', 'w-20', 'w-32', 'w-24']

type DashboardsColumnProps = {
  readonly state: DashboardsState | Loading
  /**
   * Null means that home is open. An id that isn't in the list marks no row at all.
   */
  readonly openId: string | null
  /** The first place that the focus returns to after a dialog. */
  readonly homeRef: RefObject<HTMLButtonElement | null>
  /**
   * Why the web app can't be opened, or null when it can. It holds back the button for a new
   * dashboard.
   */
  readonly webOff: string | null
  /**
   * Called for the open dashboard only, so the other rows have no menu.
   */
  readonly menuOf: (dashboard: DashboardSummary) => ReactNode
  readonly onHome: () => void
  readonly onOpen: (dashboardId: string) => void
  readonly onNew: () => void
}

export function DashboardsColumn(props: DashboardsColumnProps) {
  const { state, openId, homeRef, webOff, menuOf, onHome, onOpen, onNew } = props
  return (
    <nav aria-label={DASHBOARDS_COPY.listLabel} className="min-h-0 flex-1 overflow-y-auto px-2 pt-1 pb-4">
      <button
        ref={homeRef}
        type="button"
        aria-current={openId === null ? 'page' : undefined}
        onClick={onHome}
        className={COLUMN_ROW_CLASS}
      >
        <HomeIcon />
        {DASHBOARDS_COPY.home}
      </button>
      {state.status === 'loading' && <ColumnSkeleton />}
      {state.status === 'ready' && state.dashboards.length > 0 && (
        <ul>
          {state.dashboards.map((dashboard) => (
            <BoardRow
              key={dashboard.id}
              dashboard={dashboard}
              isOpen={dashboard.id === openId}
              menu={dashboard.id === openId ? menuOf(dashboard) : null}
              onOpen={() => onOpen(dashboard.id)}
            />
          ))}
        </ul>
      )}
      <button
        type="button"
        data-tip={DASHBOARDS_COPY.opensWeb}
        onClick={onNew}
        {...heldBack(webOff)}
        className={cx(COLUMN_ROW_CLASS, 'aria-disabled:cursor-not-allowed aria-disabled:opacity-50')}
      >
        <PlusIcon />
        <span className="flex-1 truncate">
          {DASHBOARDS_COPY.newDashboard}
          <span className="sr-only">, {DASHBOARDS_COPY.opensWeb}</span>
        </span>
        <ExternalIcon />
      </button>
    </nav>
  )
}

type BoardRowProps = {
  readonly dashboard: DashboardSummary
  readonly isOpen: boolean
  /**
   * Must be null, not false or undefined, when there is no menu: the row tests for null to decide
   * whether to keep room at its end.
   */
  readonly menu: ReactNode
  readonly onOpen: () => void
}

/**
 * The menu stands beside the button, not in it, because HTML allows no button inside another. It
 * is laid over the row's end, and the padding there makes a long name break off before it. The
 * icon alone marks a shared dashboard for the eye, so the name of who shared it is added for
 * screen readers.
 */
function BoardRow({ dashboard: { name, sharedByName }, isOpen, menu, onOpen }: BoardRowProps) {
  return (
    <li ref={passFocusOn} className="relative flex items-center">
      <button
        type="button"
        aria-current={isOpen ? 'page' : undefined}
        onClick={onOpen}
        className={cx(COLUMN_ROW_CLASS, menu !== null && 'pe-10 any-pointer-coarse:pe-12')}
      >
        {sharedByName === null ? <BoardIcon /> : <SharedBoardIcon />}
        <span dir="auto" data-tip-cut className="min-w-0 flex-1 truncate text-left">
          {name}
        </span>
        {sharedByName !== null && <span className="sr-only">, {DASHBOARDS_COPY.sharedBy(sharedByName)}</span>}
      </button>
      <span className="absolute end-0 flex">{menu}</span>
    </li>
  )
}

/**
 * Replaces the list alone. The status text is what tells a screen reader that dashboards are
 * loading.
 */
function ColumnSkeleton() {
  return (
    <>
      <SkeletonStatus>{DASHBOARDS_COPY.loading}</SkeletonStatus>
      {SKELETON_ROWS.map((width) => (
        <div key={width} className="flex h-8 items-center gap-2 px-2">
          <Bone className="size-4" />
          <Bone className={`h-3 ${width}`} />
        </div>
      ))}
    </>
  )
}
