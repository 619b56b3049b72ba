import { collapseWhiteSpace } from '../collapse-white-space'

export const INBOX_ITEM_KINDS = ['decision', 'question', 'knowledge', 'review', 'call'] as const
export type InboxItemKind = (typeof INBOX_ITEM_KINDS)[number]

export const INBOX_NOTICE_KINDS = ['mention', 'notification'] as const
export type InboxNoticeKind = (typeof INBOX_NOTICE_KINDS)[number]

export const INBOX_CANNOT_DECIDE_REASONS = ['needs_permission', 'needs_input', 'needs_preview'] as const
export type InboxCannotDecideReason = (typeof INBOX_CANNOT_DECIDE_REASONS)[number]

export const INBOX_DECISION_STATUSES = [
  'pending',
  'needs_account_choice',
  'approved',
  'applied',
  'rejected',
  'failed',
  'completed',
] as const
export type InboxDecisionStatus = (typeof INBOX_DECISION_STATUSES)[number]

/** The action type of an agent's filing of a knowledge document. */
export const CORTEX_FILING_ACTION = 'file_cortex_document'

export type InboxListName = 'pending' | 'completed'

export type InboxNamed = { readonly id: string; readonly name: string }

/** Data addresses by picture key. A key is the same on every page. */
export type InboxAvatars = Readonly<Record<string, string>>

export type InboxAssignee = { readonly name: string; readonly avatarKey: string | null }

/** What is sent when a decision is approved. */
export type InboxMessage = {
  readonly to: string | null
  readonly subject: string | null
  /** Null: on approval. */
  readonly when: string | null
  readonly body: string
}

export type InboxDetails =
  | {
      readonly kind: 'decision'
      /** Where the result goes. */
      readonly where: string | null
      readonly send: InboxMessage | null
    }
  | { readonly kind: 'question'; readonly options: readonly string[] }
  | {
      readonly kind: 'call'
      readonly participants: readonly string[]
      readonly startedAt: string | null
      readonly durationMs: number | null
    }

export type InboxRow = {
  readonly kind: InboxItemKind
  readonly id: string
  readonly title: string | null
  readonly createdAt: string
  readonly agentName: string | null
  readonly avatarKey: string | null
  /** Of a knowledge item. Null: it is company-wide. */
  readonly folder: InboxNamed | null
  readonly urgent: boolean
  readonly canDecide: boolean
  readonly cannotDecideReason: InboxCannotDecideReason | 'unknown' | null
  readonly cannotDecideSentence: string | null
  readonly needsAccountChoice: boolean
  /** Null for all but decisions. */
  readonly status: InboxDecisionStatus | null
  readonly webLink: string | null
  readonly project: InboxNamed | null
  readonly summary: string | null
  /** Absent when the server says nothing of it, null when nobody is assigned. */
  readonly assignee?: InboxAssignee | null
  readonly details: InboxDetails | null
  /** What a decision is about, on one line. */
  readonly about: string | null
  /** Only on an applied filing of a document. */
  readonly filing?: { readonly undone: boolean }
}

export type InboxNotice = {
  readonly kind: InboxNoticeKind
  readonly id: string
  readonly title: string | null
  readonly createdAt: string
  readonly webLink: string | null
}

export type InboxProject = InboxNamed & {
  readonly tag: string | null
  readonly since: string | null
  readonly color: string | null
}

export type InboxListPage = {
  readonly notices: readonly InboxNotice[]
  /** The kinds that the server couldn't read this time. */
  readonly noticesUnavailable: readonly InboxNoticeKind[]
  readonly mentionsHasMore: boolean
  readonly rows: readonly InboxRow[]
  readonly avatars: InboxAvatars
  readonly projects: readonly InboxProject[]
  readonly inboxLink: string | null
  readonly nextCursor: string | null
}

/** `email` and `mentions` are shares of `total`. */
export type InboxCount = { readonly total: number; readonly email: number; readonly mentions: number | null }

/** Null for a text of nothing but white space. */
export function oneLine(text: string | null | undefined): string | null {
  return collapseWhiteSpace(text ?? '') || null
}
