import { z } from 'zod'
import { orNull } from '../or-null'
import type { PlaceKind } from './space-tree'

export const BRIEF_MAX_LENGTH = 100_000
export const BRIEF_TITLE_MAX_LENGTH = 200

/** A stretch of the markdown that an agent wrote. */
const briefMarkSchema = z.object({
  id: z.string(),
  startOffset: z.int(),
  endOffset: z.int(),
  agentId: z.string(),
  agentName: z.string().nullable().default(null),
  confidence: z.number(),
  sourceRefs: z.object({ type: z.string(), id: z.string().nullish(), value: z.string().nullish() }).array(),
})

export const briefSchema = z.object({
  title: z.string(),
  contentMarkdown: z.string(),
  /** Null for a brief that was never edited. */
  lastEditedAt: orNull(z.string()),
  frozenSections: z.string().array(),
  marks: briefMarkSchema.array(),
  canEdit: z.boolean(),
  canLead: z.boolean(),
})

export type BriefPlace = { readonly kind: PlaceKind; readonly placeId: string }
/** Names the workspace in which a text was typed, when that may not be the chosen one any more. */
export type TypedIn = { readonly workspaceId?: string }
export type BriefRecord = BriefPlace & Readonly<z.infer<typeof briefSchema>>

export const BRIEF_ACTIONS = ['save', 'title', 'revisions', 'revision', 'restore'] as const
export type BriefAction = (typeof BRIEF_ACTIONS)[number]

/** A web request of the brief editor. `body` is JSON text. */
export type BriefRequest = BriefPlace &
  TypedIn & {
    readonly action: BriefAction
    readonly revisionId: string | null
    readonly body: string | null
  }

export const MENTION_ASKS = ['team', 'pages', 'page-names', 'new-page'] as const

/** A web request for mentions and page links. `query` is the text after the "?", `body` JSON text. */
export type MentionAsk = {
  readonly ask: (typeof MENTION_ASKS)[number]
  readonly query: string | null
  readonly body: string | null
}
