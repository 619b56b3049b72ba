/*
 * Draws the content of the home view from the state of the list: a skeleton while it loads, a
 * message or the workspace choice when there is nothing to list, and otherwise a grid of cards.
 * One switch on the status picks the branch. Nothing here holds state: a card reports its id, and
 * the page decides what to open. Skeleton and cards share their grid and band classes, so a change
 * to either constant moves both.
 */
import type { ReactNode } from 'react'
import type { DashboardSummary } from '../../bridge/dashboards/dashboards'
import type { BlockedReason } from '../shared/reads/refused-area'
import type { Loading } from '../shared/reads/use-read'
import { Bone, SkeletonStatus } from '../shared/states/skeleton'
import { BoardIcon, SharedBoardIcon } from './dashboard-icons'
import { DASHBOARDS_COPY } from './dashboards-copy'
import { dayLabel } from './day-label'
import { BoardFailed, BoardMessage, OpenOnWebLink } from './messages'
import type { DashboardsState } from './use-dashboards'

/**
 * The @ sizes are widths of the nearest container, which is the scrolling box that the page puts
 * around this body. The number of columns therefore follows the room the view has, not the width
 * of the window.
 */
const GRID = 'grid grid-cols-1 gap-4 @md:grid-cols-2 @3xl:grid-cols-3 @6xl:grid-cols-4'
const BAND = 'grid h-24 place-items-center rounded-t-card bg-subtle'
/**
 * The length sets how many skeleton cards there are, here six, and each entry is the width of one
 * card's title bone.
 */
const SKELETON_CARDS = ['w-28', 'w-36', 'w-24', 'w-32', 'w-28', 'w-20']

/**
 * Typed as a full record, so a new reason fails the type check until it has a text here.
 */
const BLOCKED: Readonly<Record<BlockedReason, string>> = {
  'not-configured': DASHBOARDS_COPY.notConfigured,
  'not-provisioned': DASHBOARDS_COPY.notProvisioned,
  'no-access': DASHBOARDS_COPY.noAccess,
  'signed-out': DASHBOARDS_COPY.failed, // The sign-in screen takes over a moment later.
}

type HomeBodyProps = {
  readonly state: DashboardsState | Loading
  readonly onRetry: () => void
  readonly onOpen: (dashboardId: string) => void
  /** Lets the person choose a workspace. */
  readonly workspace: ReactNode
}

/** The dashboards as cards, or why there are none. */
export function HomeBody({ state, onRetry, onOpen, workspace }: HomeBodyProps) {
  switch (state.status) {
    case 'loading':
      return <HomeSkeleton />
    case 'failed':
      return <BoardFailed title={DASHBOARDS_COPY.failed} onRetry={onRetry} />
    case 'blocked':
      return <BoardMessage title={BLOCKED[state.reason]} />
    case 'needs-workspace':
      // The page owns the workspace switch and hands in the finished choice, so this component
      // needs to know nothing of switching.
      return workspace
    case 'not-available':
      return (
        <BoardMessage title={DASHBOARDS_COPY.notAvailableTitle} text={DASHBOARDS_COPY.notAvailableText}>
          <OpenOnWebLink href={state.webLink} label={DASHBOARDS_COPY.openVemra} />
        </BoardMessage>
      )
    case 'ready':
      // An empty list is a read that worked, so it offers the way to the web app and no retry.
      if (state.dashboards.length === 0) {
        return (
          <BoardMessage title={DASHBOARDS_COPY.emptyTitle} text={DASHBOARDS_COPY.emptyText}>
            <OpenOnWebLink href={state.webLink} label={DASHBOARDS_COPY.openVemra} />
          </BoardMessage>
        )
      }
      // Each list item is a grid as well, which stretches its button to the full height of the
      // row, so cards side by side end level.
      return (
        <ul className={GRID}>
          {state.dashboards.map((dashboard) => (
            <li key={dashboard.id} className="grid">
              <BoardCard dashboard={dashboard} onOpen={onOpen} />
            </li>
          ))}
        </ul>
      )
  }
}

type BoardCardProps = { readonly dashboard: DashboardSummary; readonly onOpen: (dashboardId: string) => void }

function BoardCard({ dashboard: { id, name, sharedByName, updatedAt }, onOpen }: BoardCardProps) {
  // Decides both the icon and the caption. A shared card names the person who shared it, and an
  // own card gives the day of its last update instead.
  const isShared = sharedByName !== null
  return (
    <button
      type="button"
      onClick={() => onOpen(id)}
      className="group grid grid-cols-1 content-start rounded-card border border-border bg-surface text-start transition-colors duration-80 hover:border-edge"
    >
      <span className={`${BAND} text-muted group-hover:text-secondary`}>
        {isShared ? <SharedBoardIcon size={22} /> : <BoardIcon size={22} />}
      </span>
      <span className="grid grid-cols-1 gap-0.5 px-4 py-3">
        <span dir="auto" data-tip-cut className="truncate text-left type-strong group-hover:underline">
          {name}
        </span>
        <span data-tip-cut className="truncate text-secondary type-caption">
          {isShared ? DASHBOARDS_COPY.sharedBy(sharedByName) : DASHBOARDS_COPY.updated(dayLabel(updatedAt))}
        </span>
      </span>
    </button>
  )
}

function HomeSkeleton() {
  return (
    <>
      <SkeletonStatus>{DASHBOARDS_COPY.loading}</SkeletonStatus>
      <div className={GRID}>
        {SKELETON_CARDS.map((width, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the bones never change.
          <div key={index} className="rounded-card border border-border">
            <div className={BAND} />
            <div className="grid gap-2 px-4 py-3.5">
              <Bone className={`h-3.5 ${width}`} />
              <Bone className="h-3 w-24" />
            </div>
          </div>
        ))}
      </div>
    </>
  )
}
