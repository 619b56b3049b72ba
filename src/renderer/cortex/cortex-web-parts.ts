/*
 * Declares the parts that the knowledge base takes from the web code, with the props that each is
 * given. Every entry wraps a dynamic import that picks one named component out of its module, so
 * importing this list doesn't load the parts themselves. A part gets its data and callbacks
 * through these props alone, which makes the types here the agreement between both sides.
 */
import type { ReactNode } from 'react'
import type { CortexDocument, DocumentWithReader } from '../../bridge/cortex/cortex-document'
import { lazyComponent } from '../shared/layout/lazy-component'

/**
 * `kind` decides which id there is: a folder has only its own, while a document needs both slug
 * and document id.
 */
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

/**
 * Gets no workspace id, unlike the share dialog, the viewer and the editor. Documents are handed
 * back by slug for the host to open.
 */
export type WebSearchAnswerProps = {
  readonly query: string
  readonly onOpenDocument: (slug: string) => void
  readonly onNeedsNewer: () => void
}

export type WebWidgetTextProps = { readonly document: DocumentWithReader; readonly workspaceId: string }

/**
 * Takes everything the widget text takes, so a change to those props reaches the viewer too.
 */
export type WebDocViewerProps = WebWidgetTextProps & {
  readonly onNeedsNewer: () => void
  readonly onDownload: () => void
}

/** The host mounts the editor only for a document with `editing`. Its `fallback` is the loading skeleton. */
export type WebDocEditorProps = {
  readonly document: CortexDocument
  readonly workspaceId: string
  readonly onPictureNeedsNewer: () => void
  readonly fallback?: ReactNode
}

/**
 * `onSynced` may be left out, so the part has to cope without it; `onNeedsNewer` may not.
 */
export type WebMirrorSyncProps = {
  readonly slug: string
  readonly canSync: boolean
  readonly onSynced?: () => void
  readonly onNeedsNewer: () => void
}

export type WebCortexPaneProps = {
  /**
   * One component serves both panes, and this value picks between them.
   */
  readonly pane: 'memory' | 'brand-kit'
  readonly canManageMemory: boolean
  readonly workspaceId: string
  readonly onNeedsNewer: () => void
}

/** The web parts that the knowledge base embeds. Each is loaded on first use. */
export const CORTEX_WEB_PARTS = {
  WebCortexPane: lazyComponent<WebCortexPaneProps>(
    async () => (await import('../../web_parts/panes/web-cortex-pane')).WebCortexPane,
  ),
  WebDocEditor: lazyComponent<WebDocEditorProps>(
    async () => (await import('../../web_parts/editor/document/web-doc-editor')).WebDocEditor,
  ),
  WebDocViewer: lazyComponent<WebDocViewerProps>(
    async () => (await import('../../web_parts/reader/web-doc-viewer')).WebDocViewer,
  ),
  WebMirrorSync: lazyComponent<WebMirrorSyncProps>(
    async () => (await import('../../web_parts/mirror-sync/web-mirror-sync')).WebMirrorSync,
  ),
  WebSearchAnswer: lazyComponent<WebSearchAnswerProps>(
    async () => (await import('../../web_parts/knowledge/search/web-search-answer')).WebSearchAnswer,
  ),
  WebShareDialog: lazyComponent<WebShareDialogProps>(
    async () => (await import('../../web_parts/knowledge/sharing/web-share-dialog')).WebShareDialog,
  ),
  WebWidgetText: lazyComponent<WebWidgetTextProps>(
    async () => (await import('../../web_parts/reader/web-widget-text')).WebWidgetText,
  ),
}
