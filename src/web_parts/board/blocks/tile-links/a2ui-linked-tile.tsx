import type { ReactNode } from 'react'

type A2uiLinkedTileProps = { readonly tileId: string; readonly title: string; readonly children: ReactNode }

/** A figure with the tick box that shows its chart. */
// Not built yet.
export function A2uiLinkedTile({ children }: A2uiLinkedTileProps) {
  return children
}
