/*
 * Shapes the things that hang on a task beside its own record, from comments and files to its
 * repeat rule. `ExtrasStore` hands out one `TaskExtras` for a task through `of`. Links sit in one
 * map beside it, keyed by id, since a link names two issues and so isn't held under either of
 * them.
 */
import type { RepeatRule } from '../../../../src/bridge/tasks/task-detail'
import type { StoredTask } from '../task-model'

/** As the API sends it. */
export type Comment = {
  readonly id: string
  body: string
  readonly createdAt: string
  readonly authorUserId?: string
  readonly authorAgentId?: string
  readonly originKind?: 'automation'
  readonly sourceAuthor?: { readonly label: string }
  readonly externalSource?: string
  readonly replyToCommentId?: string
}

export type Reaction = { readonly commentId: string; readonly emoji: string; readonly userId: string }

/**
 * Check `kind` before reading the rest: a name, size and path exist only on a file, `url` only on
 * a url.
 */
export type Attachment = { readonly id: string } & (
  | { readonly kind: 'file'; readonly fileName: string; readonly sizeBytes: number; readonly path: string }
  | { readonly kind: 'url'; readonly url: string }
)

export type Share = {
  readonly id: string
  readonly sharedWithUserId?: string
  readonly sharedWithEmail?: string
  readonly sharedWithListId?: string
}

export type Link = {
  readonly id: string
  readonly linkType: 'related' | 'blocks'
  readonly sourceIssueId: string
  readonly targetIssueId: string
}

export type TaskExtras = {
  /** Oldest first. */
  comments: Comment[]
  reactions: Reaction[]
  /**
   * A single id, so a task has at most one pin, and null means none.
   */
  pinnedId: string | null
  attachments: Attachment[]
  /** User ids. */
  readonly followers: Set<string>
  shares: Share[]
  repeat: RepeatRule | null
}

export type ExtrasStore = { readonly of: (task: StoredTask) => TaskExtras; readonly links: Map<string, Link> }
