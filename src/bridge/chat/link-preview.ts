/** How long main keeps a preview that has no title before it asks the server again. */
export const LINK_TITLE_RETRY_MS = 60_000

export type LinkPreview = {
  readonly title: string | null
  /** A data URL. */
  readonly icon: string | null
}
