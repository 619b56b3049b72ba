import type { OverviewCard, OverviewData } from './overview-read'

/** Whose cards they are. */
export type OverviewPlace =
  | { readonly kind: 'space'; readonly spaceId: string }
  | { readonly kind: 'folder'; readonly spaceId: string; readonly folderId: string }

export type OverviewCanvasProps = {
  readonly scope: OverviewPlace
  readonly initialCards: readonly OverviewCard[]
  readonly data: OverviewData
  readonly canCreateList: boolean
  /** New lists go into this folder. */
  readonly createListFolderId?: string
  readonly createListFolderName?: string
}

// Not built yet.
export function OverviewCanvas(_props: OverviewCanvasProps) {
  return null
}
