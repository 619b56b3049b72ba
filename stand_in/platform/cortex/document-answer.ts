/*
 * Derives what a client learns about one stored document from its source, its file kind and the
 * caller's rights. The kind is worked out first: it settles the viewer, whether the text goes out
 * as a body or as web_only, and whether the document counts as a mirror of a Google file. Rights
 * then narrow the rest, since download, editing and sync need write access. The document itself is
 * not changed here, and the file routes reuse the same kind and download checks.
 */
import { resolveCortexFileKind } from '../../../src/bridge/cortex/cortex-file-kinds'
import { scanWidgetLines } from '../../../src/bridge/markdown/widget-envelopes'
import { stableId } from '../company/stable-id'
import type { Caller } from '../route'
import { canWrite, type Library, publicFolderId, type StoredDocument } from './create-library'
import { googleFileOf, googleSyncStateOf } from './files/google-files'

/** Kinds whose text the app shows itself. The others need the document reader. */
const TEXT_KINDS = new Set(['markdown', 'word', 'presentation'])

/**
 * The kind is not stored but worked out on each call. The resolver gets the whole source of an
 * upload, but just the address of a link.
 */
export function fileKindOf({ source }: StoredDocument) {
  if (source.kind === 'manual') return 'markdown'
  return resolveCortexFileKind(source.kind === 'file' ? source : { sourceUrl: source.url })
}

const hasOriginal = ({ source }: StoredDocument) => source.kind === 'file' && source.storagePath !== null

/** A guest may read what a file says, but not have the file. */
export const canDownload = (caller: Caller, document: StoredDocument) => hasOriginal(document) && canWrite(caller)

/** One document, for the app's page, the reader and the editor alike. */
export function documentAnswer(library: Library, caller: Caller, document: StoredDocument) {
  const { id, slug, title, category, updatedAt, markdown, source } = document
  const fileKind = fileKindOf(document)
  const isEditable = source.kind === 'manual' && canWrite(caller)
  // A placement drops out when folderFor gives nothing for this caller, because flatMap flattens
  // the empty array away. The list therefore names no folder that the lookup withholds.
  const folders = document.placements.flatMap(({ folderId }) => library.folderFor(caller, folderId) ?? [])
  const agents = (document.usedBy ?? []).map((label) => ({ kind: 'agent', id: stableId('agent', label), label }))
  // The scan also yields entries whose widget id is null, and these do not count.
  const widgets = [...scanWidgetLines(markdown)].filter(({ widgetId }) => widgetId !== null).length
  const isMirror = fileKind.startsWith('google-')
  return {
    slug,
    documentId: id,
    title,
    category,
    updatedAt,
    contentMarkdown: markdown,
    placementFolderId: publicFolderId(library.folders.get(document.folderId)),
    viewerKind: fileKind === 'markdown' ? 'text' : fileKind,
    canDownloadSource: canDownload(caller, document),
    body: TEXT_KINDS.has(fileKind) ? { kind: 'markdown', markdown, widgets } : { kind: 'web_only' },
    reader: {
      id,
      slug,
      title,
      updatedAt,
      contentMarkdown: markdown,
      sourceMimeType: source.kind === 'file' ? source.mimeType : null,
      sourceUrl: source.kind === 'link' ? source.url : null,
      hasOriginal: hasOriginal(document),
      googleSyncState: isMirror ? googleSyncStateOf(document) : null,
      googleRenderMarkdown: fileKind === 'google-doc' && !googleFileOf(document).isAccessLost ? markdown : null,
      renderStamp: null,
    },
    mirror: isMirror ? { lastSyncedAt: updatedAt, canSync: canWrite(caller) } : null,
    editing: isEditable ? { contentMarkdown: markdown } : null,
    referencedBy: [...agents, ...folders.map((folder) => ({ kind: 'folder', id: folder.id, label: folder.name }))],
  }
}
