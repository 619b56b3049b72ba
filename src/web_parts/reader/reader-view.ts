import { z } from 'zod'
import type { DocumentWithReader } from '../../bridge/cortex/cortex-document'

const textOrNull = z.string().nullable().default(null)

const readerRecordSchema = z.looseObject({
  id: z.string(),
  slug: z.string(),
  title: z.string(),
  updatedAt: z.string(),
  contentMarkdown: textOrNull,
  sourceMimeType: textOrNull,
  sourceUrl: textOrNull,
  hasOriginal: z.boolean(),
  googleSyncState: textOrNull,
  googleRenderMarkdown: textOrNull,
  renderStamp: z.string().optional().catch(undefined),
})

/** What every body of the reader gets as `doc`. */
export type DocReaderView = Readonly<ReturnType<typeof readerViewOf>>

/** It throws for a malformed reader record, which the host shows as a failed load. */
export function readerViewOf({ reader, referencedBy }: DocumentWithReader) {
  return {
    ...readerRecordSchema.parse(reader),
    referencedBy: referencedBy.flatMap(({ kind, id, label }) => (kind === 'other' ? [] : { kind, id, label })),
    folderName: null,
    folderId: null,
    viewerCanKeepInSync: false,
  }
}

/** What was written, or what the platform read out of the file. */
export const extractedText = (doc: DocReaderView): string => doc.contentMarkdown ?? ''

export const hasText = (doc: DocReaderView) => extractedText(doc).trim() !== ''
