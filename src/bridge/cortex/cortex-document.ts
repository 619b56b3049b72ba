import { z } from 'zod'

const text = z.string().nullable().default(null)

/** The reader and editor web parts take more of the record than the app does, so unknown fields are passed on. */
export const cortexDocumentSchema = z.looseObject({
  slug: z.string(),
  /** Every write names it as the document it expects under the slug. */
  documentId: text,
  title: z.string(),
  /** The department. */
  category: text,
  updatedAt: z.string(),
  placementFolderId: text,
  viewerKind: z.string(),
  canDownloadSource: z.boolean().default(false),
  /** Of the kind "web_only" when the app has no text to show. */
  body: z.looseObject({ kind: z.string(), markdown: z.string().default(''), widgets: z.number().default(0) }),
  reader: z
    .looseObject({ contentMarkdown: text, hasOriginal: z.boolean().default(true) })
    .nullable()
    .default(null),
  /** Null when the document can't be edited in the app. */
  editing: z.looseObject({ contentMarkdown: z.string() }).nullable().default(null),
  /** Set when the document follows one in Google Drive. */
  mirror: z
    .object({ lastSyncedAt: text, canSync: z.boolean().default(false) })
    .nullable()
    .default(null),
  referencedBy: z.array(z.looseObject({ kind: z.string(), id: z.string(), label: z.string() })).default([]),
})
export type CortexDocument = Readonly<z.infer<typeof cortexDocumentSchema>>
export type DocumentWithReader = CortexDocument & { readonly reader: NonNullable<CortexDocument['reader']> }
