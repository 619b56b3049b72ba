import type { LazyComponent } from '../shared/layout/lazy-component'

export type ShareTarget =
  | { readonly kind: 'folder'; readonly folderId: string }
  | { readonly kind: 'document'; readonly slug: string; readonly documentId: string }

export type WebShareDialogProps = {
  readonly target: ShareTarget
  readonly name: string
  readonly workspaceId: string
  readonly onClose: () => void
  readonly onNeedsNewer: () => void
}

export type WebSearchAnswerProps = {
  readonly query: string
  readonly onOpenDocument: (slug: string) => void
  readonly onNeedsNewer: () => void
}

/** The web parts that the library embeds, each a `lazyComponent`. Without its part, a control isn't shown at all. */
export const CORTEX_WEB_PARTS: {
  readonly WebSearchAnswer?: LazyComponent<WebSearchAnswerProps>
  readonly WebShareDialog?: LazyComponent<WebShareDialogProps>
} = {}
