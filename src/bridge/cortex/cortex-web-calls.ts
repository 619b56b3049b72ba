// The requests of the knowledge base's web parts, as they cross the bridge. Every `body` is JSON text.

/** In one request. */
export const CORTEX_SLIDE_PICTURES_MAX = 10
/**
 * Dots, slashes and the empty string don't match. Without the g flag the pattern keeps no position
 * between calls, so it can be shared.
 */
export const SLIDE_ID_PATTERN = /^[\w-]{1,128}$/
export const SHEET_TAB_MAX = 1_000

/**
 * `what` decides which other fields exist: `tab` comes only with "export-sheet" and `slideIds`
 * only with "slide-pictures", so narrow on it before reading them.
 */
export type ViewerCall = { readonly slug: string } & (
  | { readonly what: 'source' | 'source-url' | 'export-pdf' | 'slides' }
  | { readonly what: 'export-sheet'; readonly tab: number | null }
  | { readonly what: 'slide-pictures'; readonly slideIds: readonly string[] }
)

/** A `WebAnswer` with bytes. */
export type ViewerAnswer =
  | {
      /**
       * Only this kind has a status and a body, so `kind` must be checked first.
       */
      readonly kind: 'answer'
      readonly status: number
      readonly contentType: string | null
      readonly documentId: string | null
      readonly body: Uint8Array<ArrayBuffer>
    }
  | { readonly kind: 'unreachable' }
  | { readonly kind: 'needs-newer' }

/**
 * The list serves twice: as values at run time, and as the source of the `route` type in PaneCall.
 * A route added here is allowed there at once.
 */
export const PANE_ROUTES = [
  'memory',
  'memory-fact',
  'brand-kit',
  'brand-kit-preferences',
  'brand-kit-preference-remove',
  'brand-kit-preference-confirm',
  'brand-kit-preference-confirm-color',
  'brand-kit-preference-dismiss',
  'brand-kit-facts',
  'brand-kit-generate',
  'brand-kit-sources',
  'brand-kit-source-upload-url',
  'brand-kit-source-link',
  'brand-kit-source',
  'brand-kit-logo-variant',
  'brand-kit-deck-color-choice',
  'undo-document-filing',
] as const
export const PANE_METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'] as const

/**
 * The type lets any route go with any method, and with or without an `id`; which pairs make sense
 * has to be decided where the call is received.
 */
export type PaneCall = {
  readonly route: (typeof PANE_ROUTES)[number]
  readonly method: (typeof PANE_METHODS)[number]
  readonly id: string | null
  readonly body: string | null
}

export const BRAND_KIT_BUCKET = 'brand-kit'

export type BrandKitUpload = {
  readonly bucket: string
  readonly storagePath: string
  readonly token: string
  readonly mimeType: string
  readonly bytes: Uint8Array<ArrayBuffer>
}

export const WIDGET_ACTIONS = [
  'list',
  'create',
  'agent-runs',
  'from-agent-run',
  'generate',
  'refresh',
  'state',
  'save',
  'remove',
] as const

/**
 * `widgetId` and `body` can't be left out: a call without them says null.
 */
export type WidgetCall = {
  readonly slug: string
  readonly action: (typeof WIDGET_ACTIONS)[number]
  readonly widgetId: string | null
  readonly body: string | null
}

/** GET and PUT are about the sharing record, POST adds people, and DELETE removes `person`. */
export type SharingCall = {
  /**
   * There is no tag to switch on; whether `slug` or `folderId` is present tells a document from a
   * folder.
   */
  readonly target: { readonly slug: string } | { readonly folderId: string }
  readonly method: 'GET' | 'PUT' | 'POST' | 'DELETE'
  readonly person: string | null
  readonly body: string | null
}

export type MirrorSyncCall = { readonly slug: string; readonly body: string | null }
