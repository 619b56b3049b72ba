export const CLIP_SCHEME = 'vemra-clip'
export const CLIP_TITLE_MAX = 200
export const CLIP_SOURCE_KINDS = ['screen', 'window', 'area', 'camera'] as const

const MEDIA_URL_PREFIX = `${CLIP_SCHEME}://local/`

export type ClipSourceKind = (typeof CLIP_SOURCE_KINDS)[number]

/** What pages see of a clip's record in the index. */
export type Clip = {
  readonly id: string
  readonly title: string
  readonly createdAt: string
  /** Null when it was never measured. */
  readonly durationMs: number | null
  /** Null for a file that was found in the folder. Only windows and cameras have a name. */
  readonly source: { readonly kind: ClipSourceKind; readonly name: string | null } | null
}

export type LibraryClip = Clip & { readonly fileMissing: boolean; readonly share: ClipShareState }

export type ClipShareState =
  | { readonly status: 'not-shared' }
  | {
      readonly status: 'uploading'
      /** From 0 to 1. */
      readonly progress: number
      /** Why no bytes are moving. "its-person": only whoever asked for the link can finish it. */
      readonly waiting: 'connection' | 'sign-in' | 'its-person' | null
    }
  | { readonly status: 'shared'; readonly url: string }
  | { readonly status: 'failed'; readonly message: string }

export type ClipShareChange = {
  readonly clipId: string
  readonly share: ClipShareState
  /** The upload has just ended, and its link was written to the clipboard. */
  readonly copied: boolean
}

export type ClipSharingAvailability = { readonly status: 'on' | 'off' | 'signed-out' | 'unknown' }

export function clipMediaUrl(clipId: string): string {
  return MEDIA_URL_PREFIX + clipId
}

export function clipIdOfMediaUrl(url: string): string | null {
  return url.startsWith(MEDIA_URL_PREFIX) ? new URL(url).pathname.slice(1) : null
}
