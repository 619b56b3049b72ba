import type { ReactNode } from 'react'

type DesktopFixedCardBoardProps = {
  readonly draw: unknown
  readonly workspaceId: string
  /** Shown in place of a draw that can't be read. */
  readonly fallback: ReactNode
}

// Not built yet.
export function DesktopFixedCardBoard({ fallback }: DesktopFixedCardBoardProps) {
  return fallback
}
