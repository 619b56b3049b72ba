import type { ReactNode } from 'react'
import { DesktopFixedCardBoard } from '../overview/desktop-fixed-card-board'
import { DesktopBoard } from './desktop-board'
import { DesktopPromoTrackerBoard } from './promo-tracker/desktop-promo-tracker-board'

/** A dashboard page as the platform drew it. Each kind's view reads its own draw. */
export type BoardContent =
  | { readonly kind: 'layout'; readonly draw: unknown; readonly dashboardId: string }
  | { readonly kind: 'fixed_cards' | 'promo_tracker'; readonly draw: unknown }

export type WebBoardProps = {
  readonly content: BoardContent
  /** Fences the board's query cache. Never empty. */
  readonly workspaceId: string
  /** Shown in place of a draw that can't be read. */
  readonly fallback: ReactNode
}

function Door({ content, workspaceId, fallback }: WebBoardProps) {
  switch (content.kind) {
    case 'layout':
      return <DesktopBoard {...content} workspaceId={workspaceId} fallback={fallback} />
    case 'fixed_cards':
      return <DesktopFixedCardBoard draw={content.draw} workspaceId={workspaceId} fallback={fallback} />
    case 'promo_tracker':
      return <DesktopPromoTrackerBoard draw={content.draw} fallback={fallback} />
  }
}

export { Door as webBoard }
