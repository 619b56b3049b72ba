/*
 * Supplies a complete reader view with fixed values.
 */
import type { DocReaderView } from './reader-view'

/** A reader view for tests and the gallery. */
export function sampleDocument(fields: Partial<DocReaderView> = {}): DocReaderView {
  // The caller's fields are spread last, so an explicit null or empty text replaces the default
  // too.
  return {
    id: 'd1',
    slug: 'plan',
    title: 'Plan',
    updatedAt: '2026-03-07T09:00:00Z',
    contentMarkdown: 'Eight microphones, in two rows.',
    sourceMimeType: null,
    sourceUrl: null,
    hasOriginal: true,
    googleSyncState: null,
    googleRenderMarkdown: null,
    referencedBy: [],
    folderName: null,
    folderId: null,
    viewerCanKeepInSync: false,
    ...fields,
  }
}
