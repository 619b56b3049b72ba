import { resolveCortexFileKind } from '../../../src/bridge/cortex/cortex-file-kinds'
import type { Caller } from '../route'
import { canWrite, type Library, publicFolderId, type StoredDocument } from './create-library'

/** Kinds whose text the app shows itself. The others need the document reader. */
const TEXT_KINDS = new Set(['markdown', 'word', 'presentation'])

export function fileKindOf({ source }: StoredDocument) {
  if (source.kind === 'manual') return 'markdown'
  return resolveCortexFileKind(source.kind === 'file' ? source : { sourceUrl: source.url })
}

/** One document, for the app's page, the reader and the editor alike. */
export function documentAnswer(library: Library, caller: Caller, document: StoredDocument) {
  const { id, slug, title, category, updatedAt, markdown, source } = document
  const fileKind = fileKindOf(document)
  const isEditable = source.kind === 'manual' && canWrite(caller)
  const folders = document.placements.flatMap(({ folderId }) => library.folderFor(caller, folderId) ?? [])
  return {
    slug,
    documentId: id,
    title,
    category,
    updatedAt,
    contentMarkdown: markdown,
    placementFolderId: publicFolderId(library.folders.get(document.folderId)),
    viewerKind: fileKind === 'markdown' ? 'text' : fileKind,
    canDownloadSource: source.kind === 'file',
    body: TEXT_KINDS.has(fileKind) ? { kind: 'markdown', markdown, widgets: 0 } : { kind: 'web_only' },
    reader: null,
    editing: isEditable ? { contentMarkdown: markdown } : null,
    referencedBy: folders.map((folder) => ({ kind: 'folder', id: folder.id, label: folder.name })),
  }
}
