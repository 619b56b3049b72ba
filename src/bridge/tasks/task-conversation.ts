const UUID = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}'
const FILE = `${UUID}\\.(?:png|jpg|webp)`

export const COMMENT_PICTURE_MAX_BYTES = 4 * 1_048_576
export const COMMENT_PICTURE_FILE = new RegExp(`^${FILE}$`, 'i')
/** How a comment names a picture that was pasted into it. The groups are the task's id and the file. */
export const COMMENT_PICTURE_SRC = new RegExp(`^/api/attachments/images/task/(${UUID})/(${FILE})$`, 'i')

export type CommentAuthor =
  | { readonly kind: 'person' | 'agent'; readonly id: string }
  | { readonly kind: 'imported'; readonly name: string }
  | { readonly kind: 'automation' | 'unknown' }

export type TaskComment = {
  readonly id: string
  /** Plain text with mentions, pictures and links. */
  readonly body: string
  readonly at: string
  readonly author: CommentAuthor
  /** It came from another tool, and can be neither edited nor deleted here. */
  readonly imported: boolean
  /** For a reply, the top comment of its thread. */
  readonly threadId: string | null
}

export type TaskActivityEvent = {
  readonly id: string
  readonly field: string
  /** Null when the field was cleared. */
  readonly to: string | number | boolean | null
  readonly valueRedacted: boolean
  /** The name of the custom field, or of the new status. */
  readonly fieldLabel: string | null
  readonly actor:
    | { readonly kind: 'automation'; readonly name: string | null }
    | { readonly kind: 'person' | 'agent'; readonly id: string | null; readonly name: string | null }
  readonly at: string
}

export type ReactionGroup = { readonly emoji: string; readonly count: number; readonly mine: boolean }

/** In the parts beside the comments, null means "couldn't be read" and "off" that the server doesn't offer it. */
export type TaskConversationData = {
  readonly comments: readonly TaskComment[]
  /** Oldest first. */
  readonly activity: readonly TaskActivityEvent[] | null
  /** Older events were left out. */
  readonly activityCut: boolean
  /** By comment id. */
  readonly reactions: Readonly<Record<string, readonly ReactionGroup[]>> | 'off' | null
  /** A comment's id, "off", or null also when nothing is pinned. */
  readonly pinnedId: string | null
}
