/** The knowledge base's web requests, as the web parts' relay hands them to main. Every `body` is JSON text. */

export const CORTEX_SLIDE_PICTURES_MAX = 10
export const CORTEX_SHEET_TAB_MAX = 1_000
export const SLIDE_ID = /^[\w-]{1,128}$/
export const FACT_ID = /^[\w-]{1,128}$/

export type MirrorSyncRequest = { readonly slug: string; readonly body: string | null }

export type ShareRequest = {
  readonly target: { readonly slug: string } | { readonly folderId: string }
  readonly method: 'GET' | 'PUT' | 'POST' | 'DELETE'
  /** Whom a DELETE removes. */
  readonly person: string | null
  readonly body: string | null
}

export type ViewerRequest = { readonly slug: string } & (
  | { readonly what: 'source' | 'source-url' | 'export-pdf' | 'slides' }
  | { readonly what: 'export-sheet'; readonly tab: number | null }
  | { readonly what: 'slide-pictures'; readonly slideIds: readonly string[] }
)

/** `WebAnswer` for files. */
export type ViewerAnswer =
  | {
      readonly kind: 'answer'
      readonly status: number
      readonly contentType: string | null
      readonly documentId: string | null
      readonly body: Uint8Array
    }
  | { readonly kind: 'unreachable' }
  | { readonly kind: 'needs-newer' }

export type WidgetAction =
  'list' | 'create' | 'agent-runs' | 'from-agent-run' | 'generate' | 'refresh' | 'state' | 'save' | 'remove'

export type WidgetRequest = {
  readonly slug: string
  readonly action: WidgetAction
  readonly widgetId: string | null
  readonly body: string | null
}

export const PANE_METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'] as const

export type PaneRoute =
  | 'memory'
  | 'memory-fact'
  | 'brand-kit'
  | 'brand-kit-preferences'
  | 'brand-kit-preference-remove'
  | 'brand-kit-preference-confirm'
  | 'brand-kit-preference-confirm-color'
  | 'brand-kit-preference-dismiss'
  | 'brand-kit-facts'
  | 'brand-kit-generate'
  | 'brand-kit-sources'
  | 'brand-kit-source-upload-url'
  | 'brand-kit-source-link'
  | 'brand-kit-source'
  | 'brand-kit-logo-variant'
  | 'brand-kit-deck-color-choice'
  | 'undo-document-filing'

/** Main decides whether the route serves the method. */
export type PaneRequest = {
  /** Where the work began, for one of several requests. Without it, the chosen workspace. */
  readonly workspaceId?: string
  readonly route: PaneRoute
  readonly method: (typeof PANE_METHODS)[number]
  readonly id: string | null
  readonly body: string | null
}
