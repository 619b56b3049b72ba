import { z } from 'zod'

const CORTEX_DOCUMENT_KINDS = ['sop', 'sow', 'reference'] as const

const textOrNull = z.string().nullable().default(null)

/** A document's details. The defaults let an answer from before a field existed still be read. */
export const DocumentSchema = z.object({
  id: z.string(),
  slug: z.string(),
  title: z.string(),
  kind: z.enum(CORTEX_DOCUMENT_KINDS).default('reference'),
  category: z.string().default(''),
  ownerName: textOrNull,
  ownerInitial: z.string().default(''),
  /** The version that a save expects. */
  updatedAt: z.string(),
  contentMarkdown: z.string().default(''),
  summary: z.string().default(''),
  rules: z.string().array().default([]),
  agentMaintained: z.boolean().default(false),
  referencedBy: z
    .object({ kind: z.enum(['folder', 'agent']), id: z.string(), label: z.string() })
    .array()
    .default([]),
  /** Required, so that a missing state never reads as ready. */
  indexingStatus: z.string(),
  indexingError: textOrNull,
  sourceMimeType: textOrNull,
  sourceSizeBytes: z.number().nullable().default(null),
  hasOriginal: z.boolean().default(false),
  sourceUrl: textOrNull,
  lastSyncedAt: textOrNull,
  googleSyncState: textOrNull,
  googleRenderMarkdown: textOrNull,
  googleRenderSyncedAt: textOrNull,
  viewerCanKeepInSync: z.boolean().default(false),
})
export type DocumentDetail = Readonly<z.infer<typeof DocumentSchema>>
