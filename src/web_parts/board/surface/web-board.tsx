import type { ReactNode } from 'react'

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

// Not built yet.
function Door({ fallback }: WebBoardProps) {
  return fallback
}

export { Door as webBoard }
